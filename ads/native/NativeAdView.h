#pragma once

#include "platform/devices/AdNetwork.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/Features.h"

namespace client {

/// Shows a native ad in the game's own layout: `<Use asset="UI/Ads/NativeAd" Place="NativeStartTurn"/>`, or
/// "UI/Ads/NativeAdStrip" for a single line. A layout may leave out parts of the ad. Parts that the ad lacks are
/// hidden.
class NativeAdView : public platform::Component {
public:
    /// Shows the next ad if the current one was visible for ten seconds. Returns whether there is an ad.
    bool ShowOrRefresh();

    static std::string StarText(double rating);
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    bool IsOnScreen() const;
    void Show(const platform::NativeAd* ad);
    void OnClicked();

    std::string Place;       // name of the ad placement
    bool AutoRefresh = true; // refreshes once a second while in sight; otherwise only when ShowOrRefresh is called
    platform::Ref<platform::Node> content;
    platform::Ref<platform::Image> Image, IconImage;
    platform::Ref<platform::Text> HeaderText, BodyText, PriceText, StoreText, CTAText, StarRating;
    platform::Seconds nextUpdate{0};
};

void RegisterNativeAds(Features& features);

} // namespace client
