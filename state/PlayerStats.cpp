#include "state/PlayerStats.h"

#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "state/BoardSizes.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/FormerOpponents.h"
#include "state/PlayerNames.h"

namespace game {

namespace {

constexpr int maxMatchFriends = 500;

} // namespace

std::map<std::string, int> GetDefaultMatchmakingScores() {
    return {{DefaultMatchMakingScore, DefaultMatchmakingScoreValue}};
}

void IncGamesWon(PlayerStatistics& stats) {
    stats.set_games_won(stats.games_won() + 1);
    stats.set_cur_win_streak(stats.cur_win_streak() + 1);
    stats.set_max_win_streak(std::max(stats.max_win_streak(), stats.cur_win_streak()));
}
void IncGamesLost(PlayerStatistics& stats) {
    stats.set_prev_win_streak(stats.cur_win_streak());
    stats.set_cur_win_streak(0);
    stats.set_games_lost(stats.games_lost() + 1);
}

boost::json::object GetSerializedStats(const PlayerStatistics& stats) {
    return {{"TurnsSubmitted", stats.turns_submitted()},
            {"PerfectTurnsSubmitted", stats.perfect_turns_submitted()},
            {"GamesPlayed", stats.games_played()},
            {"GamesLost", stats.games_lost()},
            {"GamesTied", stats.games_tied()},
            {"TotalPointsWon", stats.total_points_won()},
            {"TotalLettersPlayed", stats.total_letters_played()},
            {"TotalLettersCompleted", stats.total_letters_completed()},
            {"TotalBonusSquares", stats.total_bonus_squares()},
            {"BestTurnToDate", stats.best_turn_to_date()},
            {"BestGameToDate", stats.best_game_to_date()},
            {"GamesWon", stats.games_won()},
            {"TotalWordsCompleted", stats.total_words_completed()},
            {"CurWinStreak", stats.cur_win_streak()},
            {"MaxWinStreak", stats.max_win_streak()}};
}

boost::json::object GetMatchStatsMetadata(const Player& player) {
    boost::json::object all;
    for (const char* difficulty : BoardSizes) { // the profile contains statistics only for these board sizes
        const auto entry = player.player_stats().find(difficulty);
        all[difficulty] =
            entry == player.player_stats().end() ? boost::json::object() : GetSerializedStats(entry->second);
    }
    return all;
}

int GetStatsSummedValue(const Player& player, const std::string& name) {
    int sum = 0;
    for (const auto& [difficulty, stats] : GetMatchStatsMetadata(player))
        if (const auto* value = stats.as_object().if_contains(name)) sum += value->to_number<int>();
    return sum;
}

int GetHistoryValue(const Player& player, const std::string& name) {
    if (name == "BonusWords") return player.player_history().total_bonus_words_found();
    if (name == "AdsSeen") return player.player_history().forced_interstitials_seen();
    logger.Error("Unknown history value {}", name);
    return 0;
}

int GetMaxWinStreak(const Player& player) {
    int longest = 0;
    for (const auto& [difficulty, stats] : player.player_stats()) longest = std::max(longest, stats.cur_win_streak());
    return longest;
}

int GetTotalMatchesCompleted(const Player& player) {
    int sum = GetCounterValue(player, "Debug_TotalMatches");
    for (const auto& [difficulty, stats] : player.player_stats()) sum += stats.games_played();
    return sum;
}

int GetAverageDailyTurns(const Player& player) {
    const auto& days = player.recent_days_turns_played();
    if (days.empty()) return player.daily_turns_completed();
    const float sum = float(std::accumulate(days.begin(), days.end(), 0));
    return int(std::nearbyint(sum / float(days.size()))); // std::nearbyint rounds halves to the nearest even number
}

int CountStartedMatches(const Player& player) { return GetCounterValue(player, Counter_MatchesStarted); }

bool HasCompletedTutorial(const Player& player) {
    using namespace KnownETs;
    return IsUXScriptComplete(player, TutorialEndScript) || CheckFlag(player, Flag_FTUEComplete) ||
           (IsUXScriptComplete(player, CuratedFTUELobbyStep) && IsUXScriptComplete(player, FTUEStepInitial)) ||
           CountStartedMatches(player) > Newcomer::MatchesOnFirstBoards;
}

std::optional<VersusStats> GetVersusStats(const Player& player, std::int64_t opponentId) {
    if (const auto entry = player.versus_stats().find(opponentId); entry != player.versus_stats().end())
        return entry->second;
    return FindArchivedOpponent(player, opponentId);
}

void UpdateVersusStats(Player& player, std::int64_t opponentId, const MatchCompletionPerformance& mine,
                       const MatchCompletionPerformance& theirs) {
    VersusStats stats = GetVersusStats(player, opponentId).value_or(VersusStats());
    UpdateVersusStatsWithPerformance(*stats.mutable_my_stats(), mine);
    UpdateVersusStatsWithPerformance(*stats.mutable_their_stats(), theirs);
    (*player.mutable_versus_stats())[opponentId] = std::move(stats);
}

void UpdateVersusStatsWithPerformance(PlayerStatistics& stats, const MatchCompletionPerformance& performance) {
    stats.set_games_played(stats.games_played() + 1);
    if (performance.did_draw())
        stats.set_games_tied(stats.games_tied() + 1);
    else if (performance.did_win())
        IncGamesWon(stats);
    else
        IncGamesLost(stats);
    stats.set_total_bonus_squares(stats.total_bonus_squares() + performance.total_bonus_squares());
    stats.set_turns_submitted(stats.turns_submitted() + performance.turns_submitted());
    stats.set_perfect_turns_submitted(stats.perfect_turns_submitted() + performance.perfect_turns_submitted());
    stats.set_total_letters_played(stats.total_letters_played() + performance.total_letters_completed());
    stats.set_best_turn_to_date(std::max(stats.best_turn_to_date(), performance.best_turn()));
    stats.set_total_points_won(stats.total_points_won() + performance.total_points_won());
    stats.set_best_game_to_date(std::max(stats.best_game_to_date(), performance.total_points_won()));
}

void PlayedMatchFriend(Player& player, std::int64_t playerId, Time now) {
    auto& friends = *player.mutable_match_friends();
    if (!friends.contains(playerId) && friends.size() >= maxMatchFriends) {
        const auto oldest = std::ranges::min_element(friends, {}, [](const auto& entry) {
            return std::pair(entry.second.last_played_timestamp().seconds(), entry.first);
        });
        friends.erase(oldest);
    }
    *friends[playerId].mutable_last_played_timestamp() = ToTimestamp(now);
}

bool IsFriend(const Player& player, std::int64_t playerId) {
    return player.match_friends().contains(playerId) || FeatureHooks::IsPlayerFriend(playerId);
}

} // namespace game
