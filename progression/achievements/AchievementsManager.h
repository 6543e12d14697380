#pragma once

#include "app/UpdateManager.h"
#include "progression/achievements/GoalGroups.h"
#include "progression/achievements/Goals.h"

namespace client {

struct Features;
void RegisterAchievements(Features& features);

/// Which achievements, missions and goals of the day are open, and when others come.
class AchievementsManager : public IUpdateable {
public:
    void Init();
    /// The game is about to open.
    platform::Task<void> OnSessionStart(bool isNewDay);

    /// Achievements are open, and the player's record of them is in order. Until then nothing counts.
    bool IsReady() const { return isReady; }

    // --- What is open, in the order of the content
    game::OpenGoals GetActiveNormalAchievements() const;
    game::OpenGoals GetActiveMissionAchievements() const;
    /// What is up in all groups.
    game::OpenGoals GetActiveGroupAchievements() const;
    /// Only who began without any achievement has missions.
    bool HasPlayerMissions() const;
    /// Whether it may be worked on now: its requirements hold, and it can still be finished in time.
    bool IsAchievementActive(const game::EntityTemplate& achievement) const;
    /// Of achievements and goals of the day. Missions pay by themselves, and the pass has a page of its own.
    int CountClaimable() const;
    /// What goals have paid that he had reached and not collected when others took their place. Each time once, for
    /// whoever tells him.
    std::vector<game::Grant> TakeUntold() { return std::exchange(untold, {}); }

    // --- Groups
    /// Null while its requirements fail.
    const game::GoalGroup* FindOpenGroup(int groupEtid) const;
    /// A live event says when the group's goals change. They follow at once where they are due.
    platform::Task<void> SetSchedule(int groupEtid, game::GoalSchedule schedule);
    /// When the present goals end, or the next ones come.
    platform::Time GetNextGoalsTime(const game::GoalGroup& group) const;
    /// Others in the place of these; hand the command in together with what pays for it. None where there is no other.
    std::optional<game::PlayerCommand> DrawReplacement(int groupEtid, std::vector<int> goals);

    /// How long the reward pass still runs: challenges that take longer are not drawn. Set by the pass.
    static inline std::optional<platform::TimeSpan> (*PassTimeLeft)() = [] {
        return std::optional<platform::TimeSpan>();
    };
    /// How long the journey of duels still runs; nothing for who has finished it. Set by the journey.
    static inline std::optional<platform::TimeSpan> (*JourneyTimeLeft)() = [] {
        return std::optional<platform::TimeSpan>();
    };

private:
    /// Opens what is due now.
    void Update() override;
    float UpdateFrequencySeconds() const override { return .5f; }
    platform::Task<void> Refresh();
    platform::Task<void> GetReady();
    platform::Task<void> MendStates();
    platform::Task<void> CatchUp();
    platform::Task<void> BeginDay();
    platform::Task<void> RefreshGroups();
    platform::Task<void> RefreshGroup(game::GoalGroup group);
    game::GoalGroup* FindGroup(int groupEtid);

    std::vector<const game::EntityTemplate*> normal, missions;
    std::vector<game::GoalGroup> groups;
    std::vector<game::Grant> untold;
    std::set<int> emptyGroups; // that had nothing to draw
    bool hasBegun = false, isNewDay = false, isReady = false, isUpdating = false;
    int countedDay = 0;
};

} // namespace client
