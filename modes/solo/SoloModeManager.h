#pragma once

#include "modes/solo/rules/SoloMonth.h"
#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

/// How the player pays for a day's board. Most boards are free.
enum class SoloPayment { Free, Coins, Video };

/// Decides which day's board can be played, and starts boards.
class SoloModeManager : public platform::Object {
public:
    // --- Boards and days
    static int Today();
    bool IsSoloModeUnlocked() const;
    static bool IsSoloMetaEnabled();
    static bool IsSoloMetaStreakEnabled();
    /// Whether the player can play a board for free: today's or an unfinished one.
    bool IsFreeDayPlayable() const { return GetPlayableFreeDayIndex() >= 0; }
    /// Returns the day whose board the player can play next for free; -1 if there is none. Normally, this is today. If
    /// today's board is complete, it is the latest earlier day of this month with an unfinished board. A board that the
    /// player began yesterday comes first in two cases: if it can still save the streak, or if it belongs to last
    /// month, whose boards are soon deleted.
    int GetPlayableFreeDayIndex() const;
    static const game::SoloBoard* GetGameStateForDay(int day);
    /// Returns the difficulty of the day's board. If the day has no board yet, returns the difficulty that the next new
    /// board will get.
    std::string GetDifficultyForDay(int day) const;
    static std::string LocalizeDifficulty(const std::string& difficulty);
    /// Returns the day as text in the player's language, e.g. "December 23".
    static std::string FormatDay(int day);

    // --- League points
    static std::string GetLeagueScoringAction(const std::string& difficulty, int numStars);
    /// Returns the league points for a board. By default they include the player's active booster.
    static int GetLeagueCupsForSolo(const std::string& difficulty, int numStars, bool withBooster = true);

    // --- Playing
    /// Opens the day's board, and creates one if necessary. Charges the price only after a board was created. Returns
    /// false if no board was opened. Does nothing if an earlier call is still in progress.
    platform::Task<bool> Begin(int day, bool offersPowerups, SoloPayment payment = SoloPayment::Free);
    /// Opens the board that is free to play. For a new board, offers power-ups first if the player has completed the
    /// tutorial of the solo puzzle.
    platform::Task<bool> BeginFreeDay();
    /// Whether the player reached chests in a past month but never claimed them.
    static bool HasChestsOfPastMonth();
    static platform::DetachedTask<std::vector<game::Grant>> ClaimChestRewards();
    /// Grants the chests that the player has reached, and shows their content. With `onlyOfPastMonths`, ignores the
    /// chests of the current month. Returns whether any rewards were granted.
    platform::Task<bool> ClaimChests(bool onlyOfPastMonths);
    /// Returns the price in coins of playing a past day or replaying a board.
    static int ReplayPrice();

    /// Schedules a notification of the new puzzle for each of the next six days. Does nothing if the player last played
    /// a puzzle six or more days ago.
    void ScheduleLocalNotifs(const ScheduleReminder& schedule) const;

private:
    platform::Task<bool> Play(int day, bool offersPowerups, SoloPayment payment);
    platform::Task<bool> PayAndStore(int day, std::optional<game::SoloBoard> board, std::string difficulty,
                                     SoloPayment payment);
    static platform::Task<void> RefreshEngagement();

    bool isBeginning = false;
};

/// Opens the screen for a board that already exists in the player's record.
platform::Task<void> BeginSoloGame(game::SoloBoardId board, bool offersPowerups,
                                   std::set<int> powerupsOfLastBoard = {});
/// Returns a new board of this difficulty. If none is available, shows an error and returns nullopt.
platform::Task<std::optional<game::SoloBoard>> CreateSoloLevel(std::string difficulty);

} // namespace client
