#pragma once

#include "modes/duel_journey/DuelJourneyCommands.h"
#include "modes/duel_journey/JourneyLevels.h"
#include "platform/core/Task.h"
#include "state/FeatureHooks.h"
#include "ui/Reminders.h"
#include "ui/ShownRun.h"

namespace client {

class EventManager;

/// The journey of duels against computers, with a boss at its end. Each week brings another one; it lies on the device
/// alone.
class DuelJourneyManager : public platform::Object {
public:
    using Boss = game::DuelJourneyLocalComponent::Character;

    void Init();
    void Update();
    /// All journeys that are known, past, present and to come.
    void SetEvents(std::vector<DuelJourneyEvent> events);

    bool IsUnlocked() const;
    /// The one that the player is on. A finished one stays his until he has had its reward, and until the next one
    /// runs. Null when none is known.
    const DuelJourneyEvent* GetEventInstance();
    Run CurrentRun();
    /// When the next one becomes his.
    struct Next {
        platform::Time start;
        const DuelJourneyEvent* event;
    };
    std::optional<Next> GetNextDuelJourney() const;

    // --- His way. Each is that of the journey that he is on.
    std::int64_t GetEventInstanceId();
    game::DuelJourneyLocalState GetState();
    /// The journey's levels, equal on each of his devices. Empty without a journey.
    const std::vector<JourneyLevel>& GetLevels();
    int GetTotalLives() { return game::DuelJourneyLives(GetState()); }
    int GetReviveCost();
    bool IsCurDuelJourneyComplete();
    /// It runs, and levels are left.
    bool HasPlayableDuelJourney();
    /// The boss is beaten, and the reward still waits.
    bool CanClaimRewards();
    const Boss& GetBossCharacter();
    const Boss& GetBossCharacter(const DuelJourneyEvent& event) const;
    /// All that there are, in the order of the collection.
    static const google::protobuf::RepeatedPtrField<Boss>& AllBosses();

    /// Goes on with the match that he has left, or deals the next level. The match's id; empty when there was none.
    platform::Errand<std::string> BeginDuelsJourneyMatch();
    /// Opens it on the board, or says that it did not work.
    platform::Errand<void> PlayLevel();
    /// Gives up the match that he is in: a life less.
    platform::Task<void> Concede();
    /// All lives back, for coins; false when he has too few, or it does nothing any more.
    platform::Task<bool> Revive();
    /// All lives back, for a video.
    platform::Errand<bool> ReviveForVideo();
    bool CanReviveForVideo() const;
    platform::Task<void> GiveUp();
    /// What he got; nothing when there was nothing to claim. The same journey begins again, only harder.
    platform::Errand<std::optional<std::vector<game::Grant>>> ClaimRewards();
    /// For who has had the reward before there were hard ones, or was interrupted.
    platform::Task<void> BeginHardModeIfDue();

    /// How many he has beaten on a journey whose time ran out before the boss was; 0 once he was told.
    int CountUntoldWins() const;
    platform::Task<void> MarkEndTold();

    /// Whether he has looked at this journey's map.
    bool SeenCurrentEvent();
    platform::Task<void> SetSeenCurrentEvent();

    // --- The first journey, which explains them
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
    /// He was asked whether he goes on without lives.
    void LogDuelJourneyViewPayToContinue(bool accepted);

    /// Where his last match leads back to: the map, or the events when he has just had his reward. Empty for home.
    std::string WayBackFromMatch();

private:
    struct Drawn {
        int configIndex = -1;
        std::vector<JourneyLevel> levels, hardLevels;
    };
    /// Once for each journey in a session.
    const Drawn& LevelsOf(const DuelJourneyEvent& event);
    int ChooseConfig(const DuelJourneyEvent& event) const;
    void ReadEvents();
    const DuelJourneyEvent* FindEvent(std::int64_t eventId) const;
    const DuelJourneyEvent* FirstJourney() const;
    bool IsUnclaimed(const DuelJourneyEvent& event);
    bool IsLeftInMatch();
    static const game::PracticeMatch* FindUntoldVictory(const DuelJourneyEvent& event);
    void KeepListed();
    void ForgetPaid();
    void CountMatch(int level);

    std::vector<DuelJourneyEvent> events;       // the first to end comes first
    std::shared_ptr<const EventManager> source; // of the events
    mutable std::optional<DuelJourneyEvent> firstOne;
    std::map<std::int64_t, Drawn> drawn;
    bool isBeginning = false, isClaiming = false, hasJustClaimed = false;
};

/// For code that runs only while there is one.
DuelJourneyManager& Journey();

} // namespace client
