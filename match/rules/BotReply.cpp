#include "match/rules/BotReply.h"

#include "content/KnownETs.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/TurnTexts.h"

namespace game {

int ChooseBotDifficulty(int matchDifficulty, int ftueMatchCount, int earlyEasyBotsVariant, int matchesStarted) {
    const int easyMatches = earlyEasyBotsVariant == 1 ? 3 : earlyEasyBotsVariant == 2 ? 10 : -1;
    return ftueMatchCount >= 1 || matchesStarted <= easyMatches ? KnownETs::BotDifficultyVeryEasy : matchDifficulty;
}

bool ShouldSlowDownAsBoardFills(int difficulty, int earlyEasyBotsVariant) {
    return difficulty == KnownETs::BotDifficultyVeryEasy && earlyEasyBotsVariant > 0;
}

client::QuibbletPendingBotTurn GenerateBotTurn(const QuibbletGameState& state, BotTurnRules rules,
                                               const QuibbletTurn& playerTurn, std::chrono::seconds delay, Time now,
                                               const BotReplyContext& context, client::Random& random) {
    client::QuibbletPendingBotTurn reply{.TurnDelay = int(delay.count()), .NewGameState = state};
    auto& newState = reply.NewGameState;
    rules.finishedOn = now + delay;
    const auto turn = PlayBotTurn(newState, rules, playerTurn.letters_placed_size(), random);
    reply.SerializedNewGameState = ToJson(newState);
    reply.BotNewMoveDescription = turn.description();

    reply.BotNextMoveCompleted = IsMatchOver(newState, rules.bot, rules.fill.allowsStealing);
    if (reply.BotNextMoveCompleted) {
        const auto winner = DetermineWinner(newState);
        reply.BotMatchCompletedText = GenerateCompleteDescription(
            newState, rules.player, winner, winner == rules.player ? context.playerName : context.botName);
    }
    const int turnCount = newState.history_size();
    reply.BotNextMovePNBody = GeneratePushNotifText(turn, context.botName, turnCount, reply.BotNextMoveCompleted);
    reply.BotNextMovePNTitle = GeneratePushNotifTitle(context.botName, turnCount, context.isStakesMatch);
    return reply;
}

std::string ToJson(const QuibbletGameState& state) {
    std::string json;
    if (!google::protobuf::util::MessageToJsonString(state, &json).ok())
        throw std::runtime_error("A match state cannot be written as JSON");
    return json;
}

} // namespace game
