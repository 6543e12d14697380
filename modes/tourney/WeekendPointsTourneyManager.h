#pragma once

#include "services/social/events/EventManager.h"
#include "ui/ShownRun.h"

namespace client {

struct Features;
void RegisterWeekendTourney(Features& features);

/// A weekend's ranking by points. Each player competes in one of three leagues, depending on activity. The service runs
/// each league as an event of its own.
class WeekendPointsTourneyManager : public platform::Object {
public:
    void Init();
    static bool IsUnlocked();

    /// Returns the tourney that the player has joined: the running one, else the next.
    std::optional<EventInstance> FindRegisteredEvent() const;
    /// Returns the tourney that the player has joined. Without one, joins a tourney that runs or begins within a day.
    std::optional<EventInstance> RegisterForEvent() const;
    static Run CurrentRun();
    /// Adds the points of a turn, doubled while a booster runs. Returns whether they counted.
    bool TryScore(int points) const;
    static std::optional<platform::Time> BoosterEndTime();

    /// Announces a tourney once before it begins, and once when it has begun. Returns whether there was one to
    /// announce.
    platform::Task<bool> ShowStartIfNew();
    /// Opens the dialog or the screen that fits the tourney's state.
    platform::Task<void> Open(EventInstance event);
    platform::Task<void> OpenEnded(EventInstance event);

    /// Returns "pro", "genius" or "champion"; empty for a tourney without leagues.
    static std::string GetTourneyLeagueId(const EventInstance& event);

private:
    bool HasSeenStart(const EventInstance& event) const;
    platform::Task<void> ShowStart(EventInstance event);
};

} // namespace client
