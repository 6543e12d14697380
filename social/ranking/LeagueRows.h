#pragma once

#include "services/social/EventLeaderboard.h"
#include "services/social/LeagueTier.h"
#include "ui/lists/ListCells.h"

namespace client {

/// One row of a league's standings: a player, or the line at the edge of a zone.
struct LeagueLeaderboardCellData : ListCellData {
    std::string Subject() const override { return Record ? std::to_string(Record->PlayerId) : "line"; }
    std::optional<EventLeaderboardMember> Record; // none for a line
    bool IsMe = false;
    std::optional<game::Grant> Reward; // for this rank
    bool PromotionRange = false, DemotionRange = false;
    bool IsPromotionTier = false; // players above the line are promoted; if false, those below are demoted
};
using LeagueRows = std::vector<std::shared_ptr<LeagueLeaderboardCellData>>;

/// Leaves out the first rows, which may be shown elsewhere.
LeagueRows MakeLeagueRows(const EventLeaderboard& board, const LeagueTier& tier, int startIndex = 0);

/// Returns the standings with the player at `playerRank`, with `playerScoreOffset` fewer points.
EventLeaderboard WithPlayerAtRank(EventLeaderboard board, int playerRank, int playerScoreOffset);

/// Returns a text about the points that the player lacks for the first place, a promotion or staying in the league;
/// empty if not taking part.
std::string LeaguePositionMessage(const EventLeaderboard& board, const LeagueTier& tier);

} // namespace client
