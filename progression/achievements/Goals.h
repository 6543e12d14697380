#pragma once

#include "match/rules/TurnProgress.h"
#include "state/Commands.h"
#include "state/FeatureHooks.h"

namespace game {

// Goals that the player's actions count towards: achievements, missions, daily goals, seasons, collections. Each is a
// content record with an achievement component, which defines what counts and what it pays.

/// The tiers of a goal, and the player's progress.
struct GoalTrack {
    std::vector<int> TierPoints; // points of each tier, ascending
    int Points = 0;
    int ReachedTiers = 0, ClaimedTiers = 0; // number of tiers

    bool HasReward() const { return ClaimedTiers < ReachedTiers; }
    bool IsComplete() const { return ClaimedTiers >= int(TierPoints.size()); }
    /// Returns the tier that the player is working on or can claim; the last one at the end.
    int CurrentTier() const { return std::min(ClaimedTiers, int(TierPoints.size()) - 1); }
    /// Returns the points of the current tier; 0 if the goal has no tiers.
    int CurrentTierPoints() const { return TierPoints.empty() ? 0 : TierPoints[std::size_t(CurrentTier())]; }
};
GoalTrack TrackOf(const LivePlayer& player, const EntityTemplate& achievement, Time now);
/// Returns the points and rewards of a tier for this player.
const AchievementTierGoal* TierGoalOf(const LivePlayer& player, const EntityTemplate& achievement, int tier, Time now);
/// Returns the index of this player's goal among the tier's alternatives; none if the tier has no goals.
std::optional<int> ChooseGoal(const LivePlayer& player, const EntityTemplate& achievement, int tier, Time now);
/// Returns the points of a tier, adjusted to how much the player plays.
int GoalPoints(const LivePlayer& player, const EntityTemplate& achievement, const AchievementTierGoal& goal, Time now);
/// Whether the points are adjusted to how much the player plays.
bool IsAdjustedToPlayer(const EntityTemplate& achievement);
int CountReached(const std::vector<int>& goals, int points);
/// Returns the goal's kind for analytics, such as "classic" or "daily".
std::string KindOfGoal(const EntityTemplate& achievement);

/// The goals that count now. Each feature registers its own with AddOpenGoals. Its function runs for each action, so it
/// must be fast.
using OpenGoals = std::vector<const EntityTemplate*>;
void AddOpenGoals(std::string feature, OpenGoals (*goals)(const LivePlayer& player));
OpenGoals GetOpenGoals(const LivePlayer& player);

/// The effect of an action on goals.
struct GoalChanges {
    Scored Moved;
    OpenGoals Lost; // goals that restart, because the action did not count for them
};
GoalChanges CalculateGoalChanges(const LivePlayer& player, const OpenGoals& goals, AchievementScoreActionType action,
                                 const std::vector<ScoreValue>& values, Time now);
/// Returns the rank of a league, from 0, for goals that ask for one.
inline int (*DivisionOfLeague)(const std::string& leagueId) = [](auto&) { return 0; };

PlayerCommand CreateScoreAchievementCommand(int etid, int points);
PlayerCommand CreateClaimAchievementTierRewardsCommand(int etid);
void AddGoalCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Counts an action in all open goals, in one batch. This is FeatureHooks::ScoreAchievements.
platform::Task<game::Scored> ScoreGoals(game::AchievementScoreActionType action, std::vector<game::ScoreValue> values);
/// Returns what the last turn has changed in a goal, for the progress bars; none if nothing.
std::optional<TurnProgress> ProgressOfTurn(const game::EntityTemplate& goal);

/// Grants the rewards of every tier that was reached and not paid yet, together with the commands `extraCommands`.
/// Returns what was granted: nothing on a second call.
platform::DetachedTask<std::vector<game::Grant>> ClaimReachedTiers(std::vector<int> etids,
                                                                   std::vector<game::PlayerCommand> extraCommands = {});
/// Like ClaimReachedTiers, but grants only the first unpaid tier.
platform::DetachedTask<std::vector<game::Grant>> ClaimNextTier(int etid);
/// Shows these rewards once the current turn has been shown.
void ShowRewardsAfterTurn(const std::vector<game::Grant>& rewards);
/// Returns "Win 3 matches", for the current tier or for `step`.
std::string DescribeGoal(const game::EntityTemplate& goal, std::optional<int> step = {});

struct Features;
void RegisterGoals(Features& features);

} // namespace client
