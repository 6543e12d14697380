#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {
struct Features;
}

namespace game {

/// These commands give the reward for helping a member of the team, and the reward for having been helped by a member.
/// Each reward is given once, and only if the service has signed it. Otherwise the command succeeds without a reward.
PlayerCommand CreateRecordRequestClickedCommand(std::string requestId, std::string clickerPayload,
                                                std::int64_t owningPlayer, std::string signature);
PlayerCommand CreateRecordRequestClaimedCommand(std::string requestId, std::string receiverPayload,
                                                std::int64_t clickedPlayer, std::string signature);
/// Whether the player already has the reward for this request. `other` is the other player: the one who asked for help,
/// or the one who helped with the player's own request.
bool HasReceivedHelpReward(const Player& player, const std::string& requestId, std::int64_t other);

} // namespace game

namespace client {

/// Whether the service has not responded yet to what the player has done for this request: helping another member, or
/// claiming the reward for the player's own request. The player gets the reward when the response arrives.
bool IsHelpUnanswered(const std::string& requestId);

void RegisterHelpRewards(Features& features);

/// Helps a member of the team, and returns the player's reward. Returns no value if the service refuses the help or
/// does not answer. If it does not answer, the request is repeated later, and the reward is given then.
platform::DetachedTask<std::optional<std::vector<game::Grant>>> SendHelp(std::string requestId, std::int64_t owner,
                                                                         std::string gameData = {});
/// Claims and returns the reward for the help that `helper` has given to the player. Returns no value if the service
/// refuses the claim or does not answer. If it does not answer, the request is repeated later, and the reward is given
/// then.
platform::DetachedTask<std::optional<std::vector<game::Grant>>> ClaimHelpReward(std::string requestId,
                                                                                std::int64_t helper);

} // namespace client
