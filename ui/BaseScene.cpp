#include "ui/BaseScene.h"

#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/scene/Assets.h"
#include "ui/ConfirmLeavingScreen.h"
#include "ui/DialogAnimations.h"
#include "ui/UIManager.h"

namespace client {

using platform::Ref;
using platform::Task;

void BaseScene::Describe(platform::Description& d) {
    d.Optional<&BaseScene::screenViews, &BaseScene::ClickCatch, &BaseScene::ShowScreen>();
}

Task<void> BaseScene::Setup(std::shared_ptr<BaseSceneArguments>) {
    LockInput(0);
    for (const ScreenViewInfo& info : screenViews) {
        if (!info.screenView) continue;
        info.screenView->Init(*this, info.id);
        WrapErrors(info.screenView->Hide(false, true));
    }
    if (ClickCatch) ClickCatch->SetAsLastSibling();
    co_return;
}

void BaseScene::OnEscapePressed() {
    if (ServiceLocator::UI) WrapErrors(ServiceLocator::UI->BeginPromptQuit());
}

Ref<ScreenView> BaseScene::GetScreenView(std::string_view id) {
    const auto info = std::ranges::find(screenViews, id, &ScreenViewInfo::id);
    if (info == screenViews.end()) {
        logger.Error("{} no screen with id {}", Type().name, id);
        return {};
    }
    if (info->screenView) return info->screenView;
    if (info->assetPath.empty()) {
        logger.Error("{} missing Screen View or Asset Path", Type().name);
        return {};
    }
    platform::Node* newNode = platform::Assets::Get().Create(info->assetPath, node.Get());
    info->screenView = newNode ? newNode->Get<ScreenView>() : nullptr;
    if (!info->screenView) {
        logger.Error("{} failed to load ScreenView at path {}", Type().name, info->assetPath);
        if (newNode) platform::Destroy(newNode);
        return {};
    }
    if (ClickCatch) ClickCatch->SetAsLastSibling();
    info->screenView->Init(*this, info->id);
    WrapErrors(info->screenView->Hide(false, true));
    return info->screenView;
}

ScreenView* BaseScene::GetActiveScreenView() const {
    for (const ScreenViewInfo& info : screenViews)
        if (info.screenView && info.screenView->IsActive()) return info.screenView.Get();
    return nullptr;
}

Task<void> BaseScene::ShowScreenAsync(Ref<ScreenView> screen, bool immediate, bool back) {
    const platform::TaskLock taskLock(slideQueue);
    co_await taskLock.Acquired();

    IgnoreTapsBriefly(); // a double tap must not press a button of the new screen
    const Ref<ScreenView> from = GetActiveScreenView();
    std::vector<Task<void>> transitions;
    if (from && from != screen) transitions.push_back(from->Hide(back, immediate));
    transitions.push_back(screen->Show(from, back, immediate));
    co_await platform::AllOf(std::move(transitions));
}

Task<Ref<ScreenView>> BaseScene::ShowScreenAsync(std::string id, bool immediate, bool back) {
    const Ref<ScreenView> screen = GetScreenView(id);
    if (screen) co_await ShowScreenAsync(screen, immediate, back);
    co_return screen;
}

/// Waits for the next frame and ignores input meanwhile. Creating, filling and first drawing a screen each take most of
/// a frame, so each of these steps gets a frame of its own.
static Task<void> NextFrameWithInputLocked(BaseScene& scene) {
    const InputLock lock(scene);
    co_await platform::NextFrame();
}

Task<void> BaseScene::BeginShowScreenAsync(std::string id, std::shared_ptr<BaseScreenViewParams> parameters) {
    const bool isNew =
        std::ranges::any_of(screenViews, [&](const ScreenViewInfo& info) { return info.id == id && !info.screenView; });
    const Ref<ScreenView> screen = GetScreenView(id);
    if (!screen) throw std::runtime_error("no screen " + id);
    if (ConfirmLeavingScreen && !co_await ConfirmLeavingScreen()) co_return;
    if (isNew) co_await NextFrameWithInputLocked(*this);
    co_await screen->OnAboutToShow(std::move(parameters));
    if (isNew) co_await NextFrameWithInputLocked(*this);
    co_await ShowScreenAsync(screen);
}

void BaseScene::ShowScreen(std::string id) {
    if (InputEnabled()) WrapErrors(BeginShowScreenAsync(std::move(id)));
}

void BaseScene::LockInput(int change) {
    inputLocks += change;
    if (ClickCatch) ClickCatch->SetActive(inputLocks > 0);
}

} // namespace client
