#pragma once

#include "economy/store/PriceLabel.h"
#include "platform/draw/Text.h"
#include "ui/widgets/CurrencyButton.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// One item on sale: name, contents and price. Layouts may leave out any of these.
class ShopItemView : public platform::Component {
public:
    static void Describe(platform::Description& d);

    virtual void Render(std::shared_ptr<const game::ShopItem> item);

protected:
    /// Sets the item without rendering it, for subclasses that do so themselves.
    void SetShopItem(std::shared_ptr<const game::ShopItem> newItem) { item = std::move(newItem); }
    /// The item that was rendered last.
    const std::shared_ptr<const game::ShopItem>& Item() const { return item; }

private:
    void RenderTexts();
    void RenderPrice();
    void RenderBadges();
    const game::IAPComponent* Product() const;
    /// Returns what the player would get now, including the first-time bonus.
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
