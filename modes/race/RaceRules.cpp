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

constexpr int rivalCount = 4, winningPlaces = 3;
constexpr auto retentionTime = std::chrono::hours(6 * 24);

const RaceModeComponent* Content(const LivePlayer& player) {
    return FindComponent<RaceModeComponent>(player, KnownETs::FeatureRaceMode);
}

/// Returns how many seconds ago the last race opened; negative before the first one.
std::int64_t SecondsSinceOpening(const RaceModeSchedule& schedule, Time now) {
    const auto seconds = std::int64_t(std::floor(platform::ToUnixTime(now)));
    const std::int64_t secondsSinceStart = seconds - schedule.start_time(), period = schedule.recur_duration();
    return period > 0 && secondsSinceStart >= 0 ? secondsSinceStart % period : secondsSinceStart;
}

bool IsOpen(const RaceModeSchedule& schedule, Time now) {
    const std::int64_t seconds = SecondsSinceOpening(schedule, now);
    return seconds >= 0 && seconds <= schedule.duration();
}

/// Returns the place that is planned for a rival, counted from 0. The place `expected_player_rank` is left free for the
/// player.
int ExpectedPlace(const RaceModeState& race, int rival) {
    return rival < race.expected_player_rank() ? rival : rival + 1;
}

RacePhase PhaseOf(const RaceModeState& race, const RaceStanding& standing, Time now) {
    const bool hasReachedGoal = standing.Goal > 0 && standing.Score >= standing.Goal,
               isExpired = std::chrono::abs(now - ToTime(race.ends_at())) > retentionTime;
    if (!race.has_started_at() || (isExpired && (!hasReachedGoal || race.claimed_rewards())))
        return RacePhase::NotStarted;
    if (hasReachedGoal) return RacePhase::OverPlaced;
    const auto finished = std::ranges::count_if(standing.Scores, [&](int score) { return score >= standing.Goal; });
    if (finished >= winningPlaces) return RacePhase::OverLost;
    return now >= ToTime(race.ends_at()) ? RacePhase::TimesUp : RacePhase::Active;
}

