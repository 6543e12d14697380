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

/// The letters of a board are in the bag, in the two trays or in their cells, and none is ever lost or doubled. A tray
/// is filled when its player's turn begins; until then it holds what he had left.
constexpr int TraySize = 5;

/// The player with this id, or null.
const QuibbletGamePlayer* FindPlayer(const QuibbletGameState& state, std::int64_t player);
QuibbletGamePlayer* FindPlayer(QuibbletGameState& state, std::int64_t player);
/// The first player with another id, or null.
const QuibbletGamePlayer* FindOpponent(const QuibbletGameState& state, std::int64_t player);
QuibbletGamePlayer* FindOpponent(QuibbletGameState& state, std::int64_t player);

// --- The tray.

int HeldLetters(const QuibbletGamePlayer& player);
/// The letters in the order of their slots, without the empty ones.
std::vector<std::string> TrayLetters(const QuibbletGamePlayer& player);
/// Adds empty slots until there are five.
void CompleteTray(QuibbletGamePlayer& player);
/// Null when the tray is full.
QuibbletTraySlot* FirstEmptyTraySlot(QuibbletGamePlayer& player);
/// The slots stay.
void ClearTray(QuibbletGamePlayer& player);
/// Into the first empty slot, or into the one at a position. False, and logged, when there is no room.
bool AddLetter(QuibbletGamePlayer& player, std::string_view letter);
bool AddLetter(QuibbletGamePlayer& player, std::string_view letter, int position);

// --- The bag.

/// Takes one copy of a letter out of the bag; false when there is none.
bool TakeLetter(QuibbletGameState& state, std::string_view letter);
void ReturnTrayToBag(QuibbletGameState& state, QuibbletGamePlayer& player);
/// Gives a player these letters in place of his own. One that the bag lacks is dealt all the same: a tutorial counts on
/// it.
void DealTray(QuibbletGameState& state, QuibbletGamePlayer& player, std::span<const std::string> letters);

/// What a player could still draw: the bag and, where stealing is allowed, the opponent's letters.
int CountAvailableLetters(const QuibbletGameState& state, std::int64_t player, bool stealing);

/// One seed for each turn of a match, on every device, so that a turn opened twice draws the same letters.
std::int32_t GetFillTraySeed(std::string_view matchId, int turnCount);

struct TrayFill {
    std::int32_t seed = 0;
    /// Once the bag is empty, letters come from the opponent's tray.
    bool stealing = false;
    /// Letters to deal only when there is nothing else, as are those that the player already holds.
    std::span<const std::string> avoided = {};
};
/// Fills a player's tray and gives the new letters in the order in which they lie there.
std::vector<std::string> FillTray(QuibbletGameState& state, std::int64_t player, const TrayFill& fill);

// --- Keeping the count.

/// True when each letter of the board is somewhere. Logs the first that is not, and the computer's move, if given.
bool CheckLetters(const QuibbletGameState& state, std::string_view computerMove = {});

struct LetterRepairs {
    bool opponentsTray = false;
    bool playersTray = false;
    bool removedFromBag = false;
    bool addedToBag = false;

    /// What analytics know the first repair by; 0 when nothing was wrong.
    int Code() const { return opponentsTray ? 1 : playersTray ? 2 : removedFromBag ? 3 : addedToBag ? 4 : 0; }
};
/// Removes letters that no cell waits for and puts missing ones into the bag. Both players must be there.
LetterRepairs ValidateAndFixLetters(QuibbletGameState& state, std::int64_t player);

} // namespace game
