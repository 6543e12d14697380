#include "match/board/QuibbletLetterTray.h"

#include "app/SoundManager.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "platform/motion/Move.h"
#include "platform/widgets/Button.h"

namespace client {

using namespace platform;

namespace {
constexpr Seconds slideDuration(.35);
}

void QuibbletLetterTray::Describe(Description& d) {
    d.Bind<&QuibbletLetterTray::Slots, &QuibbletLetterTray::SlotContents, &QuibbletLetterTray::TrashSlots,
           &QuibbletLetterTray::TrashCan, &QuibbletLetterTray::TrashCanDisabledState,
           &QuibbletLetterTray::TrashCanTarget, &QuibbletLetterTray::TrashCanCancelTarget,
           &QuibbletLetterTray::TrashCanContainer, &QuibbletLetterTray::TrashCanBadge,
           &QuibbletLetterTray::TrashCanBadgeLabel, &QuibbletLetterTray::TrashScrimFade,
           &QuibbletLetterTray::LettersInTray, &QuibbletLetterTray::OnTrashCanClicked,
           &QuibbletLetterTray::OnTrashcanCloseClicked>();
    d.Optional<&QuibbletLetterTray::SlotHighlights, &QuibbletLetterTray::RollButton,
               &QuibbletLetterTray::RollTileStartPosition, &QuibbletLetterTray::RollButtonPressed>();
}

void QuibbletLetterTray::UpdateFromMatch() {
    const bool isCovered = Model().IsTrayCovered();
    // Hides the letters while a panel covers the tray, because the panel covers only half of each letter.
    LettersInTray->opacity = isCovered ? 0 : 1;
    TrashCan->SetActive(hasTrash && !isCovered);
    // Hides the roll button if the player has left the match without pressing it.
    if (Model().Phase() == MatchPhase::Idle) SetRollButtonActive(false);
}

void QuibbletLetterTray::SetHasTrash(bool isAvailable) {
    hasTrash = isAvailable;
    UpdateFromMatch();
}

void QuibbletLetterTray::SetTrashEnabled(bool enabled) {
    TrashCan->Get<Button>()->interactable = enabled;
    TrashCanDisabledState->SetActive(!enabled);
}

void QuibbletLetterTray::OnTrashCanClicked() {
    if (!isTrashCanAnimating && !isTrashOpen) WrapErrors(Slide(true));
}

void QuibbletLetterTray::OnTrashcanCloseClicked() {
    if (!isTrashCanAnimating) CloseTrashTray();
}

void QuibbletLetterTray::CloseTrashTray() {
    if (isTrashOpen) WrapErrors(Slide(false));
}

DetachedTask<void> QuibbletLetterTray::Slide(bool open) {
    isTrashOpen = open;
    isTrashCanAnimating = true;
    TrashScrimFade->node->SetActive(true);
    TrashCanContainer->SetActive(true);
    if (!openTrashTrayY) openTrashTrayY = TrashCanContainer->AnchoredPosition().y;
    const float closedY = *openTrashTrayY - TrashCanContainer->Size().y;
    if (open) {
        TrashScrimFade->opacity = 0;
        TrashCanContainer->SetAnchoredPosition({0, closedY});
    }
    FadeTo(*TrashScrimFade, open ? 1 : 0, {slideDuration});
    co_await MoveYTo(*TrashCanContainer, open ? *openTrashTrayY : closedY, {slideDuration, Ease::Linear});
    if (!TrashCanContainer || isTrashOpen != open) co_return;
    isTrashCanAnimating = false;
    TrashScrimFade->node->SetActive(open);
    TrashCanContainer->SetActive(open);
}

void QuibbletLetterTray::UpdateTrashBadge(int count) {
    shownTrashCount = count;
    TrashCanBadge->SetActive(count > 0);
    TrashCanBadgeLabel->SetText(std::to_string(count));
}

void QuibbletLetterTray::JiggleTrashCan() {
    PunchAngle(*TrashCan, 10, Seconds(.5), {10, 1});
    PunchScale(*TrashCan, {.25f, .25f, 0}, Seconds(.5), {15, 1});
}

Task<void> QuibbletLetterTray::AnimateTrashDecrement(float speed) {
    while (shownTrashCount > 0) {
        const Timing timing{Seconds(.05 / speed)};
        co_await ScaleTo(*TrashCanBadge, 1.25f, timing);
        UpdateTrashBadge(shownTrashCount - 1);
        PlayClip("TrashPop");
        co_await ScaleTo(*TrashCanBadge, 1, timing);
    }
}

void QuibbletLetterTray::ShowHighlights(const std::set<int>& slots) {
    for (int i = 0; i < int(SlotHighlights.size()); ++i) SlotHighlights[i]->SetActive(slots.contains(i));
}

void QuibbletLetterTray::SetRollButtonActive(bool active) {
    if (RollButton) RollButton->SetActive(active);
}

Task<void> QuibbletLetterTray::AwaitRollPressed() {
    rollButtonPressedPromise = {};
    return rollButtonPressedPromise.Wait();
}

DetachedTask<void> QuibbletLetterTray::PlayHideRollButtonAnimation() {
    const Vec2 originalPosition = RollButton->AnchoredPosition();
    const Vec3 offscreenPosition = RollButton->WorldPosition() - Vec3{0, ViewHeight() * 2 / 3, 0};
    co_await MoveInWorldTo(*RollButton, offscreenPosition, {Seconds(1.9), Ease::InOutSine});
    if (!RollButton) co_return;
    RollButton->SetActive(false);
    RollButton->SetAnchoredPosition(originalPosition);
}

} // namespace client
