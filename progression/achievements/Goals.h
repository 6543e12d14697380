#pragma once

#include "match/rules/TurnProgress.h"
#include "state/Commands.h"
#include "state/FeatureHooks.h"

namespace game {

// Goals that the player's doings count towards: achievements, missions, goals of the day, seasons, collections. Each is
// a content record with an achievement in it; what counts and what it pays stands there.

/// Goals one behind the other, and how far the player is with them.
struct GoalTrack {
    std::vector<int> Goals; // points, each more than the one before
    int Points = 0;
    int Reached = 0, Paid = 0; // so many, from the first

    bool HasReward() const { return Paid < Reached; }
    bool IsComplete() const { return Paid >= int(Goals.size()); }
    /// The one that the player is working on, or could fetch; the last one at the end.
    int Current() const { return std::min(Paid, int(Goals.size()) - 1); }
};
GoalTrack TrackOf(const LivePlayer& player, const EntityTemplate& achievement, Time now);
/// What a goal pays to this player.
const AchievementTierGoal* GoalOf(const LivePlayer& player, const EntityTemplate& achievement, int tier, Time now);

/// What counts now. Features add theirs when they register; asked at each action, so they compute little.
using OpenGoals = std::vector<const EntityTemplate*>;
void AddOpenGoals(std::string feature, OpenGoals (*goals)(const LivePlayer& player));
OpenGoals GetOpenGoals(const LivePlayer& player);

/// What an action would bring in these goals.
Scored Weigh(const LivePlayer& player, const OpenGoals& goals, AchievementScoreActionType action,
             const std::vector<ScoreValue>& values, Time now);

PlayerCommand CreateScoreAchievementCommand(int etid, int points);
PlayerCommand CreateClaimAchievementTierRewardsCommand(int etid);
void AddGoalCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Counts an action in all open goals: together, and at once. For FeatureHooks::ScoreAchievements.
platform::Task<game::Scored> ScoreGoals(game::AchievementScoreActionType action, std::vector<game::ScoreValue> values);
/// What the last turn has moved in a goal, for the bars on the board and while the player waits; none if nothing.
std::optional<TurnProgress> ProgressOfTurn(const game::EntityTemplate& goal);

/// Pays every goal that was reached and not paid yet, together with the mark that goes with it. What was really given:
/// nothing for who asks a second time, so whoever shows a goal may ask.
platform::Errand<std::vector<game::Grant>> ClaimReached(std::vector<int> etids,
                                                        std::vector<game::PlayerCommand> with = {});

} // namespace client
