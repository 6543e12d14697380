#pragma once

#include "state/Commands.h"

namespace game {

// A daily match on a board whose words belong to the day's theme.

const ThemedDailyPuzzleComponent& ThemedDailyTuning(const LivePlayer& player);
/// Returns the name of the theme for the player's local day.
const std::string& ThemeOfDay(const ThemedDailyPuzzleComponent& tuning, Time moment);
/// Returns when the next match becomes available if the player starts one now: on the next local day, at the hour that
/// the content sets.
Time NextThemedDailyMatch(const LivePlayer& player, Time now);
/// Returns the difficulty of the day's board: the themed variant of the `difficulty` that the player has chosen. If the
/// theme does not support this variant, returns the first supported difficulty in alphabetical order; empty if there is
/// none.
std::string ThemedDifficulty(const ThemedDailyPuzzleConfig& theme, const std::string& difficulty);
/// Returns the bot's difficulty. Each league has a list of difficulties, and each match uses the next one.
int ThemedBotDifficulty(const LivePlayer& player, const std::string& league);

/// Whether the last match has ended, but its result is not yet recorded and rewarded.
bool IsThemedMatchUnsettled(const LivePlayer& player);

PlayerCommand CreateBeginThemedDailyMatchCommand();
/// Settles the last match, and grants the rewards if the player has won it. Does nothing for a match that is already
/// settled.
PlayerCommand CreateFinishThemedDailyMatchCommand(bool didWin);
void AddThemedDailyCommands(CommandTable& commands);

} // namespace game
