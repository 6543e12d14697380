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
    /// Its points; 0 without any goal.
    int CurrentGoal() const { return Goals.empty() ? 0 : Goals[std::size_t(Current())]; }
};
GoalTrack TrackOf(const LivePlayer& player, const EntityTemplate& achievement, Time now);
/// What a goal pays to this player.
const AchievementTierGoal* GoalOf(const LivePlayer& player, const EntityTemplate& achievement, int tier, Time now);
/// The place of that goal among those that the tier has for different players. None for a tier without any.
std::optional<int> ChooseGoal(const LivePlayer& player, const EntityTemplate& achievement, int tier, Time now);
/// The points of a tier, fitted to how much the player plays.
int GoalPoints(const LivePlayer& player, const EntityTemplate& achievement, const AchievementTierGoal& goal, Time now);
/// Whether how much he plays changes them.
bool IsFittedToPlayer(const EntityTemplate& achievement);
int CountReached(const std::vector<int>& goals, int points);
/// "classic", "daily", "seasonal": for analytics.
std::string KindOfGoal(const EntityTemplate& achievement);

/// What counts now. Features add theirs when they register; asked at each action, so they compute little.
using OpenGoals = std::vector<const EntityTemplate*>;
void AddOpenGoals(std::string feature, OpenGoals (*goals)(const LivePlayer& player));
OpenGoals GetOpenGoals(const LivePlayer& player);

/// What an action would bring in these goals.
struct Weighed {
    Scored Moved;
    OpenGoals Lost; // those that begin anew because it did not count
};
Weighed Weigh(const LivePlayer& player, const OpenGoals& goals, AchievementScoreActionType action,
              const std::vector<ScoreValue>& values, Time now);
/// For goals that are reached with a league: its place among the leagues, from 0.
inline int (*DivisionOfLeague)(const std::string& leagueId) = [](auto&) { return 0; };

PlayerCommand CreateScoreAchievementCommand(int etid, int points);
PlayerCommand CreateClaimAchievementTierRewardsCommand(int etid);
void AddGoalCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Counts an action in all open goals: together, and at once. This is FeatureHooks::ScoreAchievements.
platform::Task<game::Scored> ScoreGoals(game::AchievementScoreActionType action, std::vector<game::ScoreValue> values);
/// What the last turn has moved in a goal, for the bars on the board and while the player waits; none if nothing.
std::optional<TurnProgress> ProgressOfTurn(const game::EntityTemplate& goal);

/// Pays every goal that was reached and not paid yet, together with the mark that goes with it. What was really given:
/// nothing for who asks a second time, so whoever shows a goal may ask.
platform::Errand<std::vector<game::Grant>> ClaimReached(std::vector<int> etids,
                                                        std::vector<game::PlayerCommand> with = {});
/// Pays the first of them alone, as one tap does.
platform::Errand<std::vector<game::Grant>> ClaimNext(int etid);
/// What a turn has earned flies up once he has seen the turn.
void ShowAfterTurn(const std::vector<game::Grant>& given);
/// "Win 3 matches": of the step that the player is working on, or of another one.
std::string DescribeGoal(const game::EntityTemplate& goal, std::optional<int> step = {});

struct Features;
void RegisterGoals(Features& features);

} // namespace client
