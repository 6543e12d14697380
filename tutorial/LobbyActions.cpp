// Lesson steps that create matches or open screens.
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "lobby/home/LobbyScene.h"
#include "match/guides/TutorialDialogs.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/practice/PracticeStarter.h"
#include "match/QuibbletsGameboard.h"
#include "match/TutorialHooks.h"
#include "modes/duel_journey/DuelJourneyManager.h"
#include "platform/core/Log.h"
#include "social/account/AccountCreationFlow.h"
#include "state/experiments/FTUEExperiments.h"
#include "state/FtueBoards.h"
#include "tutorial/QuibbletsTutorialView.h"
#include "tutorial/ScriptActions.h"
#include "tutorial/SingleTimeGrantDialog.h"
#include "ui/UIManager.h"

namespace client {

using game::UXScriptAction;
using platform::Task;

namespace {

const platform::Log actionLog("client.ScriptActions");

LobbyScene& Lobby() {
    auto* scene = dynamic_cast<LobbyScene*>(ServiceLocator::UI->ActiveScene());
    if (!scene) throw std::runtime_error("Could not find LobbyScene");
    return *scene;
}

/// Starts the account setup. If an experiment defers the setup, starts one of the player's first matches instead.
Task<void> BeginAccountSetup(UXScriptAction) {
    const std::string difficulty = GameState::CurrentGameDifficulty();
    if (FTUEExperiments::DeferAccountSetup() && game::ShouldGetFtueBoard(*GameState::Player, difficulty)) {
        const auto match = co_await PracticeStarter::Begin(PracticeStarter::ChosenDifficulty(), "new_practice");
        if (!match) throw std::runtime_error("there is no first match");
        co_await Lobby().OpenMatch(match->UniqueId);
    } else {
        co_await AccountCreationFlow::ShowAccountCreationFlow(false);
    }
}

/// Starts a match on the board that the step names. Does nothing if the player already has an unfinished match on this
/// board, unless the step requests a rematch.
Task<void> CreateLevel(UXScriptAction step) {
    const auto& action = step.create_level();
    const PracticeStarter::Clues clues(action.hint_overrides().begin(), action.hint_overrides().end());
    if (action.is_rematch()) {
        const auto board = ShownBoard();
        if (!board) throw std::runtime_error("there is no board");
        co_return co_await board->node->Get<TutorialHooks>()->BeginFTUERematch(action.level_id(), clues);
    }
    for (const auto& [id, match] : GameState::Player->record.practice_matches())
        if (match.status() != game::MatchComplete && match.save_state().level_id() == action.level_id()) co_return;
    const auto match =
        co_await PracticeStarter::BeginLevel(action.level_id(), clues, GameState::CurrentGameDifficulty(), "tutorial");
    if (!match) throw std::runtime_error("there is no level " + action.level_id());
    co_await Lobby().OpenMatch(match->UniqueId);
}

/// Calls `act`, which sends a request to the service. Does nothing while the game is offline. The lesson does not wait
/// for the response, so a new match may appear in the list later.
void RunIfOnline(const std::function<void(GameMatchManager&)>& act) {
    if (auto* matches = OnlineMatches())
        act(*matches);
    else
        actionLog.Warn("Skipping a match action, since the game is offline");
}

void AddMatchActions(ScriptActions& actions) {
    using Action = const UXScriptAction&;
    const auto schedule = [](int count) {
        return [count](Action) {
            RunIfOnline([&](auto& matches) { WrapErrors(matches.Bots().ScheduleBotMatchIfRequired(count)); });
        };
    };
    const auto activate = [](size_t index) {
        return [index](Action) {
            actionLog.Info("Activating {} scheduled bot match!", index ? "second" : "first");
            RunIfOnline([&](auto& matches) { WrapErrors(matches.Bots().ActivateWaitingBotMatch(index)); });
        };
    };
    actions.Add(UXScriptAction::kScheduleBotMatch, schedule(1));
    actions.Add(UXScriptAction::kScheduleSecondBotMatch, schedule(2));
    actions.Add(UXScriptAction::kActivateBotMatch, activate(0));
    actions.Add(UXScriptAction::kActivateSecondBotMatch, activate(1));
    actions.Add(UXScriptAction::kRegisterForRandomMatches, [](Action) {
        RunIfOnline(
            [](auto& matches) { WrapErrors(matches.Service().RegisterForMatches("MainQueue", "DefaultMatchmaking")); });
    });
    actions.Add(UXScriptAction::kCreateLevel, ScriptAction{.begin = &CreateLevel, .waitsForTask = true});
}

} // namespace

void AddLobbyActions(ScriptActions& actions) {
    using Action = const UXScriptAction&;
    AddMatchActions(actions);
    actions.Add(UXScriptAction::kBeginAccountSetup, ScriptAction{.begin = &BeginAccountSetup});
    actions.Add(UXScriptAction::kShowLobbyViewFromAccountCreation, [](Action) {
        if (!Lobby().IsAtHome()) WrapErrors(Lobby().HandleBackToNullScene());
    });
    actions.Add(UXScriptAction::kReturnToLobby, [](Action) {
        const auto board = ShownBoard();
        if (!board) throw std::runtime_error("there is no board");
        board->ExitChosen()(MatchExit::Lobby);
    });
    actions.Add(UXScriptAction::kActivateDuelJourney,
                ScriptAction{.begin = [](UXScriptAction) { return ServiceLocator::DuelJourney->ActivateFtue(); }});
    actions.Add(UXScriptAction::kShowTutorialView, [](Action) {
        (void)Lobby();
        WrapErrors(QuibbletsTutorialView::ShowTutorial(false));
    });
    actions.Add(UXScriptAction::kSingleTimeReward, [](Action step) {
        WrapErrors(SingleTimeGrantDialog::Display(step.single_time_reward().entity_template_id()));
    });
    actions.Add(UXScriptAction::kDisplaySlimTutorial, [](Action) { WrapErrors(SlimTutorialDialog::Display()); });
    actions.Add(UXScriptAction::kShowDifficultyTutorial, [](Action) {
        if (dynamic_cast<LobbyScene*>(ServiceLocator::UI->ActiveScene())) WrapErrors(DifficultyTutorial::Display());
    });
}

} // namespace client
