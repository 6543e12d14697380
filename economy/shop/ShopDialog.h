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
    /// Returns what the player did in the shop, once it is closed. If the shop is already open, only changes the page.
    static game::FeatureHooks::Shopping Display(game::ShoppingContext context);
    /// Opens the shop after a tap on the coin balance, at the gift that its badge announces.
    static void OpenFromCoins();
    static void Describe(platform::Description& d);

    /// Offers the ad ladder to players who leave without buying anything.
    void Close() override;

private:
    static game::FeatureHooks::Shopping Open(game::ShoppingContext context, bool isFromCoins);
    void Show() override;
    void Rebuild() override;
    void AddTabs();
    static ShopItems GetVisibleItems();
    void AddShelf(const game::ShopShelfContents& shelf);
    void ShowShelfFor(game::ShoppingContext context) override;
    bool ScrollToGift();
    /// Scrolls the first page to the item. Returns false if it is not there.
    bool ScrollToItem(std::string_view item);
    const char* Source() const override { return "shop"; }

    void OnPromoCodeTapped() { WrapErrors(EnterPromotionCode()); }
    platform::Task<void> EnterPromotionCode();

    platform::Ref<ResourceWidget> coins, gems;
    platform::Ref<TabContainer> Tabs;
    platform::Ref<platform::Node> ViewContainer, promoCode; // `promoCode` is hidden without a PromotionService
    std::map<std::string, platform::Ref<ShelfLayout>> shelves;
    platform::Ref<ShelfLayout> List;
};

} // namespace client
