#include "progression/seasons/Seasons.h"

#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "progression/achievements/Goals.h"
#include "progression/achievements/GoalStates.h"
#include "state/Grants.h"
#include "state/PlayerActions.h"
#include "state/ReplacedRuns.h"
#include "state/Requirements.h"
#include "state/Resources.h"

namespace game {

namespace {

/// Returns the season that the player started last, even if it is over. Returns null if there is none.
const ActiveSeasonalAchievementState* ActiveState(const Player& player) {
    const auto& seasons = player.seasonal_achievement_state();
    return player.has_seasonal_achievement_state() && seasons.has_active_state() ? &seasons.active_state() : nullptr;
}

bool HasAllComponents(const EntityTemplate& record) {
    const auto& components = record.components();
    return components.has_achievement() && components.has_feature() && components.has_seasonal_achievement();
}

/// Returns the season's run in a year as set by the content, without extra time that the player has bought.
std::optional<SeasonRun> SeasonRunWithoutExtension(const IEntityTemplateProvider& templates, int etid, int year) {
    const EntityTemplate* record = templates.GetEntityTemplateById(etid);
    if (!record || !record->components().has_seasonal_achievement() || !record->components().has_feature())
        return std::nullopt;
    const auto& content = record->components().seasonal_achievement();
    const Date& date = content.start_date();
    const std::chrono::year_month_day day(std::chrono::year(year), std::chrono::month(unsigned(date.month())),
                                          std::chrono::day(unsigned(date.day())));
    if (!day.ok()) return std::nullopt;
    const Time localStart = platform::StartOf(std::chrono::sys_days(day)) + std::chrono::hours(date.hour()) +
                            std::chrono::minutes(date.minute()) + std::chrono::seconds(date.second());
    const Time start = date.type() == DateType_Local ? platform::FromLocalTime(localStart) : localStart;
    return SeasonRun{record, year, start, start + std::chrono::seconds(content.duration_seconds())};
}

} // namespace

std::optional<SeasonRun> SeasonRunOf(const LivePlayer& player, int etid, int year) {
    auto run = SeasonRunWithoutExtension(player.Templates(), etid, year);
    // Extra time is valid only for the year in which it was bought.
    const auto* active = ActiveState(player.record);
    if (!run || !active || active->etid() != etid || active->start_date_year() != year) return run;
    const auto* state = FindGoalState(player.record, etid);
    if (state && state->seasonal_did_extend()) run->End = ToTime(state->seasonal_extended_end_timestamp());
    return run;
}

std::vector<SeasonRun> SeasonRunsAround(const LivePlayer& player, Time now) {
    const int thisYear =
        int(std::chrono::year_month_day(std::chrono::sys_days(std::chrono::days(platform::DayIndex(now)))).year());
    std::vector<SeasonRun> runs;
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(SeasonalAchievement)) {
        const auto& content = record->components().seasonal_achievement();
        const int contentYear = content.start_date().year();
        for (const int year :
             content.repeat_yearly() ? std::vector{thisYear - 1, thisYear, thisYear + 1} : std::vector{contentYear})
            if (auto run = SeasonRunOf(player, record->entity_template_id(), year)) runs.push_back(std::move(*run));
    }
    return runs;
}

std::optional<SeasonRun> CurrentSeason(const LivePlayer& player) {
    const auto* active = ActiveState(player.record);
    return active ? SeasonRunOf(player, active->etid(), active->start_date_year()) : std::nullopt;
}

std::string IntroFlagOf(int etid) { return fmt::format("{}_intro", etid); }
std::string LastChanceFlagOf(int etid) { return fmt::format("{}_extend", etid); }
std::string EndedFlagOf(int etid) { return fmt::format("{}_ended", etid); }

// --- Starting a season

