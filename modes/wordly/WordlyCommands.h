#pragma once

#include "state/Commands.h"

namespace game {

// What happens to a word of a board. `key` is the number of its period, or 0 on a board that draws at random.

/// `easyIndex` is the line of the easy list that the word stands in; -1 for words from elsewhere.
PlayerCommand CreateWordlyStartBoardCommand(int boardEtid, std::string word, int key, int easyIndex = -1);
/// A guess that was judged and may be made.
PlayerCommand CreateWordlySubmitWordCommand(int boardEtid, std::string guess, int key);
/// Forgets the word, so that another can be drawn.
PlayerCommand CreateWordlyRestartBoardCommand(int boardEtid, int key);
/// Time counts from an entry to an exit or to the end of the word.
PlayerCommand CreateWordlyBoardEnterCommand(int boardEtid, int key);
PlayerCommand CreateWordlyBoardExitCommand(int boardEtid, int key);
PlayerCommand CreateWordlyBoardFinishedCommand(int boardEtid, int key, bool correct);
/// Statistics of a finished word; no guesses for a lost one.
PlayerCommand CreateWordlyLogBoardStatsCommand(int boardEtid, bool completed, int numGuesses, int playTimeSeconds);

PlayerCommand CreateWordlyPurchaseExtraGuessCommand(int boardEtid, int key, bool isFree);
PlayerCommand CreateWordlySetShownLetterCommand(int boardEtid, int key, int letterIndex, int guessIndex);
PlayerCommand CreateWordlySetPowerUpLetterStateCommand(int boardEtid, int key, std::string letter, int state);
PlayerCommand CreateWordlyKeepStreakCommand(bool accepted, int coinCost);

void AddWordlyCommands(CommandTable& commands);

} // namespace game
