#pragma once

#include "state/Commands.h"

namespace game {

// `dateOffset` is the number of the period in which the word can be played, counted from 0. It is always 0 on boards
// with random words.

/// Starts a word. `easyIndex` is its index in the list of easy words; -1 for a word from another list.
PlayerCommand CreateWordlyStartBoardCommand(int boardEtid, std::string word, int dateOffset, int easyIndex = -1);
/// Adds a guess. The command does not check the guess, so the caller has to validate it first.
PlayerCommand CreateWordlySubmitWordCommand(int boardEtid, std::string guess, int dateOffset);
/// Deletes the word and the player's guesses, so that the board can get a new word.
PlayerCommand CreateWordlyRestartBoardCommand(int boardEtid, int dateOffset);
/// These commands record that the player enters, leaves or finishes a board. The time from entering it to leaving or
/// finishing it counts as play time.
PlayerCommand CreateWordlyBoardEnterCommand(int boardEtid, int dateOffset);
PlayerCommand CreateWordlyBoardExitCommand(int boardEtid, int dateOffset);
PlayerCommand CreateWordlyBoardFinishedCommand(int boardEtid, int dateOffset, bool correct);
/// Adds a finished word to the statistics. `numGuesses` is 0 if the player did not find the word.
PlayerCommand CreateWordlyLogBoardStatsCommand(int boardEtid, bool completed, int numGuesses, int playTimeSeconds);

PlayerCommand CreateWordlyPurchaseExtraGuessCommand(int boardEtid, int dateOffset, bool isFree);
PlayerCommand CreateWordlySetShownLetterCommand(int boardEtid, int dateOffset, int letterIndex, int guessIndex);
PlayerCommand CreateWordlySetPowerUpLetterStateCommand(int boardEtid, int dateOffset, std::string letter, int state);
PlayerCommand CreateWordlyKeepStreakCommand(bool accepted, int coinCost);

void AddWordlyCommands(CommandTable& commands);

} // namespace game
