#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "modes/StreakPrice.h"
#include "state/Grants.h"

namespace game {

class CommandTable;

// The month of stars: its days, four chests, and the streak of days. All of it goes by the device's calendar.

/// What the content says of solo puzzles; null when it says nothing.
const SoloModeComponent* SoloMode(const LivePlayer& player);
/// Null without a month of stars in the content.
const SoloMetaTuning* SoloMonthTuning(const LivePlayer& player);
bool IsSoloMetaEnabled(const LivePlayer& player);
bool IsSoloMetaStreakEnabled(const LivePlayer& player);

/// The day's local midnight; `DayNumberOf` leads back.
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
/// The stars of the local month that it is now; none before a board of it was begun.
int SoloStarsOfMonth(const LivePlayer& player, Time now);
/// Whether a claim would be taken: there are stars that no claim has seen.
bool HasUnseenSoloStars(const Player& player);

/// A board of that day begins: the meta counts its month from now on, and forgets older ones.
void OpenSoloMonth(SoloGameState& solo, int day);
/// After an evening on which the clock was ahead the streak goes on from before it: what was played then counts as the
/// days that followed.
void TakeStreakBack(Player& player, Time now);
/// A daily board was solved: best stars of its day, sum of the month, streak.
void CountForMonth(LivePlayer& player, const SoloBoard& board, Time now);

// --- The streak
bool IsSoloStreakShown(const LivePlayer& player, Time now);
bool HasSoloStreakLapsed(const Player& player, Time now);
bool WasBegunOn(const SoloBoard& board, int day);
/// Who begins before midnight plays for the day that ends, unless he has solved a board of it already.
bool CountsForDayBefore(const Player& player, const SoloBoard& board, Time now);
/// A lapsed streak that the player may still keep, as he has not refused; else 0. Screen, offer and command ask this.
int SoloStreakToKeep(const Player& player, Time now);
/// A streak that is lost by now, unless he finishes the board that he began before midnight.
bool WouldKeepStreak(const Player& player, const SoloBoard& board, Time now);
StreakPrice SoloKeepStreakPrice(const LivePlayer& player, int streak);

/// Gives the chests that were reached since the last claim.
PlayerCommand CreateSoloGameMetaStarsCommand(const Date& month);
/// Keeps the lapsed streak for that many coins, or lets it go.
PlayerCommand CreateSoloGameKeepStreakCommand(bool accepted, int coinCost);
void AddSoloMonthCommands(CommandTable& commands);

} // namespace game
