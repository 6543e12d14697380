#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace game {

PlayerCommand CreateProfilePictureReportedCommand(std::int64_t playerId);
void AddPictureReportCommands(CommandTable& commands);

} // namespace game

namespace client {

/// From now on the player does not see the picture that this one has uploaded, and after a second report nobody does.
platform::Task<void> ReportProfilePicture(std::int64_t playerId);

} // namespace client
