#pragma once

#include "platform/core/Task.h"
#include "ui/Features.h"

namespace client {

class AdViews;

/// The strip with the banner. It decides when there is one: not for players who have paid for quiet, and not while a
/// screen keeps it away.
class MainAdBanner : public platform::Component {
public:
    static inline platform::Ref<MainAdBanner> Instance;
    /// Once per start.
    static void Create();
    static void Describe(platform::Description& d);

    /// Whether there is a banner that takes its room.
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
    std::shared_ptr<AdViews> views; // of this start
    bool isWanted = false, wasSuppressed = false;
    platform::Seconds nextLook{0};
};

void RegisterBanner(Features& features);

} // namespace client
