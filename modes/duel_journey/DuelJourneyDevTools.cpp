// Developer tools that jump to the boss or remove all lives. To end a match, use the tools "Win Match" and "Lose
// Match".
#include "app/ServiceLocator.h"
#include "devtools/DeveloperTools.h"
#include "modes/duel_journey/DuelJourneyManager.h"

namespace client {
namespace {

using Command = game::AdminCommand;

const DeveloperTools duelJourneyTools([](DeveloperTools& tools) {
    tools.Page("Duel journey", [] {
        auto& journey = *ServiceLocator::DuelJourney;
        const auto state = journey.GetState();
        const int levels = int(journey.GetLevels().size());
        return std::vector<DeveloperRow>{{fmt::format("journey {}, {} of {} levels, {} lives", state.event_id(),
                                                      state.progress(), levels, state.lives_left()),
                                          {{"To the boss", [levels] { RunAction("DuelJourneyLevel", levels - 1); }},
                                           {"No lives", [] { RunAction("DuelJourneyLives", 0); }}}}};
    });
    tools.Action("DuelJourneyLevel", [](const Command& command, game::CommandScope& scope) {
        auto& journey = *scope.player.record.mutable_duel_journey_local_state();
        journey.set_progress(command.int_argument());
        journey.set_lives_left(3);
        journey.set_rewards_claimed(false);
    });
    tools.Action("DuelJourneyLives", [](const Command& command, game::CommandScope& scope) {
        scope.player.record.mutable_duel_journey_local_state()->set_lives_left(command.int_argument());
    });
});

} // namespace
} // namespace client
