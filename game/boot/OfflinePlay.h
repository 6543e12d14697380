#pragma once

#include "app/Panic.h"
#include "ui/Features.h"

namespace client {

// Offline play. If the service cannot be reached or fails, or a captive portal answers in its place, players with a
// saved game on this device can continue. The last settings stay valid, matches with other players pause, and changes
// are uploaded at the next start that reaches the service. Only answers that close the game for everybody, or end the
// account, stop the player.

/// Whether this device has the game of its player. Also true for new players if the service rejects this copy of the
/// game: they start offline, and get an account once they have a new copy.
bool CanPlayOffline();
/// Called at each start: tries to reach the service again. If the player can play offline, all steps of the start share
/// one short timeout.
void ResetServiceConnection();
/// Switches to offline play until the next start.
void SwitchToOffline();
/// Whether a player with a saved game may go home after a start has failed. False for errors that the player has to
/// know of, such as a full disk.
bool CanStartOfflineAfter(const PanicReport& failure);
/// Restarts the game offline after a failed start. Returns whether it did.
bool RestartOffline(const PanicReport& failure);

void RegisterOfflinePlay(Features& features);

} // namespace client
