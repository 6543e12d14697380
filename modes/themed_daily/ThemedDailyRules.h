#pragma once

#include "state/Commands.h"

namespace game {

// One duel a day on a board of the day's theme.

const ThemedDailyPuzzleComponent& ThemedDailyTuning(const LivePlayer& player);
/// The name of the theme that belongs to a day by the player's calendar. It changes at midnight.
const std::string& ThemeOfDay(const ThemedDailyPuzzleComponent& tuning, Time moment);
/// When the day after that moment begins for the player, from which on he may play again.
Time NextThemedDailyMatch(const LivePlayer& player, Time now);
/// The size of the day's board: the player's own if there are such boards, else the first that there is.
std::string ThemedDifficulty(const ThemedDailyPuzzleConfig& theme, const std::string& difficulty);
/// In the league's order, which goes on with each match.
int ThemedBotDifficulty(const LivePlayer& player, const std::string& league);

/// Whether the last match has ended and nobody has settled it yet.
bool IsThemedMatchOpen(const LivePlayer& player);

PlayerCommand CreateBeginThemedDailyMatchCommand();
/// Pays a won match, once.
PlayerCommand CreateFinishThemedDailyMatchCommand(bool didWin);
void AddThemedDailyCommands(CommandTable& commands);

} // namespace game
