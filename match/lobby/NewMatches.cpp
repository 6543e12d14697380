#include "match/lobby/NewMatches.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "match/guides/TutorialDialogs.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lobby/ChallengesGameModeView.h"
#include "match/lobby/CreateMatchView.h"
#include "match/lobby/HighStakesView.h"
#include "match/lobby/MatchLimitW2EDialog.h"
#include "match/lobby/SelectGameModeView.h"
#include "match/practice/PracticeStarter.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/FtueBoards.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/MatchStartFailure.h"
#include "ui/loading/LoadingCover.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

namespace {

DetachedTask<std::string> BeginScheduledBotMatch() {
    const LoadingCover cover("create_match_loading_screen");
    const auto created = co_await OnlineMatches()->Bots().ActivateWaitingBotMatch(0);
    co_return created ? created->MatchState.UniqueId : "";
}

bool UsesExperimentScreens() { return GetExperimentVariant(ExperimentNames::UiNewGame) != 0; }

} // namespace

std::string NewMatchScreen() {
    return UsesExperimentScreens() ? SelectGameModeView::ScreenId : CreateMatchView::ScreenId;
}
std::string StakesTablesScreen() {
    return UsesExperimentScreens() ? ChallengesGameModeView::ScreenId : HighStakesView::ScreenId;
}

DetachedTask<void> BeginAndOpen(BaseScene& scene, NewMatch newMatch) {
    std::string id;
    {
        const InputLock lock(scene);
        id = co_await BeginNewMatch(std::move(newMatch));
    }
    if (!id.empty()) ServiceLocator::Matches->OnOpenMatchRequested(id);
}

DetachedTask<void> BeginRandomMatch(BaseScene& scene) {
    const std::string difficulty = GameState::CurrentGameDifficulty();
    if (game::ShouldGetFtueBoard(*GameState::Player, difficulty)) co_return co_await BeginPracticeMatch(scene);
    if (OnlineMatches() && game::CheckFlag(GameState::Player->record, "force_begin_bot_match")) {
        const std::string id = co_await BeginScheduledBotMatch();
        if (!id.empty()) ServiceLocator::Matches->OnOpenMatchRequested(id);
        co_return;
    }
    WrapErrors(
        Enqueue(game::CreateIncrementCounterCommand(GameState::Player->record, difficulty + "MatchesStartedByPlayer")));
    co_await BeginAndOpen(scene, {.Source = "random"});
}

Task<bool> ExplainMode(bool isDuel, bool isFirst) {
    return isDuel ? DuelMatchTutorialDialog::Display(isFirst) : LightningMatchTutorialDialog::Display(isFirst);
}

Task<bool> ExplainModeOnce(bool isDuel) {
    const char* seenFlag = isDuel ? "has_seen_duel_match_tutorial" : "has_seen_fast_match_tutorial";
    if (game::CheckFlag(GameState::Player->record, seenFlag)) co_return true;
    co_return co_await ExplainMode(isDuel, true);
}

DetachedTask<void> BeginFastMatch(BaseScene& scene) {
    if (!co_await ExplainModeOnce(false)) co_return;
    const bool isAgainstBots = GetExperimentVariant(*GameState::Player, ExperimentNames::LightningMatchBots, 0) == 1;
    co_await BeginAndOpen(scene, {.Source = "random", .Options = {.format = isAgainstBots ? "FastBots" : "Fast"}});
}

DetachedTask<void> BeginDuelMatch(BaseScene& scene) {
    if (co_await ExplainModeOnce(true))
        co_await BeginAndOpen(scene, {.Source = "random", .Options = {.format = "Duel"}});
}

DetachedTask<std::string> BeginPractice(BaseScene& scene, std::string difficulty, std::string source,
                                        std::string rematchOf) {
    if (IsMatchLimitW2EHit() && !co_await MatchLimitW2EDialog::Display()) co_return "";
    {
        const InputLock lock(scene);
        const LoadingCover cover("create_match_loading_screen");
        const auto match =
            co_await PracticeStarter::Begin(std::move(difficulty), std::move(source), std::move(rematchOf));
        if (match) co_return match->UniqueId;
    }
    co_await ShowMatchStartFailure();
    co_return "";
}

DetachedTask<void> BeginPracticeMatch(BaseScene& scene) {
    const std::string id = co_await BeginPractice(scene, PracticeStarter::ChosenDifficulty(), "new_practice");
    if (!id.empty()) ServiceLocator::Matches->OnOpenMatchRequested(id);
}

DetachedTask<void> BeginTableStakesMatch(BaseScene& scene, int buyIn) {
    co_await BeginAndOpen(
        scene,
        {.Source = "random", .Options = {.difficulty = GameState::CurrentChallengesDifficulty(), .stakes = buyIn}});
}

} // namespace client
