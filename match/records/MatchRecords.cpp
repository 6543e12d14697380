#include "match/records/MatchRecords.h"

#include "app/ExperimentNames.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "levels/LetterBag.h"
#include "platform/core/Dates.h"
#include "state/AdOffers.h"
#include "state/BoardSizes.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/LivePlayer.h"
#include "state/PlayerNames.h"
#include "state/PlayerStats.h"

namespace game {

namespace {

// Win streaks that decide the difficulty of bots in an experiment. Below `minStreakForNormalBots`, all bots are very
// easy. From `minStreakForVeryHardBots` on, every fifth bot is very hard.
constexpr int minStreakForNormalBots = 3, minStreakForVeryHardBots = 10;

/// In an experiment, makes the match's bot very easy or very hard, depending on the player's win streak.
void ChooseBotForStreak(LivePlayer& player, const LogMatchStartedCommand& match) {
    if (GetExperimentVariant(player, client::ExperimentNames::BotDifficultyStreak) < 1) return;
    const auto& stats = player.record.player_stats();
    const auto found = stats.find(match.difficulty());
    const int streak = found == stats.end() ? 0 : found->second.cur_win_streak();
    auto& difficulties = *player.record.mutable_bot_match_difficulty();
    if (streak < minStreakForNormalBots)
        difficulties[match.match_id()] = KnownETs::BotDifficultyVeryEasy;
    else if (streak >= minStreakForVeryHardBots &&
             GetCounterValue(player, match.difficulty() + "BotMatchesStarted") % 5 == 0)
        difficulties[match.match_id()] = KnownETs::BotDifficultyVeryHard;
}

} // namespace

PlayerCommand CreateLogMatchStartedCommand(const StartedMatch& match) {
    LogMatchStartedCommand command;
    command.set_match_id(match.id);
    command.set_is_bot(match.isBot);
    command.set_is_pvp(match.isPvp);
    command.set_opponent_id(match.opponentId);
    command.set_opponent_win_streak(match.opponentWinStreak);
    command.set_difficulty(match.difficulty);
    return Command(std::move(command));
}

PlayerCommand CreateLogTurnTakenCommand(const TurnRecord& turn) {
    LogTurnTakenCommand command;
    command.set_total_score(turn.totalScore);
    command.set_num_multipliers(turn.numMultipliers);
    command.set_num_words(turn.numWords);
    command.set_letters_placed(turn.lettersPlaced);
    command.set_difficulty(turn.difficulty);
    command.set_incfeatureturns(turn.incFeatureTurns);
    command.set_skipturnscompleted(turn.skipTurnsCompleted);
    return Command(std::move(command));
}

static PlayerCommandResult ExecuteCommand(const LogMatchStartedCommand& command, CommandScope& scope) {
    auto& player = scope.player;
    auto& record = player.record;
    IncrementCounter(player, Counter_MatchesStarted);
    // Removes the first hand-picked board from the list, since the new match uses it.
    if (!record.ftue_levels().empty()) record.mutable_ftue_levels()->erase(record.ftue_levels().begin());
    if (command.is_bot()) {
        record.set_sequential_bot_matches(record.sequential_bot_matches() + 1);
        record.set_bot_match_count(record.bot_match_count() + 1);
        record.set_last_bot_match_time(int(ToUnixTime(scope.now)));
        IncrementCounter(player, fmt::format("BotMatches-{}", command.opponent_id()));
        if (command.is_pvp()) {
            ChooseBotForStreak(player, command);
            IncrementCounter(player, command.difficulty() + "BotMatchesStarted");
        }
    }
    if (client::Contains(BoardSizes, command.difficulty()) || command.difficulty() == "Mini")
        IncrementCounter(player, command.difficulty() + "MatchesStarted");
    if (command.is_pvp()) {
        if (!command.is_bot()) record.set_sequential_bot_matches(0);
        record.set_pvp_match_count(record.pvp_match_count() + 1);
        (*record.mutable_match_opponent_win_streaks())[command.match_id()] = command.opponent_win_streak();
    }
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const LogTurnTakenCommand& command, CommandScope& scope) {
    auto& player = scope.player;
    auto& record = player.record;
    record.set_turns_since_ad_free_prompt_bundle(record.turns_since_ad_free_prompt_bundle() + 1);
    record.set_rv_daily_turns(record.rv_daily_turns() + 1);
    (*record.mutable_flags())["EOT_RV_TurnCount"] = 0;
    for (const auto& name : TurnCounters::GetAllTurnCounterNames()) ++(*record.mutable_turn_counters())[name];
    if (command.skipturnscompleted()) {
        record.set_ftue_turns_submitted(record.ftue_turns_submitted() + 1);
    } else {
        record.set_turns_completed(record.turns_completed() + 1);
        if (command.incfeatureturns()) IncTurnsCompletedForFeatures(player, 1);
    }
    record.set_daily_turns_completed(record.daily_turns_completed() + 1);

    auto& presentations = *record.mutable_forced_presentations();
    // Creates the entry for interstitials if it is missing, so that this turn is counted there, too.
    (void)presentations[KnownETs::InterstitialAdEtid];
    for (auto& [etid, presentation] : presentations)
        presentation.set_turns_since_last_forced_interstitial(presentation.turns_since_last_forced_interstitial() + 1);

    auto& stats = (*record.mutable_player_stats())[command.difficulty()];
    stats.set_turns_submitted(stats.turns_submitted() + 1);
    if (command.letters_placed() == TraySize) stats.set_perfect_turns_submitted(stats.perfect_turns_submitted() + 1);
    stats.set_best_turn_to_date(std::max(stats.best_turn_to_date(), command.total_score()));
    stats.set_total_letters_completed(stats.total_letters_completed() + command.letters_placed());
    stats.set_total_bonus_squares(stats.total_bonus_squares() + command.num_multipliers());
    stats.set_total_words_completed(stats.total_words_completed() + command.num_words());
    auto& history = *record.mutable_player_history(); // shown to other players
    history.set_total_words_found(history.total_words_found() + command.num_words());
    IncRvBeforeTurnCounter(player);
    return OkResult();
}

void AddMatchRecordCommands(CommandTable& commands) {
    commands.Add<LogMatchStartedCommand>();
    commands.Add<LogTurnTakenCommand>();
}

} // namespace game
