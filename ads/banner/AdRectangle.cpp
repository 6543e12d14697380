#include "ads/banner/AdRectangle.h"

#include "ads/videos/AdMediationManager.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/scene/Canvas.h"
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

/// `adTop` is the distance from the lower edge of the screen to the top of the ad, the maximum over all phones. `air`
/// is the distance from that edge to `Raised` if there is no ad.
constexpr float adTop = 890, air = 40;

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

void AdRoom::Describe(platform::Description& d) { d.Bind<&AdRoom::AdYields, &AdRoom::AdShrinks>(); }

void AdRoom::Reserve(float height) {
    if (!AdYields || !AdShrinks || std::exchange(taken, height) == height) return;
    if (!sizesWithoutAd) sizesWithoutAd = {AdYields->minimum, AdYields->preferred, AdShrinks->minimum};
    const platform::Vec2 reserved{-1, height};
    AdYields->minimum = height > 0 ? platform::Vec2{0, height} : sizesWithoutAd->minimum;
    AdYields->preferred = height > 0 ? reserved : sizesWithoutAd->preferred;
    AdShrinks->minimum = height > 0 ? platform::Vec2{} : sizesWithoutAd->minimumOfOther;
    auto& look = *AdYields->node->Get<platform::OpacityGroup>();
    look.opacity = height > 0 ? 0 : 1;
    look.blocksTouches = height <= 0;
    AdYields->node->Parent()->RequestLayout();
}

void AdRectangle::Describe(platform::Description& d) {
    d.Bind<&AdRectangle::Mark>();
    d.Optional<&AdRectangle::Placement, &AdRectangle::Raised>();
}

bool AdRectangle::HasRoom() {
    constexpr float minAspectRatio = 2;
    const auto screen = platform::Engine::Get().ScreenSize();
    return screen.y >= minAspectRatio * screen.x;
}

void AdRectangle::OnEnabled() {
    isAllowed = MaySee();
    nextUpdate = {};
    if (isAllowed && IsReloadedByHand()) ServiceLocator::Ads->views->PauseMRECRefresh();
}

void AdRectangle::OnFrame() {
    if (!isAllowed || !ServiceLocator::Ads) return;
    if (!HasRoom())
        GiveRoomBack(); // the window was resized and has no room for an ad
    else if (!ServiceLocator::Ads->views->RectangleUnit().empty())
        MakeRoom(); // in every frame: the ad must not cover `Mark`
    if (Now() < nextUpdate) return;
    nextUpdate = Now() + MRecVisibilityCheckInterval;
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

/// Makes room for the ad. The room stays until the node is disabled, so that nothing moves when a dialog hides the ad.
void AdRectangle::MakeRoom() {
    auto* room = node->GetUpwards<AdRoom>();
    if (!room) return;
    if (Raised && !positionWithoutAd) {
        positionWithoutAd = Raised->AnchoredPosition();
        Raised->SetAnchoredPosition(*positionWithoutAd + platform::Vec2{0, adTop - air});
    }
    room->Reserve(adTop + (Raised ? Raised->Size().y + air : 0));
}

void AdRectangle::GiveRoomBack() {
    if (positionWithoutAd) Raised->SetAnchoredPosition(*positionWithoutAd);
    positionWithoutAd.reset();
    if (auto* room = node->GetUpwards<AdRoom>()) room->Reserve(0);
}

void AdRectangle::OnDisabled() {
    GiveRoomBack();
    if (!std::exchange(isAllowed, false) || !ServiceLocator::Ads) return;
    SetVisible(false);
    if (IsReloadedByHand())
        ServiceLocator::Ads->views->TriggerMrecReload(Placement); // loads a new ad for the next time
}

} // namespace client