/// Sets the places of all runners; -1 for runners without points. Runners who have not reached the goal share a place
/// if their scores are equal.
void RankAll(const RaceModeState& race, RaceStanding& standing) {
    int finishedRivals = 0;
    std::set<int> unfinishedScores{standing.Score};
    for (const int score : standing.Scores)
        score >= standing.Goal ? void(++finishedRivals) : void(unfinishedScores.insert(score));
    const auto rank = [&](int score) {
        return score > 0
                   ? finishedRivals + int(std::distance(unfinishedScores.upper_bound(score), unfinishedScores.end()))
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

std::chrono::seconds TimeUntilNextRace(const LivePlayer& player, Time now) {
    const RaceModeSchedule& schedule = Content(player)->configs(0).schedule();
    const std::int64_t seconds = SecondsSinceOpening(schedule, now);
    return std::chrono::seconds(seconds < 0 ? -seconds : schedule.recur_duration() - seconds);
}

/// Returns the player's race with the places of all runners, or else the race that the player can start now. `Config`
/// is null if there is neither.
RaceStanding GetRaceStanding(const LivePlayer& player, Time now, Time shownRaceStart) {
    const auto* content = Content(player);
    if (!content) return {};
    const RaceModeState& race = player.record.race_mode_state();
    RaceStanding standing{
        .StartedAt = ToTime(race.started_at()), .EndsAt = ToTime(race.ends_at()), .IsClaimed = race.claimed_rewards()};
    const int openRace = FindOpenRace(player, now);
    if (race.has_started_at() && race.config_index() >= 0 && race.config_index() < content->configs_size()) {
        standing.Config = &content->configs(race.config_index());
        const auto* goal = player.Templates().GetEntityTemplateById(standing.Config->achievement_etid());
        const GoalTrack track = goal ? TrackOf(player, *goal, now) : GoalTrack();
        standing.Score = track.Points;
        standing.Goal = track.TierPoints.empty() ? 0 : track.TierPoints.front();
        standing.Rivals.assign(race.bot_ids().begin(), race.bot_ids().end());
        standing.Scores.assign(race.last_bot_scores().begin(), race.last_bot_scores().end());
        standing.Scores.resize(standing.Rivals.size());
        standing.Round = PhaseOf(race, standing, now);
        RankAll(race, standing);
        if (standing.Round == RacePhase::Active || standing.HasReward()) return standing;
        if ((race.config_index() == openRace || standing.StartedAt == shownRaceStart) &&
            standing.Round != RacePhase::NotStarted)
            return standing;
    }
    return {.Config = openRace >= 0 ? &content->configs(openRace) : nullptr};
}

std::vector<int> CalculateRivalScores(const RaceModeState& race, const RaceModeConfig& config, int score, int goal,
                                      Time now) {
    std::vector<int> scores(race.last_bot_scores().begin(), race.last_bot_scores().end());
    scores.resize(size_t(race.bot_ids_size()));
    if (score == race.last_player_score()) return scores;
    client::Random random(race.started_at().nanos() + score);
    const bool hasJustStarted = now - ToTime(race.started_at()) <= std::chrono::minutes(1);
    const int spread = hasJustStarted ? 1 : std::max(config.bot_score_range(), 1);
    for (int i = 0; i < int(scores.size()); ++i) {
        int& rival = scores[size_t(i)];
        if (score >= goal - config.resolve_round_offset() && ExpectedPlace(race, i) < race.expected_player_rank()) {
            rival = goal; // this rival was chosen to finish before the player
            continue;
        }
        const int max = std::min(std::max(rival, score + spread), goal - 1),
                  min = std::min(std::max(rival, score - spread), max);
        // Prefers scores that no other runner has, since runners with equal scores share a place.
        std::vector<int> freeScores;
        for (int candidate = min; candidate <= max; ++candidate)
            if (candidate != score && std::ranges::count(scores, candidate) == (candidate == rival))
                freeScores.push_back(candidate);
        rival =
            freeScores.empty() ? random.Next(min, max + 1) : freeScores[size_t(random.Next(0, int(freeScores.size())))];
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

/// Picks the place that the player will get on reaching the goal. The content defines the chance of each place.
static int PickPlayerPlace(LivePlayer& player, const RaceModeConfig& config, Time now) {
    const auto& tables = config.rank_positions();
    const auto table = std::ranges::find_if(
        tables, [&](const auto& candidate) { return bool(CheckRequirements(candidate.requirements(), player, now)); });
    if (table == tables.end()) return 0;
    int roll = player.Get<RandomManager>().RollExclusive("race", 0, 100);
    for (int place = 0; place < table->rank_position_chances_size(); ++place)
        if ((roll -= table->rank_position_chances(place)) < 0) return place;
    return 0;
}

static PlayerCommandResult ExecuteCommand(const RaceModeStartRoundCommand&, CommandScope& scope) {
    const int openRace = FindOpenRace(scope.player, scope.now);
    const RaceStanding previousRace = GetRaceStanding(scope.player, scope.now);
    if (openRace < 0 || previousRace.Round == RacePhase::Active || previousRace.HasReward()) return OkResult();
    const RaceModeConfig& config = Content(scope.player)->configs(openRace);
    RaceModeState race;
    race.set_config_index(openRace);
    *race.mutable_started_at() = ToTimestamp(scope.now);
    *race.mutable_ends_at() = ToTimestamp(scope.now + std::chrono::seconds(config.round_duration()));
    std::vector<std::int64_t> chosenRivals = FindRaceRivals();
    auto& random = scope.player.Get<RandomManager>();
    client::Shuffle(chosenRivals, [&](int n) { return random.RollExclusive("race", 0, n); });
    chosenRivals.resize(std::min(chosenRivals.size(), size_t(rivalCount)));
    race.mutable_bot_ids()->Assign(chosenRivals.begin(), chosenRivals.end());
    race.set_expected_player_rank(PickPlayerPlace(scope.player, config, scope.now));
    scope.player.record.mutable_race_mode_state()->CopyFrom(race);

    ResetGoalState(EnsureGoalState(scope.player, config.achievement_etid(), scope.now));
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
    if (!standing.HasReward()) return OkResult(); // already claimed, or not won
    SetCounter(scope.player, "race_mode_win_streak",
               standing.Place == 0 ? GetCounterValue(scope.player.record, "race_mode_win_streak") + 1 : 0);
    scope.player.record.mutable_race_mode_state()->set_claimed_rewards(true);
    GrantResult grantResult;
    if (const auto* reward = standing.Reward())
        grantResult =
            ProcessGrants(scope.player, reward->rewards(), scope.now, scope.CreateContext(GrantContextType::RaceMode));
    scope.player.Raise(RaceModeRewardsClaimedModelEvent());
    return OkResult(grantResult.ToCommandResult());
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
