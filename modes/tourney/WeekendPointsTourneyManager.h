#pragma once

#include "services/social/events/EventManager.h"
#include "ui/ObservedRun.h"

namespace client {

struct Features;
void RegisterWeekendTourney(Features& features);

class WeekendPointsTourneyManager : public platform::Object {
public:
    void Init();
    static bool IsUnlocked();

    /// Returns the tourney that the player has joined, if it is running or begins within a day.
    std::optional<EventInstance> FindRegisteredEvent() const;
    /// Returns the tourney that the player has joined; joins one first if necessary. Returns none if no tourney is
    /// running or begins within a day.
    std::optional<EventInstance> RegisterForEvent() const;
    static Run CurrentRun();
    /// Adds the points of a turn to the running tourney. Joins the tourney if the player has not done so, and doubles
    /// the points while a booster is running. Returns whether the points counted.
    bool TryScore(int points) const;
    static std::optional<platform::Time> BoosterEndTime();

    /// Joins a tourney that is running or begins within a day. Announces it once before it begins, and once after it
    /// has begun. Returns whether an announcement was shown.
    platform::Task<bool> ShowStartIfNew();
    /// Opens the dialog or the screen that fits the tourney's state. If the tourney has not ended, also joins it.
    platform::Task<void> Open(EventInstance event);
    platform::Task<void> OpenEnded(EventInstance event);

    /// Returns the tourney's league: "pro", "genius" or "champion". Returns an empty string for a tourney without
    /// leagues.
    static std::string GetTourneyLeagueId(const EventInstance& event);

private:
    bool HasSeenStart(const EventInstance& event) const;
    platform::Task<void> ShowStart(EventInstance event);
};

} // namespace client
