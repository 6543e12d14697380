#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticUnlockedDialog.h"
#include "economy/offers/BuildYourBundleDialog.h"
#include "economy/offers/OfferDialog.h"
#include "economy/offers/OutOfResources.h"
#include "economy/progressive/ProgressiveChain.h"
#include "economy/progressive/ProgressiveIAPDialog.h"
#include "economy/promo_codes/PromotionCodeEntryDialog.h"
#include "economy/shop/SmallShopDialog.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/subscriptions/SubscriptionDialogs.h"
#include "economy/subscriptions/Subscriptions.h"
#include "economy/tile_shop/TileShopView.h"
#include "economy/wheel/GameFinishedPrizeWheelDialog.h"
#include "economy/wheel/ShopPrizeWheelDialog.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/SubscriberRewards.h"
#include "state/TestHook.h"
#include "ui/Loc.h"
#include "ui/Sample.h"

namespace client {

using game::FeatureHooks;
using game::ShoppingContext;

namespace {

platform::Task<bool> Celebrate() {
    const auto* bundle = ET::Find<game::IAPComponent>(game::KnownETs::IapStarterBundleControl);
    return IAPCelebrationDialog::Display({bundle->grants().begin(), bundle->grants().end()});
}

platform::Task<bool> CelebrateMany() {
    using namespace game::KnownETs;
    std::vector<game::Grant> given{game::MakeGrant(game::ExtendAdFreeGrant, 0, 7 * 24 * 60)};
    for (const int etid : {Coins, ResourceGems, PowerUpSwap, PowerUpHint, PowerUpTimeExtend})
        given.push_back(game::MakeGrant(game::ResourceGrant, etid, 10));
    return IAPCelebrationDialog::Display(std::move(given));
}

platform::Task<bool> OpenWheel() { return ShopPrizeWheelDialog::DisplayShopPrizeWheel("shop"); }

/// Opens the chain of offers. If it is not available now, first moves the clock to a time at which it is.
platform::Task<bool> OpenChain() {
    // Only developer builds can move the clock.
    const game::TestHook<bool> developerBuild(GameConstants::IsReleaseBuild, false);
    const auto* chain = ET::Find<game::ProgressiveIapComponent>(game::KnownETs::FeatureProgressiveIAP);
    if (const auto window = game::GetProgressiveWindow(*chain, GameTime::Now()); !window->IsOpen)
        ServiceLocator::Time->SetTimeOffset(window->Next - GameTime::Now() + std::chrono::hours(1));
    auto closed = ProgressiveIAPDialog::Display(false);
    // The dialog reads the clock when it opens, so the clock must not be reset before.
    co_await platform::Wait(std::chrono::milliseconds(100));
    ServiceLocator::Time->ResetTimeOffset(); // the following samples need the real time
    co_return co_await std::move(closed);
}

void StartOffer(game::LivePlayer& player) {
    const int etid =
        player.Templates().GetEntityTemplateByNameThisIsExpensive("e_lto_starter_01")->entity_template_id();
    player.record.set_turns_completed(10);
    auto& state = (*player.record.mutable_lto_state())[etid];
    state.set_entity_template_id(etid);
    *state.mutable_expires_on() = game::ToTimestamp(GameTime::Now() + std::chrono::hours(31));
}

const Samples shopSamples(
    "economy/shop",
    {{"ShopDialog", [] { return FeatureHooks::OpenShop(ShoppingContext::Default); },
      [](game::LivePlayer& player) {
          player.record.set_turns_completed(200);
          game::IncTurnsCompletedForFeatures(player, 200);
      }},
     {"ShopDialog-offer", [] { return FeatureHooks::OpenShop(ShoppingContext::Default); }, &StartOffer},
     {"ShopDialog-all-tiles", [] { return FeatureHooks::OpenShop(ShoppingContext::Default); },
      [](game::LivePlayer& player) {
          game::IncTurnsCompletedForFeatures(player, 200);
          (*player.record.mutable_experiment_overrides())["freecash"] = 1;
          for (const auto* record : player.Templates().GetEntityTemplatesByTag(game::Cosmetic))
              (*player.record.mutable_cosmetic_state()->mutable_owned_tile_styles())[record->entity_template_id()] =
                  true;
      }},
     {"ShopDialog-one-list", [] { return FeatureHooks::OpenShop(ShoppingContext::Coins); },
      [](game::LivePlayer& player) { (*player.record.mutable_experiment_overrides())["shop_ux_v3"] = 1; }},
     {"ShopDialogCoins", [] { return FeatureHooks::OpenShop(ShoppingContext::OOR); }},
     {"ShopDialogCoins-offer", [] { return FeatureHooks::OpenShop(ShoppingContext::OOR); }, &StartOffer},
     {"MiniShopDialog", [] { return SmallShopDialog::DisplayMini(ShoppingContext::Coins); }},
     {"SoloShopDialog", [] { return SmallShopDialog::DisplaySolo(ShoppingContext::Coins); },
      [](game::LivePlayer& player) { (*player.record.mutable_experiment_overrides())["solo_shop"] = 1; }},
     {"StarterBundlePromptDialog", [] { return DisplayStarterBundle(); }},
     {"IAPCelebrationDialog", &Celebrate},
     {"IAPCelebrationDialog-many", &CelebrateMany},
     {"ProgressiveIAPDialog", &OpenChain, [](game::LivePlayer& player) { player.record.set_turns_completed(200); }},
     {"PromotionCodeEntryDialog", [] { return PromotionCodeEntryDialog::Display(); }},
     {"GameFinishedPrizeWheelDialog", [] { return GameFinishedPrizeWheelDialog::DisplayGameFinished(); }},
     {"ShopPrizeWheelDialog", &OpenWheel},
     {"ShopPrizeWheelDialog-won", &OpenWheel,
      [](game::LivePlayer& player) {
          *player.record.mutable_last_rolled_shop_wheel_grant_time() = game::ToTimestamp(GameTime::Now());
          *player.record.mutable_shop_prize_wheel_grant() =
              ET::Find<game::PrizeWheelComponent>(game::KnownETs::FeatureShopPrizeWheel)->tables(0).items(1).grant();
      }},
     {"SubscriptionSignupMultiDialog", [] { return BeginSubscriptionSignup(); }},
     {"SubscriptionSignupSlimDialog", [] { return BeginSubscriptionSignup("e_iap_subscription_19"); }},
     {"RenewSubscriptionDialog", [] { return OfferRenewal(GetOfferedSubscriptions().Monthly); }},
     {"SubscriptionInformationDialog", [] { return SubscriptionInformationDialog::Display(); }},
     {"SubscriberRewardsDialog",
      [] {
          return IAPCelebrationDialog::Display(game::GetSubscriptionOfferedGrants(*GameState::Player), false,
                                               IAPCelebrationDialog::SubscriberRewards);
      }},
     {"ShopTilesNewFeatureDialog", [] { return ShopTilesNewFeatureDialog::Display(); }},
     {"BuildYourBundleDialog", [] { return BuildYourBundleDialog::Display(); }},
     {"OutOfResourcesDialog",
      [] {
          return OutOfResourcesDialog::Display(*game::GetResourceOffer(*GameState::Player, game::KnownETs::PowerUpSwap,
                                                                       3, GameTime::Now(), game::KnownETs::Coins),
                                               Loc::alize(game::General, "powerup_name_swap"),
                                               Loc::alize(game::General, "oor_powerup_body"));
      }},
     {"CosmeticUnlockedDialog", [] {
          return CosmeticUnlockedDialog::Display(
              ET::Find<game::ShopTileComponent>(game::KnownETs::FeatureShopTile)->premium_tile_etids(0), "shop");
      }}});

} // namespace

} // namespace client
