#include "ui/widgets/ResourceWidget.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/core/Log.h"
#include "platform/scene/Description.h"
#include "state/Resources.h"
#include "ui/Icons.h"
#include "ui/UIManager.h"

namespace client {

namespace {

int CurrentValue(int etid) {
    return GameState::Player ? game::GetResourceValue(*GameState::Player, etid, GameTime::Now()) : 0;
}

/// Whether the screen is still processing a touch, such as a move on the board.
bool IsScreenBusy() {
    const BaseScene* scene = ServiceLocator::UI ? ServiceLocator::UI->ActiveScene() : nullptr;
    const ScreenView* screen = scene ? scene->GetActiveScreenView() : nullptr;
    return screen && screen->IsProcessingInput();
}

} // namespace

void ResourceWidget::Describe(platform::Description& d) {
    d.Bind<&ResourceWidget::CurrencyLabel>();
    d.Optional<&ResourceWidget::Icon, &ResourceWidget::resourceEtid, &ResourceWidget::OnCurrencyClicked>();
}

void ResourceWidget::Init(int etid) {
    if (!GameState::Player || !game::FindComponent<game::ResourceComponent>(*GameState::Player, etid))
        return logger.Error("cannot init resource widget with etid {} missing Resource component", etid);
    resourceEtid = etid;
    SetToCurrentValue();
    SetIcon();
    Subscribe();
}

void ResourceWidget::OnEnabled() {
    Subscribe();
    SetToCurrentValue();
}

void ResourceWidget::OnDisabled() { UnSubscribe(); }

void ResourceWidget::SetToCurrentValue() {
    if (!resourceEtid) return;
    counting.Stop();
    SetAmount(CurrentValue(resourceEtid));
}

void ResourceWidget::SetIcon() {
    const auto* asset = game::FindComponent<game::AssetComponent>(*GameState::Player, resourceEtid);
    if (!asset || !asset->has_icon())
        return logger.Error("cannot set icon for resource widget etid {} has no Asset component", resourceEtid);
    if (Icon) SetImage(*Icon, asset->icon());
}

void ResourceWidget::Subscribe() {
    UnSubscribe();
    if (resourceEtid && GameState::Player) GameState::Player->events.On(*this, &ResourceWidget::OnResourceChanged);
}

void ResourceWidget::UnSubscribe() {
    if (GameState::Player) GameState::Player->events.OffAll(*this);
}

void ResourceWidget::OnResourceChanged(const game::ResourceChangedModelEvent& event) {
    if (event.resource_changed() == std::to_string(resourceEtid)) TweenToCurrentValue();
}

void ResourceWidget::TweenToCurrentValue() {
    counting.Stop();
    counting = TweenValue(
        *this, [this] { return currentRenderedAmount; }, [this](int now) { SetAmount(now); },
        CurrentValue(resourceEtid), {std::chrono::seconds(1), platform::Ease::OutSine});
}

void ResourceWidget::SetAmount(int amount) {
    currentRenderedAmount = amount;
    if (CurrencyLabel) CurrencyLabel->SetText(std::to_string(amount));
}

void ResourceWidget::OnCurrencyClicked() {
    const auto shop = Shops.find(resourceEtid);
    if (shop != Shops.end() && !IsScreenBusy()) shop->second();
}

} // namespace client
