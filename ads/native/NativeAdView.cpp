#include "ads/native/NativeAdView.h"

#include "ads/videos/AdMediationManager.h"
#include "app/ServiceLocator.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::Ref;

void NativeAdView::Describe(platform::Description& d) {
    d.Bind<&NativeAdView::content, &NativeAdView::HeaderText, &NativeAdView::OnClicked>();
    d.Optional<&NativeAdView::Place, &NativeAdView::AutoRefresh, &NativeAdView::Image, &NativeAdView::IconImage,
               &NativeAdView::BodyText, &NativeAdView::PriceText, &NativeAdView::StoreText, &NativeAdView::CTAText,
               &NativeAdView::StarRating>();
}

/// Whether the centre of the view is on the screen and no dialog is open. In a carousel, that is true only for the
/// front card.
bool NativeAdView::IsOnScreen() const {
    if (!ServiceLocator::UI || ServiceLocator::UI->IsDialogOpen()) return false;
    const auto& engine = platform::Engine::Get();
    const auto middle = engine.WorldToScreen(node->WorldPosition()), screen = engine.ScreenSize();
    return middle.x >= 0 && middle.x < screen.x && middle.y >= 0 && middle.y < screen.y;
}

/// With `AutoRefresh`, shows an ad at once, even if the middle of the view is not on the screen: in a carousel, the
/// edge of the next card is already visible.
void NativeAdView::OnFirstFrame() {
    if (AutoRefresh && ServiceLocator::Ads) Show(ServiceLocator::Ads->nativeAds->Preview(Place));
}

void NativeAdView::OnFrame() {
    const auto now = platform::MainLoop::Get().RealTime();
    if (!AutoRefresh || now < nextUpdate || !IsOnScreen()) return;
    nextUpdate = now + platform::Seconds(1);
    ShowOrRefresh();
}

bool NativeAdView::ShowOrRefresh() {
    const auto* ad = ServiceLocator::Ads ? ServiceLocator::Ads->nativeAds->ShowOrRefresh(Place) : nullptr;
    Show(ad);
    return ad;
}

std::string NativeAdView::FormatStars(double rating) {
    constexpr int maxStars = 5;
    if (!(rating > 0)) return "";
    const int filledStars = int(std::nearbyint(std::min<double>(rating, maxStars)));
    std::string text;
    for (int i = 0; i < maxStars; ++i) text += i < filledStars ? "★" : "☆";
    return text;
}

void NativeAdView::Show(const platform::NativeAd* ad) {
    content->SetActive(ad != nullptr);
    if (!ad) return;
    const auto showText = [](const Ref<platform::Text>& label, const std::string& text) {
        SafeSetActive(label, !text.empty());
        SafeSetText(label, text);
    };
    const auto showImage = [](const Ref<platform::Image>& image, const std::string& sprite) {
        SafeSetActive(image, !sprite.empty());
        if (!sprite.empty()) SafeSetSprite(image, sprite);
    };
    showImage(Image, ad->picture);
    showImage(IconImage, ad->icon);
    showText(HeaderText, ad->headline);
    showText(BodyText, ad->body);
    showText(PriceText, ad->price);
    showText(StoreText, ad->store);
    showText(CTAText, ad->callToAction);
    showText(StarRating, FormatStars(ad->stars));
}

void NativeAdView::OnClicked() {
    if (!ServiceLocator::UI->IsDialogOpen()) ServiceLocator::Ads->nativeAds->Click(Place);
}

void RegisterNativeAds(Features& features) {
    const auto canShowAt = [](const char* place) {
        return [place] { return ServiceLocator::Ads && ServiceLocator::Ads->nativeAds->CanShowNativeAd(place); };
    };
    for (const char* layout : {"UI/Ads/NativeAd", "UI/Ads/NativeAdStrip"}) features.Layout<NativeAdView>(layout);
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<NativeAdView>(HomeCard::NativeAd, "UI/Carousel/NativeAdCarouselItem",
                                canShowAt("NativeLobbyCarousel"));
    home.AddEntry<NativeAdView>(MatchListRow::NativeAd, "UI/Lobby/NativeAdRow", canShowAt("NativeLobbyMatchList"));
}

} // namespace client
