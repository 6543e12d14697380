#include "devtools/DeveloperTools.h"
#include "modes/quest/ProgressionQuest.h"

namespace client {
namespace {

const DeveloperTools progressionQuestTools([](DeveloperTools& tools) {
    tools.Action("IncProgressionQuestLevel",
                 [](const auto&, game::CommandScope& scope) { game::WinQuestLevel(scope.player); });
    tools.Button("Win quest level", [] { RunAction("IncProgressionQuestLevel"); }, DeveloperTools::ButtonGroup::Rare);
    tools.Button("Reset quest", [] { RunAction("ResetProgressionQuest"); }, DeveloperTools::ButtonGroup::Rare);
});

} // namespace
} // namespace client
