#pragma once

#include "state/Commands.h"

namespace game {

// One match a day on a board with the day's theme.

const ThemedDailyPuzzleComponent& ThemedDailyTuning(const LivePlayer& player);
/// Returns the name of the theme for the player's local day.
const std::string& ThemeOfDay(const ThemedDailyPuzzleComponent& tuning, Time moment);
/// Returns when the next match unlocks, at a set hour of the next local day.
Time NextThemedDailyMatch(const LivePlayer& player, Time now);
/// Returns the difficulty of the day's board: the player's own if the theme supports it, else the first supported one.
std::string ThemedDifficulty(const ThemedDailyPuzzleConfig& theme, const std::string& difficulty);
/// Returns the bot's difficulty, which cycles through the league's list with each match.
int ThemedBotDifficulty(const LivePlayer& player, const std::string& league);

/// Whether the last match has ended but is not yet settled.
bool IsThemedMatchUnsettled(const LivePlayer& player);

PlayerCommand CreateBeginThemedDailyMatchCommand();
/// Settles the match, and pays a win once.
PlayerCommand CreateFinishThemedDailyMatchCommand(bool didWin);
void AddThemedDailyCommands(CommandTable& commands);

} // namespace game
