#pragma once

#include "economy/store/PriceLabel.h"
#include "platform/draw/Text.h"
#include "ui/widgets/CurrencyButton.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// Shows an item for sale with its name, contents and price. A layout may leave out any of these parts.
class ShopItemView : public platform::Component {
public:
    static void Describe(platform::Description& d);

    virtual void Render(std::shared_ptr<const game::ShopItem> item);

protected:
    /// Sets the item without rendering it. For subclasses that render it themselves.
    void SetShopItem(std::shared_ptr<const game::ShopItem> newItem) { item = std::move(newItem); }
    /// The item that was set or rendered last.
    const std::shared_ptr<const game::ShopItem>& Item() const { return item; }

private:
    void RenderTexts();
    void RenderPrice();
    void RenderBadges();
    const game::IAPComponent* Product() const;
    /// Returns what a purchase would give the player now, including the first-purchase bonus.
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
