#include "match/records/MatchResult.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "app/util/SeededRandom.h"
#include "content/KnownETs.h"
#include "levels/LetterBag.h"
#include "match/records/CompletedMatches.h"
#include "match/rules/DuelJourneyHooks.h"
#include "match/rules/MatchHooks.h"
#include "match/rules/MatchPerformance.h"
#include "match/stakes/StakesCommands.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/experiments/FTUEExperiments.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/PlayerStats.h"
#include "state/Tuning.h"
#include "ui/Loc.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

using game::QuibbletGamePlayer;
using game::QuibbletGameState;
namespace KnownETs = game::KnownETs;

namespace {

const platform::Log resultLog("client.GameOverOverlay");

bool IsRecorded(const std::string& matchId) {
    return Contains(GameState::Player->record.recent_matches_completed(), matchId);
}

int RollCoins(const std::string& difficulty, int variant) {
    const int minCoins = (difficulty == "Easy" ? 1 : difficulty == "Medium" ? 2 : 3) + (variant > 1);
    return Random::Shared().Next(minCoins, minCoins + 3);
}

} // namespace

std::int64_t JourneyIdOf(const Match& match) {
    const auto& matches = GameState::Player->record.practice_matches();
    const auto played = matches.find(match.UniqueId);
    return played == matches.end() ? 0 : played->second.event_id();
}

bool IsDuelJourneyMatch(const Match& match) {
    return match.IsPractice && match.LocalType == game::LocalMatchType::DuelsJourney;
}

bool BelongsToMode(const Match& match) { return match.IsPractice && match.LocalType != game::LocalMatchType::Practice; }

std::string InterstitialModeOf(const Match& match) {
    if (IsDuelJourneyMatch(match))
        return JourneyIdOf(match) == firstJourneyId ? "duel_journey_first_match" : "duel_journey_match";
    return match.IsPractice && match.LocalType == game::LocalMatchType::ThemedDaily ? "themed_daily" : "";
}

std::string TypeForAchievements(const Match& match) {
    if (match.IsStakesMatch()) return "challenge";
    if (match.IsFastMatch() || match.IsFastBotsMatch()) return "lightning";
    if (IsDuelJourneyMatch(match)) return "duel_journey";
    return match.IsPractice ? "practice" : "normal";
}

std::string OpponentForAchievements(const Match& match, std::int64_t opponentId) {
    if (game::IsFriend(*GameState::Player, opponentId)) return "friend";
    return match.IsWithPerson() ? "random" : "bot";
}

namespace {

std::vector<game::ActionProperty> ActionProperties(const MatchResult& result) {
    const auto& player = GameState::Player->record;
    const auto& match = result.Match;
    constexpr const char* outcomes[] = {"won", "lost", "draw"};
    const auto stats = player.player_stats().find(match.Difficulty);
    const auto versus = game::GetVersusStats(player, result.OpponentId);
    std::vector<game::ActionProperty> values{
        {game::MatchOutcome, outcomes[int(result.Outcome)]},
        {game::MatchDifficulty, boost::to_lower_copy(match.Difficulty)},
        {game::MatchType, TypeForAchievements(match)},
        {game::MatchOpponent, OpponentForAchievements(match, result.OpponentId)},
        {game::MatchScore, result.MyPerformance.total_points_won()},
        {game::MyWinStreak, stats == player.player_stats().end() ? 0 : stats->second.cur_win_streak()},
        {game::OpponentWinSteakBefore, result.OpponentWinStreak},
        {game::GamesAgainstOpponent, versus ? versus->my_stats().games_played() : 0},
        {game::GamesWonAgainstOpponent, versus ? versus->my_stats().games_won() : 0}};
    const auto journey = IsDuelJourneyMatch(match) ? DuelJourneyHooks::FindStanding() : std::nullopt;
    if (journey && journey->State.progress() == journey->Levels) values.push_back({game::DuelJourneyBoss, 1});
    return values;
}

platform::DetachedTask<void> ScoreMatchAchievements(MatchResult result) {
    const Match& match = result.Match;
    const bool hasGivenUp = match.Conceded && match.ConcededBy == GameState::Player->record.id();
    if ((!match.IsPractice || IsDuelJourneyMatch(match)) && !hasGivenUp && !match.WasCancelled())
        co_await game::FeatureHooks::ScoreAchievements(game::CompleteMatch, ActionProperties(result));
}

std::set<std::string> beingRecorded; // ids of matches whose results are being saved

game::PlayerCommand MakeRecordCommand(const MatchResult& result) {
    const Match& match = result.Match;
    game::LogMatchCompletedCommand completed;
    completed.set_match_id(match.UniqueId);
    completed.set_did_win(result.Outcome == MatchEnding::Won);
    completed.set_did_draw(result.Outcome == MatchEnding::Draw);
    completed.set_total_points(result.MyPerformance.total_points_won());
    completed.set_difficulty(match.Difficulty);
    *completed.mutable_my_performance() = result.MyPerformance;
    *completed.mutable_their_performance() = result.OpponentPerformance;
    completed.set_opponent_id(result.OpponentId);
    completed.set_was_cancelled(match.WasCancelled());
    completed.set_was_conceded(match.Conceded);
    completed.set_coins_awarded(result.Coins);
    completed.set_was_practice(match.IsPractice);
    return game::CreateLogMatchCompletedCommand(std::move(completed));
}

} // namespace

