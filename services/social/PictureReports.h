#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace game {

PlayerCommand CreateProfilePictureReportedCommand(std::int64_t playerId);
void AddPictureReportCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Reports another player's uploaded picture. The picture is then hidden from the current player. If a second player
/// reports it too, it is hidden from everybody.
platform::Task<void> ReportProfilePicture(std::int64_t playerId);

} // namespace client
