#include "economy/shop/ShopItemView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "economy/offers/OfferDialog.h"
#include "economy/shop/ItemSeller.h"
#include "economy/shop/ShopContents.h"
#include "economy/store/IapManager.h"
#include "economy/store/StorePurchaseFlow.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Grants.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

const game::Grant* FirstResource(std::span<const game::Grant> grants) {
    const auto found = std::ranges::find(grants, game::ResourceGrant, &game::Grant::grant_type);
    return found == grants.end() ? nullptr : &*found;
}

} // namespace

void ShopItemView::Describe(platform::Description& d) {
    using View = ShopItemView;
    d.Optional<&View::ItemName, &View::ItemDesc, &View::ItemUse, &View::BonusPercentageLabel, &View::BonusValueLabel,
               &View::FirstTimeAmount, &View::IAPPurchaseLabel, &View::NormalPurchaseButton, &View::IAPPurchaseButton,
               &View::NormalPurchase, &View::ShopItemIcon, &View::MostPopularBadge, &View::BestValueBadge,
               &View::BonusPercentageBadge, &View::BonusValueBadge, &View::FirstTimeSection, &View::Items,
               &View::Bundle, &View::OnPurchaseClicked, &View::OnPremiumPurchased>();
}

const game::IAPComponent* ShopItemView::Product() const {
    return item->iap_entity_template_id() ? ET::Find<game::IAPComponent>(item->iap_entity_template_id()) : nullptr;
}

std::vector<game::Grant> ShopItemView::Grants() const {
    const auto* product = Product();
    return game::GetRequirementPassingGrants(*GameState::Player, product ? product->grants() : item->contents(),
                                             GameTime::Now());
}

void ShopItemView::Render(std::shared_ptr<const game::ShopItem> newItem) {
    if (!newItem) return;
    item = std::move(newItem);
    RenderTexts();
    RenderPrice();
    RenderBadges();
    auto grants = Grants();
    std::erase_if(grants, &IsFirstTimeBonus); // this bonus has its own badge
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Items, grants);
    const bool isBundle = Bundle && grants.size() > 1; // a bundle lists its contents instead of a description
    SafeSetActive(Bundle, isBundle);
    SafeSetActive(ItemDesc, !isBundle);
    if (!ShopItemIcon) return;
    if (item->shop_v3_presentation().has_icon() && GetExperimentVariant(ExperimentNames::ShopUxV3) == 1)
        SetImage(ShopItemIcon, item->shop_v3_presentation().icon());
    else if (item->presentation().has_icon())
        SetImage(ShopItemIcon, item->presentation().icon());
    else if (const auto* resource = FirstResource(grants))
        SetIcon(ShopItemIcon, resource->grant_subject_id());
}

void ShopItemView::RenderTexts() {
    const auto grants = Grants();
    const auto* resource = FirstResource(grants);
    const int subject = item->iap_entity_template_id() ? item->iap_entity_template_id()
                        : resource                     ? resource->grant_subject_id()
                                                       : 0;
    const auto* record = subject ? ET::Get(subject) : nullptr;
    std::string name;
    if (item->has_item_name())
        name = Loc::alize(item->item_name());
    else if (const auto* product = Product(); product && !product->loc_keys().title().empty())
        name = Loc::alize(game::Shop, product->loc_keys().title());
    else if (record && item->iap_entity_template_id())
        name = Loc::GetFriendlyName(*record);
    else if (record)
        // The amount only selects the singular or the plural of the name. Another label shows the number.
        name = Loc::GetFriendlyName(*record, resource->grant_amount());
    SafeSetText(ItemName, name);
    SafeSetText(ItemDesc, item->has_item_desc() ? Loc::alize(item->item_desc())
                          : resource            ? AmountText(resource->grant_amount())
                                                : "");
    const std::string useTextKey = record ? ET::GetName(subject) + "_desc" : "";
    const bool hasUse = !item->iap_entity_template_id() && Loc::HasKey(game::Resources, useTextKey);
    SafeSetActive(ItemUse, hasUse);
    if (hasUse) SafeSetText(ItemUse, game::Resources, useTextKey);
}

void ShopItemView::RenderPrice() {
    const int product = item->iap_entity_template_id();
    const bool isAvailable = product && (!IsStoreLoaded() || ServiceLocator::IapManager->Find(product));
    SafeSetActive(IAPPurchaseButton, isAvailable);
    if (IAPPurchaseLabel && isAvailable) IAPPurchaseLabel->Show(product);
    const bool sellsNothing = item->contents().empty(); // such as a heading
    const auto costs =
        product || sellsNothing ? game::RequirementList() : game::GetCost(*item, *GameState::Player, GameTime::Now());
    SafeSetActive(NormalPurchase, !costs.empty());
    if (NormalPurchaseButton && !costs.empty()) NormalPurchaseButton->SetCurrency(costs[0]);
}

void ShopItemView::RenderBadges() {
    SafeSetActive(MostPopularBadge, item->is_most_popular());
    SafeSetActive(BestValueBadge, item->is_best_value());
    const auto grants = Grants();
    const auto bonus = std::ranges::find_if(grants, &IsFirstTimeBonus);
    const bool hasFirstTimeBonus = bonus != grants.end();
    SafeSetActive(FirstTimeSection, hasFirstTimeBonus);
    if (hasFirstTimeBonus)
        SafeSetText(FirstTimeAmount, game::Shop, "shop_first_time", {{"amount", FormatNumber(bonus->grant_amount())}});
    const int discountPercent = Product() ? Product()->display_discount_percentage() : 0;
    SafeSetActive(BonusPercentageBadge, discountPercent > 0 || (!hasFirstTimeBonus && item->bonus_percentage() > 0));
    SafeSetText(BonusPercentageLabel, discountPercent > 0
                                          ? Loc::alize(game::IAPLocalizationSheet, "lto_percent_off",
                                                       {{"percent", FormatNumber(discountPercent)}})
                                          : Loc::alize(game::Shop, "shop_bonus_percentage_short",
                                                       {{"percentage", FormatNumber(item->bonus_percentage())}}));
    SafeSetActive(BonusValueBadge, item->value_multiplier() > 0);
    SafeSetText(BonusValueLabel, game::Shop, "shop_bonus_value",
                {{"multiplier", FormatNumber(item->value_multiplier())}});
}

void ShopItemView::OnPurchaseClicked() {
    if (auto* shop = node->GetUpwards<ItemSeller>()) WrapErrors(shop->BeginPurchase(item));
}

void ShopItemView::OnPremiumPurchased() {
    if (auto* shop = node->GetUpwards<ItemSeller>()) WrapErrors(shop->BeginPremiumPurchase(item));
}

} // namespace client
