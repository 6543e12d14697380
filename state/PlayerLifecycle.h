#pragma once

#include "state/LivePlayer.h"

namespace game {

/// Creates a new player for this account, installed at `now`.
Player CreatePlayer(Time now, std::int64_t userId);

/// Prepares a loaded or new record for this version. Runs once per LivePlayer, before any command.
void InitPlayer(LivePlayer& player);

/// Runs once per start of the game, after the player is loaded. Changes the record outside a command; the next save
/// includes it.
void BeginSession(LivePlayer& player, Time now);
/// Game time between the starts of the last session and of this one; zero if there was none. A restart of the game
/// begins a new session.
inline TimeSpan TimeSinceLastSession{};
/// The flag that holds the days of an absence of a week or more, until the player has claimed the reward for coming
/// back.
constexpr const char* LongAbsence = "long_absence_days";

int SecondsSinceInstall(const Player& player, Time now);
/// Returns whole days by the server's time, or by the device's clock until that is known.
int DaysSinceInstall(const Player& player);
/// Returns today's playing time. Uses the device's clock, like the stored start of the session.
TimeSpan PlaytimeToday(const Player& player, Time deviceTime = platform::UtcClock::now());

} // namespace game
