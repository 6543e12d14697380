#include "modes/solo/rules/SoloMonth.h"

#include "content/ContentDates.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "state/Commands.h"
#include "state/experiments/ExperimentManager.h"
#include "state/PuzzleDates.h"
#include "state/ReplacedRuns.h"
#include "state/Requirements.h"
#include "state/Resources.h"

namespace game {

using std::chrono::days;

namespace {

constexpr Time dayNumberEpoch = platform::StartOf(std::chrono::sys_days(std::chrono::year(2022) / 1 / 1));
const std::string streakName = "solo";
constexpr auto streakBackupKey = "solo_streak";
constexpr int streakDays = 2; // a streak lapses at the start of the second day after the last solved board

Date LocalDate(Time local) { return FromDateTime(platform::GetStartOfDay(local), DateType_Local); }

int FirstDayOfMonth(const Date& date) {
    Date firstOfMonth = date;
    firstOfMonth.set_day(1);
    return DayNumberOf(ToDateTime(firstOfMonth));
}

void CountStars(SoloGameMetaState& meta, const SoloBoard& board) {
    int& bestStars = (*meta.mutable_stars_earned_per_day())[board.day_index()];
    if (board.stars_earned() <= bestStars) return;
    if (board.day_index() >= FirstDayOfMonth(meta.current_month()))
        meta.set_current_month_stars(meta.current_month_stars() + board.stars_earned() - bestStars);
    bestStars = board.stars_earned();
}

/// Whether `day` is the last day of the previous month. A player who travels west across a time zone can have that day
/// twice.
bool IsRepeatedByTravel(const SoloGameMetaState& meta, int day) {
    const int firstOfMonth = meta.has_current_month() ? FirstDayOfMonth(meta.current_month()) : 0;
    return day < firstOfMonth && day >= firstOfMonth - MaxDaysBack;
}

void ExtendStreak(Player& player, Time now) {
    auto& meta = *player.mutable_solo_game_state()->mutable_meta_state();
    const Date newExpiry = LocalDate(ToLocalTime(now) + days(streakDays));
    if (meta.has_streak_expires_after() && ToDateTime(newExpiry) <= ToDateTime(meta.streak_expires_after()))
        return; // the streak already lasts at least as long
    *meta.mutable_streak_expires_after() = newExpiry;
    RecordStreakDay(player, streakName, now);
}

void CopyStreak(const SoloGameMetaState& from, SoloGameMetaState& to) {
    to.set_current_streak(from.current_streak());
    to.set_last_played_day_in_streak(from.last_played_day_in_streak());
    *to.mutable_streak_expires_after() = from.streak_expires_after();
}

void BreakStreak(Player& player, Time now) {
    auto& meta = *player.mutable_solo_game_state()->mutable_meta_state();
    SoloGameMetaState lostStreak;
    CopyStreak(meta, lostStreak);
    BackUpRun(player, streakBackupKey, meta.last_played_day_in_streak(), lostStreak, now);
    meta.set_prev_streak(meta.current_streak());
    meta.set_current_streak(0);
}

/// Adds the board's day to the streak, at most once. Boards of past days do not count, except a board that was begun on
/// its own day and finished on the next.
void CountForStreak(Player& player, const SoloBoard& board, Time now) {
    const int day = board.day_index();
    if (CountsForDayBefore(player, board, now)) now = ToTime(board.calendar_date());
    auto& meta = *player.mutable_solo_game_state()->mutable_meta_state();
    RestoreStreak(player, now);
    if (HasSoloStreakLapsed(player, now) && meta.current_streak() > 0) BreakStreak(player, now);
    const int today = LocalDayNumber(now);
    if (today != day || !IsNewDay(today, meta.last_played_day_in_streak())) return;
    meta.set_current_streak(meta.current_streak() + 1);
    meta.set_last_played_day_in_streak(today);
    ExtendStreak(player, now);
}

PlayerCommandResult KeepStreak(const SoloGameKeepStreakCommand& command, CommandScope& scope, SoloGameMetaState& meta) {
    if (command.coin_cost() > 0 && GetCoins(scope.player, scope.now) < command.coin_cost())
        return ErrorResult("not enough coins to keep streak");
    const int streakToKeep = SoloStreakToKeep(scope.player, scope.now);
    if (streakToKeep == 0) return ErrorResult("no previous streak to keep");
    meta.set_current_streak(streakToKeep);
    meta.set_prev_streak(0);
    ExtendStreak(scope.player.record, scope.now);
    if (command.coin_cost() > 0)
        GrantResource(scope.player, KnownETs::Coins, -command.coin_cost(), scope.now,
                      scope.CreateContext(GrantContextType::SoloKeepStreak));
    return OkResult();
}

} // namespace

const SoloModeComponent* SoloMode(const LivePlayer& player) {
    return FindComponent<SoloModeComponent>(player, KnownETs::FeatureSoloMode);
}
const SoloMetaTuning* SoloMonthTuning(const LivePlayer& player) {
    const auto* mode = SoloMode(player);
    return mode && mode->has_meta_tuning() ? &mode->meta_tuning() : nullptr;
}
bool IsSoloMetaEnabled(const LivePlayer& player) {
    return GetExperimentVariant(player, client::ExperimentNames::SoloMeta) > 0;
}
bool IsSoloMetaStreakEnabled(const LivePlayer& player) {
    return GetExperimentVariant(player, client::ExperimentNames::SoloMeta) > 1;
}

Time DateOfSoloDay(int day) { return dayNumberEpoch + days(day); }

int DaysInMonth(int year, int month) {
    using namespace std::chrono;
    return int(unsigned((std::chrono::year(year) / month / last).day()));
}
bool AreSameMonth(const Date& one, const Date& other) {
    return one.year() == other.year() && one.month() == other.month();
}

std::array<SoloChest, 4> SoloChests(const LivePlayer& player, const Date& month) {
    constexpr int firstChestStars = 10; // default if the content defines no chests
    const auto* tuning = SoloMonthTuning(player);
    const auto& rewards = tuning ? *tuning : SoloMetaTuning::default_instance();
    const int daysInMonth = DaysInMonth(month.year(), month.month());
    const auto& meta = player.record.solo_game_state().meta_state();
    const bool isThisMonth = AreSameMonth(month, meta.current_month());
    return {{
        {tuning ? tuning->first_chest_star_limit() : firstChestStars, &rewards.first_chest_rewards(),
         isThisMonth && meta.is_rewarded_first_chest()},
        {daysInMonth, &rewards.one_star_rewards(), isThisMonth && meta.is_rewarded_one_star()},
        {2 * daysInMonth, &rewards.two_star_rewards(), isThisMonth && meta.is_rewarded_two_star()},
        {3 * daysInMonth, &rewards.three_star_rewards(), isThisMonth && meta.is_rewarded_three_star()},
    }};
}

int SoloStarsOfMonth(const LivePlayer& player, Time now) {
    const auto& solo = player.record.solo_game_state();
    const Date month = LocalDate(ToLocalTime(now));
    if (solo.has_meta_state())
        return AreSameMonth(solo.meta_state().current_month(), month) ? solo.meta_state().current_month_stars() : 0;
    int stars = 0; // without calendar data, adds up the stars of the boards themselves
    for (const auto& [day, board] : solo.day_states())
        if (board.is_complete() && day >= FirstDayOfMonth(month)) stars += board.stars_earned();
    return stars;
}

bool HasUnseenSoloStars(const Player& player) {
    const auto& meta = player.solo_game_state().meta_state();
    return meta.has_current_month() && meta.prev_seen_stars() < meta.current_month_stars();
}

void OpenSoloMonth(SoloGameState& solo, int day) {
    const bool isFirstMonth = !solo.has_meta_state();
    auto& meta = *solo.mutable_meta_state();
    if (IsRepeatedByTravel(meta, day)) return;
    const Date date = LocalDate(DateOfSoloDay(day));
    const bool isNewMonth = !meta.has_current_month() || !AreSameMonth(meta.current_month(), date);
    *meta.mutable_current_month() = date;
    if (isNewMonth) {
        meta.set_prev_seen_stars(0);
        meta.set_current_month_stars(0);
        meta.set_is_rewarded_first_chest(false);
        meta.set_is_rewarded_one_star(false);
        meta.set_is_rewarded_two_star(false);
        meta.set_is_rewarded_three_star(false);
        const auto isOld = [first = FirstDayOfMonth(date)](const auto& entry) { return entry.first < first; };
        const auto eraseOldEntries = [&](auto& byDay) {
            for (auto entry = byDay.begin(); entry != byDay.end();)
                isOld(*entry) ? void(entry = byDay.erase(entry)) : void(++entry);
        };
        eraseOldEntries(*solo.mutable_day_states());
        eraseOldEntries(*meta.mutable_attempts_per_day());
        eraseOldEntries(*meta.mutable_stars_earned_per_day());
        for (const auto& [boardDay, board] : solo.day_states()) {
            if (!isFirstMonth) break;
            (*meta.mutable_attempts_per_day())[boardDay] = 1;
            if (board.is_complete()) CountStars(meta, board);
        }
    }
}

void RestoreStreak(Player& player, Time now) {
    auto& meta = *player.mutable_solo_game_state()->mutable_meta_state();
    constexpr std::chrono::hours clockTolerance(1); // a correct clock may deviate by this much
    SoloGameMetaState previousStreak;
    if (!RestoreFutureRun(player, streakBackupKey, now + clockTolerance, previousStreak)) return;
    const days playedAhead(meta.current_streak());
    CopyStreak(previousStreak, meta);
    *meta.mutable_streak_expires_after() = LocalDate(ToDateTime(previousStreak.streak_expires_after()) + playedAhead);
    // Allows a new offer to keep the streak, since the player may have declined the last one only because the clock was
    // wrong.
    meta.clear_keep_streak_offered_last_played_day();
}

void CountForMonth(LivePlayer& player, const SoloBoard& board, Time now) {
    if (!IsSoloMetaEnabled(player)) return;
    auto& meta = *player.record.mutable_solo_game_state()->mutable_meta_state();
    CountStars(meta, board);
    const auto* tuning = SoloMonthTuning(player);
    if (tuning && CheckRequirements(tuning->streak_feature_requirements(), player, now))
        CountForStreak(player.record, board, now);
}

bool IsSoloStreakShown(const LivePlayer& player, Time now) {
    const auto* tuning = SoloMonthTuning(player);
    return tuning && player.record.solo_game_state().has_meta_state() &&
           CheckRequirements(tuning->streak_feature_requirements(), player, now);
}

bool HasSoloStreakLapsed(const Player& player, Time now) {
    const auto& meta = player.solo_game_state().meta_state();
    return meta.has_streak_expires_after() &&
           StreakTime(player, streakName, now) >= ToDateTime(meta.streak_expires_after());
}

bool WasBegunOn(const SoloBoard& board, int day) {
    return board.has_calendar_date() && LocalDayNumber(ToTime(board.calendar_date())) == day;
}

bool CountsForDayBefore(const Player& player, const SoloBoard& board, Time now) {
    const int day = board.day_index();
    return board.type() == SoloBoard::Normal && WasBegunOn(board, day) && LocalDayNumber(now) == day + 1 &&
           player.solo_game_state().meta_state().last_played_day_in_streak() < day;
}

int SoloStreakToKeep(const Player& player, Time now) {
    const auto& meta = player.solo_game_state().meta_state();
    const bool wasRefused = meta.keep_streak_offered_last_played_day() >= meta.last_played_day_in_streak();
    if (wasRefused || !HasSoloStreakLapsed(player, now)) return 0;
    return meta.current_streak() > 0 ? meta.current_streak() : meta.prev_streak();
}

bool WouldKeepStreak(const Player& player, const SoloBoard& board, Time now) {
    return CountsForDayBefore(player, board, now) && SoloStreakToKeep(player, now) > 0 &&
           !HasSoloStreakLapsed(player, ToTime(board.calendar_date()));
}

StreakPrice SoloKeepStreakPrice(const LivePlayer& player, int streak) {
    const auto* tuning = SoloMonthTuning(player);
    return tuning ? StreakPrice::Of(tuning->keep_streak_coin_costs(), streak) : StreakPrice();
}

PlayerCommand CreateSoloGameMetaStarsCommand(const Date& month) {
    SoloGameMetaStarsCommand payload;
    *payload.mutable_month() = month;
    return Command(std::move(payload));
}
PlayerCommand CreateSoloGameKeepStreakCommand(bool accepted, int coinCost) {
    SoloGameKeepStreakCommand payload;
    payload.set_accepted(accepted);
    payload.set_coin_cost(coinCost);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const SoloGameMetaStarsCommand& command, CommandScope& scope) {
    Player& record = scope.player.record;
    if (!record.solo_game_state().has_meta_state()) return ErrorResult("null solo game meta state");
    auto& meta = *record.mutable_solo_game_state()->mutable_meta_state();
    if (!AreSameMonth(command.month(), meta.current_month())) return ErrorResult("solo meta current month incorrect");
    if (!HasUnseenSoloStars(record)) return ErrorResult("solo meta seen stars not less than current stars");
    if (!SoloMonthTuning(scope.player)) return ErrorResult("failed to get solo tuning component");

    const int stars = meta.current_month_stars();
    const auto chests = SoloChests(scope.player, command.month());
    constexpr void (SoloGameMetaState::* claimedSetters[])(bool) = {
        &SoloGameMetaState::set_is_rewarded_first_chest, &SoloGameMetaState::set_is_rewarded_one_star,
        &SoloGameMetaState::set_is_rewarded_two_star, &SoloGameMetaState::set_is_rewarded_three_star};
    GrantResult grantResult;
    for (size_t i = 0; i < chests.size(); ++i) {
        if (chests[i].isClaimed || !chests[i].IsReached(stars)) continue;
        auto result = ProcessGrants(scope.player, *chests[i].rewards, scope.now,
                                    scope.CreateContext(GrantContextType::SoloMetaReward));
        std::ranges::move(result.AllGrants, std::back_inserter(grantResult.AllGrants));
        (meta.*claimedSetters[i])(true);
    }
    meta.set_prev_seen_stars(stars);
    SoloGameMetaStarsCommandResult result;
    for (auto& grant : grantResult.Flattened()) *result.add_rewards() = std::move(grant);
    return OkResult(std::move(result));
}

PlayerCommandResult ExecuteCommand(const SoloGameKeepStreakCommand& command, CommandScope& scope) {
    Player& record = scope.player.record;
    if (!record.solo_game_state().has_meta_state()) return ErrorResult("null solo game state meta");
    auto& meta = *record.mutable_solo_game_state()->mutable_meta_state();
    if (!meta.has_streak_expires_after()) return ErrorResult("no prev streak expiry");
    if (meta.keep_streak_offered_last_played_day() >= meta.last_played_day_in_streak())
        return ErrorResult("offered keep for same day");
    if (command.accepted()) return KeepStreak(command, scope, meta);
    meta.set_prev_streak(0);
    meta.set_keep_streak_offered_last_played_day(meta.last_played_day_in_streak());
    return OkResult();
}

void AddSoloMonthCommands(CommandTable& commands) {
    commands.Add<SoloGameKeepStreakCommand>();
    commands.Add<SoloGameMetaStarsCommand>();
}

} // namespace game
