#pragma once

#include "app/Panic.h"
#include "ui/Features.h"

namespace client {

// Offline play: the game runs without the service, and saves only on the device. The next start that reaches the
// service uploads the player's progress.

/// Whether the player can play offline. This requires the player's save on this device. The only exception is a device
/// without a player: if the service rejects this copy of the game, a new player can play offline.
bool CanPlayOffline();
/// Called at each start of the game. Ends offline play, unless RestartOffline has restarted the game.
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
