#pragma once

#include "match/lifecycle/OnlinePlayers.h"
#include "match/rules/MatchEnd.h"

#include <gtest/gtest.h>

namespace client {

// Plays whole matches between two clients without a window. The service may fail at any moment.

struct MatchTotals {
    int matches = 0, turns = 0, conceded = 0;
    Match last; ///< the latest match, as stored by the client that created it
};

/// Waits in real time, so that a killed service can restart.
inline void WaitForService() { std::this_thread::sleep_for(std::chrono::milliseconds(10)); }

/// Reloads the player's matches, and tries again until the service responds. With `dropsUnlisted`, drops matches that
/// the service no longer lists.
inline void Refresh(platform::Engine& engine, OnlinePlayer& player, bool dropsUnlisted = false) {
    while (!AwaitResult(engine, player.social->Matches->RefreshMatches(dropsUnlisted))) WaitForService();
}

/// Plays a turn, and resends it until the service accepts it or reports that it is outdated. Returns whether the turn
/// counted.
inline bool PlayAndSendTurn(platform::Engine& engine, OnlinePlayer& player, Match match, Random& random) {
    const auto before = AwaitResult(engine, player.matches->Boards().FetchMatchState(match));
    if (!before) throw std::runtime_error("a player has no board");
    const auto state = PlayTurn(match, *before, random);
    const bool isOver = game::IsMatchOver(state, player.id, false);
    for (int tries = 0; tries < 1000; ++tries) {
        MatchTurns& turns = player.matches->Turns();
        const auto sending = isOver ? turns.CompleteMatch(match, state, game::DetermineWinner(state), "over", {})
                                    : turns.PassTurn(match, state, {});
        const auto result = AwaitResult<PassTurnResult>(engine, sending);
        if (result.WasSuccessful) return true;
        if (result.IsOutdated) return false;
        WaitForService();
    }
    throw std::runtime_error("a turn does not reach the opponent");
}

/// Plays a match to its last turn, or until a player concedes.
inline void PlayMatch(platform::Engine& engine, std::array<OnlinePlayer*, 2> players, Random& random,
                      MatchTotals& totals, MatchOptions options = {}) {
    options.difficulty = "Easy";
    CreateMatchResult created = std::unexpected(0);
    while (!created) {
        created = AwaitResult<CreateMatchResult>(
            engine, players[0]->matches->Starter().CreateCustomMatch(players[1]->id, "trial", options));
        if (!created) WaitForService();
    }
    const std::string id = created->MatchState.UniqueId;
    if (options.stakes == 0)
        ASSERT_EQ(players[0]->matches->CountUnfinishedMatches(), 1) << "the match was created more than once";
    while (options.stakes > 0 &&
           !AwaitResult(engine, players[1]->social->Matches->DepositStakes(id, options.stakes)).Successful)
        WaitForService();
    const bool willConcede = random.Next(10) == 0;
    int countedTurns = 0;
    for (int round = 0; round < 400; ++round) {
        OnlinePlayer& player = *players[size_t(round) % 2];
        Refresh(engine, player);
        const Match* match = player.Find(id);
        if (match && match->IsComplete()) break;
        if (!match || !match->IsInProgress() || !match->IsMyTurn()) continue;
        if (!willConcede || countedTurns <= 2) {
            countedTurns += PlayAndSendTurn(engine, player, *match, random);
            continue;
        }
        AwaitResult<bool>(engine, player.matches->Turns().ConcedeMatch(*match));
    }
    for (OnlinePlayer* player : players)
        while (!player->Find(id) || !player->Find(id)->IsComplete()) Refresh(engine, *player);
    const Match &first = *players[0]->Find(id), &second = *players[1]->Find(id);
    ASSERT_EQ(first.Board->Serialized(), second.Board->Serialized());
    ASSERT_EQ(first.WinningPlayers, second.WinningPlayers);
    ASSERT_EQ(first.TurnCount, countedTurns);
    ASSERT_EQ(first.Board->State()->history_size(), countedTurns);
    totals.last = first;
    for (OnlinePlayer* player : players)
        // Removes the finished match from the player's list. Each response contains this list, and would otherwise grow
        // with every match.
        AwaitResult(engine, player->social->Matches->ClearRecentMatches());
    ++totals.matches;
    totals.turns += countedTurns;
    totals.conceded += totals.last.Conceded;
}

} // namespace client
