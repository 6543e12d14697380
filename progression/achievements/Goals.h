#pragma once

#include "match/rules/TurnProgress.h"
#include "state/Commands.h"
#include "state/FeatureHooks.h"

namespace game {

// Achievements, missions, daily goals, seasons and collections are all goals.

/// The tiers of a goal, and how far the player has come.
struct GoalTrack {
    std::vector<int> TierPoints; // points needed for each tier, ascending
    int Points = 0;
    int ReachedTiers = 0, ClaimedTiers = 0; // how many tiers the player has reached and claimed

    bool HasReward() const { return ClaimedTiers < ReachedTiers; }
    bool IsComplete() const { return ClaimedTiers >= int(TierPoints.size()); }
    /// Returns the index of the tier that the player can claim or is working on. Once all tiers are claimed, returns
    /// the last one; -1 if the goal has no tiers.
    int CurrentTier() const { return std::min(ClaimedTiers, int(TierPoints.size()) - 1); }
    /// Returns the points needed for the current tier; 0 if the goal has no tiers.
    int CurrentTierPoints() const { return TierPoints.empty() ? 0 : TierPoints[std::size_t(CurrentTier())]; }
};
GoalTrack TrackOf(const LivePlayer& player, const EntityTemplate& achievement, Time now);
/// Returns the points and rewards of a tier, which may differ between players; null if the tier has none.
const AchievementTierGoal* TierGoalOf(const LivePlayer& player, const EntityTemplate& achievement, int tier, Time now);
/// Returns the index of the tier's goal for this player; none if the tier has no goals.
std::optional<int> ChooseGoal(const LivePlayer& player, const EntityTemplate& achievement, int tier, Time now);
/// Returns the points needed for a tier. For daily goals, seasons, tile collections and the travel mode, they depend on
/// how much the player plays.
int GoalPoints(const LivePlayer& player, const EntityTemplate& achievement, const AchievementTierGoal& goal, Time now);
/// Whether the points needed for this goal depend on how much the player plays.
bool IsAdjustedToPlayer(const EntityTemplate& achievement);
int CountReached(const std::vector<int>& goals, int points);
/// Returns the goal's category for analytics, such as "classic" or "daily".
std::string GoalCategory(const EntityTemplate& achievement);

/// Goals that the player's actions can advance. A feature registers a function that returns its open goals. The
/// function runs for each action of the player, so it must be fast.
using OpenGoals = std::vector<const EntityTemplate*>;
void AddOpenGoals(std::string feature, OpenGoals (*goals)(const LivePlayer& player));
OpenGoals GetOpenGoals(const LivePlayer& player);

/// The changes that an action causes in the player's goals.
struct GoalChanges {
    Scored ScoredGoals;
    /// Goals that lose their points because the action did not meet their requirements. For example, a lost match ends
    /// a winning streak.
    OpenGoals GoalsToReset;
};
GoalChanges CalculateGoalChanges(const LivePlayer& player, const OpenGoals& goals, AchievementScoreActionType action,
                                 const std::vector<ActionProperty>& values, Time now);
/// Returns the index of a league; 0 stands for the lowest one. Used by goals that require a certain league.
inline int (*DivisionOfLeague)(const std::string& leagueId) = [](auto&) { return 0; };

PlayerCommand CreateScoreAchievementCommand(int etid, int points);
PlayerCommand CreateClaimAchievementTierRewardsCommand(int etid);
void AddGoalCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Counts an action for all open goals, in one batch of commands. Registered as FeatureHooks::ScoreAchievements.
platform::Task<game::Scored> ScoreGoals(game::AchievementScoreActionType action,
                                        std::vector<game::ActionProperty> values);
/// Returns the progress that the last turn brought for a goal, for a progress bar. Returns none if the turn did not
/// count for the goal.
std::optional<TurnProgress> ProgressOfTurn(const game::EntityTemplate& goal);

/// Grants all unclaimed rewards of these goals and returns them. Also runs `extraCommands`, so that everything is saved
/// together.
platform::DetachedTask<std::vector<game::Grant>> ClaimReachedTiers(std::vector<int> etids,
                                                                   std::vector<game::PlayerCommand> extraCommands = {});
/// Like ClaimReachedTiers, but for one goal, and only for the first tier that is not claimed.
platform::DetachedTask<std::vector<game::Grant>> ClaimNextTier(int etid);
/// Shows these rewards after the animation of the current turn.
void ShowRewardsAfterTurn(const std::vector<game::Grant>& rewards);
/// Returns a text such as "Win 3 matches". It describes the current tier, or the tier with the index `tier`.
std::string DescribeGoal(const game::EntityTemplate& goal, std::optional<int> tier = {});

struct Features;
void RegisterGoals(Features& features);

} // namespace client
