#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {
struct Features;
}

namespace game {

/// Create commands that grant the reward for helping another member, or for help that the player has received. If the
/// service has not signed the reward, the command succeeds but grants nothing.
PlayerCommand CreateRecordRequestClickedCommand(std::string requestId, std::string clickerPayload,
                                                std::int64_t owningPlayer, std::string signature);
PlayerCommand CreateRecordRequestClaimedCommand(std::string requestId, std::string receiverPayload,
                                                std::int64_t clickedPlayer, std::string signature);
/// Whether the player has already received the reward for this help request. `other` is the player who asked for help
/// or, if the current player asked, the player who helped.
bool HasReceivedHelpReward(const Player& player, const std::string& requestId, std::int64_t other);
/// Whether the player has claimed the reward for their own help request. Does not depend on the helper's id, which
/// changes if a guest who has helped signs in to an account.
bool HasClaimedHelpReward(const Player& player, const std::string& requestId);

} // namespace game

namespace client {

bool IsHelpUnanswered(const std::string& requestId);

void RegisterHelpRewards(Features& features);

/// Helps with another member's request, and returns the reward. Returns none if the service refuses the help or does
/// not answer.
platform::DetachedTask<std::optional<std::vector<game::Grant>>> SendHelp(std::string requestId, std::int64_t owner,
                                                                         std::string gameData = {});
/// Claims the reward that the player gets because `helper` has answered the player's help request. Returns no value if
/// the service refuses the claim or does not answer.
platform::DetachedTask<std::optional<std::vector<game::Grant>>> ClaimHelpReward(std::string requestId,
                                                                                std::int64_t helper);

} // namespace client
