#pragma once

#include "economy/shop/ItemSeller.h"
#include "economy/shop/ShelfLayout.h"
#include "economy/shop/ShopContents.h"
#include "ui/tabs/TabContainer.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

/// The main shop: a tab for each shelf, or all of it in one list.
class ShopDialog : public ItemSeller {
public:
    static constexpr const char *WithTabs = "UI/Shop/ShopDialog_NEW", *WithOneList = "UI/Shop/ShopDialog_V3";
    /// Ends when it is closed, with what the player did there. An open shop only turns to the page that is wanted.
    static game::FeatureHooks::Shopping Display(game::ShoppingContext context);
    /// For whoever taps his coins: it begins with the gift that they announce.
    static void OpenFromCoins();
    static void Describe(platform::Description& d);

    /// Whoever leaves without anything is shown the ladder of gifts.
    void Close() override;

private:
    static game::FeatureHooks::Shopping Open(game::ShoppingContext context, bool isFromCoins);
    void Show() override;
    void Rebuild() override;
    void AddTabs();
    static ShopItems AllItems();
    void AddShelf(const game::ShopShelfContents& shelf);
    void TurnTo(game::ShoppingContext context) override;
    bool TurnToGift();
    /// On the first page. Whether it is there.
    bool TurnToItem(std::string_view item);
    const char* Source() const override { return "shop"; }

    void OnPromoCodeTapped() { WrapErrors(EnterPromotionCode()); }
    platform::Task<void> EnterPromotionCode();

    platform::Ref<ResourceWidget> coins, gems;
    platform::Ref<TabContainer> Tabs;
    platform::Ref<platform::Node> ViewContainer, promoCode; // while there is somebody who knows the codes
    std::map<std::string, platform::Ref<ShelfLayout>> shelves;
    platform::Ref<ShelfLayout> List;
};

} // namespace client
