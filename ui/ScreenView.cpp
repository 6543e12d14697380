#include "ui/ScreenView.h"

#include "app/ViewEventBus.h"
#include "platform/motion/Move.h"
#include "platform/scene/Canvas.h"
#include "ui/BaseScene.h"

namespace client {

using platform::Ref;
using platform::Task;

namespace {
constexpr platform::Seconds TransitionDuration{0.3};
}

void ScreenView::Init(BaseScene& owner, std::string given) {
    scene = owner;
    id = std::move(given);
}

void ScreenView::OnShown(bool) {
    game::ScreenShownViewEvent shown;
    shown.set_screen_id(id);
    RaiseViewEvent(std::move(shown));
}

void ScreenView::Back() {
    if (scene->InputEnabled()) WrapErrors(BackAsync(false));
}
bool ScreenView::OnEscapePressed() {
    Back();
    return true;
}

Task<void> ScreenView::Show(Ref<ScreenView> from, bool back, bool immediate) {
    if (!back) fromView = from;
    node->SetActive(true);
    OnShowing(back);
    scene->ToggleInput(false);
    co_await Transition(true, back, immediate);
    scene->ToggleInput(true);
    OnShown(back);
}

Task<void> ScreenView::Hide(bool back, bool immediate) {
    OnHidding(back);
    scene->ToggleInput(false);
    co_await Transition(false, back, immediate);
    scene->ToggleInput(true);
    node->SetActive(false);
    OnHidden(back);
}

Task<void> ScreenView::BackAsync(bool immediate) {
    scene->ToggleInput(false);
    const auto hidden = Hide(true, false);
    const auto shown =
        fromView && fromView != this ? fromView->Show({}, true, immediate) : scene->HandleBackToNullScene();
    co_await hidden;
    co_await shown;
    scene->ToggleInput(true);
}

Task<void> ScreenView::Transition(bool show, bool back, bool immediate) {
    // Forwards everything moves to the left, back to the right.
    const float away = (show != back ? 1 : -1) * platform::designWidth;
    const float start = show ? away : 0, end = show ? 0 : away;
    const auto place = [&](float x) { node->SetAnchoredPosition({x, node->AnchoredPosition().y}); };
    place(immediate ? end : start);
    if (!immediate) co_await platform::MoveXTo(*node, end, {TransitionDuration, platform::Ease::OutQuint});
}

} // namespace client
