#pragma once

#include "match/stakes/StakesCommands.h"
#include "services/social/matches/MatchManager.h"

namespace client {

/// Handles matches in which both players stake gems. The gems of a player are stored only in that player's record. The
/// service stores only who has paid the buy-in. This no longer changes once a match is over, so both clients compute
/// the same payout, and no gem is lost or duplicated. The record keeps each deposit until it is paid out, lost or
/// refunded, even if the service no longer lists the match. If the match no longer exists, the buy-in is refunded.
class GameStakesManager : public platform::Object {
public:
    GameStakesManager();
    void Init();

    /// Returns the tables. Each table offers matches at one buy-in.
    const std::vector<const game::EntityTemplate*>& AllTables() const { return allTables; }
    /// Finds a table by its buy-in; null if there is none.
    const game::EntityTemplate* GetTableByStakesLevel(int stakesLevel) const;
    static std::string GetTableName(const game::EntityTemplate& table);

    /// Computes the player's payout. `hasPaid` is the result of HasPaid: whether the buy-in was taken from this save.
    /// `match` contains what the service knows, which can differ, for example if it has not received the deposit.
    game::StakesConclusion GetMatchConclusion(const Match& match, bool hasPaid) const;

    /// Whether the player's record contains a buy-in for this match that is not yet paid out, lost or refunded. The
    /// service may not know of it yet.
    static bool HasPaid(const Match& match);
    /// Pays the buy-in and tells the service. Returns the updated match; none on failure.
    platform::DetachedTask<std::optional<Match>> DoBuyIn(Match match);
    /// Synchronizes all matches for gems: resends deposits, and pays out finished matches.
    platform::DetachedTask<bool> SynchronizeAllMatches();

private:
    /// Takes the buy-in. Takes nothing and returns false if the match has ended, if the player has too few gems, or if
    /// another device is using the account.
    platform::DetachedTask<bool> PayBuyIn(Match match);
    platform::DetachedTask<void> Synchronize(Match match);
    /// Sends a deposit again, since the service may not have received it. If the response shows that the match has
    /// ended, pays out the match. If the match does not exist, refunds the deposit.
    platform::DetachedTask<void> ResendDeposit(game::HighStakesMatchState deposit);
    platform::Task<std::optional<Match>> Deposit(Match match);

    std::shared_ptr<MatchManager> service;
    std::vector<const game::EntityTemplate*> allTables;
    bool isSynchronizing = false, isSyncRequested = false;
};

} // namespace client
