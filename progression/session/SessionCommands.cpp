#include "progression/session/SessionCommands.h"

#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "state/FeatureHooks.h"
#include "state/OldRecords.h"
#include "state/Requirements.h"

namespace game {

namespace {

constexpr int maxRecentDays = 30;
} // namespace

PlayerCommand CreateStartSessionCommand() { return Command(StartSessionCommand()); }
PlayerCommand CreateBankSessionTimeCommand() { return Command(BankSessionTimeCommand()); }
PlayerCommand CreateLogDAUCommand(int dayIndex) {
    LogDAUCommand payload;
    payload.set_dau_index(dayIndex);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const StartSessionCommand&, CommandScope& scope) {
    logger.Info("Starting session");
    Player& player = scope.player.record;
    *player.mutable_session_time() = ToTimestamp(scope.now);
    player.set_session_count(player.session_count() + 1);
    player.set_utc_offset_seconds(int(platform::UtcOffset(scope.now).count())); // the time zone may have changed
    // Keeps the smallest UTC offset since each streak was last continued. Otherwise a player who crosses the date line
    // could skip a day and lose the streak.
    for (auto& [streak, offset] : *player.mutable_streak_utc_offsets())
        offset = std::min(offset, player.utc_offset_seconds());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const BankSessionTimeCommand&, CommandScope& scope) {
    Player& player = scope.player.record;
    if (!player.has_session_time()) return OkResult();
    const auto played = std::chrono::floor<std::chrono::seconds>(scope.now - ToTime(player.session_time())).count();
    if (played < 0) {
        logger.Error("Player session time was in the future");
        return OkResult();
    }
    player.set_session_seconds(player.session_seconds() + played);
    player.set_daily_session_seconds(player.daily_session_seconds() + played);
    logger.Info("Banked {} seconds of session time - total played is {}", played, player.session_seconds());
    *player.mutable_session_time() = ToTimestamp(scope.now);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const LogDAUCommand& command, CommandScope& scope) {
    logger.Info("Set dau index to {}", command.dau_index());
    Player& player = scope.player.record;
    player.set_dau_date(command.dau_index());
    if (player.dau_count() > 0) {
        auto& recent = *player.mutable_recent_days_turns_played();
        recent.Add(player.daily_turns_completed());
        if (recent.size() > maxRecentDays) recent.erase(recent.begin(), recent.end() - maxRecentDays);
    }
    player.set_dau_count(player.dau_count() + 1);
    if (CheckFeature(scope.player, KnownETs::FeatureDuelJourney, scope.now))
        player.set_days_since_dj_unlocked(player.days_since_dj_unlocked() + 1);

    player.set_ads_daily_interstitial_count(0);
    player.set_daily_turns_completed(0);
    player.set_daily_session_seconds(0);
    player.set_daily_coin_count(0);
    player.set_rv_daily_turns(0);
    player.set_daily_itt_views(0);
    player.set_daily_rv_views(0);
    player.set_daily_banner_views(0);
    player.set_daily_mrec_views(0);
    player.set_daily_native_views(0);
    player.set_daily_app_open_ad_views(0);
    player.mutable_engagement_mod_values()->erase("dau");
    (*player.mutable_flags())["EOT_RV_DailyCount"] = 0;
    (*player.mutable_flags())["match_of_the_day"] = 0;
    FeatureHooks::ResetDailyBrainChallenge(scope.player);
    TrimRecord(player);
    return OkResult();
}

/// Stores the client's time zone, and returns the player's record. This is the first command that a client sends if a
/// server executes the player's commands.
PlayerCommandResult ExecuteCommand(const InitialHandshakeCommand& command, CommandScope& scope) {
    logger.Info("Processing initial handshake {}", scope.player.record.login_count());
    scope.player.record.set_utc_offset_seconds(command.time_zone_offset_seconds());
    InitialHandshakeCommandResult answer;
    *answer.mutable_player_state() = scope.player.record;
    return OkResult(std::move(answer));
}

void AddSessionCommands(CommandTable& commands) {
    commands.Add<StartSessionCommand>(SavePolicy::Deferred);
    commands.Add<BankSessionTimeCommand>(SavePolicy::Deferred);
    commands.Add<LogDAUCommand>(SavePolicy::Deferred);
    commands.Add<InitialHandshakeCommand>(SavePolicy::UrgentAndServerOnly);
}

} // namespace game
