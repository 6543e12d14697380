#pragma once

#include "state/LivePlayer.h"

namespace game {

/// Creates a new player for the account `userId`. `now` becomes the date of installation.
Player CreatePlayer(Time now, std::int64_t userId);

/// Adapts a new or loaded record to this version of the game. Runs once per LivePlayer, before any command.
void InitPlayer(LivePlayer& player);

/// Call this once at each start of the game, after the player is loaded.
void BeginSession(LivePlayer& player, Time now);
/// The time from the start of the previous session to the start of this one; zero in the first session. Each restart of
/// the game begins a new session.
inline TimeSpan TimeSinceLastSession{};
/// Name of a flag that stores how many days the player was away, if it was a week or more. It is kept until the player
/// has claimed the reward for returning.
constexpr const char* longAbsenceFlag = "long_absence_days";

int SecondsSinceInstall(const Player& player, Time now);
int DaysSinceInstall(const Player& player);
/// `deviceTime` must be the time of the device's clock, not the server's.
TimeSpan PlaytimeToday(const Player& player, Time deviceTime = platform::UtcClock::now());

} // namespace game
