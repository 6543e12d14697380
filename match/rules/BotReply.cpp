#include "match/rules/BotReply.h"

#include "content/KnownETs.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/TurnTexts.h"

namespace game {

int ChooseBotDifficulty(int matchDifficulty, int curatedMatch, int earlyEasyBots, int matchesStarted) {
    const int easyMatches = earlyEasyBots == 1 ? 3 : earlyEasyBots == 2 ? 10 : -1;
    return curatedMatch >= 1 || matchesStarted <= easyMatches ? KnownETs::BotDifficultyVeryEasy : matchDifficulty;
}

bool ShouldPaceByBoard(int difficulty, int earlyEasyBots) {
    return difficulty == KnownETs::BotDifficultyVeryEasy && earlyEasyBots > 0;
}

client::QuibbletPendingBotTurn GenerateBotTurn(const QuibbletGameState& state, BotTurnRules rules,
                                               const QuibbletTurn& playerTurn, std::chrono::seconds delay, Time now,
                                               const BotReplyTexts& texts, client::Random& random) {
    client::QuibbletPendingBotTurn reply{.TurnDelay = int(delay.count()), .NewGameState = state};
    auto& newState = reply.NewGameState;
    rules.finishedOn = now + delay;
    const auto turn = PlayBotTurn(newState, rules, playerTurn.letters_placed_size(), random);
    reply.SerializedNewGameState = ToJson(newState);
    reply.BotNewMoveDescription = turn.description();

    reply.BotNextMoveCompleted = IsMatchOver(newState, rules.bot, rules.fill.stealing);
    if (reply.BotNextMoveCompleted) {
        const auto winner = DetermineWinner(newState);
        reply.BotMatchCompletedText = GenerateCompleteDescription(
            newState, rules.player, winner, winner == rules.player ? texts.playerName : texts.botName);
    }
    const int turnCount = newState.history_size();
    reply.BotNextMovePNBody = GeneratePushNotifText(turn, texts.botName, turnCount, reply.BotNextMoveCompleted);
    reply.BotNextMovePNTitle = GeneratePushNotifTitle(texts.botName, turnCount, texts.isStakesMatch);
    return reply;
}

std::string ToJson(const QuibbletGameState& state) {
    std::string json;
    if (!google::protobuf::util::MessageToJsonString(state, &json).ok())
        throw std::runtime_error("A match state cannot be written as JSON");
    return json;
}

} // namespace game
