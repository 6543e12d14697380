#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "modes/StreakPrice.h"
#include "state/Grants.h"

namespace game {

class CommandTable;

// The monthly calendar of stars, with four chests and a streak of days. All dates are local.

/// Returns the content's settings for solo puzzles, or null.
const SoloModeComponent* SoloMode(const LivePlayer& player);
/// Returns the settings of the monthly calendar, or null.
const SoloMetaTuning* SoloMonthTuning(const LivePlayer& player);
bool IsSoloMetaEnabled(const LivePlayer& player);
bool IsSoloMetaStreakEnabled(const LivePlayer& player);

/// Returns the day's local midnight; the inverse of `DayNumberOf`.
Time DateOfSoloDay(int day);
int DaysInMonth(int year, int month);
bool AreSameMonth(const Date& one, const Date& other);

/// One of the four chests of a month.
struct SoloChest {
    int starsNeeded = 0;
    const GrantList* rewards = nullptr;
    bool isClaimed = false;

    bool IsReached(int stars) const { return stars >= starsNeeded; }
};
std::array<SoloChest, 4> SoloChests(const LivePlayer& player, const Date& month);
/// Returns the stars of the current local month; 0 before its first board is begun.
int SoloStarsOfMonth(const LivePlayer& player, Time now);
/// Whether stars were earned since the last claim. A claim without new stars fails.
bool HasUnseenSoloStars(const Player& player);

/// Opens the month of `day` when one of its boards begins, and deletes older months.
void OpenSoloMonth(SoloGameState& solo, int day);
/// Restores the streak from before the device's clock was ahead. Days played in between postpone its expiry.
void RestoreStreak(Player& player, Time now);
/// Counts a solved daily board: for the day's best stars, the month's total and the streak.
void CountForMonth(LivePlayer& player, const SoloBoard& board, Time now);

// --- The streak
bool IsSoloStreakShown(const LivePlayer& player, Time now);
bool HasSoloStreakLapsed(const Player& player, Time now);
bool WasBegunOn(const SoloBoard& board, int day);
/// Whether the board counts for the previous day. It does if it was begun before midnight and that day has no solved
/// board yet.
bool CountsForDayBefore(const Player& player, const SoloBoard& board, Time now);
/// Returns a lapsed streak that the player can still keep; 0 if there is none, or the player has declined.
int SoloStreakToKeep(const Player& player, Time now);
/// Whether the streak has lapsed, but completing this board, begun before midnight, still saves it.
bool WouldKeepStreak(const Player& player, const SoloBoard& board, Time now);
StreakPrice SoloKeepStreakPrice(const LivePlayer& player, int streak);

/// Grants the chests reached since the last claim.
PlayerCommand CreateSoloGameMetaStarsCommand(const Date& month);
/// Keeps the lapsed streak for `coinCost` coins, or gives it up if `accepted` is false.
PlayerCommand CreateSoloGameKeepStreakCommand(bool accepted, int coinCost);
void AddSoloMonthCommands(CommandTable& commands);

} // namespace game
