#pragma once

#include "services/social/events/EventManager.h"
#include "ui/ShownRun.h"

namespace client {

struct Features;
void RegisterWeekendTourney(Features& features);

/// A ranking for the points of a weekend. Each player takes part in one of three classes, by how much he plays; the
/// service runs each as an event of its own.
class WeekendPointsTourneyManager : public platform::Object {
public:
    void Init();
    static bool IsUnlocked();

    /// Where the player takes part: the tourney that runs, else the one to come.
    std::optional<EventInstance> FindRegisteredEvent() const;
    /// Where the player takes part; who is in none joins the tourney that runs or begins within a day.
    std::optional<EventInstance> RegisterForEvent() const;
    static Run CurrentRun();
    /// Whether the points of a turn counted. Twice, while a booster runs.
    bool TryScore(int points) const;
    static std::optional<platform::Time> BoosterEnds();

    /// Tells once of the one to come, and once more when it has begun. Whether there was anything to tell.
    platform::Task<bool> ShowStartIfNew();
    /// What there is to see of it now.
    platform::Task<void> Open(EventInstance event);
    platform::Task<void> OpenEnded(EventInstance event);

    /// "pro", "genius", "champion", or nothing for a tourney without classes.
    static std::string GetTourneyLeagueId(const EventInstance& event);

private:
    bool HasSeenStart(const EventInstance& event) const;
    platform::Task<void> ShowStart(EventInstance event);
};

} // namespace client
