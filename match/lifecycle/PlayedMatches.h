#pragma once

#include "match/lifecycle/OnlinePlayers.h"
#include "match/rules/MatchEnd.h"

#include <gtest/gtest.h>

namespace client {

// Plays whole matches between headless players, on a service that may fail at any moment.

struct MatchTotals {
    int matches = 0, turns = 0, conceded = 0;
    Match last; ///< the last match, as seen by the player who began it
};

/// Waits in real time, so that a killed service can restart. The game's clock runs faster.
inline void WaitForService() { std::this_thread::sleep_for(std::chrono::milliseconds(10)); }

/// Reloads the player's matches from the service. With `forgets`, drops matches that the service no longer lists.
inline void Refresh(platform::Engine& engine, OnlinePlayer& player, bool forgets = false) {
    while (!AwaitAnswer(engine, player.social->Matches->RefreshMatches(forgets))) WaitForService();
}

/// Plays a turn and resends it until the service has received it or the match is over. Returns whether the turn
/// counted.
inline bool SendTurn(platform::Engine& engine, OnlinePlayer& player, Match match, Random& random) {
    const auto before = AwaitAnswer(engine, player.matches->Boards().FetchMatchState(match));
    if (!before) throw std::runtime_error("a player has no board");
    const auto state = PlayTurn(match, *before, random);
    const bool isOver = game::IsMatchOver(state, player.id, false);
    for (int tries = 0; tries < 1000; ++tries) {
        MatchTurns& turns = player.matches->Turns();
        const auto sending = isOver ? turns.CompleteMatch(match, state, game::DetermineWinner(state), "over", {})
                                    : turns.PassTurn(match, state, {});
        const auto result = AwaitAnswer<PassTurnResult>(engine, sending);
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
    CreateMatchResult begun = std::unexpected(0);
    while (!begun) {
        begun = AwaitAnswer<CreateMatchResult>(
            engine, players[0]->matches->Starter().CreateCustomMatch(players[1]->id, "trial", options));
        if (!begun) WaitForService();
    }
    const std::string id = begun->MatchState.UniqueId;
    if (options.stakes == 0) ASSERT_EQ(players[0]->matches->CountActive(), 1) << "the match was created more than once";
    while (options.stakes > 0 &&
           !AwaitAnswer(engine, players[1]->social->Matches->DepositStakes(id, options.stakes)).Successful)
        WaitForService();
    const bool concedes = random.Next(10) == 0;
    int counted = 0;
    for (int round = 0; round < 400; ++round) {
        OnlinePlayer& player = *players[size_t(round) % 2];
        Refresh(engine, player);
        const Match* known = player.Find(id);
        if (known && known->IsComplete()) break;
        if (!known || !known->IsInProgress() || !known->IsMyTurn()) continue;
        if (!concedes || counted <= 2) {
            counted += SendTurn(engine, player, *known, random);
            continue;
        }
        AwaitAnswer<bool>(engine, player.matches->Turns().ConcedeMatch(*known));
    }
    for (OnlinePlayer* player : players)
        while (!player->Find(id) || !player->Find(id)->IsComplete()) Refresh(engine, *player);
    const Match &first = *players[0]->Find(id), &second = *players[1]->Find(id);
    ASSERT_EQ(first.Board->Serialized(), second.Board->Serialized());
    ASSERT_EQ(first.WinningPlayers, second.WinningPlayers);
    ASSERT_EQ(first.TurnCount, counted);
    ASSERT_EQ(first.Board->State()->history_size(), counted);
    totals.last = first;
    for (OnlinePlayer* player : players)
        // Keeps the responses short, since each lists all recent matches.
        AwaitAnswer(engine, player->social->Matches->ClearRecentMatches());
    ++totals.matches;
    totals.turns += counted;
    totals.conceded += totals.last.Conceded;
}

} // namespace client
