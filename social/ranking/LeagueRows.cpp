#include "social/ranking/LeagueRows.h"

#include "app/util/Culture.h"
#include "ui/Loc.h"

namespace client {

namespace {

/// Divides the ranking of a league into zones. Ranks count from 0: those below `promotionEnd` are promoted, and those
/// from `demotionStart` on are demoted.
struct Zones {
    int promotionEnd, demotionStart;

    Zones(int playerCount, const LeagueTier& tier)
        : promotionEnd(std::clamp(tier.PromotionCount, 0, playerCount)),
          demotionStart(std::clamp(tier.PromotionCount + tier.StayCount, promotionEnd, playerCount)) {}
};

LeagueRows::value_type CreateZoneLine(bool isPromotion) {
    auto row = std::make_shared<LeagueLeaderboardCellData>();
    row->IsPromotionTier = isPromotion;
    return row;
}

} // namespace

LeagueRows CreateLeagueRows(const EventLeaderboard& board, const LeagueTier& tier, int startIndex) {
    const int playerCount = int(board.Members.size());
    const Zones zones(playerCount, tier);
    LeagueRows rows;
    for (int i = 0; i < playerCount; ++i) {
        if (i == zones.demotionStart) rows.push_back(CreateZoneLine(false));
        auto row = std::make_shared<LeagueLeaderboardCellData>();
        row->Record = board.Members[size_t(i)];
        row->IsMe = board.Me && board.Me->PlayerId == row->Record->PlayerId;
        row->PromotionRange = i < zones.promotionEnd;
        row->DemotionRange = i >= zones.demotionStart;
        if (const auto* prize = tier.PrizeFor(row->Record->Rank); prize && !prize->Rewards.empty())
            row->Reward = prize->Rewards.front();
        rows.push_back(std::move(row));
        if (i + 1 == zones.promotionEnd && i + 1 < playerCount) rows.push_back(CreateZoneLine(true));
    }
    rows.erase(rows.begin(), rows.begin() + std::clamp(startIndex, 0, int(rows.size())));
    return rows;
}

EventLeaderboard WithPlayerAtRank(EventLeaderboard board, int playerRank, int playerScoreOffset) {
    if (!board.Me) return board;
    auto& members = board.Members;
    std::erase_if(members, [&](const auto& member) { return member.PlayerId == board.Me->PlayerId; });
    board.Me->Rank = playerRank = std::clamp(playerRank, 0, int(members.size()));
    board.Me->Score -= playerScoreOffset;
    members.insert(members.begin() + playerRank, *board.Me);
    for (int i = 0; i < int(members.size()); ++i) members[size_t(i)].Rank = i;
    return board;
}

std::string DescribeLeaguePosition(const EventLeaderboard& board, const LeagueTier& tier) {
    const auto& members = board.Members;
    const auto me =
        !board.Me ? members.end() : std::ranges::find(members, board.Me->PlayerId, &EventLeaderboardMember::PlayerId);
    if (me == members.end()) return {};
    const Zones zones(int(members.size()), tier);
    const int playerIndex = int(me - members.begin());
    const auto getPointsBehind = [&](int otherIndex) {
        return otherIndex < 0 ? 0 : members[size_t(otherIndex)].Score - me->Score;
    };
    const auto describe = [](const char* key, int points, const std::string& score) {
        return Loc::alize(points > 0 ? key : "leagues_generic_message", {{"score", score}});
    };
    const bool isInDemotionZone = playerIndex >= zones.demotionStart;
    // The top league has no promotion, so the next goal of its players is the first place.
    if (playerIndex < zones.promotionEnd || (zones.promotionEnd == 0 && !isInDemotionZone)) {
        if (me->Rank == 0) return Loc::alize("leagues_first_place_message");
        return describe("leagues_points_to_first_message", getPointsBehind(0), std::to_string(getPointsBehind(0)));
    }
    // The points that separate the player from the next higher zone of the ranking.
    const int points = getPointsBehind((isInDemotionZone ? zones.demotionStart : zones.promotionEnd) - 1);
    return describe(isInDemotionZone ? "leagues_demotion_message" : "leagues_promotion_message", points,
                    FormatNumber(points));
}

} // namespace client
