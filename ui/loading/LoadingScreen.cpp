#include "ui/loading/LoadingScreen.h"

#include "app/ServiceLocator.h"
#include "platform/motion/Move.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::Ref;
using platform::Task;
using namespace std::chrono_literals;

void LoadingScreen::Describe(platform::Description& d) {
    d.Bind<&LoadingScreen::LoadingScreenCanvasGroup>();
    d.Optional<&LoadingScreen::LoadingScreenTitle, &LoadingScreen::LoadingScreenBody>();
}

Task<void> LoadingScreen::Display(std::string title, std::string body, std::string assetPath) {
    if (title.empty()) title = Loc::alize(game::General, "loading_title_generic");
    if (body.empty()) body = Loc::alize(game::General, "loading_body_generic");
    if (instance) {
        instance->SetTexts(title, body);
        co_return;
    }
    platform::Node* newNode = ServiceLocator::UI ? ServiceLocator::UI->AddRawToSystemCanvas(assetPath) : nullptr;
    instance = newNode ? newNode->Get<LoadingScreen>() : nullptr;
    if (instance) co_await instance->DisplayInstance(title, body);
}

Task<void> LoadingScreen::Hide() {
    const Ref<LoadingScreen> shown = std::exchange(instance, nullptr);
    if (!shown) co_return;
    co_await shown->HideInstance();
    if (shown) platform::Destroy(shown->node);
}

void LoadingScreen::SetVisible(bool visible) {
    if (instance) SafeSetActive(instance->LoadingScreenCanvasGroup, visible);
}

bool LoadingScreen::IsShowingAndVisible() {
    return instance && instance->LoadingScreenCanvasGroup && instance->LoadingScreenCanvasGroup->node->IsActive();
}

void LoadingScreen::SetTexts(const std::string& title, const std::string& body) {
    SafeSetText(LoadingScreenTitle, title);
    SafeSetText(LoadingScreenBody, body);
}

void LoadingScreen::FadeTo(float opacity) {
    platform::StopTweens(*LoadingScreenCanvasGroup);
    platform::FadeTo(*LoadingScreenCanvasGroup, opacity, {.25s});
}

Task<void> LoadingScreen::DisplayInstance(std::string title, std::string body) {
    SetTexts(title, body);
    LoadingScreenCanvasGroup->opacity = 0;
    SafeSetActive(LoadingScreenCanvasGroup, true);
    FadeTo(1);
    co_await platform::Wait(500ms);
}

Task<void> LoadingScreen::HideInstance() {
    FadeTo(0);
    co_await platform::Wait(250ms);
    SafeSetActive(LoadingScreenCanvasGroup, false);
}

} // namespace client
