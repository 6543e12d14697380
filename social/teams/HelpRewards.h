#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {
struct Features;
}

namespace game {

/// Give the reward for helping a member of the team, and for being helped by one. Each is given once, and only with a
/// valid signature of the service; otherwise the command succeeds and gives nothing.
PlayerCommand CreateRecordRequestClickedCommand(std::string requestId, std::string clickerPayload,
                                                std::int64_t owningPlayer, std::string signature);
PlayerCommand CreateRecordRequestClaimedCommand(std::string requestId, std::string receiverPayload,
                                                std::int64_t clickedPlayer, std::string signature);
/// Whether the reward was given before. `other` is the player who asked for help, or who has helped with the player's
/// own request.
bool HasReceivedHelpReward(const Player& player, const std::string& requestId, std::int64_t other);

} // namespace game

namespace client {

/// Whether the service has yet to answer. The reward is then given later.
bool IsHelpUnanswered(const std::string& requestId);

void RegisterHelpRewards(Features& features);

/// Helps a member. Returns the rewards; none if the service refuses or does not answer. Without an answer the request
/// is repeated, and the reward given later.
platform::DetachedTask<std::optional<std::vector<game::Grant>>> HelpMember(std::string requestId, std::int64_t owner,
                                                                           std::string gameData = {});
/// Claims the reward for a member's help, in the same way.
platform::DetachedTask<std::optional<std::vector<game::Grant>>> ClaimHelp(std::string requestId, std::int64_t helper);

} // namespace client
