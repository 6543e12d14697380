#pragma once

#include "platform/core/Task.h"
#include "ui/Features.h"

namespace client {

class AdViews;

/// The strip that holds the banner. It is hidden for players without ads, and while a screen suppresses it.
class MainAdBanner : public platform::Component {
public:
    static inline platform::Ref<MainAdBanner> Instance;
    /// Called once at each start of the game.
    static void Create();
    static void Describe(platform::Description& d);

    /// Whether a banner is shown and takes up space.
    bool IsVisible() const;

private:
    void OnFrame() override;
    void OnDestroyed() override;
    void AdjustFeatureVisibility();
    void ShowRectangle();
    void OnPlateClicked();
    void OnRectangleClicked();
    void OnBannerCloseBtnClicked();

    platform::Ref<platform::Node> strip, rectangle, BannerCloseButton;
    std::shared_ptr<AdViews> views; // kept, since a restart replaces ServiceLocator::Ads
    bool isRequested = false, wasSuppressed = false;
    platform::Seconds nextUpdate{0};
};

void RegisterBanner(Features& features);

} // namespace client
