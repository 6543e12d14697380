#pragma once

#include "progression/reward_pass/RewardPass.h"
#include "services/social/events/EventManager.h"
#include "ui/Features.h"
#include "ui/Reminders.h"

namespace client {

void RegisterRewardPass(Features& features);

/// The season of the reward pass, and how far the player is in it.
class RewardPassManager : public platform::Object {
public:
    bool IsUnlocked() const;
    bool IsActive() const;

    /// The season that runs, else the last one: what it owes can be fetched until the next one begins. Null without
    /// any.
    const EventInstance* GetEventInstance() const;
    const EventInstance* GetNextEventInstance() const;
    std::int64_t GetEventInstanceId() const;
    const game::RewardPassState& GetState() const;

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
    /// When others come.
    std::optional<game::Time> GetNextChallengesTime() const;
    /// Another one for coins. False where there is no other, which costs nothing.
    platform::Task<bool> SkipChallenge(int achievementEtid);

    /// A new season begins: pays the last one, and sets the challenges to its days.
    platform::Task<void> Setup();
    void Update();
    /// What the last season still owed when the next one came, once: it is given already.
    std::vector<game::Grant> TakeHandedOut() { return std::exchange(handedOut, {}); }
    bool HasHandedOut() const { return !handedOut.empty(); }

    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;
    void LogClaimed(const std::vector<game::Grant>& given, int tierIndex) const;

private:
    platform::Task<void> SyncAchievementGroups();

    std::vector<game::Grant> handedOut;
    std::int64_t setUpFor = 0;
    bool isSettingUp = false;
};

} // namespace client
