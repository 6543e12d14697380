#pragma once

#include "modes/StreakPrice.h"
#include "state/LivePlayer.h"
#include "ui/keyboard/LetterState.h"

namespace game {

// Rules for guesses, points, prices and streaks. All words are in lower case.

/// Returns the state of each letter in the guess. Each letter of the word matches at most one letter of the guess.
/// Letters at the correct position are matched first, then the others from left to right.
WordlyLetterStates GetLetterStates(std::string_view guess, std::string_view word);
/// Whether the guess contains all letters that the previous guess has found, with correctly placed ones at the same
/// position. Hard boards require this.
bool ReusesLetters(std::string_view previous, std::string_view guess, std::string_view word);

/// Returns the player's progress with a word of a board; null if the word was never begun.
const WordlyBoardWordState* FindWordlyWord(const Player& player, int boardEtid, int dateOffset);
int WordlyGuessesLeft(const WordlyGameBoardComponent& board, const WordlyBoardWordState* word);
/// Whether the player's last guess is correct.
bool IsWordlyWordFound(const WordlyBoardWordState& word);

/// The period in which a word can be played. Periods are numbered from 0, beginning with the board's start date.
/// `WordlyPeriodAt` returns nullopt before that date.
struct WordlyPeriod {
    int number = 0;
    Time start, end;
};
std::optional<WordlyPeriod> WordlyPeriodAt(const WordlyTimeLimitedBoard& board, Time now);

// --- Settings for the player
const WordlyFeatureComponent* WordlyFeature(const LivePlayer& player);
/// Returns the first variant of the settings whose requirements the player meets; null if there is none.
const WordlyVariantTuning* WordlyVariant(const LivePlayer& player, Time now);
bool IsWordlyStreakEnabled(const LivePlayer& player, Time now);
int WordlyPointsForGuesses(const LivePlayer& player, int guesses);
/// Returns the points for a finished word; 0 if the player did not find it.
int WordlyPointsForWord(const LivePlayer& player, const WordlyBoardWordState& word);

// --- Prices in coins
int WordlyExtraGuessCost(const LivePlayer& player, int boardEtid, int dateOffset, Time now);

StreakPrice WordlyKeepStreakPrice(const LivePlayer& player, int streak);
/// Returns the length of the lost streak that the player can still restore; 0 if there is none.
int WordlyStreakToKeep(const Player& player);

} // namespace game
