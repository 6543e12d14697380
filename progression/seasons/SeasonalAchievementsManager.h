#pragma once

#include "progression/seasons/Seasons.h"
#include "services/social/events/EventManager.h"
#include "ui/Reminders.h"

namespace client {

struct Features;
void RegisterSeasons(Features& features);

/// Determines the player's current season and starts the next one. Also finds unclaimed rewards of the last season.
class SeasonalAchievementsManager : public platform::Object {
public:
    /// Returns the running season; none between seasons, or while seasons are locked. Also returns none if the player
    /// has completed the season, unless it has a ranking.
    std::optional<game::SeasonRun> GetActiveSeasonalAchievement() const;
    bool IsUnlocked() const { return GetActiveSeasonalAchievement().has_value(); }

    /// If no season is running, starts the one that is due. Does not start it while the player can still claim rewards
    /// of the last season or buy extra time for it.
    void CheckAndStartSeasonalAchievement();
    /// Returns the service's event for a season with a ranking, if the service has sent it.
    std::optional<EventInstance> FindEvent(const game::SeasonRun& season) const;

    /// The player's points and place in a ranking. Unknown values are empty.
    struct Standing {
        int Points = 0;
        std::optional<int> Place;       // from 1
        std::optional<int> NextToReach; // points of the player who is one place higher
    };
    Standing StandingIn(const EventInstance& event) const;
    /// Loads the event's latest ranking from the service. StandingIn() then returns the current `Place` and
    /// `NextToReach`.
    platform::Task<void> RefreshRanking(EventInstance event);

    /// Returns the last season if it has ended and the player has not claimed all milestones reached in it. None for a
    /// season with a ranking.
    std::optional<game::SeasonRun> FindUnclaimedSeason() const;
    /// Returns the last season if the player can buy extra time for it and has not seen that offer yet.
    std::optional<game::SeasonRun> ShouldShowExtendDialog() const;
    /// Returns the last season if the dialog about its end is due.
    std::optional<game::SeasonRun> ShouldShowEndedDialog() const;

    /// Schedules the notifications of one kind: "new", "ending" or "ended".
    void ScheduleLocalNotifications(const ScheduleReminder& schedule, std::string_view kind) const;

private:
    struct Startable {
        game::SeasonRun Season;
        std::int64_t EventId;
    };
    std::optional<Startable> FindStartable() const;

    EventManager::LeaderboardPtr ranking; // the last ranking received for `rankedEvent`
    std::int64_t rankedEvent = 0;
};

/// Returns the season that the player can play now; none if there is none, or while no player is loaded.
std::optional<game::SeasonRun> ActiveSeason();

} // namespace client
