// A developer tool that adds points to the team event, because no part of the game submits scores yet.
#include "app/ServiceLocator.h"
#include "devtools/DeveloperTools.h"
#include "services/social/SocialManager.h"
#include "social/teams/TeamEvents.h"

namespace client {
namespace {

void ScoreInTeamEvent() {
    const auto& events = ServiceLocator::TeamEventManager;
    const auto event = events ? events->FindEvent() : std::nullopt;
    if (!event) return;
    const int currentScore =
        event->Type == EventType::TeamEventBest ? ServiceLocator::Social->Events->GetScore(*event) : 0;
    events->SubmitLeaderboardScore(event->Type, currentScore + 50);
}

const DeveloperTools teamsTools([](DeveloperTools& tools) {
    tools.Button("Team event +50", &ScoreInTeamEvent, DeveloperTools::ButtonGroup::Rare);
});

} // namespace
} // namespace client
