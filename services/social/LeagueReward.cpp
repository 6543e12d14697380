#include "services/social/LeagueReward.h"

#include "platform/core/Log.h"

namespace client {

std::optional<LeagueReward> LeagueReward::Parse(std::int64_t owningPlayer, const json::object& raw) {
    LeagueReward reward{.Claimed = SafeGetBool(raw, "Claimed"),
                        .Season = SafeGetInt(raw, "Season"),
                        .Position = SafeGetInt(raw, "Position"),
                        .CompletedLeague = SafeGetString(raw, "CompletedLeague"),
                        .NewLeague = SafeGetString(raw, "NewLeague"),
                        .DidPromote = SafeGetBool(raw, "DidPromote"),
                        .DidDemote = SafeGetBool(raw, "DidDemote"),
                        .Note = SafeGetString(raw, "Note")};
    if (const json::object* board = SafeGetDict(raw, "FinalLeaderboard"))
        reward.FinalLeaderboard = EventLeaderboard::Parse(*board, owningPlayer);
    if (const json::object* tier = SafeGetDict(raw, "RewardTier")) {
        reward.Reward = EventRewardTier::Parse(0, *tier);
        if (!reward.Reward) {
            logger.Error("Failed to parse a league reward");
            return std::nullopt;
        }
    }
    return reward;
}

} // namespace client
