#pragma once

#include "platform/devices/AdNetwork.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/Features.h"

namespace client {

class NativeAdView : public platform::Component {
public:
    /// Shows an ad. If the current ad was first shown more than ten seconds ago and another one is loaded, shows that
    /// one instead. Returns whether there is an ad to show.
    bool ShowOrRefresh();

    static std::string FormatStars(double rating);
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    bool IsOnScreen() const;
    void Show(const platform::NativeAd* ad);
    void OnClicked();

    std::string Place;       // name of the ad placement
    bool AutoRefresh = true; // whether to call ShowOrRefresh once a second while the view is visible
    platform::Ref<platform::Node> content;
    platform::Ref<platform::Image> Image, IconImage;
    platform::Ref<platform::Text> HeaderText, BodyText, PriceText, StoreText, CTAText, StarRating;
    platform::Seconds nextUpdate{0};
};

void RegisterNativeAds(Features& features);

} // namespace client
