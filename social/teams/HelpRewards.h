#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {
struct Features;
}

namespace game {

/// The reward for having helped a member of the team, and that for having been helped by one. Each is given once, and
/// only with the service's signature; anything else succeeds and gives nothing.
PlayerCommand CreateRecordRequestClickedCommand(std::string requestId, std::string clickerPayload,
                                                std::int64_t owningPlayer, std::string signature);
PlayerCommand CreateRecordRequestClaimedCommand(std::string requestId, std::string receiverPayload,
                                                std::int64_t clickedPlayer, std::string signature);
/// Whether the player has had it: `other` is who asked for help, or who has helped with his own request.
bool HasHadHelpReward(const Player& player, const std::string& requestId, std::int64_t other);

} // namespace game

namespace client {

/// The service has not answered yet: what it gives comes later.
bool IsHelpUnanswered(const std::string& requestId);

void RegisterHelpRewards(Features& features);

/// Helps a member. What the player got for it; none when the service refused or does not answer. Then the letter waits,
/// and the reward comes by itself.
platform::Errand<std::optional<std::vector<game::Grant>>> HelpMember(std::string requestId, std::int64_t owner,
                                                                     std::string gameData = {});
/// Takes what a member's help has brought the player, in the same way.
platform::Errand<std::optional<std::vector<game::Grant>>> ClaimHelp(std::string requestId, std::int64_t helper);

} // namespace client
