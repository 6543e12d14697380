#pragma once

#include "progression/seasons/Seasons.h"
#include "services/social/events/EventManager.h"
#include "ui/Reminders.h"

namespace client {

struct Features;
void RegisterSeasons(Features& features);

/// Finds the player's current season, starts the next one, and finds the unclaimed rewards of the last one.
class SeasonalAchievementsManager : public platform::Object {
public:
    /// Returns the running season; none once the player has completed it.
    std::optional<game::SeasonRun> GetActiveSeasonalAchievement() const;
    bool IsUnlocked() const { return GetActiveSeasonalAchievement().has_value(); }

    /// Starts the next season, unless the last one has unclaimed rewards or extra time for sale.
    void CheckAndStartSeasonalAchievement();
    /// Returns the event of a season with a ranking; none for other seasons, or if the service has not sent it.
    std::optional<EventInstance> FindEvent(const game::SeasonRun& season) const;

    /// The player's standing in a ranking, as far as it is known.
    struct Standing {
        int Points = 0;
        std::optional<int> Place;       // the first is 1
        std::optional<int> NextToReach; // points of the player just ahead
    };
    Standing StandingIn(const EventInstance& event) const;
    /// Requests the current ranking.
    platform::Task<void> RefreshRanking(EventInstance event);

    /// Returns the last season if it has ended with rewards left to claim.
    std::optional<game::SeasonRun> FindUnpaidSeason() const;
    /// Returns the last season if extra time is for sale, and the player has not been asked yet.
    std::optional<game::SeasonRun> ShouldShowExtendDialog() const;
    /// Returns the last season if it ended incomplete and no extra time is for sale. None once the player has seen the
    /// dialog about its end.
    std::optional<game::SeasonRun> ShouldShowEndedDialog() const;

    /// Schedules the notifications of one kind: "new", "ending" or "ended".
    void ScheduleLocalNotifications(const ScheduleReminder& schedule, std::string_view kind) const;

private:
    struct Startable {
        game::SeasonRun Season;
        std::int64_t EventId;
    };
    std::optional<Startable> FindStartable() const;

    EventManager::Board ranking; // the ranking of `rankedEvent`
    std::int64_t rankedEvent = 0;
};

/// Returns the running season; none without a player.
std::optional<game::SeasonRun> ActiveSeason();

} // namespace client
