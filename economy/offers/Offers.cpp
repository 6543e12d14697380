#include "economy/offers/Offers.h"

#include "economy/offers/BuildYourBundleDialog.h"
#include "economy/offers/OfferCarouselItem.h"
#include "economy/offers/OfferDialog.h"
#include "economy/offers/OutOfResources.h"
#include "lobby/HomeEntries.h"
#include "ui/dialogs/OutOfPremium.h"

namespace client {

void RegisterOffers(Features& features) {
    for (const OfferLook* look : Offers::All) features.Layout<OfferDialog>(look->Layout);
    features.Layout<BuildYourBundleDialog>("UI/Dialogs/WelcomeBundle/BuildYourBundleDialog");
    HomeEntries::Get().Show<OfferCarouselItem>(HomeCard::StarterBundle, "UI/Carousel/OfferCarouselItem",
                                               [] { return CurrentOfferCard().has_value(); });
    features.Layout<OutOfResourcesDialog>("UI/Dialogs/OutOfResourcesDialog");
    OfferPremiumPackage = [](int packageEtid) -> platform::Task<void> {
        co_await OfferDialog::Display(packageEtid, Offers::Package, "out_of_resources");
    };
}

} // namespace client
