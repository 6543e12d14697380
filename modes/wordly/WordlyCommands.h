#pragma once

#include "state/Commands.h"

namespace game {

// Commands for a word on a board. `key` is the number of the word's period, or 0 on a board with random words.

/// `easyIndex` is the word's index in the easy list, -1 for other words.
PlayerCommand CreateWordlyStartBoardCommand(int boardEtid, std::string word, int key, int easyIndex = -1);
/// Stores a guess that has already been validated.
PlayerCommand CreateWordlySubmitWordCommand(int boardEtid, std::string guess, int key);
/// Deletes the word, so that another can be picked.
PlayerCommand CreateWordlyRestartBoardCommand(int boardEtid, int key);
/// Play time counts from entering the board until leaving it or finishing the word.
PlayerCommand CreateWordlyBoardEnterCommand(int boardEtid, int key);
PlayerCommand CreateWordlyBoardExitCommand(int boardEtid, int key);
PlayerCommand CreateWordlyBoardFinishedCommand(int boardEtid, int key, bool correct);
/// Adds a finished word to the statistics. `numGuesses` is 0 for a lost word.
PlayerCommand CreateWordlyLogBoardStatsCommand(int boardEtid, bool completed, int numGuesses, int playTimeSeconds);

PlayerCommand CreateWordlyPurchaseExtraGuessCommand(int boardEtid, int key, bool isFree);
PlayerCommand CreateWordlySetShownLetterCommand(int boardEtid, int key, int letterIndex, int guessIndex);
PlayerCommand CreateWordlySetPowerUpLetterStateCommand(int boardEtid, int key, std::string letter, int state);
PlayerCommand CreateWordlyKeepStreakCommand(bool accepted, int coinCost);

void AddWordlyCommands(CommandTable& commands);

} // namespace game
