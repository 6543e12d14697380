#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "devtools/DeveloperTools.h"
#include "state/Flags.h"
#include "state/LivePlayer.h"
#include "tutorial/UXScriptManager.h"

namespace client {
namespace {

/// Lists all lessons and whether they are complete. A lesson can be started from this list while the screen that it
/// needs is open.
std::vector<DeveloperRow> ShowLessons() {
    std::vector<DeveloperRow> rows;
    const auto& player = *GameState::Player;
    const auto& lessons = *ServiceLocator::UXScripts;
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(game::EntityTag::UXScript, true)) {
        const int etid = record->entity_template_id();
        const char* state = lessons.ActiveScript() == etid           ? "(running)"
                            : game::IsUXScriptComplete(player, etid) ? "(complete)"
                                                                     : "(pending)";
        rows.push_back({fmt::format("{} {}", player.Templates().GetEntityTemplateName(etid), state),
                        {{"Begin", [etid] { ServiceLocator::UXScripts->BeginUXScript(etid); }}}});
    }
    return rows;
}

const DeveloperTools tutorialTools([](DeveloperTools& tools) { tools.Page("Lessons", &ShowLessons); });

} // namespace
} // namespace client
