#pragma once

#include "modes/solo/journey/SoloJourneyCommands.h"
#include "modes/solo/journey/SoloJourneyEvent.h"
#include "platform/core/Task.h"
#include "ui/Reminders.h"
#include "ui/ShownRun.h"

namespace client {

class EventManager;

/// The running journey of puzzles, and how far the player is on it. Without an event there is none.
class SoloJourneyManager : public platform::Object {
public:
    void Init();
    void Update();
    /// All journeys that are known, past, present and to come.
    void SetEvents(std::vector<SoloJourneyEvent> events);

    bool IsUnlocked() const;
    bool IsActive() const { return IsUnlocked() && GetCurSoloJourneyEvent(); }
    /// Null while none runs.
    const SoloJourneyEvent* GetCurSoloJourneyEvent() const;
    /// The one that runs, else the last that has ended.
    const SoloJourneyEvent* GetEventInstance() const;
    /// The journey that runs; none between two journeys.
    Run CurrentRun() const;
    /// None when no other is known.
    std::optional<game::Time> GetNextEventStartTime() const;

    // --- The player's way
    const game::SoloJourneyLocalState& GetState() const;
    struct Level {
        std::string boardDifficulty;
        bool operator==(const Level&) const = default;
    };
    /// The journey's levels, equal on each of the player's devices. Empty without an event.
    const std::vector<Level>& GetLevels();
    static std::vector<Level> GenerateLevels(const SoloJourneyEvent& event, int configIndex);
    /// Null unless the last level is done and its prize still waits.
    const game::PendingReward* WaitingPrize() const;
    bool IsClaimable() const { return WaitingPrize(); }
    bool IsComplete() const { return GetState().rewards_claimed() && !IsClaimable(); }
    /// Null when the content has no maps.
    const game::SoloJourneyLocalComponent::Map* GetMap() const;

    bool HasSeenEvent() const;
    void SetSeenEvent();

    /// Begins the next level, or goes on with it, and opens its board. False when there was no board.
    platform::Task<bool> PlayLevel();
    /// What the player got; nothing when there was nothing to claim.
    platform::Task<std::vector<game::Grant>> ClaimRewards();

    void LogSoloJourneyEnter(const std::string& source);
    /// Announces the next journey on its first morning.
    void ScheduleLocalNotifs(const ScheduleReminder& schedule) const;

private:
    void ReadEvents();
    /// Once the last level is done, its prize lies with the rewards that wait for him at home: there it outlives the
    /// journey, and he gets it wherever he has left the game.
    void KeepPrize();
    void OnLevelCompleted(const game::SoloJourneyStateUpdateModelEvent&);
    void CountMatch(bool isWon, int level, const std::string& difficulty);
    platform::Task<bool> BeginLevel();

    std::vector<SoloJourneyEvent> events;       // the first to end comes first
    std::shared_ptr<const EventManager> source; // of the events
    std::vector<Level> generatedLevels;
    std::int64_t generatedLevelsEventId = 0;
    bool isBeginning = false;
};

bool IsSoloJourneyActive();

} // namespace client
