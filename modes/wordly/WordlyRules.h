#pragma once

#include "modes/StreakPrice.h"
#include "state/LivePlayer.h"
#include "ui/keyboard/LetterState.h"

namespace game {

// How a guess is judged, what helps cost, and what is remembered of a board. Words are in lower case.

/// The colours of a guess that is no longer than the word. Each letter of the word colours one of the guess: those in
/// their place first, then the others from the left.
WordlyLetterStates GetLetterStates(std::string_view guess, std::string_view word);
/// The rule of hard boards: what the last guess has shown must be used again, in its place where that is known.
bool ReusesLetters(std::string_view previous, std::string_view guess, std::string_view word);

/// A word of a board: today's, for instance. Null when it was never begun.
const WordlyBoardWordState* FindWordlyWord(const Player& player, int boardEtid, int key);
int WordlyGuessesLeft(const WordlyGameBoardComponent& board, const WordlyBoardWordState* word);
/// Whether the last guess found it. Finished is another thing: a lost word is finished too.
bool IsWordlyWordFound(const WordlyBoardWordState& word);

/// When a word was or will be up: numbers count from the board's first word. None before that.
struct WordlyPeriod {
    int number = 0;
    Time start, end;
};
std::optional<WordlyPeriod> WordlyPeriodAt(const WordlyTimeLimitedBoard& board, Time now);

// --- What the content says for this player
const WordlyFeatureComponent* WordlyFeature(const LivePlayer& player);
/// Null when none is meant for him.
const WordlyVariantTuning* WordlyVariant(const LivePlayer& player, Time now);
bool IsWordlyStreakEnabled(const LivePlayer& player, Time now);
int WordlyPointsForGuesses(const LivePlayer& player, int guesses);
/// What a finished word has brought; a lost one nothing.
int WordlyPointsForWord(const LivePlayer& player, const WordlyBoardWordState& word);

// --- Prices in coins
int WordlyExtraGuessCost(const LivePlayer& player, int boardEtid, int key, Time now);

StreakPrice WordlyKeepStreakPrice(const LivePlayer& player, int streak);
/// The streak that was lost and can still be brought back; 0 for none.
int WordlyStreakToKeep(const Player& player);

} // namespace game
