#include "match/game_over/DuelJourneyEnd.h"

#include "app/GameState.h"
#include "content/KnownETs.h"
#include "match/rules/DuelJourneyHooks.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"

namespace client {

platform::DetachedTask<MatchResult> SettleDuelJourney(MatchResult result) {
    const int endedOn = int(result.Match.LastMoveOn);
    const bool isWon = result.Outcome == MatchEnding::Won;
    const auto journey = DuelJourneyHooks::FindStanding();
    const bool isCurrentJourney = journey && journey->State.event_id() == JourneyIdOf(result.Match);
    result.IsFirstView = game::GetFlag(*GameState::Player, settledJourneyMatchFlag, 0) != endedOn;
    if (!result.IsFirstView || !isWon || !isCurrentJourney || journey->State.max_progress() > journey->State.progress())
        result.Coins = result.LeaguePoints = 0;
    if (!result.IsFirstView) co_return result;

    std::vector commands{game::CreateSetFlagCommand(settledJourneyMatchFlag, endedOn)};
    if (JourneyIdOf(result.Match) == firstJourneyId) {
        result.LeaguePoints = 0;
        if (result.Coins > 0)
            commands.push_back(
                game::CreateGrantResourceCommand(game::KnownETs::Coins, result.Coins, "duel_journey_ftue_complete"));
    } else {
        result.Coins = 0;
    }
    if (isCurrentJourney)
        for (auto& command : DuelJourneyHooks::CreateMatchEndCommands(isWon, result.Outcome == MatchEnding::Draw))
            commands.push_back(std::move(command));
    co_await EnqueueTogether(std::move(commands));
    if (result.LeaguePoints > 0) game::FeatureHooks::LogLeagueAction(result.Match.GetLeagueActionKey(), 1);
    co_return result;
}

} // namespace client