MatchEnding GetMatchOutcome(const Match& match, const QuibbletGamePlayer& me, const QuibbletGamePlayer& opponent) {
    if (match.WasCancelled()) return MatchEnding::Lost;
    if (match.Conceded) return match.ConcededBy == me.player_id() ? MatchEnding::Lost : MatchEnding::Won;
    if (me.score() == opponent.score()) return MatchEnding::Draw;
    return me.score() > opponent.score() ? MatchEnding::Won : MatchEnding::Lost;
}

MatchEnding GetOpponentMatchOutcome(MatchEnding playerOutcome, const Match& match) {
    if (playerOutcome == MatchEnding::Draw) return playerOutcome;
    return playerOutcome == MatchEnding::Won || match.WasCancelled() ? MatchEnding::Lost : MatchEnding::Won;
}

int GetCoinsReward(const Match& match, const QuibbletGameState& state, MatchEnding outcome) {
    const auto& player = *GameState::Player;
    if (IsDuelJourneyMatch(match) && JourneyIdOf(match) == firstJourneyId) return 5;
    if (match.IsPractice || (state.is_prefilled() && FTUEExperiments::PrefillMoreBoards())) return 0;
    if (outcome != MatchEnding::Won || match.IsDuelMatch()) return 0;
    const auto& awarded = player.record.match_coints_awarded();
    if (const auto recordedCoins = awarded.find(match.UniqueId); recordedCoins != awarded.end())
        return recordedCoins->second;
    const bool isAtLimit = player.record.daily_coin_count() >= game::Tuning(player).coins_win_daily_limit();
    const int variant = GetExperimentVariant(ExperimentNames::CoinEconomy01);
    return isAtLimit || IsRecorded(match.UniqueId) || variant < 1 ? 0 : RollCoins(match.Difficulty, variant);
}

int GetCrownsReward(const Match& match, MatchEnding outcome) {
    if (match.IsPractice || !Feature::IsVisible(KnownETs::FeatureCrownsChest)) return 0;
    const auto& crowns = game::Tuning(*GameState::Player).crown_tuning();
    if (outcome == MatchEnding::Lost) return match.Conceded ? 0 : crowns.loss();
    return outcome == MatchEnding::Won ? crowns.win() : crowns.draw();
}

int GetGemsReward(const Match& match, MatchEnding outcome) {
    if (match.IsPractice || !match.IsStakesMatch()) return 0;
    const auto table = game::FindStakes(*GameState::Player, match.UniqueId, match.StakesAmount);
    if (!table) {
        resultLog.Error("Failed to find table config for stakes {}", match.StakesAmount);
        return 0;
    }
    if (outcome != MatchEnding::Won) return outcome == MatchEnding::Draw ? table->buy_in() : 0;
    if (!match.HasCurrentPlayerDepositedStakes()) return 0;
    return match.HasOpponentDepositedStakes() ? table->reward_amount() : table->buy_in();
}

int GetLeaguePointsReward(const Match& match, MatchEnding outcome) {
    if (outcome != MatchEnding::Won || !Feature::IsUnlocked(KnownETs::FeatureLeagues)) return 0;
    return game::FeatureHooks::GetLeaguePointsForAction(match.GetLeagueActionKey(), 1);
}

