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
#include "match/presentation/TurnShow.h"
#include "match/QuibbletsGameboard.h"
#include "platform/scene/Engine.h"
#include "state/FeatureHooks.h"
#include "state/LivePlayer.h"
#include "ui/SceneBindings.h"
#include "ui/UIManager.h"

namespace client {

using namespace platform;

void TutorialHooks::Lift(std::vector<Lifted>& lifted, Node& node) {
    if (!ServiceLocator::UI) return;
    auto& stage = *ServiceLocator::UI->Canvases().HighlightStage;
    if (node.Parent() == &stage) return;
    lifted.push_back(
        {node, *node.Parent(), node.SiblingIndex(), node.AnchoredPosition(), node.SizeDelta(), node.Scale()});
    stage.SetActive(true); // must come first: a node in an inactive parent would be hidden
    node.SetParent(&stage, Keep::PlaceOnScreen);
}

void TutorialHooks::PutBack(std::vector<Lifted>& lifted) {
    // In reverse order, so that each node returns to its old place among its siblings.
    for (const auto& each : std::exchange(lifted, {}) | std::views::reverse) {
        if (!each.node || !each.parent) continue;
        each.node->SetParent(each.parent.Get(), Keep::PlaceOnScreen);
        each.node->SetSiblingIndex(each.index);
    }
}

void TutorialHooks::OnLateFrame() {
    constexpr int framesUntilStable = 5;
    if (const Vec2 now = Engine::Get().ScreenSize(); now != lastScreenSize) { // the window was resized
        lastScreenSize = now;
        framesToRealign = framesUntilStable;
    }
    if (framesToRealign > 0 && framesToRealign-- < framesUntilStable) RealignWithBoard();
}

void TutorialHooks::RealignWithBoard() {
    std::vector<std::vector<Lifted>*> liftedGroups{&cells, &slots, &dragSurface};
    for (auto& [half, lifted] : clueHalves) liftedGroups.push_back(&lifted);
    for (const auto* lifted : liftedGroups)
        for (const auto& each : *lifted | std::views::reverse) {
            if (!each.node || !each.parent) continue;
            each.node->SetParent(each.parent.Get(), Keep::Placement);
            each.node->SetSiblingIndex(each.index);
            each.node->SetSizeDelta(each.size);
            each.node->SetAnchoredPosition(each.position);
            each.node->SetScale(each.scale);
        }
    Part<BoardLayout>().FitToAvailableSpace();
    for (auto* lifted : liftedGroups)
        for (const auto& each : std::exchange(*lifted, {}))
            if (each.node && each.parent) Lift(*lifted, *each.node);
}

void TutorialHooks::FTUEHighlightLetter(game::Cell cell) {
    if (auto* tile = Part<BoardLayout>().TileAt(cell)) Lift(cells, *tile->node);
}

void TutorialHooks::FTUEClearLetterHighlights() { PutBack(cells); }

void TutorialHooks::HighlightHalf(Node& half, bool on) {
    if (on)
        Lift(clueHalves[&half], half);
    else
        PutBack(clueHalves[&half]);
}

void TutorialHooks::FTUEHighlightTopHint(game::Cell cell, bool on) {
    auto* tile = Part<BoardLayout>().TileAt(cell);
    if (tile && tile->Clues) HighlightHalf(*tile->Clues->TopHintContainer, on);
}

void TutorialHooks::FTUEHighlightBottomHint(game::Cell cell, bool on) {
    auto* tile = Part<BoardLayout>().TileAt(cell);
    if (tile && tile->Clues) HighlightHalf(*tile->Clues->BottomHintContainer, on);
}

void TutorialHooks::PushDraggableSurfaceUp(bool pushUp) {
    if (pushUp)
        Lift(dragSurface, Part<TurnLetters>().DragLayer());
    else
        PutBack(dragSurface);
}

void TutorialHooks::FTUEHighlightTraySlot(int index) {
    auto& letters = Part<TurnLetters>();
    const auto& tray = Part<QuibbletLetterTray>();
    if (index < 0 || index >= int(tray.SlotContents.size())) return;
    auto highlighted = letters.HighlightedSlots();
    highlighted.insert(index);
    letters.HighlightSlots(std::move(highlighted));
    Lift(slots, *tray.SlotContents[index]);
}

void TutorialHooks::FTUEClearTrayHighlights() {
    FTUEResetTrayHighlights();
    Part<TurnLetters>().SetTrayDraggable(false);
}

void TutorialHooks::FTUEResetTrayHighlights() {
    PutBack(slots);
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

void TutorialHooks::FTUETakeBotTurn(std::vector<game::Cell> letters) { WrapErrors(TakeBotTurn(std::move(letters))); }

Task<void> TutorialHooks::TakeBotTurn(std::vector<game::Cell> letters) {
    co_await Part<TurnLoop>().TakeBotTurn(std::move(letters));
    Part<QuibbletsGameboard>().StartGameLoop();
}

Task<void> TutorialHooks::FTUETriggerOpponentSequence() {
    const auto& history = Model().State().history();
    if (!history.empty()) co_await Part<TurnShow>().DisplayOpponentTurnSequence(*history.rbegin());
}

Task<void> TutorialHooks::BeginFTUERematch(std::string levelId, std::map<std::string, std::string> overrides) {
    const Match previousMatch = Model().Match();
    const auto next = co_await PracticeStarter::BeginLevel(levelId, std::move(overrides), previousMatch.Difficulty,
                                                           "rematch", previousMatch.UniqueId);
    if (!next) throw std::runtime_error("there is no level " + levelId);
    auto& board = Part<QuibbletsGameboard>();
    board.RenderGameboard(*next, GameState::Player->record.practice_matches().at(next->UniqueId).save_state());
    board.StartGameLoop();
}

void TutorialHooks::TogglePowerUpBarGlow(bool on) { Part<BoardPowerUps>().Bar().ToggleGlow(on); }
void TutorialHooks::PulsePowerups(std::string powerUp) {
    WrapErrors(Part<BoardPowerUps>().Bar().PulsePowerups(std::move(powerUp)));
}

void TutorialHooks::SkipTutorial() { WrapErrors(game::FeatureHooks::SkipTutorial(true)); }

} // namespace client
