#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace game {

PlayerCommand CreateProfilePictureReportedCommand(std::int64_t playerId);
void AddPictureReportCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Hides the uploaded picture of this player from the reporting player; a second report hides it from everybody.
platform::Task<void> ReportProfilePicture(std::int64_t playerId);

} // namespace client
