#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace game {

/// The player was promised coins for letting the game follow him into other apps.
PlayerCommand CreateSetPendingAttRewardCommand();
/// Pays them, once in his life.
PlayerCommand CreateClaimIDFARewardCommand();
PlayerCommand CreateMarkAdIdRecordedCommand();
void AddTrackingCommands(CommandTable& commands);

} // namespace game

namespace client {

struct Features;

/// Asks whether ads may be chosen by what he does elsewhere: first the game, then the device. Only where devices ask
/// that at all.
platform::Task<bool> DoAttPrompt(std::string context);
/// Leads who has declined to the device's settings.
platform::Task<bool> DisplayAttReminder();

void RegisterTrackingPrompts(Features& features);

} // namespace client
