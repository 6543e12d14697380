#pragma once

#include "services/social/EventLeaderboard.h"
#include "services/social/LeagueTier.h"
#include "ui/lists/ListCells.h"

namespace client {

/// A row of a league's standings: a player, or the line between two zones.
struct LeagueLeaderboardCellData : ListCellData {
    std::string Subject() const override { return Record ? std::to_string(Record->PlayerId) : "line"; }
    std::optional<EventLeaderboardMember> Record; // the player; empty if the row is a line
    bool IsMe = false;
    std::optional<game::Grant> Reward; // the first reward for this rank
    bool PromotionRange = false, DemotionRange = false;
    /// Only for a line: if true, players above it are promoted; if false, players below it are demoted.
    bool IsPromotionTier = false;
};
using LeagueRows = std::vector<std::shared_ptr<LeagueLeaderboardCellData>>;

/// Creates the rows of the standings from `startIndex` on. The caller may show the players before it elsewhere, such as
/// on a podium.
LeagueRows CreateLeagueRows(const EventLeaderboard& board, const LeagueTier& tier, int startIndex = 0);

/// Returns a copy of the standings in which the player has the rank `playerRank`, counted from 0, and
/// `playerScoreOffset` fewer points.
EventLeaderboard WithPlayerAtRank(EventLeaderboard board, int playerRank, int playerScoreOffset);

/// Describes the player's place in the league, for instance how many points are missing for the first place or for
/// promotion. Empty if the player does not take part.
std::string DescribeLeaguePosition(const EventLeaderboard& board, const LeagueTier& tier);

} // namespace client
