#pragma once

#include "modes/StreakPrice.h"
#include "state/LivePlayer.h"
#include "ui/keyboard/LetterState.h"

namespace game {

// Rules for guesses, prices and the state of a board. Words are in lower case.

/// Returns the colours of a guess. Each letter of the word colours one letter of the guess: exact matches first, then
/// others from the left.
WordlyLetterStates GetLetterStates(std::string_view guess, std::string_view word);
/// Whether the guess reuses the letters found by the last one, in place where that is known. Hard boards require it.
bool ReusesLetters(std::string_view previous, std::string_view guess, std::string_view word);

/// Returns the player's progress with a word of a board; null if the word was never begun.
const WordlyBoardWordState* FindWordlyWord(const Player& player, int boardEtid, int key);
int WordlyGuessesLeft(const WordlyGameBoardComponent& board, const WordlyBoardWordState* word);
/// Whether the last guess found the word. A lost word is finished, but not found.
bool IsWordlyWordFound(const WordlyBoardWordState& word);

/// The period of a word, numbered from the board's first word. `WordlyPeriodAt` returns nullopt before that.
struct WordlyPeriod {
    int number = 0;
    Time start, end;
};
std::optional<WordlyPeriod> WordlyPeriodAt(const WordlyTimeLimitedBoard& board, Time now);

// --- Settings for the player
const WordlyFeatureComponent* WordlyFeature(const LivePlayer& player);
/// Returns null if no variant fits the player.
const WordlyVariantTuning* WordlyVariant(const LivePlayer& player, Time now);
bool IsWordlyStreakEnabled(const LivePlayer& player, Time now);
int WordlyPointsForGuesses(const LivePlayer& player, int guesses);
/// Returns the points for a finished word; 0 for a lost one.
int WordlyPointsForWord(const LivePlayer& player, const WordlyBoardWordState& word);

// --- Prices in coins
int WordlyExtraGuessCost(const LivePlayer& player, int boardEtid, int key, Time now);

StreakPrice WordlyKeepStreakPrice(const LivePlayer& player, int streak);
/// Returns the lost streak that can still be restored; 0 for none.
int WordlyStreakToKeep(const Player& player);

} // namespace game
