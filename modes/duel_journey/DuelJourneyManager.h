#pragma once

#include "modes/duel_journey/DuelJourneyCommands.h"
#include "modes/duel_journey/JourneyLevels.h"
#include "platform/core/Task.h"
#include "state/FeatureHooks.h"
#include "ui/ObservedRun.h"
#include "ui/Reminders.h"

namespace client {

class EventManager;

/// Manages the duel journeys: events in which the player wins one match after another against bots. These matches are
/// stored only in the player's record, not on the service.
class DuelJourneyManager : public platform::Object {
public:
    using Boss = game::DuelJourneyLocalComponent::Character;

    void Init();
    void Update();
    /// Sets all known journeys, past, current and future.
    void SetEvents(std::vector<DuelJourneyEvent> events);

    bool IsUnlocked() const;
    /// Returns the journey to show; null if there is none.
    const DuelJourneyEvent* GetEventInstance();
    Run CurrentRun();
    /// The next journey, and when the player can start it.
    struct NextJourney {
        platform::Time start;
        const DuelJourneyEvent* event;
    };
    std::optional<NextJourney> GetNextDuelJourney() const;

    // --- The current journey
    std::int64_t GetEventInstanceId();
    game::DuelJourneyLocalState GetState();
    /// Returns the levels of the journey; an empty list if there is no journey.
    const std::vector<JourneyLevel>& GetLevels();
    int GetTotalLives() { return game::MaxDuelJourneyLives(GetState()); }
    int GetReviveCost();
    bool IsCurDuelJourneyComplete();
    /// Whether the journey is running and the player has not won all its levels.
    bool HasPlayableDuelJourney();
    /// Whether the boss is beaten and the reward not yet claimed.
    bool CanClaimRewards();
    const Boss& GetBossCharacter();
    const Boss& GetBossCharacter(const DuelJourneyEvent& event) const;
    /// Returns all bosses in the order of the content.
    static const google::protobuf::RepeatedPtrField<Boss>& AllBosses();

    /// Begins the match of the next level, unless a match is still in progress. Returns the id of the match; an empty
    /// string if the match could not begin.
    platform::DetachedTask<std::string> BeginDuelsJourneyMatch();
    /// Begins the match of the next level and opens its board. Shows an error if no match can begin.
    platform::DetachedTask<void> PlayLevel();
    /// Concedes the match in progress, which costs a life.
    platform::Task<void> Concede();
    /// If no lives are left, restores all of them for coins. Returns whether the player has paid.
    platform::Task<bool> Revive();
    /// Shows a rewarded video that restores all lives. Returns whether the lives were restored.
    platform::DetachedTask<bool> ReviveForVideo();
    bool CanReviveForVideo() const;
    platform::Task<void> GiveUp();
    /// Claims the rewards of the journey and, if possible, starts its hard mode. Returns what was granted; nullopt if
    /// nothing was granted.
    platform::DetachedTask<std::optional<std::vector<game::Grant>>> ClaimRewards();
    /// Starts the hard mode of a running journey whose reward was claimed.
    platform::Task<void> BeginHardModeIfDue();

    /// Returns how many levels the player has won in a journey that is over. Returns 0 if the reward was claimed, or if
    /// the player has already seen this result.
    int CountUnseenWins() const;
    platform::Task<void> MarkEndSeen();

    /// Whether the player has opened the map of the current journey. Also true if there is no journey.
    bool SeenCurrentEvent();
    platform::Task<void> SetSeenCurrentEvent();

    // --- The first journey, a tutorial
    bool IsFtueEnabled() const;
    bool ShouldStartFtue() const;
    platform::Task<void> ActivateFtue();
    bool ShouldShowFtueComplete();
    void MarkFtueComplete();

    bool ShouldShowHardModePrompt();
    void MarkShownHardModePrompt();

    void ScheduleEndReminder(const ScheduleReminder& schedule);
    void ScheduleStartReminder(const ScheduleReminder& schedule);
    void LogDuelJourneyEnter(const std::string& source);
    /// Logs whether the player accepted the offer to revive when no lives were left.
    void LogDuelJourneyViewPayToContinue(bool accepted);

    /// Returns the id of the screen to open after a match; an empty string stands for the home screen.
    std::string ScreenAfterMatch();

private:
    struct GeneratedLevels {
        int configIndex = -1;
        std::vector<JourneyLevel> levels, hardLevels;
    };
    /// Returns the levels of a journey. The first call generates them, and later calls return the same ones.
    const GeneratedLevels& LevelsOf(const DuelJourneyEvent& event);
    int ChooseConfig(const DuelJourneyEvent& event) const;
    void ReadEvents();
    const DuelJourneyEvent* FindEvent(std::int64_t eventId) const;
    const DuelJourneyEvent* FirstJourney() const;
    bool IsUnclaimed(const DuelJourneyEvent& event);
    bool HasUnfinishedMatch();
    static const game::PracticeMatch* FindUncountedVictory(const DuelJourneyEvent& event);
    void RegisterForJourney();
    void RequestFinalRanks();
    void LogMatchStart(int level);

    std::vector<DuelJourneyEvent> events;             // sorted by end date
    std::shared_ptr<const EventManager> eventManager; // the manager from which `events` was read, to detect a new one
    mutable std::optional<DuelJourneyEvent> firstJourneyEvent;
    std::map<std::int64_t, GeneratedLevels> generatedLevels;
    bool isBeginning = false, isClaiming = false, hasJustClaimed = false;
};

/// Returns the manager, which must exist.
DuelJourneyManager& DuelJourneys();

} // namespace client
