#include "ads/banner/MainAdBanner.h"

#include "ads/banner/AdRectangle.h"
#include "ads/network/Network.h"
#include "ads/videos/AdMediationManager.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/store/IapManager.h"
#include "economy/subscriptions/Subscriptions.h"
#include "state/AdRevenue.h"
#include "state/experiments/ExperimentManager.h"
#include "state/PlayerLifecycle.h"
#include "state/Tuning.h"
#include "state/UniversalGameConfiguration.h"
#include "ui/AdBar.h"
#include "ui/places/AdPacing.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::Vec2;

namespace {

constexpr const char* Asset = "UI/MainAdBanner";

/// Whether this player sees a banner now.
bool ShouldShowBanner() {
    // The player may have bought the removal of ads. That is known only when the store is loaded.
    if (!GameState::Player || !ServiceLocator::IapManager || !ServiceLocator::IapManager->IsLoaded()) return false;
    if (!MayRequestAds()) return false; // checked each time, since the player can withdraw consent
    const game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    if (!game::SeesAds(player, now)) return false;
    if (const auto* universal = game::BackendTuning(player))
        return game::SecondsSinceInstall(player, now) >= universal->BannerUnlockSeconds();
    return bool(ShouldShow(KnownETs::MainAdBarEtid));
}

bool HasCloseButton() {
    return !HomeEntries::Get().isMatchShown() && GetExperimentVariant(ExperimentNames::BannerCloseBtn) > 0;
}

} // namespace

void MainAdBanner::Describe(platform::Description& d) {
    d.Bind<&MainAdBanner::strip, &MainAdBanner::rectangle, &MainAdBanner::BannerCloseButton,
           &MainAdBanner::OnPlateClicked, &MainAdBanner::OnRectangleClicked, &MainAdBanner::OnBannerCloseBtnClicked>();
}

void MainAdBanner::Create() {
    auto& ui = *ServiceLocator::UI;
    const platform::Node* banner = platform::Assets::Get().Create(Asset, ui.Canvases().AdBarCanvas.Get());
    Instance = banner ? banner->Get<MainAdBanner>() : nullptr;
    if (!Instance) return;
    ui.IsAdBarVisible = [] { return Instance && Instance->IsVisible(); };
    Instance->views = ServiceLocator::Ads->views;
    AdBar::Get().isAtTop = Instance->views->IsBannerAtTop();
    if (!AdBar::Get().isAtTop) return;
    Instance->strip->SetAnchors({0, 1}, {1, 1});
    Instance->strip->SetPivot({.5f, 1});
    Instance->strip->SetAnchoredPosition({});
}

bool MainAdBanner::IsVisible() const { return isRequested && views && views->IsBannerRendered(); }

void MainAdBanner::OnFrame() {
    const bool isSuppressed = AdBar::Get().IsSuppressed();
    const auto now = platform::MainLoop::Get().RealTime();
    if (std::exchange(wasSuppressed, isSuppressed) != isSuppressed || now >= nextUpdate) {
        nextUpdate = now + platform::Seconds(.5);
        AdjustFeatureVisibility();
    }
    SafeSetActive(strip, IsVisible());
    UpdateRectanglePosition();
    SafeSetActive(BannerCloseButton, HasCloseButton());
}

void MainAdBanner::AdjustFeatureVisibility() {
    const bool wasRequested = std::exchange(isRequested, !wasSuppressed && ShouldShowBanner());
    if (!views) return; // null if a developer tool shows only the layout of the banner
    if (isRequested)
        views->RenderBannerAd();
    else if (wasRequested)
        views->HideBannerAd();
}

/// Shows the rectangular ad at the position given in the settings; hides it if there is none.
void MainAdBanner::UpdateRectanglePosition() {
    const std::string unit = views ? views->RectangleUnit() : "";
    rectangle->SetActive(!unit.empty());
    if (unit.empty()) return;
    constexpr float edgeDistance = 80;
    const std::string_view position = Network().Views().at(unit).position; // a value such as "BottomCenter"
    const auto isAt = [&](const char* edge) { return position.find(edge) != position.npos; };
    const Vec2 anchor{isAt("Left") ? 0 : isAt("Right") ? 1 : .5f, isAt("Bottom") ? 0 : isAt("Top") ? 1 : .5f};
    rectangle->SetAnchors(anchor, anchor);
    rectangle->SetPivot(anchor);
    rectangle->SetAnchoredPosition((Vec2{.5f, .5f} - anchor) * (2 * edgeDistance));
}

void MainAdBanner::OnDestroyed() {
    if (views) views->DestroyBannerAd();
}

void MainAdBanner::OnPlateClicked() { Network().ReportViewClicked(views->BannerUnit()); }
void MainAdBanner::OnRectangleClicked() { Network().ReportViewClicked(views->RectangleUnit()); }

void MainAdBanner::OnBannerCloseBtnClicked() {
    if (!HomeEntries::Get().isTutorialRunning())
        WrapErrors([]() -> platform::Task<void> { co_await BeginSubscriptionSignup(); }());
}

void RegisterBanner(Features& features) {
    features.Widget<AdSpace>();
    features.Widget<AdRectangle>();
    features.Layout<MainAdBanner>(Asset);
}

} // namespace client
