#pragma once

#include "match/stakes/StakesCommands.h"
#include "services/social/matches/MatchManager.h"

namespace client {

/// Matches for gems. The gems lie in each player's own record; the service only learns who has paid, and once a match
/// is over that no longer changes. So both sides come to the same end, and no gem is lost or made. Whatever the record
/// has paid and not concluded is looked after until it is, also when its match is listed no longer: what can not be
/// played for any more comes back, however that came.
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

    /// Whether his gems lie on the table now, also where the service has not heard of it.
    static bool HasPaid(const Match& match);
    /// Pays the buy-in and tells the service. The match as it is afterwards; none when that failed.
    platform::Errand<std::optional<Match>> DoBuyIn(Match match);
    /// Brings every match for gems in line: what was paid is told again, what is over is paid out.
    platform::Errand<bool> SynchronizeAllMatches();

private:
    /// Takes the buy-in, unless the match has ended meanwhile.
    platform::Errand<bool> Pay(Match match);
    platform::Errand<void> Synchronize(Match match);
    /// Tells the service once more what he has paid: it says how the match stands, or that there is none.
    platform::Errand<void> LookFor(game::HighStakesMatchState paid);
    platform::Task<std::optional<Match>> Deposit(Match match);

    std::shared_ptr<MatchManager> service;
    std::vector<const game::EntityTemplate*> allTables;
    bool isSynchronizing = false, isAskedAgain = false;
};

} // namespace client
