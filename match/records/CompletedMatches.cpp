#include "match/records/CompletedMatches.h"

#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/PlayerActions.h"
#include "state/PlayerNames.h"
#include "state/PlayerStats.h"
#include "state/Resources.h"

namespace game {

namespace {

const platform::Log summaryLog("game.LogMatchEndSummaryCommand");

constexpr int maxRememberedMatches = 2500;

void DeleteOldestMatches(Player& player) {
    auto& recentMatches = *player.mutable_recent_matches_completed();
    const int excess = std::max(0, recentMatches.size() - maxRememberedMatches);
    for (int i = 0; i < excess; ++i) {
        player.mutable_match_coints_awarded()->erase(recentMatches[i]);
        player.mutable_match_opponent_win_streaks()->erase(recentMatches[i]);
    }
    recentMatches.DeleteSubrange(0, excess);
}

enum class FinishedCounter { Turns, Words, BonusSquares };

std::string CounterOf(FinishedCounter counter, const std::string& difficulty) {
    constexpr std::array names{"Turns", "Words", "BonusSquares"};
    return fmt::format("Finished{}-{}", names.at(size_t(counter)), difficulty);
}

bool HasFinishedCounters(const Player& player, const std::string& difficulty) {
    return player.counters().contains(CounterOf(FinishedCounter::Turns, difficulty));
}

/// Adds the match to the player's totals over finished matches of the same difficulty. `stats.games_played` must not
/// include this match yet.
void CountFinishedMatch(LivePlayer& player, const LogMatchCompletedCommand& match, const PlayerStatistics& stats) {
    const auto& mine = match.my_performance();
    const bool isFirst = !HasFinishedCounters(player.record, match.difficulty()) && stats.games_played() > 0;
    const auto add = [&](FinishedCounter counter, int total, int amount) {
        IncrementCounter(player, CounterOf(counter, match.difficulty()), isFirst ? total : amount);
    };
    add(FinishedCounter::Turns, stats.turns_submitted(), mine.turns_submitted());
    add(FinishedCounter::Words, stats.total_words_completed(), mine.total_words_completed());
    add(FinishedCounter::BonusSquares, stats.total_bonus_squares(), mine.total_bonus_squares());
}

/// Adds a finished online match to the player's statistics. Must not be called for a cancelled match.
void CountOnlineMatch(LivePlayer& player, const LogMatchCompletedCommand& match, PlayerStatistics& stats, Time now) {
    UpdateVersusStats(player.record, match.opponent_id(), match.my_performance(), match.their_performance());
    for (const auto& hook : FeatureHooks::OnOnlineMatchCounted) hook(player, match, now);
    CountFinishedMatch(player, match, stats);
    stats.set_games_played(stats.games_played() + 1);
    if (match.did_draw()) {
        stats.set_games_tied(stats.games_tied() + 1);
    } else if (match.did_win()) {
        IncGamesWon(stats);
        IncreasedWinStreakModelEvent event;
        event.set_new_win_streak(stats.cur_win_streak());
        event.set_difficulty(match.difficulty());
        player.Raise(std::move(event));
    } else {
        IncGamesLost(stats);
    }
    stats.set_total_points_won(stats.total_points_won() + match.total_points());
    stats.set_best_game_to_date(std::max(stats.best_game_to_date(), match.total_points()));
}

} // namespace

FinishedMatchTotals GetFinishedMatchTotals(const Player& player, const std::string& difficulty) {
    if (HasFinishedCounters(player, difficulty)) {
        const auto count = [&](FinishedCounter counter) {
            return GetCounterValue(player, CounterOf(counter, difficulty));
        };
        return {count(FinishedCounter::Turns), count(FinishedCounter::Words), count(FinishedCounter::BonusSquares)};
    }
    const auto stats = player.player_stats().find(difficulty);
    if (stats == player.player_stats().end()) return {};
    return {stats->second.turns_submitted(), stats->second.total_words_completed(),
            stats->second.total_bonus_squares()};
}

PlayerCommand CreateLogMatchCompletedCommand(LogMatchCompletedCommand match) { return Command(std::move(match)); }
PlayerCommand CreateLogMatchEndSummaryCommand(const std::vector<std::string>& matchIds,
                                              const std::map<std::string, int>& newStreaks, int keepStreakCost) {
    LogMatchEndSummaryCommand payload;
    payload.mutable_match_ids()->Assign(matchIds.begin(), matchIds.end());
    payload.mutable_new_streaks()->insert(newStreaks.begin(), newStreaks.end());
    payload.set_keep_streak_cost(keepStreakCost);
    return Command(std::move(payload));
}
PlayerCommand CreateSyncELOCommand(std::int64_t elo) {
    SyncELOCommand payload;
    payload.set_elo_value(elo);
    return Command(std::move(payload));
}

static PlayerCommandResult ExecuteCommand(const LogMatchCompletedCommand& match, CommandScope& scope) {
    Player& record = scope.player.record;
    const std::string& id = match.match_id();
    record.mutable_flags()->erase("last_emoji_" + id);
    record.mutable_match_opponent_win_streaks()->erase(id);
    record.mutable_bot_match_difficulty()->erase(id);
    if (client::Contains(record.recent_matches_completed(), id)) return OkResult();
    record.add_recent_matches_completed(id);

    if (match.coins_awarded() > 0) {
        (*record.mutable_match_coints_awarded())[id] = match.coins_awarded();
        record.set_daily_coin_count(record.daily_coin_count() + match.coins_awarded());
    }
    GrantResource(scope.player, KnownETs::Coins, match.coins_awarded(), scope.now,
                  scope.CreateContext(GrantContextType::MatchCompleteReward));
    DeleteOldestMatches(record);
    if (match.was_cancelled()) return OkResult();
    FeatureHooks::LogMatchCompleted(CountStartedMatches(record));
    if (!match.was_practice())
        CountOnlineMatch(scope.player, match, (*record.mutable_player_stats())[match.difficulty()], scope.now);
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const LogMatchEndSummaryCommand& summary, CommandScope& scope) {
    summaryLog.Info("Executing LogMatchEndSummary command.");
    Player& record = scope.player.record;
    if (summary.keep_streak_cost() > 0)
        GrantResource(scope.player, KnownETs::Coins, -summary.keep_streak_cost(), scope.now,
                      scope.CreateContext(GrantContextType::KeepStreakPayment,
                                          {{client::StatsProp::additional_source, std::string("match_end_summary")}}));
    for (const std::string& id : summary.match_ids())
        if (!client::Contains(record.recent_matches_completed(), id)) record.add_recent_matches_completed(id);
    for (const auto& [difficulty, streak] : summary.new_streaks()) {
        PlayerStatistics& stats = (*record.mutable_player_stats())[difficulty];
        if (streak == 0 && stats.cur_win_streak() > 0) stats.set_prev_win_streak(stats.cur_win_streak());
        stats.set_cur_win_streak(streak);
        stats.set_max_win_streak(std::max(stats.max_win_streak(), streak));
    }
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const SyncELOCommand& command, CommandScope& scope) {
    scope.player.record.set_my_elo(command.elo_value());
    return OkResult();
}

void AddCompletedMatchCommands(CommandTable& commands) {
    commands.Add<LogMatchCompletedCommand>();
    commands.Add<LogMatchEndSummaryCommand>();
    commands.Add<SyncELOCommand>();
    MarkAutomatic<SyncELOCommand>();
}

} // namespace game
