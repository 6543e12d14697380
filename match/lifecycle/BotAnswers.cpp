#include "match/lifecycle/BotAnswers.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "levels/LetterBag.h"
#include "match/bots/BotCommands.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/rules/BotDelay.h"
#include "match/rules/BotReply.h"
#include "match/rules/WackyMode.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/PlayerStats.h"
#include "state/Requirements.h"
#include "state/Tuning.h"
#include "ui/Loc.h"

namespace client {

namespace {

constexpr int defaultDelaySeconds = 30, greetingLeadSeconds = 35;
constexpr int greetingCount = 10;

game::BotTurnRules MakeBotTurnRules(const Match& match, const game::QuibbletGameState& state) {
    const std::int64_t me = match.MyPlayerId;
    const auto& player = GameState::Player;
    const int difficulty = player ? game::FindBotDifficulty(*player, match) : 0;
    return {.player = me,
            .bot = match.OpponentId(),
            .fill = {.seed = game::GetFillTraySeed(match.UniqueId, state.history_size() + 1),
                     .allowsStealing = Feature::IsUnlocked(KnownETs::FeatureLetterStealing)},
            .difficulty = difficulty ? game::FindComponent<game::BotDifficultyComponent>(*player, difficulty) : nullptr,
            .slowsDownAsBoardFills =
                game::ShouldSlowDownAsBoardFills(difficulty, GetExperimentVariant(ExperimentNames::VeryEasyEarlyBots)),
            .onlyWords = WackyMode::DoOnlyWordsScore(match),
            .finishedOn = GameTime::Now()};
}

int ChooseDelay(const Match& match, const game::QuibbletGameState& state) {
    if (state.is_developer_match()) return game::DeveloperBotDelay;
    if (!GameState::Player) return defaultDelaySeconds;
    const game::LivePlayer& player = *GameState::Player;
    const Time now = GameTime::Now();
    const auto& tuning = game::Tuning(player);
    const auto delayTuning = std::ranges::find_if(tuning.bot_delay_tuning(), [&](const game::BotDelayTuning& entry) {
        return game::CheckRequirements(entry.requirements(), player, now).Successful;
    });
    // The delays in `delayTuning` can last for hours. They apply only to the default format, because the time limits of
    // the other formats are too short for them.
    if (delayTuning != tuning.bot_delay_tuning().end() && match.FormatName == "Default")
        if (const auto assigned =
                game::TryGetExperimentalBotDelay(*delayTuning, player.record.bot_delay_state(), match.OpponentId(),
                                                 player.record.recent_matches_completed_size(), now)) {
            if (assigned->isNew)
                WrapErrors(Enqueue(game::CreateSetBotDelayCommand(match.OpponentId(), assigned->seconds,
                                                                  delayTuning->bot_setting_ttl_seconds())));
            return assigned->seconds;
        }
    const auto* bot = game::FindPlayer(state, match.OpponentId());
    return game::GenerateBotTurnRandomizedDelay(
        tuning.bot_tuning().has_default_turn_delay() ? &tuning.bot_tuning().default_turn_delay() : nullptr,
        {.mode = match.Mode,
         .difficulty = match.Difficulty,
         .turnCount = match.TurnCount,
         .botLetters = bot ? game::CountHeldLetters(*bot) : 0,
         .isDuel = match.IsDuelMatch(),
         .isBotOnline = IsBotOnlineForMatch(match, UnixNow())},
        Random::Shared());
}

std::string ScreenNameOf(std::int64_t playerId) {
    const auto* profile = ServiceLocator::Social ? ServiceLocator::Social->GetCachedProfile(playerId) : nullptr;
    return profile ? profile->ScreenNameWithoutSuffix() : std::string();
}

} // namespace

BotAnswer GenerateBotAnswer(const Match& match, const game::QuibbletGameState& state) {
    if (!match.IsBotMatch || state.history().empty()) return {};
    const std::int64_t bot = match.OpponentId();
    const auto replyDelay = std::chrono::seconds(ChooseDelay(match, state));
    const auto reply = game::GenerateBotTurn(
        state, MakeBotTurnRules(match, state), *state.history().rbegin(), replyDelay, GameTime::Now(),
        {ScreenNameOf(match.MyPlayerId), ScreenNameOf(bot), match.IsStakesMatch()}, Random::Shared());
    BotAnswer answer{.TurnData = reply.SerializedNewGameState,
                     .TurnDelay = reply.TurnDelay,
                     .NewMoveDescription = reply.BotNewMoveDescription,
                     .NextMovePNTitle = reply.BotNextMovePNTitle,
                     .NextMovePNBody = reply.BotNextMovePNBody,
                     .MatchCompletedText = reply.BotMatchCompletedText,
                     .NextMoveCompleted = reply.BotNextMoveCompleted};
    const bool hasChatted = std::ranges::any_of(
        match.ChatMessages, [&](const MatchUserMessage& message) { return message.SentBy != match.MyPlayerId; });
    if (match.TurnCount <= 1 && !hasChatted) {
        answer.ChatMessage = GetInitialBotChat(bot);
        answer.ChatDelay = std::max(0, reply.TurnDelay - greetingLeadSeconds);
    }
    return answer;
}

void TakeInitialBotTurn(const Match& match, game::QuibbletGameState& state) {
    if (match.IsBotMatch) game::PlayOpeningTurn(state, MakeBotTurnRules(match, state), Random::Shared());
}

std::string GetInitialBotChat(std::int64_t bot) {
    if (!GameState::Player) return "";
    const game::LivePlayer& player = *GameState::Player;
    if (player.record.bot_match_count() > 1 || GetCounterValue(player, fmt::format("BotMatches-{}", bot)) > 1)
        return "";
    const std::string key = fmt::format("bot_greeting_{}", Random::Shared().Next(1, greetingCount + 1));
    const bool sendsGreeting = CountStartedMatches(player) <= game::Newcomer::MatchesWithoutAdsOrPowerUps ||
                               Random::Shared().NextDouble() > .1;
    return sendsGreeting && Loc::HasKey(game::General, key) ? Loc::alize(key) : "";
}

} // namespace client
