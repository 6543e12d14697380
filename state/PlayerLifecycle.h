#pragma once

#include "state/LivePlayer.h"

namespace game {

/// Creates a new player with the id `userId`. `now` becomes the date of installation.
Player CreatePlayer(Time now, std::int64_t userId);

/// Prepares a new or loaded record for use, and removes old entries from it. Runs once per LivePlayer, before any
/// command.
void InitPlayer(LivePlayer& player);

/// Counts a new session, and records how long the player was away. Call this once at each start of the game, after the
/// player is loaded.
void BeginSession(LivePlayer& player, Time now);
/// The time from the start of the previous session to the start of this one; zero in the first session. Each restart of
/// the game begins a new session.
inline TimeSpan TimeSinceLastSession{};
/// Name of the flag that stores how many days a returning player was away. It is set after a week or more. It is reset
/// when the player claims the reward for returning, or if the player is not entitled to one.
constexpr const char* longAbsenceFlag = "long_absence_days";

int SecondsSinceInstall(const Player& player, Time now);
int DaysSinceInstall(const Player& player);
/// Returns how long the player has played today. `deviceTime` must come from the device's clock, not from the server.
TimeSpan PlaytimeToday(const Player& player, Time deviceTime = platform::UtcClock::now());

} // namespace game
