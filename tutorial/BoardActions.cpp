// The steps of lessons that change the open board. A lesson is a tutorial that runs inside the game.
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Holds.h"
#include "match/board/MatchTimer.h"
#include "match/board/TurnLetters.h"
#include "match/flow/TurnLoop.h"
#include "match/QuibbletsGameboard.h"
#include "match/TutorialHooks.h"
#include "tutorial/ScriptActions.h"
#include "ui/BaseScene.h"
#include "ui/UIManager.h"

namespace client {

using game::UXScriptAction;

namespace {

template <class T> T& BoardComponent() {
    const auto board = ShownBoard();
    if (!board) throw std::runtime_error("there is no board");
    return *board->node->Get<T>();
}

std::vector<game::Cell> CellsOf(const google::protobuf::RepeatedPtrField<game::QuibbletPlacedLetter>& letters) {
    std::vector<game::Cell> cells;
    for (const auto& letter : letters) cells.push_back({letter.tile_row(), letter.tile_col()});
    return cells;
}

std::vector<std::string> ToVector(const google::protobuf::RepeatedPtrField<std::string>& texts) {
    return {texts.begin(), texts.end()};
}

void HighlightLetters(const game::UXScriptActionHighlightLetters& step) {
    auto& board = BoardComponent<TutorialHooks>();
    if (!step.on()) board.FTUEClearLetterHighlights();
    for (const auto cell : CellsOf(step.letters())) {
        if (step.is_top_hint())
            board.FTUEHighlightTopHint(cell, step.on());
        else if (step.is_bottom_hint())
            board.FTUEHighlightBottomHint(cell, step.on());
        else if (step.on())
            board.FTUEHighlightLetter(cell);
    }
    ServiceLocator::UI->Canvases().HighlightStage->SetActive(step.on());
}

void HighlightTray(const game::UXScriptActionHighlightTray& step) {
    auto& board = BoardComponent<TutorialHooks>();
    board.FTUEClearTrayHighlights();
    if (step.on())
        for (const int index : step.indices()) board.FTUEHighlightTraySlot(index);
    if (step.reset()) board.FTUEResetTrayHighlights();
}

/// Returns the lock that stops the match timer; null while no lesson stops it. Resetting the lock lets the timer
/// continue.
Holds::Hold& GetClockHold() {
    static Holds::Hold clockHold;
    return clockHold;
}
void SetClockStopped(bool isStopped) {
    GetClockHold() = isStopped ? BoardComponent<MatchTimer>().PauseClock() : nullptr;
}

std::optional<InputLock>& GetInputLock() {
    static std::optional<InputLock> inputLock;
    return inputLock;
}

/// Undoes the changes to the board after a lesson has ended early. Also starts the turn if the lesson has not started
/// it yet.
void RestoreBoard() {
    GetClockHold().reset();
    GetInputLock().reset();
    const auto board = GameState::Gameboard.lock();
    if (!board) return;
    auto& hooks = *board->node->Get<TutorialHooks>();
    hooks.FTUEClearLetterHighlights();
    hooks.FTUEResetTrayHighlights();
    hooks.PushDraggableSurfaceUp(false);
    hooks.FTUEEnableTurnSubmission(true);
    hooks.FTUEToggleBackButton(true);
    hooks.TogglePowerUpBarGlow(false);
    auto& letters = *board->node->Get<TurnLetters>();
    letters.ClearLockedDropTargets();
    letters.SetActiveLettersDraggable(true);
    letters.SetTrayDraggable(true);
    auto& loop = *board->node->Get<TurnLoop>();
    if (!loop.IsSuppressed()) return;
    // The lesson ended before the step that starts the turn, so start it here.
    loop.SuppressGameLoop(false);
    if (board->Model().Phase() != MatchPhase::Idle) board->StartGameLoop();
}

} // namespace

void AddBoardActions(ScriptActions& actions) {
    using Action = const UXScriptAction&;
    actions.Add(UXScriptAction::kHighlightLetters, [](Action step) { HighlightLetters(step.highlight_letters()); });
    actions.Add(UXScriptAction::kHighlightTray, [](Action step) { HighlightTray(step.highlight_tray()); });
    actions.Add(UXScriptAction::kLockDropTarget, [](Action step) {
        const auto& lock = step.lock_drop_target();
        BoardComponent<TurnLetters>().SetLockedDropTargets(lock.on() ? CellsOf(lock.letters())
                                                                     : std::vector<game::Cell>());
    });
    actions.Add(UXScriptAction::kActiveLettersDraggable, [](Action step) {
        BoardComponent<TurnLetters>().SetActiveLettersDraggable(step.active_letters_draggable().draggable());
    });
    actions.Add(UXScriptAction::kPushDraggableSurface, [](Action step) {
        BoardComponent<TutorialHooks>().PushDraggableSurfaceUp(step.push_draggable_surface().push_up());
    });
    actions.Add(UXScriptAction::kEnableTurnSubmission, [](Action step) {
        BoardComponent<TutorialHooks>().FTUEEnableTurnSubmission(step.enable_turn_submission().enabled());
    });
    actions.Add(UXScriptAction::kToggleBackButton, [](Action step) {
        BoardComponent<TutorialHooks>().FTUEToggleBackButton(step.toggle_back_button().on());
    });
    actions.Add(UXScriptAction::kGameInput, [](Action step) {
        GetInputLock().reset();
        if (!step.game_input().enabled()) GetInputLock().emplace(*ServiceLocator::UI->ActiveScene());
    });
    actions.Add(UXScriptAction::kToggleTimer, [](Action step) { SetClockStopped(!step.toggle_timer().on()); });
    actions.Add(UXScriptAction::kFillTray, ScriptAction{.begin =
                                                            [](UXScriptAction step) {
                                                                return BoardComponent<TutorialHooks>().FTUEFillTray(
                                                                    ToVector(step.fill_tray().tray_contents()));
                                                            },
                                                        .waitsForTask = true});
    actions.Add(UXScriptAction::kStartGameLoop, [](Action step) {
        BoardComponent<QuibbletsGameboard>().StartGameLoop(ToVector(step.start_game_loop().tray_contents()));
    });
    actions.Add(UXScriptAction::kSuppressGameLoop,
                [](Action step) { BoardComponent<TurnLoop>().SuppressGameLoop(step.suppress_game_loop().suppress()); });
    actions.Add(UXScriptAction::kBotTurn, [](Action step) {
        BoardComponent<TutorialHooks>().FTUETakeBotTurn(CellsOf(step.bot_turn().letters()));
    });
    actions.Add(UXScriptAction::kPlayOpponentScoreSequence,
                [](Action) { WrapErrors(BoardComponent<TutorialHooks>().FTUETriggerOpponentSequence()); });
    actions.Add(UXScriptAction::kTogglePowerupBarGlow, [](Action step) {
        BoardComponent<TutorialHooks>().TogglePowerUpBarGlow(step.toggle_powerup_bar_glow().on());
    });
    actions.Add(UXScriptAction::kPulsePowerups, [](Action step) {
        if (ShownBoard()) BoardComponent<TutorialHooks>().PulsePowerups(step.pulse_powerups().power_up());
    });
    actions.restore.push_back(&RestoreBoard);
}

} // namespace client
