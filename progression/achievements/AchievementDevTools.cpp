// Developer tools that list achievements and change their state.
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "devtools/DeveloperTools.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/achievements/GoalGroups.h"
#include "progression/achievements/GoalStates.h"
#include "state/ET.h"
#include "state/ISimulationManager.h"

namespace client {
namespace {

void ResetAll(const game::AdminCommand&, game::CommandScope& scope) {
    scope.player.record.clear_achievement_states();
    scope.player.record.clear_achievement_group_states();
    scope.player.record.clear_seasonal_achievement_state();
    for (const char* flag : {"skip_player_missions", "shown_pm_completed_dialog"})
        scope.player.record.mutable_flags()->erase(flag);
}

/// Makes the rewards of all active achievements claimable, except for missions and for the goals of groups and events.
void CompleteAll(const game::AdminCommand&, game::CommandScope& scope) {
    for (const auto* goal : ServiceLocator::Achievements->GetActiveNormalAchievements()) {
        const auto track = game::TrackOf(scope.player, *goal, scope.now);
        if (track.TierPoints.empty()) continue;
        auto& state = game::EnsureGoalState(scope.player, goal->entity_template_id(), scope.now);
        state.set_score(track.TierPoints.back());
        state.set_next_claimable_tier_index(int(track.TierPoints.size()) - 1);
    }
}

DeveloperRow MakeRow(const game::EntityTemplate& goal, bool isOpen) {
    const int etid = goal.entity_template_id();
    const auto track = game::TrackOf(*GameState::Player, goal, GameTime::Now());
    DeveloperRow row{fmt::format("{}{}: {}/{}, tier {} of {}{}", ET::GetName(goal), isOpen ? "" : " (closed)",
                                 track.Points, track.CurrentTierPoints(), track.ClaimedTiers, track.TierPoints.size(),
                                 track.HasReward() ? ", reward unclaimed" : ""),
                     {{"Claim", [etid] { WrapErrors(ClaimNextTier(etid)); }}}};
    row.text += "\n" + DescribeGoal(goal);
    const int group = goal.components().achievement().achievement_group_etid();
    if (const auto* state = game::FindGroupState(GameState::Player->record, group); state && isOpen)
        row.text += fmt::format("\nEnds in: {}", std::chrono::floor<std::chrono::seconds>(
                                                     game::ToTime(state->refresh_timestamp()) - GameTime::Now())
                                                     .count());
    // Only open goals have a button that adds a point. Other goals, such as those of a past season, earn no points in
    // the game either.
    if (isOpen)
        row.buttons.insert(row.buttons.begin(),
                           {"Score", [etid] { WrapErrors(Enqueue(game::CreateScoreAchievementCommand(etid, 1))); }});
    return row;
}

std::vector<DeveloperRow> ListAll() {
    std::vector<DeveloperRow> rows{{"",
                                    {{"Complete all", [] { RunAction("CompleteAchievements"); }},
                                     {"Reset all", [] { RunAction("ResetAchievements"); }, true}}}};
    if (!GameState::Player) return rows;
    const auto goals = GameState::Player->Templates().GetEntityTemplatesByTag(game::Achievement);
    const auto open = game::GetOpenGoals(*GameState::Player);
    for (const auto* goal : goals) rows.push_back(MakeRow(*goal, std::ranges::count(open, goal) > 0));
    const auto claimableCount = std::ranges::count_if(
        goals, [](auto* goal) { return game::TrackOf(*GameState::Player, *goal, GameTime::Now()).HasReward(); });
    rows[0].text =
        fmt::format("{} achievements, {} open, {} with an unclaimed reward", goals.size(), open.size(), claimableCount);
    return rows;
}

const DeveloperTools achievementTools([](DeveloperTools& tools) {
    tools.Page("Achievements", &ListAll, DeveloperTools::ButtonGroup::Common);
    tools.Action("ResetAchievements", &ResetAll);
    tools.Action("CompleteAchievements", &CompleteAll);
});

} // namespace
} // namespace client
