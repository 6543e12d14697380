#pragma once

#include "progression/seasons/Seasons.h"
#include "services/social/events/EventManager.h"
#include "ui/Reminders.h"

namespace client {

struct Features;
void RegisterSeasons(Features& features);

/// Which season the player is in, which begins next, and what is still owed from the last one.
class SeasonalAchievementsManager : public platform::Object {
public:
    /// The one that runs for him; none once he has reached all of it.
    std::optional<game::SeasonRun> GetActiveSeasonalAchievement() const;
    bool IsUnlocked() const { return GetActiveSeasonalAchievement().has_value(); }

    /// Begins the next season, once the last one is settled.
    void CheckAndStartSeasonalAchievement();
    /// The event behind a season with a ranking; none for others, or while nobody tells of it.
    std::optional<EventInstance> FindEvent(const game::SeasonRun& season) const;

    /// Where the player stands in a ranking, as far as it was told.
    struct Standing {
        int Points = 0;
        std::optional<int> Place;       // the first is 1
        std::optional<int> NextToReach; // points of whoever is just ahead
    };
    Standing StandingIn(const EventInstance& event) const;
    /// Asks for the ranking as it is now.
    platform::Task<void> RefreshRanking(EventInstance event);

    /// A season that has ended, with rewards that were reached in time and not fetched.
    std::optional<game::SeasonRun> FindUnpaidSeason() const;
    /// More time is for sale, and he was not asked yet.
    std::optional<game::SeasonRun> ShouldShowExtendDialog() const;
    /// The time that he had bought is over as well.
    std::optional<game::SeasonRun> ShouldShowEndedDialog() const;

    /// Of what begins ("new"), will end soon ("ending") or is over ("ended").
    void ScheduleLocalNotifications(const ScheduleReminder& schedule, std::string_view kind) const;

private:
    struct Startable {
        game::SeasonRun Season;
        std::int64_t EventId;
    };
    std::optional<Startable> FindStartable() const;

    EventManager::Board ranking; // of the event that was asked for last
    std::int64_t rankedEvent = 0;
};

/// None without a player either.
std::optional<game::SeasonRun> ActiveSeason();

} // namespace client
