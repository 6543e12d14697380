#pragma once

#include "platform/devices/AdNetwork.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/Features.h"

namespace client {

/// An ad in parts among the game's own things: `<Use asset="UI/Ads/NativeAd" Place="NativeStartTurn"/>`, or
/// "UI/Ads/NativeAdStrip" where there is room for a line. A layout leaves out the parts that it does not want, and what
/// an ad does not have is hidden.
class NativeAdView : public platform::Component {
public:
    /// Another ad, if it is time for one. Whether there is any to see.
    bool ShowOrRefresh();

    static std::string StarText(double rating);
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    bool IsInSight() const;
    void Show(const platform::NativeAd* ad);
    void OnClicked();

    std::string Place;  // whose ads it shows
    bool IsLive = true; // looks for another one once a second while it is in sight; else when it is told to
    platform::Ref<platform::Node> content;
    platform::Ref<platform::Image> Image, IconImage;
    platform::Ref<platform::Text> HeaderText, BodyText, PriceText, StoreText, CTAText, StarRating;
    platform::Seconds nextLook{0};
};

void RegisterNativeAds(Features& features);

} // namespace client
