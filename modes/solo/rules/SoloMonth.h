#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "modes/StreakPrice.h"
#include "state/Grants.h"

namespace game {

class CommandTable;

// The monthly calendar of solo puzzles: the stars earned on each day, four chests, and a streak of days. All dates are
// in local time.

/// Returns the content's settings for solo puzzles; null if there are none.
const SoloModeComponent* SoloMode(const LivePlayer& player);
/// Returns the content's settings for the monthly calendar; null if there are none.
const SoloMetaTuning* SoloMonthTuning(const LivePlayer& player);
bool IsSoloMetaEnabled(const LivePlayer& player);
bool IsSoloMetaStreakEnabled(const LivePlayer& player);

/// Returns the local midnight at which the day with this number begins. This is the inverse of `DayNumberOf`.
Time DateOfSoloDay(int day);
int DaysInMonth(int year, int month);
bool AreSameMonth(const Date& one, const Date& other);

/// One of the four chests of a month. The player can claim it after earning `starsNeeded` stars in that month.
struct SoloChest {
    int starsNeeded = 0;
    const GrantList* rewards = nullptr;
    bool isClaimed = false;

    bool IsReached(int stars) const { return stars >= starsNeeded; }
};
std::array<SoloChest, 4> SoloChests(const LivePlayer& player, const Date& month);
/// Returns the number of stars earned in the current local month.
int SoloStarsOfMonth(const LivePlayer& player, Time now);
/// Whether the player has earned stars since the last claim of chests.
bool HasUnseenSoloStars(const Player& player);

/// Makes the month of `day` the current one, and deletes the data of older months. Called when a board begins. Does
/// nothing if `day` is the last day of the previous month, since a player who travels west can have that day twice.
void OpenSoloMonth(SoloGameState& solo, int day);
/// Restores a streak that was lost only because the device's clock was ahead.
void RestoreStreak(Player& player, Time now);
/// Called when the player has solved a daily board. Updates the best result of the day, the month's stars and the
/// streak.
void CountForMonth(LivePlayer& player, const SoloBoard& board, Time now);

// --- The streak
bool IsSoloStreakShown(const LivePlayer& player, Time now);
bool HasSoloStreakLapsed(const Player& player, Time now);
bool WasBegunOn(const SoloBoard& board, int day);
/// Whether solving this board now counts for yesterday in the streak. This requires that the board was begun yesterday,
/// and that the streak does not include yesterday yet.
bool CountsForDayBefore(const Player& player, const SoloBoard& board, Time now);
/// Returns the length of a lapsed streak that the player can still pay to keep; 0 if there is none.
int SoloStreakToKeep(const Player& player, Time now);
/// Whether completing this board continues the streak, so that the player does not have to pay to keep it. This is
/// possible for a board that was begun before midnight.
bool WouldKeepStreak(const Player& player, const SoloBoard& board, Time now);
StreakPrice SoloKeepStreakPrice(const LivePlayer& player, int streak);

/// Grants the chests that the player has reached since the last claim.
PlayerCommand CreateSoloGameMetaStarsCommand(const Date& month);
/// Creates the player's answer to the offer to keep a lapsed streak. If `accepted` is true, the command charges
/// `coinCost` and restores the streak. Otherwise the streak is lost.
PlayerCommand CreateSoloGameKeepStreakCommand(bool accepted, int coinCost);
void AddSoloMonthCommands(CommandTable& commands);

} // namespace game
