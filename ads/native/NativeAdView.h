#pragma once

#include "platform/devices/AdNetwork.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/Features.h"

namespace client {

/// Lays out an ad in parts; what the ad does not have is hidden. It looks for another one once a second.
class NativeAdView : public platform::Component {
public:
    static void Describe(platform::Description& d);

    static std::string StarText(double rating);

private:
    void OnFrame() override;
    void Show(const platform::NativeAd& ad);
    void OnClicked();

    std::string Place; // whose ads it shows
    platform::Ref<platform::Node> content;
    platform::Ref<platform::Image> Image;
    platform::Ref<platform::Text> HeaderText, BodyText, PriceText, StoreText, CTAText, StarRating;
    platform::Seconds nextLook{0};
};

void RegisterNativeAds(Features& features);

} // namespace client