int BoostLeaguePoints(int points) {
    const auto& booster = GameState::Player->record.league_booster();
    if (points <= 0 || game::ToTime(booster.expiration()) <= GameTime::Now()) return points;
    return int(std::nearbyint(float(booster.multiplier_percent() + 100) / 100 * float(points)));
}

std::optional<MatchResult> ResultOf(const client::Match& match, const QuibbletGameState& state) {
    if (!GameState::Player) return std::nullopt;
    const auto& player = GameState::Player->record;
    const auto* me = game::FindPlayer(state, player.id());
    const auto* opponent = game::FindOpponent(state, player.id());
    if (!me || !opponent) return std::nullopt;

    MatchResult result{.Match = match, .OpponentId = opponent->player_id()};
    // The service may still reject an unconfirmed concession. So the player's first view of the result counts only
    // after the confirmation.
    result.IsFirstView = !match.IsUnconfirmed && IsResultUnrecorded(match);
    result.Outcome = GetMatchOutcome(match, *me, *opponent);
    result.Coins = GetCoinsReward(match, state, result.Outcome);
    result.Crowns = GetCrownsReward(match, result.Outcome);
    result.Gems = GetGemsReward(match, result.Outcome);
    result.UnboostedPoints = GetLeaguePointsReward(match, result.Outcome);
    result.LeaguePoints = BoostLeaguePoints(result.UnboostedPoints);
    result.IsAtCoinLimit = result.IsFirstView && result.Outcome == MatchEnding::Won && !match.IsPractice &&
                           player.daily_coin_count() >= game::Tuning(*GameState::Player).coins_win_daily_limit();
    const auto performance = [&](const QuibbletGamePlayer& gamePlayer, MatchEnding outcome) {
        auto performance = game::GetPerformance(gamePlayer, state, 0);
        performance.set_did_win(outcome == MatchEnding::Won);
        performance.set_did_draw(outcome == MatchEnding::Draw);
        return performance;
    };
    result.MyPerformance = performance(*me, result.Outcome);
    result.OpponentPerformance = performance(*opponent, GetOpponentMatchOutcome(result.Outcome, match));
    const auto& streaks = player.match_opponent_win_streaks();
    if (const auto streak = streaks.find(match.UniqueId); streak != streaks.end())
        result.OpponentWinStreak = streak->second;
    return result;
}

platform::DetachedTask<MatchResult> RecordMatchComplete(MatchResult result) {
    const auto& match = result.Match;
    // Does not ask IsRecorded about the matches of game modes, since a mode uses the same id for all its matches.
    if (BelongsToMode(match)) {
        const auto settlement = MatchHooks::Settlements.find(match.LocalType);
        if (settlement != MatchHooks::Settlements.end()) result = co_await settlement->second(result);
        if (!result.IsFirstView) co_return result;
        MatchHooks::MatchOver(result);
        co_await ScoreMatchAchievements(result);
        co_return result;
    }
    if (!IsRecorded(match.UniqueId)) co_await RecordMatches({result}, {});
    co_return result;
}

platform::DetachedTask<void> RecordMatches(std::vector<MatchResult> results,
                                           std::vector<game::PlayerCommand> additionalCommands) {
    std::erase_if(results, [](const MatchResult& result) {
        return IsRecorded(result.Match.UniqueId) || !beingRecorded.insert(result.Match.UniqueId).second;
    });
    std::vector<game::PlayerCommand> commands;
    for (const MatchResult& result : results) commands.push_back(MakeRecordCommand(result));
    std::ranges::move(additionalCommands, std::back_inserter(commands));
    co_await EnqueueTogether(std::move(commands));
    for (const MatchResult& result : results) beingRecorded.erase(result.Match.UniqueId);

    for (const MatchResult& result : results) {
        const Match& match = result.Match;
        MatchHooks::MatchOver(result);
        if (!match.IsPractice) game::FeatureHooks::UpdateProfileMeta();
        if (!match.IsPractice && result.Outcome == MatchEnding::Won)
            game::FeatureHooks::LogLeagueAction(match.GetLeagueActionKey(), 1);
        co_await ScoreMatchAchievements(result);
    }
}

bool IsResultUnrecorded(const Match& match) { return !IsRecorded(match.UniqueId); }

} // namespace client
