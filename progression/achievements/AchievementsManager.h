#pragma once

#include "app/UpdateManager.h"
#include "progression/achievements/GoalGroups.h"
#include "progression/achievements/Goals.h"

namespace client {

struct Features;
void RegisterAchievements(Features& features);

/// Decides which achievements, missions and daily goals are open, and when new ones start.
class AchievementsManager : public IUpdateable {
public:
    void Init();
    /// Runs when a session starts.
    platform::Task<void> OnSessionStart(bool isNewDay);

    /// Whether achievements are unlocked and their saved states checked. Nothing counts before that.
    bool IsReady() const { return isReady; }

    // --- Open goals, in the order of the content
    game::OpenGoals GetActiveNormalAchievements() const;
    game::OpenGoals GetActiveMissionAchievements() const;
    /// Returns the active goals of all groups.
    game::OpenGoals GetActiveGroupAchievements() const;
    /// Whether the player has missions, as only newcomers do.
    bool HasPlayerMissions() const;
    /// Whether the achievement's requirements hold and it can still be finished in time.
    bool IsAchievementActive(const game::EntityTemplate& achievement) const;
    /// Counts the achievements and daily goals with a reward to claim. Missions pay automatically, and the reward pass
    /// has its own page.
    int CountClaimable() const;
    /// Returns the rewards of goals that were reached but not claimed when new ones replaced them. Each is returned
    /// only once, to be shown.
    std::vector<game::Grant> TakeUnshownRewards() { return std::exchange(unshownRewards, {}); }

    // --- Groups
    /// Returns null if the group's requirements fail.
    const game::GoalGroup* FindOpenGroup(int groupEtid) const;
    /// Sets a group's schedule, for live events. Replaces its goals at once if that is due.
    platform::Task<void> SetSchedule(int groupEtid, game::GoalSchedule schedule);
    /// Returns when the current goals end; if there are none, when the next ones start.
    platform::Time GetNextGoalsTime(const game::GoalGroup& group) const;
    /// Draws other goals in place of these. Enqueue the command together with the payment. None if there are no others.
    std::optional<game::PlayerCommand> DrawReplacement(int groupEtid, std::vector<int> goals);

    /// Returns the time left in the reward pass; challenges that take longer are not drawn. Set by the pass.
    static inline std::optional<platform::TimeSpan> (*PassTimeLeft)() = [] {
        return std::optional<platform::TimeSpan>();
    };
    /// Returns the time left in the duel journey; none if the player has finished it. Set by the journey.
    static inline std::optional<platform::TimeSpan> (*JourneyTimeLeft)() = [] {
        return std::optional<platform::TimeSpan>();
    };

private:
    /// Opens the goals that are due.
    void Update() override;
    float UpdateFrequencySeconds() const override { return .5f; }
    platform::Task<void> Refresh();
    platform::Task<void> PrepareStates();
    platform::Task<void> RepairStates();
    platform::Task<void> CountEarlierProgress();
    platform::Task<void> BeginDay();
    platform::Task<void> RefreshGroups();
    platform::Task<void> RefreshGroup(game::GoalGroup group);
    game::GoalGroup* FindGroup(int groupEtid);

    std::vector<const game::EntityTemplate*> normalGoals, missionGoals;
    std::vector<game::GoalGroup> groups;
    std::vector<game::Grant> unshownRewards;
    std::set<int> emptyGroups; // groups that had no goal to draw
    bool hasSessionStarted = false, isNewDay = false, isReady = false, isUpdating = false;
    int lastCountedDay = 0;
};

} // namespace client
