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
    std::optional<game::Grant> Reward; // what the place brings
    bool PromotionRange = false, DemotionRange = false;
    bool IsPromotionTier = false; // of a line: players above it move up; else players below it move down
};
using LeagueRows = std::vector<std::shared_ptr<LeagueLeaderboardCellData>>;

/// The first rows may be left out, for what is shown elsewhere.
LeagueRows MakeLeagueRows(const EventLeaderboard& board, const LeagueTier& tier, int startIndex = 0);

/// The standings as if the player were still there, and had so many points less.
EventLeaderboard WithPlayerAtRank(EventLeaderboard board, int playerRank, int playerScoreOffset);

/// What the player may hope for, or must fear. Empty for a player who takes no part.
std::string LeaguePositionMessage(const EventLeaderboard& board, const LeagueTier& tier);

} // namespace client
