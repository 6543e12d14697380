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

constexpr int TraySize = 5;

/// Returns the player with this id, or null.
const QuibbletGamePlayer* FindPlayer(const QuibbletGameState& state, std::int64_t player);
QuibbletGamePlayer* FindPlayer(QuibbletGameState& state, std::int64_t player);
/// Returns the first player whose id is not `player`, or null.
const QuibbletGamePlayer* FindOpponent(const QuibbletGameState& state, std::int64_t player);
QuibbletGamePlayer* FindOpponent(QuibbletGameState& state, std::int64_t player);

// --- The tray.

int CountHeldLetters(const QuibbletGamePlayer& player);
/// Returns the letters in the tray, in the order of their slots.
std::vector<std::string> TrayLetters(const QuibbletGamePlayer& player);
/// Adds empty slots until the tray has five slots.
void AddMissingSlots(QuibbletGamePlayer& player);
/// Returns the first empty slot of the tray; null if there is none.
QuibbletTraySlot* FirstEmptyTraySlot(QuibbletGamePlayer& player);
/// Removes the letters from the tray. The empty slots remain.
void ClearTray(QuibbletGamePlayer& player);
/// Puts a letter into the first empty slot of the tray, or into the slot at `position`. Returns false if the tray is
/// full, or if the slot at `position` already holds a letter.
bool AddLetter(QuibbletGamePlayer& player, std::string_view letter);
bool AddLetter(QuibbletGamePlayer& player, std::string_view letter, int position);

// --- The bag.

/// Removes one copy of a letter from the bag. Returns false if the bag does not hold that letter.
bool TakeLetter(QuibbletGameState& state, std::string_view letter);
void ReturnTrayToBag(QuibbletGameState& state, QuibbletGamePlayer& player);
/// Replaces the letters in a player's tray. Deals a letter even if the bag does not hold it, since tutorials rely on
/// these letters.
void DealTray(QuibbletGameState& state, QuibbletGamePlayer& player, std::span<const std::string> letters);

/// Counts the letters that a player can still draw: those in the bag and, if `allowsStealing`, those in the opponent's
/// tray.
int CountAvailableLetters(const QuibbletGameState& state, std::int64_t player, bool allowsStealing);

/// Returns the random seed for filling a tray. It depends only on the match and the turn, so a turn that is opened
/// twice gets the same letters.
std::int32_t GetFillTraySeed(std::string_view matchId, int turnCount);

struct TrayFill {
    std::int32_t seed = 0;
    /// Whether letters are drawn from the opponent's tray once the bag is empty.
    bool allowsStealing = false;
    /// Letters that are dealt only if the bag contains no others. Letters that the player already holds are avoided in
    /// the same way.
    std::span<const std::string> avoided = {};
};
/// Fills a player's tray. Returns the new letters in the order of their slots.
std::vector<std::string> FillTray(QuibbletGameState& state, std::int64_t player, const TrayFill& fill);

// --- Consistency checks.

/// Checks that no letter of the board is lost or duplicated. If one is, logs it and returns false. `computerMove`
/// describes the bot's last turn for the log.
bool CheckLetters(const QuibbletGameState& state, std::string_view computerMove = {});

struct LetterRepairs {
    bool opponentsTray = false;
    bool playersTray = false;
    bool removedFromBag = false;
    bool addedToBag = false;

    /// Returns a code for analytics that names the first repair in the order of these fields; 0 if nothing was
    /// repaired.
    int Code() const { return opponentsTray ? 1 : playersTray ? 2 : removedFromBag ? 3 : addedToBag ? 4 : 0; }
};
/// Removes letters that no cell needs, and puts missing ones into the bag. The state must have both players.
LetterRepairs ValidateAndFixLetters(QuibbletGameState& state, std::int64_t player);

} // namespace game
