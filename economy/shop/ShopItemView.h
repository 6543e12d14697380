#pragma once

#include "economy/store/PriceLabel.h"
#include "platform/draw/Text.h"
#include "ui/widgets/CurrencyButton.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// One thing for sale: what it is, what is in it, what it costs. A layout has as much of this as it wants to show.
class ShopItemView : public platform::Component {
public:
    static void Describe(platform::Description& d);

    virtual void Render(std::shared_ptr<const game::ShopItem> item);

protected:
    /// For views that show it in a way of their own.
    void KeepItem(std::shared_ptr<const game::ShopItem> shown) { item = std::move(shown); }
    /// The item that was rendered last.
    const std::shared_ptr<const game::ShopItem>& Item() const { return item; }

private:
    void RenderTexts();
    void RenderPrice();
    void RenderBadges();
    const game::IAPComponent* Product() const;
    /// What the player gets now, with the bonus of a first purchase.
    std::vector<game::Grant> Grants() const;
    void OnPurchaseClicked();
    void OnPremiumPurchased();

    std::shared_ptr<const game::ShopItem> item;
    platform::Ref<platform::Text> ItemName, ItemDesc, ItemUse, BonusPercentageLabel, BonusValueLabel, FirstTimeAmount;
    platform::Ref<PriceLabel> IAPPurchaseLabel;
    platform::Ref<CurrencyButton> NormalPurchaseButton;
    platform::Ref<platform::Node> IAPPurchaseButton, NormalPurchase, ShopItemIcon, MostPopularBadge, BestValueBadge,
        BonusPercentageBadge, BonusValueBadge, FirstTimeSection, Bundle;
    std::vector<platform::Ref<ShopBundleSingleItem>> Items;
};

} // namespace client
