#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace game {

class QuibbletGamePlayer;
class QuibbletGameState;
class QuibbletTraySlot;

/// Each letter of a board is in the bag, in one of the two trays or in its cell; none is ever lost or duplicated. A
/// tray is filled when its player's turn begins. Until then it holds the letters that were left.
constexpr int TraySize = 5;

/// Returns the player with this id, or null.
const QuibbletGamePlayer* FindPlayer(const QuibbletGameState& state, std::int64_t player);
QuibbletGamePlayer* FindPlayer(QuibbletGameState& state, std::int64_t player);
/// Returns the first player with another id, or null.
const QuibbletGamePlayer* FindOpponent(const QuibbletGameState& state, std::int64_t player);
QuibbletGamePlayer* FindOpponent(QuibbletGameState& state, std::int64_t player);

// --- The tray.

int CountHeldLetters(const QuibbletGamePlayer& player);
/// Returns the letters in the order of their slots, without the empty ones.
std::vector<std::string> TrayLetters(const QuibbletGamePlayer& player);
/// Adds empty slots until there are five.
void CompleteTray(QuibbletGamePlayer& player);
/// Returns null if the tray is full.
QuibbletTraySlot* FirstEmptyTraySlot(QuibbletGamePlayer& player);
/// Empties the slots but keeps them.
void ClearTray(QuibbletGamePlayer& player);
/// Puts a letter into the first empty slot, or into the one at `position`. Logs an error and returns false if there is
/// no room.
bool AddLetter(QuibbletGamePlayer& player, std::string_view letter);
bool AddLetter(QuibbletGamePlayer& player, std::string_view letter, int position);

// --- The bag.

/// Takes one copy of a letter out of the bag; false when there is none.
bool TakeLetter(QuibbletGameState& state, std::string_view letter);
void ReturnTrayToBag(QuibbletGameState& state, QuibbletGamePlayer& player);
/// Replaces a player's letters with these. Deals a letter even if the bag lacks it, since tutorials rely on it.
void DealTray(QuibbletGameState& state, QuibbletGamePlayer& player, std::span<const std::string> letters);

/// Counts the letters that a player could still draw: the bag and, with `stealing`, the opponent's tray.
int CountAvailableLetters(const QuibbletGameState& state, std::int64_t player, bool stealing);

/// Returns the seed for a turn of a match. It is the same on every device, so that a turn opened twice draws the same
/// letters.
std::int32_t GetFillTraySeed(std::string_view matchId, int turnCount);

struct TrayFill {
    std::int32_t seed = 0;
    /// Once the bag is empty, letters come from the opponent's tray.
    bool stealing = false;
    /// Letters to deal only if there are no others. The same goes for letters that the player already holds.
    std::span<const std::string> avoided = {};
};
/// Fills a player's tray. Returns the new letters in the order of their slots.
std::vector<std::string> FillTray(QuibbletGameState& state, std::int64_t player, const TrayFill& fill);

// --- Consistency checks.

/// Whether no letter of the board is lost or duplicated. Logs the first that is, and the computer's move if given.
bool CheckLetters(const QuibbletGameState& state, std::string_view computerMove = {});

struct LetterRepairs {
    bool opponentsTray = false;
    bool playersTray = false;
    bool removedFromBag = false;
    bool addedToBag = false;

    /// Returns the analytics code of the first repair; 0 if there was none.
    int Code() const { return opponentsTray ? 1 : playersTray ? 2 : removedFromBag ? 3 : addedToBag ? 4 : 0; }
};
/// Removes letters that no cell needs, and puts missing ones into the bag. The state must have both players.
LetterRepairs ValidateAndFixLetters(QuibbletGameState& state, std::int64_t player);

} // namespace game
