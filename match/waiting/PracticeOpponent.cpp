#include "match/waiting/PracticeOpponent.h"

#include "ads/planner/InterstitialPlanner.h"
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "app/ViewEventBus.h"
#include "match/bots/BotCommands.h"
#include "match/lifecycle/MatchProperties.h"
#include "match/presentation/QuibbletBotTurnSplash.h"
#include "match/records/MatchResult.h"
#include "match/rules/BotReply.h"
#include "match/rules/BotTurn.h"
#include "match/rules/MatchEnd.h"
#include "match/turn/MatchStore.h"
#include "match/turn/TurnRecords.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/PlayerStats.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

/// The id of the lesson board on which the bot gets no points for words.
constexpr std::string_view bonusLessonLevel = "bslbl2p8d3b1gtvpelcg";

DetachedTask<void> PracticeOpponent::StoreTurn(game::QuibbletGameState state, bool isOver) {
    co_await Part<MatchStore>().SaveGameState(state, true);
    if (node && isOver) co_await Part<MatchStore>().Complete(std::move(state));
    if (!node) co_return;
    if (isOver) LogMatchCompletion();
    Model().BeginFreshTurn(false);
}

Task<void> PracticeOpponent::ShowInterstitialIfDue() {
    const Match& match = Model().Match();
    const std::string mode = InterstitialModeOf(match);
    if (mode.empty())
        co_await ShowDuePrompt(Transition::DuringMatch, "practice_match");
    else if (match.TurnCount % 2 == 1 && mode != "duel_journey_first_match")
        co_await game::FeatureHooks::ShowInterstitial(mode);
}

Task<void> PracticeOpponent::TakePracticeTurn(std::vector<game::Cell> scriptedCells) {
    const auto& model = Model();
    const auto& match = model.Match();
    const std::int64_t me = model.MyPlayerId();
    co_await Part<QuibbletBotTurnSplash>().Play();
    // Shows no ad before the bot's last turn, because the result follows immediately.
    if (!game::IsNextTurnLast(model.State(), me, model.IsStealingAllowed())) co_await ShowInterstitialIfDue();

    const int startedMatches = GameState::Player ? game::CountStartedMatches(*GameState::Player) : 0;
    const int easyBotsVariant = game::GetExperimentVariant(ExperimentNames::VeryEasyEarlyBots);
    const int matchDifficulty = GameState::Player ? game::FindBotDifficulty(*GameState::Player, match) : 0;
    const int difficulty =
        game::ChooseBotDifficulty(matchDifficulty, model.FTUEMatchCount(), easyBotsVariant, startedMatches);
    const game::BotTurnRules rules{
        .player = me,
        .bot = model.OpponentId(),
        .fill = {.seed = game::GetFillTraySeed(match.UniqueId, match.TurnCount),
                 .allowsStealing = model.IsStealingAllowed()},
        .difficulty = difficulty && GameState::Player
                          ? game::FindComponent<game::BotDifficultyComponent>(*GameState::Player, difficulty)
                          : nullptr,
        .slowsDownAsBoardFills = game::ShouldSlowDownAsBoardFills(difficulty, easyBotsVariant),
        .wordsEarnPoints = match.Level != bonusLessonLevel,
        .finishedOn = GameTime::Now()};
    auto state = model.State();
    const int lettersPlayerPlaced = state.history().empty() ? 0 : state.history().rbegin()->letters_placed_size();
    if (scriptedCells.empty() || rules.difficulty)
        PlayBotTurn(state, rules, lettersPlayerPlaced, Random::Shared());
    else
        PlayScriptedTurn(state, rules, scriptedCells);
    Part<TurnRecords>().RepairLetters(state, "practise");
    const bool isOver = IsMatchOver(state, rules.bot, model.IsStealingAllowed());

    co_await StoreTurn(std::move(state), isOver);
    if (!isOver) RaiseViewEventLater(game::PracticeTurnCompletedViewEvent());
}

} // namespace client
