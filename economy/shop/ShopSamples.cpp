#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "economy/offers/OfferDialog.h"
#include "economy/progressive/ProgressiveIAPDialog.h"
#include "economy/promo_codes/PromotionCodeEntryDialog.h"
#include "economy/shop/SmallShopDialog.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/subscriptions/Subscriptions.h"
#include "state/ET.h"
#include "ui/Sample.h"

namespace client {

using game::FeatureHooks;
using game::ShoppingContext;

namespace {

platform::Task<bool> Celebrate() {
    const auto* bundle = ET::Find<game::IAPComponent>(game::KnownETs::IapStarterBundleControl);
    return IAPCelebrationDialog::Display({bundle->grants().begin(), bundle->grants().end()});
}

const Samples samples("economy/shop",
                      {{"ShopDialog", [] { return FeatureHooks::OpenShop(ShoppingContext::Default); }},
                       {"ShopDialogCoins", [] { return FeatureHooks::OpenShop(ShoppingContext::Coins); }},
                       {"MiniShopDialog", [] { return SmallShopDialog::DisplayMini(ShoppingContext::Coins); }},
                       {"StarterBundlePromptDialog", [] { return DisplayStarterBundle(); }},
                       {"IAPCelebrationDialog", &Celebrate},
                       {"ProgressiveIAPDialog", [] { return ProgressiveIAPDialog::Display(false); }},
                       {"PromotionCodeEntryDialog", [] { return PromotionCodeEntryDialog::Display(); }},
                       {"SubscriptionSignupMultiDialog", [] { return BeginSubscriptionSignup(); }}});

} // namespace

} // namespace client
