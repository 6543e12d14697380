#pragma once

#include "progression/reward_pass/RewardPass.h"
#include "services/social/events/EventManager.h"
#include "ui/Features.h"
#include "ui/ObservedRun.h"
#include "ui/Reminders.h"

namespace client {

void RegisterRewardPass(Features& features);

/// An active challenge whose reward is not claimed yet.
struct PassChallenge {
    const game::EntityTemplate* Record = nullptr;
    game::Time Until; // when the challenge expires
    bool IsNew = false;
};

/// Gives access to the season of the reward pass and to the player's progress in it.
class RewardPassManager : public platform::Object {
public:
    void Init();
    bool IsUnlocked() const;
    bool IsActive() const;
    /// Whether the last season is over and the next one has not begun.
    bool IsOver() const { return IsUnlocked() && GetEventInstance() && !IsActive(); }

    /// Returns the running season or, between two seasons, the last one; null if there is none.
    const EventInstance* GetEventInstance() const;
    const EventInstance* GetNextEventInstance() const;
    std::int64_t GetEventInstanceId() const;
    Run CurrentRun() const { return {GetEventInstanceId(), IsOver()}; }
    const game::RewardPassState& GetState() const;
    const game::RewardPassComponent& GetContent() const;

    int GetCurrencyAmount() const;
    int GetCurrentTierIndex() const;
    /// Whether all free rewards are claimed.
    bool IsRewardPassComplete() const;
    std::vector<game::Grant> UnclaimedRewards() const;
    /// Claims all unclaimed free rewards up to this tier; with `premium`, the premium rewards instead. Returns the
    /// granted rewards.
    platform::DetachedTask<std::vector<game::Grant>> ClaimTierRewards(int tierIndex, bool premium);
    platform::DetachedTask<std::vector<game::Grant>> ClaimAll();

    /// Returns the active daily and weekly challenges.
    std::vector<const game::EntityTemplate*> GetActiveAchievements() const;
    int GetNumClaimableAchievements() const;
    /// Returns the active challenges whose rewards are not claimed yet, sorted by their end. Returns none if the player
    /// has claimed all normal tiers of the pass.
    std::vector<PassChallenge> GetChallenges() const;
    /// Records that the player has seen the challenges, so that they are no longer marked as new.
    void SetAchievementsSeen();
    /// Returns when new challenges start next, daily or weekly ones. Returns none if the player has unlocked neither.
    std::optional<game::Time> GetNextChallengesTime() const;
    /// Claims the reward of a completed challenge: keys, the currency of the pass. If challenges are not replaced at
    /// fixed times, also starts the next one.
    platform::DetachedTask<std::vector<game::Grant>> ClaimChallenge(int achievementEtid);
    platform::Task<bool> SkipChallenge(int achievementEtid);

    /// Starts a new season if there is one, and grants the unclaimed rewards of the previous season.
    platform::Task<void> Setup();
    void Update();
    std::vector<game::Grant> TakeLeftoverRewards() { return std::exchange(leftoverRewards, {}); }
    bool HasLeftoverRewards() const { return !leftoverRewards.empty(); }

    /// Whether the challenges are replaced each day or each week. Otherwise, each challenge is replaced when its reward
    /// is claimed.
    static bool HasTimer();

    // --- Local notifications
    void ScheduleSeasonStartReminder(const ScheduleReminder& schedule) const;
    void ScheduleSeasonEndReminders(const ScheduleReminder& schedule) const;
    void ScheduleChallengeReminders(const ScheduleReminder& schedule) const;

private:
    platform::Task<void> SyncAchievementGroups();
    void LogClaimed(const std::vector<game::Grant>& grants, int tierIndex) const;

    std::vector<game::Grant> leftoverRewards;
    std::int64_t preparedSeason = 0;
    bool isSettingUp = false;
};

/// Returns the manager, which must exist.
RewardPassManager& Pass();

} // namespace client
