#pragma once

#include "modes/solo/rules/SoloMonth.h"
#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

/// How a day's board is paid for: mostly not at all.
enum class SoloEntry { Free, Coins, Video };

/// Answers what is there to play, and is the one way into a day's board.
class SoloModeManager : public platform::Object {
public:
    // --- What there is
    static int Today();
    bool IsSoloModeUnlocked() const;
    static bool IsSoloMetaEnabled();
    static bool IsSoloMetaStreakEnabled();
    /// Whether today, or an unfinished board of this month, waits for the player.
    bool IsFreeDayPlayable() const { return GetPlayableFreeDayIndex() >= 0; }
    /// Today; when that is done, the latest unfinished day of the month; else -1.
    int GetPlayableFreeDayIndex() const;
    static const game::SoloBoard* GetGameStateForDay(int day);
    /// The difficulty of the day's board, else the one whose turn it is.
    std::string GetDifficultyForDay(int day) const;
    static std::string LocalizeDifficulty(const std::string& difficulty);
    /// "December 23" in the player's language.
    static std::string FormatDay(int day);

    // --- What it brings in leagues
    static std::string GetLeagueScoringAction(const std::string& difficulty, int numStars);
    /// As he gets them; without the booster, what such a board is worth to everybody.
    static int GetLeagueCupsForSolo(const std::string& difficulty, int numStars, bool withBooster = true);

    // --- Playing
    /// Puts the day's board in front of the player, a new one if need be. What is to pay is paid only once there is a
    /// board. False when it came to nothing, which the player has been told. One at a time: a second tap does nothing.
    platform::Task<bool> Begin(int day, bool offersPowerups, SoloEntry entry = SoloEntry::Free);
    /// The board that waits for him. Help is offered with a new one, once he knows how to play.
    platform::Task<bool> BeginFreeDay();
    /// Whether some were reached in a month that is over and never opened.
    static bool HasChestsOfPastMonth();
    static platform::Errand<std::vector<game::Grant>> TakeChests();
    /// Gives the chests that were reached and shows them. With `onlyOfPastMonths` those of the present one wait.
    /// Whether there was anything in them.
    platform::Task<bool> ClaimChests(bool onlyOfPastMonths);
    /// What a past day or another try costs, in coins.
    static int ReplayPrice();

    /// Reminds of a new puzzle on the next six days, but nobody who stopped playing.
    void ScheduleLocalNotifs(const ScheduleReminder& schedule) const;

private:
    platform::Task<bool> Play(int day, bool offersPowerups, SoloEntry entry);
    platform::Task<bool> PayAndStore(int day, std::optional<game::SoloBoard> board, std::string difficulty,
                                     SoloEntry entry);
    static platform::Task<void> RefreshEngagement();

    bool isBeginning = false;
};

/// Opens the screen on a board that is in play: a day's, a journey's or a quest's.
platform::Task<void> BeginSoloGame(game::SoloBoardId board, bool offersPowerups, std::set<int> helpOfLastBoard = {});
/// A new board from the levels of that size, or none, and then the player has been told.
platform::Task<std::optional<game::SoloBoard>> CreateSoloLevel(std::string difficulty);

} // namespace client
