#pragma once

#include "progression/reward_pass/RewardPass.h"
#include "services/social/events/EventManager.h"
#include "ui/Features.h"
#include "ui/Reminders.h"
#include "ui/ShownRun.h"

namespace client {

void RegisterRewardPass(Features& features);

/// An active challenge that is not claimed yet.
struct PassChallenge {
    const game::EntityTemplate* Record = nullptr;
    game::Time Until; // when it is replaced
    bool IsNew = false;
};

/// The season of the reward pass, and how far the player is in it.
class RewardPassManager : public platform::Object {
public:
    void Init();
    bool IsUnlocked() const;
    bool IsActive() const;
    /// Whether the last season is over and the next one has not begun.
    bool IsOver() const { return IsUnlocked() && GetEventInstance() && !IsActive(); }

    /// Returns the running season, else the last one, whose rewards can be claimed until the next one starts. Null if
    /// there is none.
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
    /// Returns the granted rewards; nothing if they were claimed already.
    platform::DetachedTask<std::vector<game::Grant>> ClaimTierRewards(int tierIndex, bool premium);
    platform::DetachedTask<std::vector<game::Grant>> ClaimAll();

    /// Returns the active challenges, daily ones first.
    std::vector<const game::EntityTemplate*> GetActiveAchievements() const;
    int GetNumClaimableAchievements() const;
    /// Returns the active challenges that are not claimed yet, sorted by their end. None once the pass is complete.
    std::vector<PassChallenge> GetChallenges() const;
    /// Marks the challenges as seen.
    void SetAchievementsSeen();
    /// Returns when new challenges start.
    std::optional<game::Time> GetNextChallengesTime() const;
    /// Claims the keys of a challenge, and replaces it if challenges have no timer.
    platform::DetachedTask<std::vector<game::Grant>> ClaimChallenge(int achievementEtid);
    /// Replaces a challenge for coins. Returns false if there is no other, or if the player did not pay.
    platform::Task<bool> SkipChallenge(int achievementEtid);

    /// Starts a new season: grants the unclaimed rewards of the last one, and schedules the challenges.
    platform::Task<void> Setup();
    void Update();
    /// Returns the rewards left from the last season, once, to be shown. They are granted already.
    std::vector<game::Grant> TakeLeftoverRewards() { return std::exchange(leftoverRewards, {}); }
    bool HasLeftoverRewards() const { return !leftoverRewards.empty(); }

    /// Whether challenges change each day and week; else they stay until they are done.
    static bool HasTimer();

    // --- Local notifications
    void ScheduleSeasonStartReminder(const ScheduleReminder& schedule) const;
    void ScheduleSeasonEndReminders(const ScheduleReminder& schedule) const;
    void ScheduleChallengeReminders(const ScheduleReminder& schedule) const;

private:
    platform::Task<void> SyncAchievementGroups();
    void LogClaimed(const std::vector<game::Grant>& given, int tierIndex) const;

    std::vector<game::Grant> leftoverRewards;
    std::int64_t preparedSeason = 0;
    bool isSettingUp = false;
};

/// Returns the manager, which must exist.
RewardPassManager& Pass();

} // namespace client
