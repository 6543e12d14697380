#pragma once

#include "app/UpdateManager.h"
#include "progression/achievements/GoalGroups.h"
#include "progression/achievements/Goals.h"

namespace client {

struct Features;
void RegisterAchievements(Features& features);

/// Manages achievements, missions and the goals of goal groups: knows which of them are active, and starts new ones
/// when they are due.
class AchievementsManager : public IUpdateable {
public:
    void Init();
    platform::Task<void> OnSessionStart(bool isNewDay);

    /// True once a session has started and achievements are unlocked.
    bool IsReady() const { return isReady; }

    // --- Open goals, in the order of the content
    game::OpenGoals GetActiveNormalAchievements() const;
    game::OpenGoals GetActiveMissionAchievements() const;
    /// Returns the active goals of all goal groups.
    game::OpenGoals GetActiveGroupAchievements() const;
    /// Whether the player has missions. Players who already had achievements when missions were unlocked have none.
    bool HasPlayerMissions() const;
    /// Whether the player meets the achievement's requirements. For some challenges of the reward pass, also whether
    /// enough time is left to finish them.
    bool IsAchievementActive(const game::EntityTemplate& achievement) const;
    int CountClaimable() const;
    /// Returns the rewards that were granted but not shown yet. Each is returned only once, so the caller has to show
    /// them.
    std::vector<game::Grant> TakeUnshownRewards() { return std::exchange(unshownRewards, {}); }

    // --- Groups
    /// Returns null if the group does not exist or the player does not meet its requirements.
    const game::GoalGroup* FindOpenGroup(int groupEtid) const;
    /// Sets a group's schedule, for example to that of a live event. Then starts new goals if they are due.
    platform::Task<void> SetSchedule(int groupEtid, game::GoalSchedule schedule);
    /// Returns when the group's active goals end. If none are active, returns when the next ones start.
    platform::Time GetNextGoalsTime(const game::GoalGroup& group) const;
    /// Creates a command that replaces these goals of the group with new ones; none if there are no new ones. The
    /// caller has to enqueue the command together with the payment.
    std::optional<game::PlayerCommand> CreateReplacementCommand(int groupEtid, std::vector<int> goals);

    /// Returns the time left in the season of the reward pass; none if no season is running. The reward pass sets this
    /// function.
    static inline std::optional<platform::TimeSpan> (*PassTimeLeft)() = [] {
        return std::optional<platform::TimeSpan>();
    };
    /// Returns the time left in the running duel journey; none if no journey is running or the player has finished it.
    /// The duel journey sets this function.
    static inline std::optional<platform::TimeSpan> (*JourneyTimeLeft)() = [] {
        return std::optional<platform::TimeSpan>();
    };

private:
    /// Starts new goals if they are due. Also counts each new day for goals such as "play on five days".
    void Update() override;
    float UpdateFrequencySeconds() const override { return .5f; }
    platform::Task<void> Refresh();
    platform::Task<void> PrepareStates();
    platform::Task<void> RepairStates();
    platform::Task<void> CountEarlierProgress();
    platform::Task<void> RefreshGroups();
    platform::Task<void> RefreshGroup(game::GoalGroup group);
    game::GoalGroup* FindGroup(int groupEtid);

    std::vector<const game::EntityTemplate*> normalGoals, missionGoals;
    std::vector<game::GoalGroup> groups;
    std::vector<game::Grant> unshownRewards;
    std::set<int> emptyGroups; // groups for which an error was logged because no goal was available
    bool hasSessionStarted = false, isNewDay = false, isReady = false, isUpdating = false;
    int lastCountedDay = 0;
};

} // namespace client
