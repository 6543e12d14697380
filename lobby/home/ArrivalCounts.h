#pragma once

namespace client {

/// Attribution hears of each day on which the player comes, and of each fifth.
void CountDailyLogin();
/// Somebody whom he has invited plays now; counted once in his life.
void CountAttributedInstall();

} // namespace client
