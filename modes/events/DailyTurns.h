#pragma once

#include "state/Commands.h"

namespace game {

// Each turn counts for a bonus that is paid in steps. Its state is made anew each day; without one nothing counts.

constexpr const char* DailyTurnsPlayed = "turns";

struct DailyTurns {
    int Played = 0, Needed = 0; // for the next step
};
/// None while there is no such bonus, and when all of its steps are reached before the latest turn.
std::optional<DailyTurns> GetDailyTurns(const LivePlayer& player);

PlayerCommand CreateIncrementDailyBonusProgressCommand(int dailyBonusEtid, std::string progressKey);
void AddDailyTurnsCommands(CommandTable& commands);

} // namespace game
