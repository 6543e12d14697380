#pragma once

namespace client {

/// Reports the first start of each day to the attribution service. Reports an additional event on every fifth such day.
void ReportDailyLogin();
/// Reports once per player that the player has installed the game after a friend's invitation.
void ReportAttributedInstall();

} // namespace client
