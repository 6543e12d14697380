#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace game {

PlayerCommand CreateProfilePictureReportedCommand(std::int64_t playerId);
void AddPictureReportCommands(CommandTable& commands);

} // namespace game

namespace client {

/// If a second player reports the same picture, it is hidden from everybody.
platform::Task<void> ReportProfilePicture(std::int64_t playerId);

} // namespace client
