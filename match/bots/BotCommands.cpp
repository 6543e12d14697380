#include "match/bots/BotCommands.h"

#include "app/ExperimentNames.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "services/social/matches/Match.h"
#include "state/experiments/ExperimentManager.h"
#include "state/PlayerStats.h"
#include "state/Tuning.h"

namespace game {

namespace {
const platform::Log difficultyLog("game.SetBotMatchDifficultyCommand");
}

PlayerCommand CreateSetBotDelayCommand(std::int64_t botId, int delaySeconds, int ttlSeconds) {
    SetBotDelayCommand payload;
    payload.set_bot_id(botId);
    payload.set_delay_seconds(delaySeconds);
    payload.set_ttl_seconds(ttlSeconds);
    return Command(std::move(payload));
}

PlayerCommand CreateSetBotMatchDifficultyCommand(std::string matchId, int botDifficultyEtid) {
    SetBotMatchDifficultyCommand payload;
    payload.set_match_id(std::move(matchId));
    payload.set_bot_difficulty_etid(botDifficultyEtid);
    return Command(std::move(payload));
}

PlayerCommand CreateRecordBotMatchCreatedCommand() { return Command(RecordBotMatchCreatedCommand()); }

static PlayerCommandResult ExecuteCommand(const SetBotDelayCommand& command, CommandScope& scope) {
    BotDelayState& state = *scope.player.record.mutable_bot_delay_state();
    BotDelay& delay = (*state.mutable_bot_delay_states())[command.bot_id()];
    delay.set_delay_seconds(command.delay_seconds());
    *delay.mutable_delay_expiration() = ToTimestamp(scope.now + std::chrono::seconds(command.ttl_seconds()));
    state.set_next_index(state.next_index() + 1);
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const SetBotMatchDifficultyCommand& command, CommandScope& scope) {
    difficultyLog.Info("Executing SetBotMatchDifficulty command.");
    (*scope.player.record.mutable_bot_match_difficulty())[command.match_id()] = command.bot_difficulty_etid();
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const RecordBotMatchCreatedCommand&, CommandScope& scope) {
    scope.player.record.set_bot_match_create_count(scope.player.record.bot_match_create_count() + 1);
    return OkResult();
}

void AddBotCommands(CommandTable& commands) {
    commands.Add<SetBotDelayCommand>();
    commands.Add<SetBotMatchDifficultyCommand>();
    commands.Add<RecordBotMatchCreatedCommand>();
}

int FindBotDifficulty(const LivePlayer& player, const client::Match& match) {
    using KnownETs::BotDifficultyEasy, KnownETs::BotDifficultyVeryEasy;
    if (match.IsWithPerson()) return 0;
    if (GetExperimentVariant(player, ExperimentNames::BotDifficultyDev)) return KnownETs::BotDifficultyTest;
    if (match.IsPractice) return match.BotDifficultyEtid;
    const auto& difficulties = player.record.bot_match_difficulty();
    if (const auto saved = difficulties.find(match.UniqueId); saved != difficulties.end()) return saved->second;
    const auto& fastMatchDifficulties = Tuning(player).fast_match_bot_difficulties();
    if (match.IsFastBotsMatch() && match.CreatedOn && !fastMatchDifficulties.empty())
        return fastMatchDifficulties[int(match.CreatedOn % fastMatchDifficulties.size())];
    if (GetExperimentVariant(player, ExperimentNames::FtueEasyBots) < 1) return 0;
    const int completedMatches = GetTotalMatchesCompleted(player.record);
    return completedMatches < 1 ? BotDifficultyVeryEasy : completedMatches < 10 ? BotDifficultyEasy : 0;
}

int ChooseBotByRating(const LivePlayer& player) {
    const auto& difficulties = Tuning(player).bot_tuning().bot_difficulties(); // the weakest first
    if (difficulties.empty() || GetTotalMatchesCompleted(player.record) < 1) return 0;
    // For every 30 points of rating, selects the next stronger bot.
    constexpr std::int64_t weakestBotRating = DefaultMatchmakingScoreValue - 5, ratingPerBot = 30;
    const std::int64_t botIndex = (player.record.my_elo() - weakestBotRating + ratingPerBot) / ratingPerBot;
    return difficulties[int(std::clamp<std::int64_t>(botIndex, 0, difficulties.size() - 1))].bot_difficulty_etid();
}

} // namespace game
