#include "economy/offers/Offers.h"

#include "economy/offers/OfferDialog.h"
#include "ui/dialogs/OutOfPremium.h"

namespace client {

void RegisterOffers(Features& features) {
    for (const OfferLook& look : {PackageOffer, BundleOffer}) features.Layout<OfferDialog>(look.Layout);
    OfferPremiumPackage = [](int packageEtid) -> platform::Task<void> {
        co_await OfferDialog::Display(packageEtid, PackageOffer, "out_of_resources");
    };
}

} // namespace client
