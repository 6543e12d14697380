#pragma once

#include "modes/solo/rules/SoloMonth.h"
#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

/// How a day's board is paid for; most are free.
enum class SoloEntry { Free, Coins, Video };

/// Finds the days that can be played, and starts their boards.
class SoloModeManager : public platform::Object {
public:
    // --- Boards and days
    static int Today();
    bool IsSoloModeUnlocked() const;
    static bool IsSoloMetaEnabled();
    static bool IsSoloMetaStreakEnabled();
    /// Whether today's board, or an unfinished one of this month, can be played for free.
    bool IsFreeDayPlayable() const { return GetPlayableFreeDayIndex() >= 0; }
    /// Returns today, or else the latest unfinished day of the month; -1 for none. A board begun yesterday comes first
    /// if it saves the streak or belongs to last month.
    int GetPlayableFreeDayIndex() const;
    static const game::SoloBoard* GetGameStateForDay(int day);
    /// Returns the difficulty of the day's board, or else the next one in the cycle.
    std::string GetDifficultyForDay(int day) const;
    static std::string LocalizeDifficulty(const std::string& difficulty);
    /// Returns "December 23" in the player's language.
    static std::string FormatDay(int day);

    // --- League points
    static std::string GetLeagueScoringAction(const std::string& difficulty, int numStars);
    /// Returns the league points for a board, by default with the player's booster.
    static int GetLeagueCupsForSolo(const std::string& difficulty, int numStars, bool withBooster = true);

    // --- Playing
    /// Opens the day's board, and creates one if necessary. Charges the price only once there is a board. Returns false
    /// if no board was opened. Ignores further calls meanwhile.
    platform::Task<bool> Begin(int day, bool offersPowerups, SoloEntry entry = SoloEntry::Free);
    /// Opens the free board. A new one comes with an offer of power-ups, once the player knows how to play.
    platform::Task<bool> BeginFreeDay();
    /// Whether the player reached chests in a past month but never claimed them.
    static bool HasChestsOfPastMonth();
    static platform::DetachedTask<std::vector<game::Grant>> ClaimChestRewards();
    /// Grants and shows the chests reached; with `onlyOfPastMonths`, not those of the current month. Returns whether
    /// there were any rewards.
    platform::Task<bool> ClaimChests(bool onlyOfPastMonths);
    /// Returns the price of a past day or a replay, in coins.
    static int ReplayPrice();

    /// Schedules notifications of new puzzles for the next six days, unless the player last played at least six days
    /// ago.
    void ScheduleLocalNotifs(const ScheduleReminder& schedule) const;

private:
    platform::Task<bool> Play(int day, bool offersPowerups, SoloEntry entry);
    platform::Task<bool> PayAndStore(int day, std::optional<game::SoloBoard> board, std::string difficulty,
                                     SoloEntry entry);
    static platform::Task<void> RefreshEngagement();

    bool isBeginning = false;
};

/// Opens the screen for a board in play, of a day, a journey or a quest.
platform::Task<void> BeginSoloGame(game::SoloBoardId board, bool offersPowerups,
                                   std::set<int> powerupsOfLastBoard = {});
/// Returns a new board of this difficulty. If there is none, shows an error and returns nullopt.
platform::Task<std::optional<game::SoloBoard>> CreateSoloLevel(std::string difficulty);

} // namespace client
