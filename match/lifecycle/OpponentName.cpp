#include "match/lifecycle/OpponentName.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "services/social/SocialManager.h"
#include "state/experiments/FTUEExperiments.h"
#include "state/Flags.h"
#include "ui/Loc.h"

namespace client {

const PlayerProfile* FindOpponentProfile(const Match& match) {
    return match.IsPractice || !ServiceLocator::Social ? nullptr
                                                       : ServiceLocator::Social->GetCachedProfile(match.OpponentId());
}

std::string GetOpponentName(const Match& match) {
    if (match.IsPractice) return match.OpponentName.empty() ? Loc::alize("bot_name") : match.OpponentName;
    if (match.Players.size() < 2) return Loc::alize("WaitingForMatch");
    const PlayerProfile* profile = FindOpponentProfile(match);
    return profile ? GetDisplayName(*profile) : Loc::alize("UnknownPlayer");
}

std::string GetMyName() {
    const bool hasName = ServiceLocator::Social && GameState::Player &&
                         (game::HasSetupAccount(*GameState::Player) || !FTUEExperiments::DeferAccountSetup());
    const std::string name = hasName ? GetDisplayName(ServiceLocator::Social->Me()) : "";
    return name.empty() ? Loc::alize(game::Embedded, "you") : name;
}

std::string DescribeResult(const Match& match) {
    const bool wasConcededByMe = match.ConcededBy == match.MyPlayerId;
    const auto textOf = [&](const char* key) {
        return Loc::alize(game::General, key, {{"screenName", GetOpponentName(match)}});
    };
    // If the player ran out of time in a match for gems, the text says so, even if the match counts as cancelled.
    const bool isMyTimeout = match.IsStakesMatch() && match.TimedOut && wasConcededByMe;
    if (match.WasCancelled() && !isMyTimeout) return Loc::alize("match_cancelled");
    if (match.TimedOut) return textOf(wasConcededByMe ? "timed_out_description_you" : "timed_out_description");
    if (match.Conceded) return textOf(wasConcededByMe ? "you_conceded_match" : "they_conceded_match");
    const game::QuibbletGameState* state = match.Board ? match.Board->State() : nullptr;
    if (!state && match.IsPractice) return match.GameEndDescription;
    if (!state) // GameEndDescription cannot be trusted, since the opponent's client may have written it
        return Loc::alize(match.HasWon()    ? "match_summary_won"
                          : match.WasDraw() ? "match_drawn"
                                            : "match_summary_lost");
    int mine = 0, theirs = 0;
    for (const auto& player : state->players())
        (player.player_id() == match.MyPlayerId ? mine : theirs) = player.score();
    // A practice match without turns counts as cancelled.
    if (!mine && !theirs && state->history().empty()) return Loc::alize("match_cancelled");
    const char* resultKey = mine > theirs   ? "home_result_won"
                            : mine < theirs ? "home_result_lost"
                                            : "home_result_drawn";
    return Loc::alize(
        game::General, resultKey,
        {{"mine", std::to_string(mine)}, {"theirs", std::to_string(theirs)}, {"name", GetOpponentName(match)}});
}

} // namespace client
