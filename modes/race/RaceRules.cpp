#include "modes/race/RaceRules.h"

#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "progression/achievements/Goals.h"
#include "progression/achievements/GoalStates.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/RandomManager.h"
#include "state/Requirements.h"

namespace game {

namespace {

constexpr int rivals = 4, placesThatCount = 3;
constexpr auto keptFor = std::chrono::hours(6 * 24);

const RaceModeComponent* Content(const LivePlayer& player) {
    return FindComponent<RaceModeComponent>(player, KnownETs::FeatureRaceMode);
}

bool IsOpen(const RaceModeSchedule& schedule, Time now) {
    const auto seconds = std::int64_t(std::floor(platform::ToUnixTime(now)));
    const std::int64_t since = seconds - schedule.start_time(), period = schedule.recur_duration();
    const std::int64_t passed = period > 0 && since >= 0 ? since % period : since;
    return passed >= 0 && passed <= schedule.duration();
}

/// Returns the place in which a rival finishes; skips the player's place.
int ExpectedPlace(const RaceModeState& race, int rival) {
    return rival < race.expected_player_rank() ? rival : rival + 1;
}

RaceRound RoundOf(const RaceModeState& race, const RaceStanding& standing, Time now) {
    const bool hasArrived = standing.Goal > 0 && standing.Score >= standing.Goal,
               isOld = std::chrono::abs(now - ToTime(race.ends_at())) > keptFor;
    if (!race.has_started_at() || (isOld && (!hasArrived || race.claimed_rewards()))) return RaceRound::NotStarted;
    if (hasArrived) return RaceRound::OverPlaced;
    const auto finished = std::ranges::count_if(standing.Scores, [&](int score) { return score >= standing.Goal; });
    if (finished >= placesThatCount) return RaceRound::OverLost;
    return now >= ToTime(race.ends_at()) ? RaceRound::TimesUp : RaceRound::Active;
}

/// Sets the places of all runners. Equal scores share a place, without a gap after it. A score of 0 has no place.
void RankAll(const RaceModeState& race, RaceStanding& standing) {
    int arrived = 0;
    std::set<int> unfinishedScores{standing.Score};
    for (const int score : standing.Scores)
        score >= standing.Goal ? void(++arrived) : void(unfinishedScores.insert(score));
    const auto rank = [&](int score) {
        return score > 0 ? arrived + int(std::distance(unfinishedScores.upper_bound(score), unfinishedScores.end()))
                         : -1;
    };
    standing.Place =
        standing.Goal > 0 && standing.Score >= standing.Goal ? race.expected_player_rank() : rank(standing.Score);
    for (int i = 0; i < int(standing.Scores.size()); ++i) {
        const int score = standing.Scores[size_t(i)];
        standing.Places.push_back(score >= standing.Goal ? ExpectedPlace(race, i) : rank(score));
    }
}

} // namespace

int FindOpenRace(const LivePlayer& player, Time now) {
    const auto* content = Content(player);
    for (int i = 0; content && i < content->configs_size(); ++i)
        if (CheckRequirements(content->configs(i).requirements(), player, now) &&
            IsOpen(content->configs(i).schedule(), now))
            return i;
    return -1;
}

/// A running race continues after its event has closed. A won race stays until its prize is claimed.
RaceStanding GetRaceStanding(const LivePlayer& player, Time now, Time watched) {
    const auto* content = Content(player);
    if (!content) return {};
    const RaceModeState& race = player.record.race_mode_state();
    RaceStanding standing{
        .StartedAt = ToTime(race.started_at()), .EndsAt = ToTime(race.ends_at()), .IsClaimed = race.claimed_rewards()};
    const int open = FindOpenRace(player, now);
    if (race.has_started_at() && race.config_index() >= 0 && race.config_index() < content->configs_size()) {
        standing.Config = &content->configs(race.config_index());
        const auto* goal = player.Templates().GetEntityTemplateById(standing.Config->achievement_etid());
        const GoalTrack track = goal ? TrackOf(player, *goal, now) : GoalTrack();
        standing.Score = track.Points;
        standing.Goal = track.Goals.empty() ? 0 : track.Goals.front();
        standing.Rivals.assign(race.bot_ids().begin(), race.bot_ids().end());
        standing.Scores.assign(race.last_bot_scores().begin(), race.last_bot_scores().end());
        standing.Scores.resize(standing.Rivals.size());
        standing.Round = RoundOf(race, standing, now);
        RankAll(race, standing);
        if (standing.Round == RaceRound::Active || standing.HasReward()) return standing;
        if ((race.config_index() == open || standing.StartedAt == watched) && standing.Round != RaceRound::NotStarted)
            return standing;
    }
    return {.Config = open >= 0 ? &content->configs(open) : nullptr};
}

std::vector<int> MoveRivals(const RaceModeState& race, const RaceModeConfig& config, int score, int goal, Time now) {
    std::vector<int> scores(race.last_bot_scores().begin(), race.last_bot_scores().end());
    scores.resize(size_t(race.bot_ids_size()));
    if (score == race.last_player_score()) return scores;
    client::Random random(race.started_at().nanos() + score);
    const bool isFresh = now - ToTime(race.started_at()) <= std::chrono::minutes(1);
    const int spread = isFresh ? 1 : std::max(config.bot_score_range(), 1);
    for (int i = 0; i < int(scores.size()); ++i) {
        int& rival = scores[size_t(i)];
        if (score >= goal - config.resolve_round_offset() && ExpectedPlace(race, i) < race.expected_player_rank()) {
            rival = goal; // finishes before the player
            continue;
        }
        const int max = std::min(std::max(rival, score + spread), goal - 1),
                  min = std::min(std::max(rival, score - spread), max);
        // Avoids ties, since equal scores share a place.
        std::vector<int> free;
        for (int at = min; at <= max; ++at)
            if (at != score && std::ranges::count(scores, at) == (at == rival)) free.push_back(at);
        rival = free.empty() ? random.Next(min, max + 1) : free[size_t(random.Next(0, int(free.size())))];
    }
    return scores;
}

PlayerCommand CreateRaceModeStartRoundCommand() { return Command(RaceModeStartRoundCommand()); }
PlayerCommand CreateRaceModeClaimRewardsCommand() { return Command(RaceModeClaimRewardsCommand()); }
PlayerCommand CreateRaceModeLoggedFinishCommand() { return Command(RaceModeLoggedFinishCommand()); }
PlayerCommand CreateRaceModeSaveBotScoresCommand(const std::vector<int>& scores, int playerScore) {
    RaceModeSaveBotScoresCommand payload;
    payload.mutable_bot_scores()->Assign(scores.begin(), scores.end());
    payload.set_player_score(playerScore);
    return Command(std::move(payload));
}

/// Picks the place that the player gets for reaching the goal, by the chances in the content.
static int DrawPlace(LivePlayer& player, const RaceModeConfig& config, Time now) {
    const auto& tables = config.rank_positions();
    const auto table = std::ranges::find_if(
        tables, [&](const auto& one) { return bool(CheckRequirements(one.requirements(), player, now)); });
    if (table == tables.end()) return 0;
    int roll = player.Get<RandomManager>().RollExclusive("race", 0, 100);
    for (int place = 0; place < table->rank_position_chances_size(); ++place)
        if ((roll -= table->rank_position_chances(place)) < 0) return place;
    return 0;
}

static PlayerCommandResult ExecuteCommand(const RaceModeStartRoundCommand&, CommandScope& scope) {
    const int open = FindOpenRace(scope.player, scope.now);
    const RaceStanding before = GetRaceStanding(scope.player, scope.now);
    // Ignores a double tap, and a start after the event has closed.
    if (open < 0 || before.Round == RaceRound::Active || before.HasReward()) return OkResult();
    const RaceModeConfig& config = Content(scope.player)->configs(open);
    RaceModeState race;
    race.set_config_index(open);
    *race.mutable_started_at() = ToTimestamp(scope.now);
    *race.mutable_ends_at() = ToTimestamp(scope.now + std::chrono::seconds(config.round_duration()));
    std::vector<std::int64_t> all = FindRaceRivals();
    auto& dice = scope.player.Get<RandomManager>();
    client::Shuffle(all, [&](int n) { return dice.RollExclusive("race", 0, n); });
    all.resize(std::min(all.size(), size_t(rivals)));
    race.mutable_bot_ids()->Assign(all.begin(), all.end());
    race.set_expected_player_rank(DrawPlace(scope.player, config, scope.now));
    scope.player.record.mutable_race_mode_state()->CopyFrom(race);

    ResetGoalState(GoalStateOf(scope.player, config.achievement_etid(), scope.now));
    if (const auto* goal = scope.player.Templates().GetEntityTemplateById(config.achievement_etid()))
        LockGoal(scope.player, *goal, scope.now);
    SetCounter(scope.player, "RaceModeDialog_SeenScore", 0);
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const RaceModeSaveBotScoresCommand& command, CommandScope& scope) {
    auto& race = *scope.player.record.mutable_race_mode_state();
    *race.mutable_last_bot_scores() = command.bot_scores();
    race.set_last_player_score(command.player_score());
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const RaceModeClaimRewardsCommand&, CommandScope& scope) {
    const RaceStanding standing = GetRaceStanding(scope.player, scope.now);
    if (!standing.HasReward()) return OkResult(); // paid already
    SetCounter(scope.player, "race_mode_win_streak",
               standing.Place == 0 ? GetCounterValue(scope.player.record, "race_mode_win_streak") + 1 : 0);
    scope.player.record.mutable_race_mode_state()->set_claimed_rewards(true);
    GrantResult given;
    if (const auto* reward = standing.Reward())
        given =
            ProcessGrants(scope.player, reward->rewards(), scope.now, scope.CreateContext(GrantContextType::RaceMode));
    scope.player.Raise(RaceModeRewardsClaimedModelEvent());
    return OkResult(given.ToCommandResult());
}

static PlayerCommandResult ExecuteCommand(const RaceModeLoggedFinishCommand&, CommandScope& scope) {
    scope.player.record.mutable_race_mode_state()->set_logged_finish(true);
    return OkResult();
}

void AddRaceCommands(CommandTable& commands) {
    commands.Add<RaceModeClaimRewardsCommand>();
    commands.Add<RaceModeLoggedFinishCommand>();
    commands.Add<RaceModeSaveBotScoresCommand>();
    commands.Add<RaceModeStartRoundCommand>();
}

} // namespace game
