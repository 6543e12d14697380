#pragma once

#include "progression/reward_pass/RewardPass.h"
#include "services/social/events/EventManager.h"
#include "ui/Features.h"
#include "ui/Reminders.h"
#include "ui/ShownRun.h"

namespace client {

void RegisterRewardPass(Features& features);

/// A challenge that is up and not fetched yet.
struct PassChallenge {
    const game::EntityTemplate* Record = nullptr;
    game::Time Until; // then another one takes its place
    bool IsNew = false;
};

/// The season of the reward pass, and how far the player is in it.
class RewardPassManager : public platform::Object {
public:
    void Init();
    bool IsUnlocked() const;
    bool IsActive() const;
    /// The last season is over, and the next one has not begun.
    bool IsOver() const { return IsUnlocked() && GetEventInstance() && !IsActive(); }

    /// The season that runs, else the last one: what it owes can be fetched until the next one begins. Null without
    /// any.
    const EventInstance* GetEventInstance() const;
    const EventInstance* GetNextEventInstance() const;
    std::int64_t GetEventInstanceId() const;
    Run CurrentRun() const { return {GetEventInstanceId(), IsOver()}; }
    const game::RewardPassState& GetState() const;
    const game::RewardPassComponent& GetContent() const;

    int GetCurrencyAmount() const;
    int GetCurrentTierIndex() const;
    /// Everything on the free track is fetched.
    bool IsRewardPassComplete() const;
    std::vector<game::Grant> UnclaimedRewards() const;
    /// What was really given; nothing for who asks again.
    platform::Errand<std::vector<game::Grant>> ClaimTierRewards(int tierIndex, bool premium);
    platform::Errand<std::vector<game::Grant>> ClaimAll();

    /// The challenges that are up, the daily ones first.
    std::vector<const game::EntityTemplate*> GetActiveAchievements() const;
    int GetNumClaimableAchievements() const;
    /// The challenges that are still to be done or fetched, the first to go first. None once the pass is complete.
    std::vector<PassChallenge> GetChallenges() const;
    /// The player has looked at them.
    void SetAchievementsSeen();
    /// When others come.
    std::optional<game::Time> GetNextChallengesTime() const;
    /// Its keys. For players whose challenges stay as long as the season, another one comes with them.
    platform::Errand<std::vector<game::Grant>> ClaimChallenge(int achievementEtid);
    /// Another one for coins. False where there is no other, which costs nothing.
    platform::Task<bool> SkipChallenge(int achievementEtid);

    /// A new season begins: pays the last one, and sets the challenges to its days.
    platform::Task<void> Setup();
    void Update();
    /// What the last season still owed when the next one came, once: it is given already.
    std::vector<game::Grant> TakeHandedOut() { return std::exchange(handedOut, {}); }
    bool HasHandedOut() const { return !handedOut.empty(); }

    /// Whether challenges change each day and week; else they stay until they are done.
    static bool HasTimer();

    // --- What the device reminds of
    void RemindOfNextSeason(const ScheduleReminder& schedule) const;
    void RemindOfEnd(const ScheduleReminder& schedule) const;
    void RemindOfNewChallenges(const ScheduleReminder& schedule) const;

private:
    platform::Task<void> SyncAchievementGroups();
    void LogClaimed(const std::vector<game::Grant>& given, int tierIndex) const;

    std::vector<game::Grant> handedOut;
    std::int64_t setUpFor = 0;
    bool isSettingUp = false;
};

/// For code that runs only while there is one.
RewardPassManager& Pass();

} // namespace client
