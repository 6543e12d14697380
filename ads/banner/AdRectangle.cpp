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

/// The highest position of the ad's top edge, measured from the lower edge of the screen, and the gap between the ad
/// and `RaisedNode`. Both are in layout units.
constexpr float maxAdTop = 890, gapAroundRaisedNode = 40;

Seconds Now() { return platform::MainLoop::Get().RealTime(); }

bool CanSeeRectangles() {
    if (!AdRectangle::FitsScreen() || !GameState::Player || !ServiceLocator::Ads) return false;
    const game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    return GameConstants::AreAdsEnabled && !game::AreAdsDisabled(player) && !IsAdFree(player, now) &&
           game::CheckFeature(player, KnownETs::FeatureMrec, now);
}
bool IsReloadedByGame() { return GetExperimentVariant(ExperimentNames::ManualMrec01) > 0; }

} // namespace

void AdSpace::Describe(platform::Description& d) { d.Bind<&AdSpace::HiddenRow, &AdSpace::ShrinkingRow>(); }

void AdSpace::Reserve(float height) {
    if (!HiddenRow || !ShrinkingRow || std::exchange(reservedHeight, height) == height) return;
    if (!sizesWithoutAd) sizesWithoutAd = {HiddenRow->minimum, HiddenRow->preferred, ShrinkingRow->minimum};
    const platform::Vec2 reserved{-1, height};
    HiddenRow->minimum = height > 0 ? platform::Vec2{0, height} : sizesWithoutAd->minimum;
    HiddenRow->preferred = height > 0 ? reserved : sizesWithoutAd->preferred;
    ShrinkingRow->minimum = height > 0 ? platform::Vec2{} : sizesWithoutAd->minimumOfShrinkingRow;
    auto& opacityGroup = *HiddenRow->node->Get<platform::OpacityGroup>();
    opacityGroup.opacity = height > 0 ? 0 : 1;
    opacityGroup.blocksTouches = height <= 0;
    HiddenRow->node->Parent()->RequestLayout();
}

void AdRectangle::Describe(platform::Description& d) {
    d.Bind<&AdRectangle::WatchedNode>();
    d.Optional<&AdRectangle::Placement, &AdRectangle::RaisedNode>();
}

bool AdRectangle::FitsScreen() {
    constexpr float minAspectRatio = 2;
    const auto screen = platform::Engine::Get().ScreenSize();
    return screen.y >= minAspectRatio * screen.x;
}

void AdRectangle::OnEnabled() {
    isAllowed = CanSeeRectangles();
    nextUpdate = {};
    if (isAllowed && IsReloadedByGame()) ServiceLocator::Ads->views->PauseMRECRefresh();
}

void AdRectangle::OnFrame() {
    if (!isAllowed || !ServiceLocator::Ads) return;
    if (!FitsScreen())
        RemoveRoomForAd(); // the window was resized and no longer has room for an ad
    else if (!ServiceLocator::Ads->views->RectangleUnit().empty())
        MakeRoomForAd(); // before the ad appears, which would otherwise cover widgets
    if (Now() < nextUpdate) return;
    nextUpdate = Now() + MRecVisibilityCheckInterval;
    SetVisible(FitsScreen() && IsSceneObjectOnTop(WatchedNode));
    if (!IsReloadedByGame() || Now() <= nextReload) return;
    nextReload = Now() + MRecRefreshInterval;
    ServiceLocator::Ads->views->TriggerMrecReload(Placement);
}

void AdRectangle::SetVisible(bool visible) {
    if (std::exchange(isVisible, visible) == visible) return;
    AdViews& views = *ServiceLocator::Ads->views;
    visible ? views.RenderMRecAd(Placement) : views.HideMRecAd();
    nextReload = Now() + MRecRefreshInterval;
}

/// Makes room for the ad. The room remains until the node is disabled, so that the layout does not move when a dialog
/// hides the ad for a while.
void AdRectangle::MakeRoomForAd() {
    auto* adSpace = node->GetUpwards<AdSpace>();
    if (!adSpace) return;
    if (RaisedNode && !positionWithoutAd) {
        positionWithoutAd = RaisedNode->AnchoredPosition();
        RaisedNode->SetAnchoredPosition(*positionWithoutAd + platform::Vec2{0, maxAdTop - gapAroundRaisedNode});
    }
    adSpace->Reserve(maxAdTop + (RaisedNode ? RaisedNode->Size().y + gapAroundRaisedNode : 0));
}

void AdRectangle::RemoveRoomForAd() {
    if (positionWithoutAd) RaisedNode->SetAnchoredPosition(*positionWithoutAd);
    positionWithoutAd.reset();
    if (auto* adSpace = node->GetUpwards<AdSpace>()) adSpace->Reserve(0);
}

void AdRectangle::OnDisabled() {
    RemoveRoomForAd();
    if (!std::exchange(isAllowed, false) || !ServiceLocator::Ads) return;
    SetVisible(false);
    if (IsReloadedByGame())
        ServiceLocator::Ads->views->TriggerMrecReload(Placement); // loads another ad, to be shown the next time
}

} // namespace client
