#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {
struct Features;
}

namespace game {

/// Both commands succeed without a reward if the service has not signed it.
PlayerCommand CreateRecordRequestClickedCommand(std::string requestId, std::string clickerPayload,
                                                std::int64_t owningPlayer, std::string signature);
PlayerCommand CreateRecordRequestClaimedCommand(std::string requestId, std::string receiverPayload,
                                                std::int64_t clickedPlayer, std::string signature);
/// `other` is the player who asked for help, or who helped the player.
bool HasReceivedHelpReward(const Player& player, const std::string& requestId, std::int64_t other);

} // namespace game

namespace client {

bool IsHelpUnanswered(const std::string& requestId);

void RegisterHelpRewards(Features& features);

/// Returns no value if the service refuses the help or does not answer.
platform::DetachedTask<std::optional<std::vector<game::Grant>>> SendHelp(std::string requestId, std::int64_t owner,
                                                                         std::string gameData = {});
/// Returns no value if the service refuses the claim or does not answer.
platform::DetachedTask<std::optional<std::vector<game::Grant>>> ClaimHelpReward(std::string requestId,
                                                                                std::int64_t helper);

} // namespace client
