#include "ads/native/NativeAdView.h"

#include "ads/videos/AdMediationManager.h"
#include "app/ServiceLocator.h"
#include "lobby/HomeEntries.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void NativeAdView::Describe(platform::Description& d) {
    d.Bind<&NativeAdView::Place, &NativeAdView::content, &NativeAdView::HeaderText, &NativeAdView::OnClicked>();
    d.Optional<&NativeAdView::Image, &NativeAdView::BodyText, &NativeAdView::PriceText, &NativeAdView::StoreText,
               &NativeAdView::CTAText, &NativeAdView::StarRating>();
}

void NativeAdView::OnFrame() {
    const auto now = platform::MainLoop::Get().RealTime();
    if (now < nextLook) return;
    nextLook = now + platform::Seconds(1);
    const auto* ad = ServiceLocator::Ads ? ServiceLocator::Ads->natives->ShowOrRefresh(Place) : nullptr;
    content->SetActive(ad != nullptr);
    if (ad) Show(*ad);
}

std::string NativeAdView::StarText(double rating) {
    constexpr int most = 5;
    if (!(rating > 0)) return "";
    const int full = int(std::nearbyint(std::min<double>(rating, most)));
    std::string text;
    for (int i = 0; i < most; ++i) text += i < full ? "★" : "☆";
    return text;
}

void NativeAdView::Show(const platform::NativeAd& ad) {
    const auto fill = [](const platform::Ref<platform::Text>& label, const std::string& text) {
        SafeSetActive(label, !text.empty());
        SafeSetText(label, text);
    };
    fill(HeaderText, ad.headline);
    fill(BodyText, ad.body);
    fill(PriceText, ad.price);
    fill(StoreText, ad.store);
    fill(CTAText, ad.callToAction);
    fill(StarRating, StarText(ad.stars));
    if (Image && !ad.picture.empty()) SafeSetSprite(Image, ad.picture);
}

void NativeAdView::OnClicked() { ServiceLocator::Ads->natives->Click(Place); }

void RegisterNativeAds(Features&) {
    const auto isThere = [](const char* place) {
        return [place] { return ServiceLocator::Ads && ServiceLocator::Ads->natives->CanShowNativeAd(place); };
    };
    HomeEntries::Get().Show<NativeAdView>(HomeCard::NativeAd, "UI/Carousel/NativeAdCarouselItem",
                                          isThere("NativeLobbyCarousel"));
}

} // namespace client
