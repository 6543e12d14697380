#pragma once

#include "match/stakes/StakesCommands.h"
#include "services/social/matches/MatchManager.h"

namespace client {

/// Handles matches in which both players stake gems: pays the buy-ins, and pays out the prizes.
class GameStakesManager : public platform::Object {
public:
    GameStakesManager();
    void Init();

    /// Returns the tables. Each table offers matches at one buy-in.
    const std::vector<const game::EntityTemplate*>& AllTables() const { return allTables; }
    /// Finds a table by its buy-in; null if there is none.
    const game::EntityTemplate* GetTableByStakesLevel(int stakesLevel) const;
    static std::string GetTableName(const game::EntityTemplate& table);

    /// Returns how a match for gems ended for the player, and how many gems are paid out. `hasPaid` is the result of
    /// HasPaid for this save. It can differ from what the service has recorded, for example if the player has paid on
    /// another device.
    game::StakesConclusion GetMatchConclusion(const Match& match, bool hasPaid) const;

    /// Whether the player has paid a buy-in for this match that is not yet paid out, lost or refunded.
    static bool HasPaid(const Match& match);
    /// Pays the buy-in and tells the service. Returns the updated match; none on failure.
    platform::DetachedTask<std::optional<Match>> DoBuyIn(Match match);
    /// Resends buy-ins that the service has not confirmed, and pays out finished matches.
    platform::DetachedTask<bool> SynchronizeAllMatches();

private:
    /// Subtracts the buy-in from the player's gems. Returns false if nothing was subtracted.
    platform::DetachedTask<bool> PayBuyIn(Match match);
    platform::DetachedTask<void> Synchronize(Match match);
    platform::DetachedTask<void> ResendDeposit(game::HighStakesMatchState deposit);
    platform::Task<std::optional<Match>> Deposit(Match match);

    std::shared_ptr<MatchManager> service;
    std::vector<const game::EntityTemplate*> allTables;
    bool isSynchronizing = false, isSyncRequested = false;
};

} // namespace client
