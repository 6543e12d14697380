#pragma once

#include "platform/core/Task.h"
#include "ui/Features.h"

namespace client {

class AdViews;

/// The strip that contains the banner. It is hidden if the player sees no ads, and while a screen suppresses it.
class MainAdBanner : public platform::Component {
public:
    static inline platform::Ref<MainAdBanner> Instance;
    /// Creates the strip. Call this once each time the game starts.
    static void Create();
    static void Describe(platform::Description& d);

    /// Whether the banner is on the screen.
    bool IsVisible() const;

private:
    void OnFrame() override;
    void OnDestroyed() override;
    /// Requests the banner if this player may see it now, and hides it otherwise.
    void AdjustFeatureVisibility();
    void UpdateRectanglePosition();
    void OnPlateClicked();
    void OnRectangleClicked();
    void OnBannerCloseBtnClicked();

    platform::Ref<platform::Node> strip, rectangle, BannerCloseButton;
    std::shared_ptr<AdViews> views; // keeps the views alive, since a restart of the game replaces ServiceLocator::Ads
    bool isRequested = false, wasSuppressed = false;
    platform::Seconds nextUpdate{0};
};

void RegisterBanner(Features& features);

} // namespace client
