#include "tutorial/TutorialOverlay.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "match/board/BoardLayout.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/TurnLetters.h"
#include "match/board/TurnLine.h"
#include "match/QuibbletsGameboard.h"
#include "platform/motion/AnimationPlayer.h"
#include "platform/motion/Move.h"
#include "platform/motion/TweenSequence.h"
#include "platform/scene/Assets.h"
#include "state/FeatureHooks.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"

namespace client {

using platform::Node;

/// Whether `name` is a name of this overlay type. Compares the enum values, because some of them have two names.
static bool IsNameOf(game::UxTutorialOverlayType type, const std::string& name) {
    game::UxTutorialOverlayType named{};
    return game::UxTutorialOverlayType_Parse(name, &named) && named == type;
}

void TutorialTextLayout::Describe(platform::Description& d) {
    d.Bind<&TutorialTextLayout::Text, &TutorialTextLayout::ContinueButton>();
    d.Optional<&TutorialTextLayout::Name, &TutorialTextLayout::StandsBelowBoard>();
}

void TutorialOverlay::Describe(platform::Description& d) {
    d.Bind<&TutorialOverlay::NarrativeLayouts, &TutorialOverlay::Gestures, &TutorialOverlay::SkipButton,
           &TutorialOverlay::OnSkipClicked>();
}

void TutorialOverlay::Display(const game::UXScriptActionTutorialOverlay& action) {
    Hide();
    auto* overlay =
        platform::Assets::Get().Create("UI/FTUE/TutorialOverlay", ServiceLocator::UI->Canvases().TutorialCanvas.Get());
    Instance = *overlay->Get<TutorialOverlay>();
    Instance->action = action;
    Instance->Render();
}

void TutorialOverlay::Hide() {
    if (Instance) DestroyNow(*Instance->node);
    Instance = {};
}

void TutorialOverlay::OnDestroyed() {
    if (GestureInstance) platform::Destroy(GestureInstance);
}

void TutorialOverlay::Render() {
    for (const auto& layout : NarrativeLayouts) {
        const bool isSelected = IsNameOf(action.overlay_type(), layout->Name) && !action.body_text().key().empty();
        layout->node->SetActive(isSelected);
        if (!isSelected) continue;
        layout->Text->SetText(Loc::alize(action.body_text()));
        layout->ContinueButton->SetActive(action.show_continue_button());
        if (const auto board = layout->StandsBelowBoard ? ShownBoard() : nullptr)
            layout->node->SetWorldPosition(board->node->Get<TurnLine>()->Middle());
    }
    SkipButton->SetActive(action.enable_skip());
    LayoutGestures();
}

void TutorialOverlay::OnSkipClicked() { WrapErrors(game::FeatureHooks::SkipTutorial(true)); }

void TutorialOverlay::OnFrame() {
    if (gestureLayoutRequired) LayoutGestures();
    // Hide the overlay while a dialog is open, or while the element that it points at is not visible.
    const bool isInSight = !GestureInstance || GestureInstance->IsActiveInTree();
    const bool isUnobstructed = isInSight && (!ServiceLocator::UI || !ServiceLocator::UI->IsDialogOpen());
    if (auto* group = node->Get<platform::OpacityGroup>()) {
        group->opacity = isUnobstructed ? 1 : 0;
        group->blocksTouches = isUnobstructed;
    }
}

Node* TutorialOverlay::FindTarget() const {
    const auto& target = action.gesture_target();
    if (target.highlight_type() == game::UxHighlightElementType::GameboardLetters) {
        const auto board = GameState::Gameboard.lock();
        auto* tile =
            board ? board->node->Get<BoardLayout>()->TileAt({target.highlight_param_1(), target.highlight_param_2()})
                  : nullptr;
        return tile ? tile->node.Get() : nullptr;
    }
    const auto found = ServiceLocator::UI->Highlightables().Get(target.name(), false);
    if (const auto board = ShownBoard()) // if several letters have this name, select the highlighted one
        for (const int slot : board->node->Get<TurnLetters>()->HighlightedSlots()) {
            Node* highlightedLetter = board->node->Get<QuibbletLetterTray>()->SlotContents.at(size_t(slot)).Get();
            if (std::ranges::any_of(found,
                                    [&](const auto& element) { return element->node.Get() == highlightedLetter; }))
                return highlightedLetter;
        }
    return found.empty() ? nullptr : found.front()->node.Get();
}

void TutorialOverlay::LayoutGestures() {
    gestureLayoutRequired = false;
    TutorialGesture* chosen = nullptr;
    for (const auto& gesture : Gestures) {
        const bool isSelected = gesture->GestureName == action.gesture_type();
        gesture->node->SetActive(isSelected);
        if (isSelected) chosen = gesture.Get();
    }
    if (!chosen || !action.reparent_gesture()) return;
    chosen->node->SetActive(false);
    Node* target = FindTarget();
    if (!target) {
        gestureLayoutRequired = true;
        return;
    }
    const auto& gestureTarget = action.gesture_target();
    Node& copy = Copy(*chosen->node, target);
    copy.SetActive(true);
    if (gestureTarget.highlight_type() == game::UxHighlightElementType::GameboardLetters)
        copy.SetScale(gestureTarget.scale_param());
    copy.SetAnchoredPosition({float(gestureTarget.offset_param_x()), float(gestureTarget.offset_param_y())});
    GestureInstance = copy;
    if (action.gesture_type() == "FingerDrag") ShowDragPath(copy);
}

void TutorialOverlay::ShowDragPath(Node& finger) const {
    using platform::Ease, platform::Seconds;
    const auto board = ShownBoard();
    const auto cells = board ? board->node->Get<TurnLetters>()->LockedDropTargets() : std::vector<game::Cell>();
    const auto* tile = cells.empty() ? nullptr : board->node->Get<BoardLayout>()->TileAt(cells.front());
    const auto hands = finger.GetAllBelow<platform::OpacityGroup>();
    // Without a target cell, keep the layout's animation, which moves the finger upwards.
    if (!tile || hands.empty()) return;
    platform::OpacityGroup& hand = *hands.front();
    hand.node->Get<platform::AnimationPlayer>()->SetEnabled(false);
    const platform::Vec3 start = hand.node->WorldPosition(),
                         offset = tile->node->WorldPosition() - finger.WorldPosition();
    platform::TweenSequence()
        .Then(MoveInWorldTo(*hand.node, start, {}))
        .Then(FadeTo(hand, 1, {Seconds(.2)}))
        .Then(MoveInWorldTo(*hand.node, start + offset, {Seconds(1), Ease::InOutQuad}))
        .Then(FadeTo(hand, 0, {Seconds(.3)}))
        .Pause(Seconds(.3))
        .Start(platform::Endless);
}

} // namespace client