namespace {

constexpr auto seasonBackupName = "season";
std::int64_t RunIdOf(int etid, int year) { return std::int64_t(etid) * 10'000 + year; }

template <class Map> void CopyEntry(const Map& from, Map& to, const typename Map::key_type& key) {
    if (const auto found = from.find(key); found != from.end())
        to[key] = found->second;
    else
        to.erase(key);
}

/// Copies everything that a record contains about a season: milestones, ranking and flags.
void CopySeason(const Player& from, Player& to, int etid) {
    CopyEntry(from.achievement_states(), *to.mutable_achievement_states(), etid);
    CopyEntry(from.seasonal_achievement_state().leaderboards(),
              *to.mutable_seasonal_achievement_state()->mutable_leaderboards(), etid);
    for (const auto& flag : {IntroFlagOf(etid), LastChanceFlagOf(etid), EndedFlagOf(etid)})
        CopyEntry(from.flags(), *to.mutable_flags(), flag);
}

} // namespace

PlayerCommand CreateActivateSeasonalAchievementCommand(int etid, std::int64_t eventId, int year) {
    ActivateSeasonalAchievementCommand payload;
    payload.set_achievement_etid(etid);
    payload.set_leaderboard_event_instance_id(eventId);
    payload.set_start_date_year(year);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ActivateSeasonalAchievementCommand& command, CommandScope& scope) {
    LivePlayer& player = scope.player;
    const int etid = command.achievement_etid(), year = command.start_date_year();
    if (const auto* active = ActiveState(player.record)) {
        // Does nothing if this season has already been started.
        if (active->etid() == etid && active->start_date_year() == year) return OkResult();
        const auto run = SeasonRunWithoutExtension(player.Templates(), active->etid(), active->start_date_year());
        if (run && run->IsOn(scope.now) &&
            CheckRequirements(run->Record->components().feature().requirements().unlock(), player, scope.now))
            return ErrorResult("already has active seasonal achievement");
    }
    const auto* record = player.Templates().GetEntityTemplateById(etid);
    if (!record || !HasAllComponents(*record)) return ErrorResult("null components on seasonal et");
    if (!CheckRequirements(record->components().feature().requirements().unlock(), player, scope.now))
        return ErrorResult("seasonal et didnt pass unlock feature reqs");
    const auto run = SeasonRunWithoutExtension(player.Templates(), etid, year);
    const bool hasRanking = run && run->HasRanking();
    if (hasRanking && command.leaderboard_event_instance_id() < 1)
        return ErrorResult("invalid seasonal leaderboard event instance id");
    if (!run || !run->IsOn(scope.now)) return ErrorResult("current time not in date range for seasonal achievement");

    Player season; // the season's data: restored from a backup, or empty to clear the data of an earlier year
    if (!RestoreRun(player.record, seasonBackupName, RunIdOf(etid, year), season) && hasRanking)
        (*season.mutable_seasonal_achievement_state()->mutable_leaderboards())[etid].set_event_instance_id(
            command.leaderboard_event_instance_id());
    if (const auto* previousSeason = ActiveState(player.record)) {
        Player previousBackup;
        CopySeason(player.record, previousBackup, previousSeason->etid());
        BackUpRun(player.record, seasonBackupName, RunIdOf(previousSeason->etid(), previousSeason->start_date_year()),
                  previousBackup, scope.now);
    }
    CopySeason(season, player.record, etid);
    auto& active = *player.record.mutable_seasonal_achievement_state()->mutable_active_state();
    active.set_etid(etid);
    active.set_start_date_year(year);
    return OkResult();
}

// --- More time

namespace {

/// Returns the reason why the player cannot buy extra time for the season; empty if the player can.
std::string FindLastChanceError(const LivePlayer& player, int etid, Time now) {
    const auto* active = ActiveState(player.record);
    if (!active || active->etid() != etid) return "no active seasonal achievement or mismatched seasonal etid";
    const auto* record = player.Templates().GetEntityTemplateById(etid);
    const auto run = SeasonRunWithoutExtension(player.Templates(), etid, active->start_date_year());
    if (!record || !HasAllComponents(*record) || !run) return "null components on seasonal et";
    const auto& content = run->Content();
    if (run->End > now) return "active seasonal achievement not ended yet, cannot extend";
    if (run->End + std::chrono::days(content.last_chance_allowance_days()) < now)
        return "cannot extend acheievement past allowance end time";
    const auto* state = FindGoalState(player.record, etid);
    if (!state) return "no achievement state for seasonal achievement";
    if (state->seasonal_did_extend()) return "already extended seasonal achievement";
    if (state->score() <= 0 && state->tier_index() <= 0) return "seasonal achievement has no progress made";
    if (TrackOf(player, *record, now).ReachedTiers >= record->components().achievement().tiers_size())
        return "seasonal achievement already completed";
    if (content.last_chance_coin_cost() < 1 || content.last_chance_seconds() < 1)
        return "seasonal achievement bad last chance data";
    return content.allow_last_chance() ? "" : "last chance not allowed on this seasonal achievement";
}

} // namespace

std::optional<int> LastChanceCost(const LivePlayer& player, const SeasonRun& season, Time now) {
    return FindLastChanceError(player, season.Etid(), now).empty()
               ? std::optional(season.Content().last_chance_coin_cost())
               : std::nullopt;
}

PlayerCommand CreateExtendSeasonalAchievementCommand(int etid) {
    ExtendSeasonalAchievementCommand payload;
    payload.set_seasonal_achievement_etid(etid);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ExtendSeasonalAchievementCommand& command, CommandScope& scope) {
    const int etid = command.seasonal_achievement_etid();
    if (auto reason = FindLastChanceError(scope.player, etid, scope.now); !reason.empty())
        return ErrorResult(std::move(reason));
    const auto& content = *FindComponent<SeasonalAchievementComponent>(scope.player, etid);
    if (GetCoins(scope.player, scope.now) < content.last_chance_coin_cost())
        return ErrorResult("player cannot afford last chance coin cost");
    GrantResource(scope.player, KnownETs::Coins, -content.last_chance_coin_cost(), scope.now,
                  scope.CreateContext(GrantContextType::SeasonalAchievementContinue));
    AchievementState& state = EnsureGoalState(scope.player, etid, scope.now);
    state.set_seasonal_did_extend(true);
    *state.mutable_seasonal_extended_end_timestamp() =
        ToTimestamp(scope.now + std::chrono::seconds(content.last_chance_seconds()));
    return OkResult();
}

// --- The ranking

PlayerCommand CreateSeasonalLeaderboardCommand(SeasonalLeaderboardCommandType type, int etid,
                                               const std::vector<Grant>& rewards) {
    SeasonalLeaderboardCommand payload;
    payload.set_type(type);
    payload.set_seasonal_etid(etid);
    payload.mutable_rewards()->Assign(rewards.begin(), rewards.end());
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const SeasonalLeaderboardCommand& command, CommandScope& scope) {
    if (!scope.player.record.seasonal_achievement_state().leaderboards().contains(command.seasonal_etid()))
        return ErrorResult(
            fmt::format("seasonal achievemtn leaderboard state missing etid {}", command.seasonal_etid()));
    if (command.type() == SeasonalLeaderboardCommandType_Unset) return ErrorResult("unset command type");
    SeasonalLeaderboardState& state =
        (*scope.player.record.mutable_seasonal_achievement_state()->mutable_leaderboards())[command.seasonal_etid()];
    switch (command.type()) {
    case SeasonalLeaderboardCommandType_AutoPop: *state.mutable_last_autopopped() = ToTimestamp(scope.now); break;
    case SeasonalLeaderboardCommandType_Rewarded:
        if (state.is_rewarded()) break; // the rewards were granted already
        state.set_is_rewarded(true);
        ProcessGrants(scope.player, command.rewards(), scope.now,
                      scope.CreateContext(GrantContextType::SeasonalLeaderboardReward));
        break;
    default: break;
    }
    return OkResult();
}

void AddSeasonCommands(CommandTable& commands) {
    commands.Add<ActivateSeasonalAchievementCommand>();
    MarkAutomatic<ActivateSeasonalAchievementCommand>();
    commands.Add<ExtendSeasonalAchievementCommand>();
    commands.Add<SeasonalLeaderboardCommand>();
}

} // namespace game
