#pragma once

namespace client {

/// Reports the first start of each day to the attribution service, and every fifth such day with a second event.
void CountDailyLogin();
/// Counts once per player that an invited friend has installed the game.
void CountAttributedInstall();

} // namespace client
