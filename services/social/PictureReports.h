#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace game {

PlayerCommand CreateProfilePictureReportedCommand(std::int64_t playerId);
void AddPictureReportCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Reports a player's picture to the service, and hides it from the current player. After reports by two players, it is
/// hidden from all other players.
platform::Task<void> ReportProfilePicture(std::int64_t playerId);

} // namespace client
