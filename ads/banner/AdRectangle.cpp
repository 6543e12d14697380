#include "ads/banner/AdRectangle.h"

#include "ads/network/TurnLimit.h"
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

namespace client {

namespace {

constexpr platform::Seconds MRecRefreshInterval(10);

/// On shorter screens it would lie on the button.
bool HasRoom() {
    constexpr float leastShape = 2;
    const auto screen = platform::Engine::Get().ScreenSize();
    return screen.y >= leastShape * screen.x;
}

bool IsWanted() {
    if (!HasRoom() || !GameState::Player || !ServiceLocator::Ads || GetExperimentVariant("mrec_ads") <= 0) return false;
    const game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    return GameConstants::AreAdsEnabled && !game::AreAdsDisabled(player) && !IsAdFree(player, now) &&
           game::CheckFeature(player, KnownETs::FeatureMrec, now);
}
bool IsReloadedByHand() { return GetExperimentVariant("manual_mrec_01") > 0; }

} // namespace

void AdRectangle::Describe(platform::Description& d) { d.Optional<&AdRectangle::Placement>(); }

void AdRectangle::OnEnabled() {
    isShown = IsWanted();
    if (!isShown) return;
    if (IsReloadedByHand()) ServiceLocator::Ads->views->PauseMRECRefresh();
    ServiceLocator::Ads->views->RenderMRecAd(Placement);
    nextReload = platform::MainLoop::Get().RealTime() + MRecRefreshInterval;
}

void AdRectangle::OnFrame() {
    const auto now = platform::MainLoop::Get().RealTime();
    if (!isShown || !ServiceLocator::Ads || now < nextReload) return;
    nextReload = now + MRecRefreshInterval;
    if (IsReloadedByHand()) ServiceLocator::Ads->views->TriggerMrecReload(Placement);
}

void AdRectangle::OnDisabled() {
    if (std::exchange(isShown, false) && ServiceLocator::Ads) ServiceLocator::Ads->views->HideMRecAd();
}

} // namespace client
