#pragma once

#include "modes/solo/journey/SoloJourneyCommands.h"
#include "modes/solo/journey/SoloJourneyEvent.h"
#include "platform/core/Task.h"
#include "ui/ObservedRun.h"
#include "ui/Reminders.h"

namespace client {

class EventManager;

class SoloJourneyManager : public platform::Object {
public:
    void Init();
    void Update();
    /// Sets all known journeys, past, current and future.
    void SetEvents(std::vector<SoloJourneyEvent> events);

    bool IsUnlocked() const;
    bool IsActive() const { return IsUnlocked() && GetCurSoloJourneyEvent(); }
    /// Returns the running journey; null if there is none.
    const SoloJourneyEvent* GetCurSoloJourneyEvent() const;
    /// Returns the running journey. If none is running, returns the one that ended last; null if there is none.
    const SoloJourneyEvent* GetEventInstance() const;
    /// Returns the running journey; an empty Run if none is running.
    Run CurrentRun() const;
    /// Returns when the next journey starts; nullopt if none is scheduled.
    std::optional<game::Time> GetNextEventStartTime() const;

    // --- The player's progress
    const game::SoloJourneyLocalState& GetState() const;
    struct Level {
        std::string boardDifficulty;
        bool operator==(const Level&) const = default;
    };
    /// Returns the journey's levels, which are the same on all of the player's devices. Empty if there is neither a
    /// running nor an ended journey.
    const std::vector<Level>& GetLevels();
    static std::vector<Level> GenerateLevels(const SoloJourneyEvent& event, int configIndex);
    /// Returns the unclaimed prize of a finished journey, or null.
    const game::PendingReward* FindPendingPrize() const;
    bool IsClaimable() const { return FindPendingPrize(); }
    bool IsComplete() const { return GetState().rewards_claimed() && !IsClaimable(); }
    /// Returns the map on which the journey is shown; null if the content has no maps.
    const game::SoloJourneyLocalComponent::Map* GetMap() const;

    bool HasSeenEvent() const;
    void SetSeenEvent();

    /// Starts or resumes the next level and opens its board. Returns false if the level could not be started.
    platform::Task<bool> PlayLevel();
    /// Claims and returns the rewards; empty if there were none.
    platform::Task<std::vector<game::Grant>> ClaimRewards();

    void LogSoloJourneyEnter(const std::string& source);
    /// Schedules a notification for the first morning after the next journey's start.
    void ScheduleLocalNotifs(const ScheduleReminder& schedule) const;

private:
    void ReadEvents();
    /// If the player has completed all levels of the journey, moves the prize to the pending rewards. There the player
    /// can claim it even after the journey's event has ended.
    void MovePrizeToPending();
    void OnLevelCompleted(const game::SoloJourneyStateUpdateModelEvent&);
    void LogMatch(bool isWon, int level, const std::string& difficulty);
    platform::Task<bool> BeginLevel();

    std::vector<SoloJourneyEvent> events;       // sorted by end date
    std::shared_ptr<const EventManager> source; // the EventManager from which `events` was read
    std::vector<Level> generatedLevels;
    std::int64_t generatedLevelsEventId = 0;
    bool isStartingLevel = false;
};

bool IsSoloJourneyActive();

} // namespace client
