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
} // namespace

void ScreenView::Init(BaseScene& owner, std::string screenId) {
    scene = owner;
    id = std::move(screenId);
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

void ScreenView::ShowScreen(std::string screenId, std::shared_ptr<BaseScreenViewParams> parameters) {
    if (scene->InputEnabled()) WrapErrors(scene->BeginShowScreenAsync(std::move(screenId), std::move(parameters)));
}

Task<void> ScreenView::Show(Ref<ScreenView> from, bool back, bool immediate) {
    if (!back) fromView = from;
    node->SetActive(true);
    OnShowing(back);
    {
        const InputLock lock(*scene);
        co_await Transition(true, back, immediate);
    }
    OnShown(back);
}

Task<void> ScreenView::Hide(bool back, bool immediate) {
    OnHidding(back);
    {
        const InputLock lock(*scene);
        co_await Transition(false, back, immediate);
    }
    node->SetActive(false);
    OnHidden(back);
}

Task<void> ScreenView::BackAsync(bool immediate) {
    std::optional<platform::TaskLock> taskLock(std::in_place, scene->slideQueue);
    co_await taskLock->Acquired();

    const InputLock lock(*scene);
    const auto hideTask = Hide(true, false);
    const bool hasFrom = fromView && fromView != this;
    const auto showTask = hasFrom ? fromView->Show({}, true, immediate) : scene->HandleBackToNullScene();
    co_await hideTask;
    // HandleBackToNullScene may show another screen, which waits for this lock. So release it now.
    if (!hasFrom) taskLock.reset();
    co_await showTask;
}

Task<void> ScreenView::Transition(bool show, bool back, bool immediate) {
    // Screens move left when going forwards, and right when going back.
    const float away = (show != back ? 1 : -1) * platform::designWidth;
    const float start = show ? away : 0, end = show ? 0 : away;
    const auto moveTo = [&](float x) { node->SetAnchoredPosition({x, node->AnchoredPosition().y}); };
    moveTo(immediate ? end : start);
    if (!immediate) co_await platform::MoveXTo(*node, end, {TransitionDuration, platform::Ease::OutQuint});
}

} // namespace client
