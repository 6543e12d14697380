#include "match/TutorialHooks.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "match/board/BoardButtons.h"
#include "match/board/BoardLayout.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/flow/TurnLoop.h"
#include "match/powerups/BoardPowerUps.h"
#include "match/practice/PracticeStarter.h"
#include "match/presentation/TurnScoreAnimation.h"
#include "match/QuibbletsGameboard.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Engine.h"
#include "state/FeatureHooks.h"
#include "state/LivePlayer.h"
#include "ui/SceneBindings.h"
#include "ui/UIManager.h"

namespace client {

using namespace platform;

void TutorialHooks::Lift(std::vector<LiftedNode>& lifted, Node& node) {
    if (!ServiceLocator::UI) return;
    auto& highlightLayer = *ServiceLocator::UI->Canvases().HighlightStage;
    if (node.Parent() == &highlightLayer) return;
    lifted.push_back(
        {node, *node.Parent(), node.SiblingIndex(), node.AnchoredPosition(), node.SizeDelta(), node.Scale()});
    highlightLayer.SetActive(true); // must come first: an inactive parent would disable the node's components
    node.SetParent(&highlightLayer, Keep::PlaceOnScreen);
}

void TutorialHooks::PutBack(std::vector<LiftedNode>& lifted) {
    // In reverse order, so that each node returns to its old place among its siblings.
    for (const auto& entry : std::exchange(lifted, {}) | std::views::reverse) {
        if (!entry.node || !entry.parent) continue;
        entry.node->SetParent(entry.parent.Get(), Keep::PlaceOnScreen);
        entry.node->SetSiblingIndex(entry.index);
    }
}

void TutorialHooks::OnLateFrame() {
    constexpr int framesUntilStable = 5;
    if (const Vec2 screenSize = Engine::Get().ScreenSize(); screenSize != lastScreenSize) { // the window was resized
        lastScreenSize = screenSize;
        realignFramesLeft = framesUntilStable;
    }
    if (realignFramesLeft > 0 && realignFramesLeft-- < framesUntilStable) RealignWithBoard();
}

void TutorialHooks::RealignWithBoard() {
    std::vector<std::vector<LiftedNode>*> liftedGroups{&liftedCells, &liftedSlots, &liftedDragSurface};
    for (auto& [clue, lifted] : liftedClues) liftedGroups.push_back(&lifted);
    for (const auto* lifted : liftedGroups)
        for (const auto& entry : *lifted | std::views::reverse) {
            if (!entry.node || !entry.parent) continue;
            entry.node->SetParent(entry.parent.Get(), Keep::Placement);
            entry.node->SetSiblingIndex(entry.index);
            entry.node->SetSizeDelta(entry.size);
            entry.node->SetAnchoredPosition(entry.position);
            entry.node->SetScale(entry.scale);
        }
    Part<BoardLayout>().FitToAvailableSpace();
    for (auto* lifted : liftedGroups)
        for (const auto& entry : std::exchange(*lifted, {}))
            if (entry.node && entry.parent) Lift(*lifted, *entry.node);
}

void TutorialHooks::FTUEHighlightLetter(game::Cell cell) {
    auto* tile = Part<BoardLayout>().TileAt(cell);
    if (!tile) return;
    Lift(liftedCells, *tile->node);
    // The board handles taps only on its descendants. Lift() has moved this cell to another parent, so its taps are
    // handled here.
    auto& click = tile->node->GetOrAdd<PointerEvents>().click;
    click.RemoveAll();
    click.Add(*this, [this](PointerEvent& event) {
        const bool isOnLetter = event.under && event.under->GetUpwards<QuibbletsPlaceableLetter>();
        if (!isOnLetter) Part<TurnLetters>().MoveSelectedLetter(event.position);
    });
}

void TutorialHooks::FTUEClearLetterHighlights() {
    for (const auto& entry : liftedCells)
        if (entry.node) entry.node->Get<PointerEvents>()->click.RemoveAll();
    PutBack(liftedCells);
}

void TutorialHooks::HighlightClue(Node& clue, bool on) {
    if (on)
        Lift(liftedClues[&clue], clue);
    else
        PutBack(liftedClues[&clue]);
}

void TutorialHooks::FTUEHighlightTopHint(game::Cell cell, bool on) {
    auto* tile = Part<BoardLayout>().TileAt(cell);
    if (tile && tile->Clues) HighlightClue(*tile->Clues->TopHintContainer, on);
}

void TutorialHooks::FTUEHighlightBottomHint(game::Cell cell, bool on) {
    auto* tile = Part<BoardLayout>().TileAt(cell);
    if (tile && tile->Clues) HighlightClue(*tile->Clues->BottomHintContainer, on);
}

void TutorialHooks::PushDraggableSurfaceUp(bool pushUp) {
    if (pushUp)
        Lift(liftedDragSurface, Part<TurnLetters>().DragLayer());
    else
        PutBack(liftedDragSurface);
}

void TutorialHooks::FTUEHighlightTraySlot(int index) {
    auto& letters = Part<TurnLetters>();
    const auto& tray = Part<QuibbletLetterTray>();
    if (index < 0 || index >= int(tray.SlotContents.size())) return;
    auto highlighted = letters.HighlightedSlots();
    highlighted.insert(index);
    letters.HighlightSlots(std::move(highlighted));
    Lift(liftedSlots, *tray.SlotContents[index]);
}

void TutorialHooks::FTUEClearTrayHighlights() {
    FTUEResetTrayHighlights();
    Part<TurnLetters>().SetTrayDraggable(false);
}

void TutorialHooks::FTUEResetTrayHighlights() {
    PutBack(liftedSlots);
    Part<TurnLetters>().ClearSlotHighlights();
}

Task<void> TutorialHooks::FTUEFillTray(std::vector<std::string> trayContents) {
    std::vector<std::string> currentContents;
    for (const auto& letter : Part<TurnLetters>().AllLetters())
        currentContents.push_back(letter->place == LetterPlace::InTray(int(currentContents.size())) ? letter->Letter()
                                                                                                    : "");
    if (currentContents != trayContents) co_await Part<TurnLoop>().DealLetters(std::move(trayContents));
}

void TutorialHooks::FTUEEnableTurnSubmission(bool on) { Part<BoardButtons>().SetSubmissionAllowed(on); }

void TutorialHooks::FTUEToggleBackButton(bool on) { Part<BoardButtons>().ShowBackButton(on); }

void TutorialHooks::FTUETakeBotTurn(std::vector<game::Cell> cells) { WrapErrors(TakeBotTurn(std::move(cells))); }

Task<void> TutorialHooks::TakeBotTurn(std::vector<game::Cell> cells) {
    co_await Part<TurnLoop>().TakeBotTurn(std::move(cells));
    Part<QuibbletsGameboard>().StartGameLoop();
}

Task<void> TutorialHooks::FTUETriggerOpponentSequence() {
    const auto& history = Model().State().history();
    if (!history.empty()) co_await Part<TurnScoreAnimation>().DisplayOpponentTurnSequence(*history.rbegin());
}

Task<void> TutorialHooks::BeginFTUERematch(std::string levelId, std::map<std::string, std::string> overrides) {
    const Match previousMatch = Model().Match();
    const auto newMatch = co_await PracticeStarter::BeginLevel(levelId, std::move(overrides), previousMatch.Difficulty,
                                                               "rematch", previousMatch.UniqueId);
    if (!newMatch) throw std::runtime_error("there is no level " + levelId);
    auto& board = Part<QuibbletsGameboard>();
    board.RenderGameboard(*newMatch, GameState::Player->record.practice_matches().at(newMatch->UniqueId).save_state());
    board.StartGameLoop();
}

void TutorialHooks::TogglePowerUpBarGlow(bool on) { Part<BoardPowerUps>().Bar().ToggleGlow(on); }
void TutorialHooks::PulsePowerups(std::string powerUp) {
    WrapErrors(Part<BoardPowerUps>().Bar().PulsePowerups(std::move(powerUp)));
}

void TutorialHooks::SkipTutorial() { WrapErrors(game::FeatureHooks::SkipTutorial(true)); }

} // namespace client
