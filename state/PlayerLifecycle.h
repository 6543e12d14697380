#pragma once

#include "state/LivePlayer.h"

namespace game {

/// A new player of this account, created at this game time.
Player CreatePlayer(Time now, std::int64_t userId);

/// Brings a parsed or created record in line with the running game; once per LivePlayer, before any command.
void InitPlayer(LivePlayer& player);

/// Once per start of the game, after the player is loaded. Changes the record outside any command: the next save takes
/// it along.
void BeginSession(LivePlayer& player, Time now);
/// Game time between the starts of the last session and of this one; zero for a new player. Stays over a restart.
inline TimeSpan TimeSinceLastSession{};
/// The flag that keeps how many days he was away, from a week on, until he has had what he gets for it.
constexpr const char* LongAbsence = "long_absence_days";

int SecondsSinceInstall(const Player& player, Time now);
/// Whole days by the game's clock, and by the device's own until the server has told the time.
int DaysSinceInstall(const Player& player);
/// By the device's clock, which also stamps the session's start.
TimeSpan PlaytimeToday(const Player& player, Time deviceTime = platform::UtcClock::now());

} // namespace game
