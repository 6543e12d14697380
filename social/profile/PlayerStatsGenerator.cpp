#include "social/profile/PlayerStatsGenerator.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/util/Culture.h"
#include "app/util/Lists.h"
#include "match/lifecycle/GameMatchManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/PlayerStats.h"

std::string client::FormatTenths(float value) {
    const long tenths = std::lround(value * 10);
    std::string text = FormatPlainNumber(double(tenths / 10) + .1);
    text.back() = char('0' + tenths % 10);
    return text;
}

namespace client::PlayerStatsGenerator {

namespace {

const game::Player& Record() { return GameState::Player->record; }

int RoundToEven(float value) { return int(std::nearbyint(value)); }

/// Reads the value as a signed number, and returns its absolute value, limited to the largest int.
int ToPositiveInt(std::uint64_t value) {
    const float size = std::abs(float(std::int64_t(value)));
    constexpr int largest = std::numeric_limits<int>::max();
    return size >= float(largest) ? largest : int(size);
}

template <class Stats> const game::PlayerStatistics& FindOrEmpty(const Stats& stats, const std::string& difficulty) {
    const auto found = stats.find(difficulty);
    return found == stats.end() ? game::PlayerStatistics::default_instance() : found->second;
}

/// Returns totals that include unfinished matches. They replace the totals of finished matches where those are unknown.
game::FinishedMatchTotals CountAllTurns(const PlayerStatsByDifficulty& stats) {
    return {stats.TurnsSubmitted, stats.TotalWordsCompleted, stats.TotalBonusSquares};
}

PlayerStatsByDifficulty ConvertStats(const game::PlayerStatistics& stored,
                                     std::optional<game::FinishedMatchTotals> finished = {}) {
    PlayerStatsByDifficulty stats;
    const int matchCount = stored.games_played(), turnCount = stored.turns_submitted();
    if (matchCount < 1) return stats;
    stats.HasStats = true;
    stats.GamesPlayed = matchCount;
    stats.GamesWon = stored.games_won();
    stats.TotalPoints = stored.total_points_won();
    stats.TotalLetters = stored.total_letters_completed();
    stats.TotalBonusSquares = stored.total_bonus_squares();
    stats.HighScore = stored.best_game_to_date();
    stats.TotalWordsCompleted = stored.total_words_completed();
    stats.PerfectRounds = stored.perfect_turns_submitted();
    stats.BestTurn = stored.best_turn_to_date();
    stats.TurnsSubmitted = turnCount;
    stats.CurWinStreak = stored.cur_win_streak();
    stats.PrevWinStreak = stored.prev_win_streak();
    stats.MaxWinStreak = stored.max_win_streak();
    stats.WinRate = float(stats.GamesWon) / float(matchCount);
    stats.AverageScore = stats.TotalPoints / matchCount;
    stats.Finished = finished.value_or(CountAllTurns(stats));
    if (stats.Finished.turns > 0) stats.AverageScorePerTurn = stats.TotalPoints / stats.Finished.turns;
    if (turnCount < 1) return stats;
    stats.PerfectRoundRate = float(stats.PerfectRounds) / float(turnCount);
    return stats;
}

// --- Statistics of bots

/// Returns a bot's finished matches with the player, the latest first.
std::vector<Match> FinishedMatches(std::int64_t botId, std::string_view difficulty = {}) {
    std::vector<Match> matches;
    if (!OnlineMatches()) return matches;
    for (const auto& [id, match] : OnlineMatches()->AllMatches())
        if (match.IsComplete() && Contains(match.Players, botId) &&
            (difficulty.empty() || match.Difficulty == difficulty))
            matches.push_back(match);
    std::ranges::sort(matches, std::greater(), &Match::LastMoveOn);
    return matches;
}

int GetBotELO(std::int64_t botId, int playerELO) {
    constexpr std::int64_t anyBot = -1;
    if (const auto matches = FinishedMatches(botId); !matches.empty() && !matches.front().WinningPlayers.empty())
        if (const auto* outcome = matches.front().GetOutcome(matches.front().WinningPlayers.front()))
            if (const auto outcomeOfBot = outcome->find(anyBot); outcomeOfBot != outcome->end())
                return outcomeOfBot->second.BaseScore + outcomeOfBot->second.Delta;
    return RoundToEven(float(playerELO) * .93f);
}

/// Returns the lengths of the bot's current and previous winning streaks against the player. `defaultStreak` is the
/// assumed number of wins before their first match.
std::pair<int, int> GetBotWinStreak(std::int64_t botId, const std::string& difficulty, int defaultStreak) {
    const auto matches = FinishedMatches(botId, difficulty);
    if (matches.empty()) return {defaultStreak, 0};
    std::array streaks{0, 0};
    std::size_t lossCount = 0;
    for (const Match& match : matches) {
        if (Contains(match.WinningPlayers, botId))
            ++streaks[lossCount];
        else if (++lossCount == streaks.size())
            break;
    }
    // This streak reaches back to the bot's first match with the player, so it may have begun earlier. Adds the wins
    // that the bot is assumed to have had before that match.
    if (lossCount < streaks.size()) streaks[lossCount] += defaultStreak;
    return {streaks[0], streaks[1]};
}

/// A bot's typical results at a difficulty. The "spread" values say how much they vary.
struct BotLevel {
    int highScore, letters, lettersSpread, turns, points, pointsSpread;
};
constexpr BotLevel botLevels[] = {{100, 14, 2, 4, 75, 15}, {150, 21, 2, 8, 100, 25}, {200, 30, 2, 10, 175, 40}};

/// Makes one of the bot's statistics similar to the player's own. Some bots keep all of theirs. Used only in an
/// experiment.
void ImitatePlayerStats(PlayerStatsByDifficulty& stats, std::int64_t botId, const game::PlayerStatistics& playerStats) {
    const auto imitateValue = [&](int& botValue, int playerValue, int spread) {
        if (playerValue > 0) botValue = playerValue + RollSpread(botId, spread, 21);
    };
    switch (botId % 7) {
    case 0: return imitateValue(stats.MaxWinStreak, playerStats.max_win_streak(), 3);
    case 1: return imitateValue(stats.HighScore, playerStats.best_game_to_date(), 20);
    case 2:
        return imitateValue(
            stats.AverageScore,
            playerStats.games_played() ? playerStats.total_points_won() / playerStats.games_played() : 0, 20);
    case 4:
        imitateValue(stats.PerfectRounds, playerStats.perfect_turns_submitted(), 3);
        stats.PerfectRoundRate = float(stats.PerfectRounds) / float(stats.TurnsSubmitted);
        return;
    case 5: return imitateValue(stats.BestTurn, playerStats.best_turn_to_date(), 10);
    case 6:
        if (playerStats.games_played() > 0)
            stats.AverageScorePerTurn =
                (playerStats.turns_submitted() ? playerStats.total_points_won() / playerStats.turns_submitted() : 0) +
                RollSpread(botId, 20, 21);
        return;
    default: return; // all other bots keep their statistics
    }
}

PlayerStatsByDifficulty GenerateBotStats(std::int64_t bot, std::size_t index) {
    const std::string difficulty = Difficulties[index];
    const BotLevel& level = botLevels[index];
    const int factor = 7 * int(index + 1);
    const game::PlayerStatistics& playerStats = FindOrEmpty(Record().player_stats(), difficulty);
    const auto varyAround = [&](int middle, int range) { return middle + RollSpread(bot, range, factor); };

    PlayerStatsByDifficulty stats{.HasStats = true};
    const int matchCount = stats.GamesPlayed = playerStats.games_played() + Roll(bot, 50, factor) + 5;
    const int proposedWins = varyAround(matchCount / 2, matchCount / 4);
    stats.GamesWon = proposedWins < 3 ? 2 : proposedWins;
    stats.HighScore = varyAround(level.highScore, 50);
    stats.TotalLetters = varyAround(level.letters * matchCount, level.lettersSpread * matchCount);
    const int turns = stats.TurnsSubmitted = varyAround(level.turns * matchCount + 3, 3 * matchCount);
    stats.TotalPoints = varyAround(level.points * matchCount, level.pointsSpread * matchCount);
    stats.TotalWordsCompleted = Roll(bot, 3 * matchCount, factor) + stats.TotalLetters / 5 + 10;
    stats.TotalBonusSquares = playerStats.total_bonus_squares() + Roll(bot, matchCount, factor) + 15;
    stats.Finished = CountAllTurns(stats);
    stats.PerfectRounds = turns * (Roll(bot, 40, factor) + 30) / 100;
    stats.BestTurn = varyAround(80, 25);
    stats.WinRate = float(stats.GamesWon) / float(matchCount);
    stats.AverageScore = stats.TotalPoints / matchCount;
    stats.AverageScorePerTurn = stats.TotalPoints / turns;
    stats.PerfectRoundRate = float(stats.PerfectRounds) / float(turns);

    const auto pickShareOfWins = [&](int minPercent, int maxPercent) {
        return RoundToEven(float(RollRange(bot, minPercent, maxPercent, factor)) / 100 * float(stats.GamesWon));
    };
    std::tie(stats.CurWinStreak, stats.PrevWinStreak) = GetBotWinStreak(bot, difficulty, pickShareOfWins(5, 15));
    stats.MaxWinStreak = std::max({1, stats.CurWinStreak, pickShareOfWins(15, 25)});
    if (difficulty == "Hard" && GetExperimentVariant(ExperimentNames::SimilarBotMatch) > 0)
        ImitatePlayerStats(stats, bot, playerStats);
    return stats;
}

} // namespace

int Roll(std::int64_t botId, int range, int factor) {
    return ToPositiveInt(std::uint64_t(botId) - std::uint64_t(Record().id()) * std::uint64_t(factor)) %
           std::max(1, range);
}

int RollSpread(std::int64_t botId, int range, int factor) {
    const auto multiplier = std::uint64_t(factor);
    return ToPositiveInt(multiplier + 7 * multiplier * (std::uint64_t(botId) - std::uint64_t(Record().id()))) %
               std::max(1, range) -
           range / 2;
}

int RollRange(std::int64_t botId, int min, int max, int factor) { return min + Roll(botId, max - min + 1, factor); }

std::optional<PlayerStats> LoadStats(const PlayerProfile& profile) {
    const game::Player& player = Record();
    PlayerStats stats{.SourceProfile = profile};
    if (const auto versus = game::GetVersusStats(player, profile.PlayerId)) stats.VersusStats = *versus;
    const platform::Time installDate = game::ToTime(player.install_date());
    if (profile.PlayerId == player.id()) {
        stats.Elo = int(player.my_elo());
        stats.JoinDate = installDate;
        for (const std::string difficulty : Difficulties)
            stats.PerDifficultyStats[difficulty] = ConvertStats(FindOrEmpty(player.player_stats(), difficulty),
                                                                game::GetFinishedMatchTotals(player, difficulty));
        return stats;
    }
    if (profile.IsBot) {
        stats.Elo = GetBotELO(profile.PlayerId, int(player.my_elo()));
        stats.JoinDate = installDate - std::chrono::days(Roll(profile.PlayerId, 45, 1));
        for (std::size_t i = 0; i < Difficulties.size(); ++i)
            stats.PerDifficultyStats[Difficulties[i]] = GenerateBotStats(profile.PlayerId, i);
        return stats;
    }
    stats.SourceProfile.ParseIfNecessary();
    if (!stats.SourceProfile.HasValidStats) return std::nullopt;
    stats.Elo = stats.SourceProfile.ELOScore;
    stats.JoinDate = stats.SourceProfile.InstallDate;
    for (const std::string difficulty : Difficulties)
        stats.PerDifficultyStats[difficulty] = ConvertStats(FindOrEmpty(stats.SourceProfile.MatchStats, difficulty));
    return stats;
}

int GetWinStreak(const PlayerProfile* profile, const std::string& difficulty) {
    const auto stats = profile ? LoadStats(*profile) : std::nullopt;
    if (!stats) return 0;
    const auto found = stats->PerDifficultyStats.find(difficulty);
    return found == stats->PerDifficultyStats.end() ? 0 : found->second.CurWinStreak;
}

} // namespace client::PlayerStatsGenerator
