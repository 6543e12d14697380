#pragma once

#include "match/stakes/StakesCommands.h"
#include "services/social/matches/MatchManager.h"

namespace client {

/// Matches for gems. The gems lie in each player's own record; the service only learns who has paid, and once a match
/// is over that no longer changes. So both sides come to the same end, and no gem is lost or made.
class GameStakesManager : public platform::Object {
public:
    GameStakesManager();
    void Init();

    const std::vector<const game::EntityTemplate*>& AllTables() const { return allTables; }
    /// By what it costs to sit there; null for none.
    const game::EntityTemplate* GetTableByStakesLevel(int stakesLevel) const;
    static std::string GetTableName(const game::EntityTemplate& table);

    /// The player's end of a match. `hasPaid`: his own record says so; his deposit may never have arrived.
    game::StakesConclusion GetMatchConclusion(const Match& match, bool hasPaid) const;

    /// Whether his gems lie on the table, also where the service has not heard of it.
    static bool HasPaid(const Match& match);
    /// Pays the buy-in and tells the service. The match as it is afterwards; none when that failed.
    platform::Errand<std::optional<Match>> DoBuyIn(Match match);
    /// Brings every match for gems in line: what was paid is told again, what is over is paid out.
    platform::Errand<bool> SynchronizeAllMatches();

private:
    platform::Errand<void> Synchronize(Match match);
    platform::Task<std::optional<Match>> Deposit(Match match);

    std::shared_ptr<MatchManager> service;
    std::vector<const game::EntityTemplate*> allTables;
    bool isSynchronizing = false, isAskedAgain = false;
};

} // namespace client
