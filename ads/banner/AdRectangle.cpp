#include "ads/banner/AdRectangle.h"

#include "ads/videos/AdMediationManager.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"
#include "state/AdRevenue.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Requirements.h"
#include "ui/UIUtils.h"

namespace client {

using platform::Seconds;

namespace {

constexpr Seconds MRecRefreshInterval(10), MRecVisibilityCheckInterval(.25);

Seconds Now() { return platform::MainLoop::Get().RealTime(); }

bool MaySee() {
    if (!AdRectangle::HasRoom() || !GameState::Player || !ServiceLocator::Ads) return false;
    const game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    return GameConstants::AreAdsEnabled && !game::AreAdsDisabled(player) && !IsAdFree(player, now) &&
           game::CheckFeature(player, KnownETs::FeatureMrec, now);
}
bool IsReloadedByHand() { return GetExperimentVariant(ExperimentNames::ManualMrec01) > 0; }

} // namespace

void AdRectangle::Describe(platform::Description& d) {
    d.Bind<&AdRectangle::Mark>();
    d.Optional<&AdRectangle::Placement>();
}

bool AdRectangle::HasRoom() {
    constexpr float leastShape = 2;
    const auto screen = platform::Engine::Get().ScreenSize();
    return screen.y >= leastShape * screen.x;
}

void AdRectangle::OnEnabled() {
    isWanted = MaySee();
    nextLook = {};
    if (isWanted && IsReloadedByHand()) ServiceLocator::Ads->views->PauseMRECRefresh();
}

void AdRectangle::OnFrame() {
    if (!isWanted || !ServiceLocator::Ads || Now() < nextLook) return;
    nextLook = Now() + MRecVisibilityCheckInterval;
    SetVisible(HasRoom() && IsSceneObjectOnTop(Mark));
    if (!IsReloadedByHand() || Now() <= nextReload) return;
    nextReload = Now() + MRecRefreshInterval;
    ServiceLocator::Ads->views->TriggerMrecReload(Placement);
}

void AdRectangle::SetVisible(bool visible) {
    if (std::exchange(isVisible, visible) == visible) return;
    AdViews& views = *ServiceLocator::Ads->views;
    visible ? views.RenderMRecAd(Placement) : views.HideMRecAd();
    nextReload = Now() + MRecRefreshInterval;
}

void AdRectangle::OnDisabled() {
    if (!std::exchange(isWanted, false) || !ServiceLocator::Ads) return;
    SetVisible(false);
    if (IsReloadedByHand()) ServiceLocator::Ads->views->TriggerMrecReload(Placement); // another one for the next time
}

} // namespace client
