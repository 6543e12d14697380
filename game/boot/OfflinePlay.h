#pragma once

#include "app/Panic.h"
#include "ui/Features.h"

namespace client {

// Offline play. A player with a save on this device can continue if the service is unreachable or fails, or if a
// captive portal answers instead of the service. The last settings remain valid, and matches with other players pause.
// The next start that reaches the service uploads the changes. The player is stopped only if the service closes the
// game for all players, or no longer accepts the player's account.

/// Whether the player can play without the service, which normally requires a save on this device.
bool CanPlayOffline();
/// Ends offline play, unless RestartOffline has caused this start.
void ResetServiceConnection();
/// Switches to offline play until the next start.
void SwitchToOffline();
/// Whether the game can start offline after a failed start. False without a save, and for errors that the player must
/// know about, such as a full disk.
bool CanStartOfflineAfter(const PanicReport& failure);
/// Restarts the game offline after a failed start. Returns false if that is not possible.
bool RestartOffline(const PanicReport& failure);

void RegisterOfflinePlay(Features& features);

} // namespace client
