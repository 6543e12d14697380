#include "devtools/DeveloperTools.h"
#include "modes/quest/ProgressionQuest.h"

namespace client {
namespace {

const DeveloperTools progressionQuestTools([](DeveloperTools& tools) {
    tools.Action("IncProgressionQuestLevel",
                 [](const auto&, game::CommandScope& scope) { game::WinQuestLevel(scope.player); });
    tools.Button("Win quest level", [] { RunAction("IncProgressionQuestLevel"); }, DeveloperTools::Place::Rare);
    tools.Button("Reset quest", [] { RunAction("ResetProgressionQuest"); }, DeveloperTools::Place::Rare);
});

} // namespace
} // namespace client
