#pragma once

#include "economy/shop/ItemSeller.h"
#include "economy/shop/ShelfLayout.h"
#include "economy/shop/ShopContents.h"
#include "ui/tabs/TabContainer.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

class ShopDialog : public ItemSeller {
public:
    static constexpr const char *TabsLayout = "UI/Shop/ShopDialog_NEW", *ListLayout = "UI/Shop/ShopDialog_V3";
    /// Opens the shop, and returns what the player did there when it closes. If the shop is already open, it only
    /// switches to the page for `context`.
    static game::FeatureHooks::Shopping Display(game::ShoppingContext context);
    /// Opens the shop after a tap on the coin balance. If free coins, free gems or a free wheel spin are available, the
    /// shop opens at that item.
    static void OpenFromCoins();
    static void Describe(platform::Description& d);

    /// Closes the shop. If the player has bought nothing, may then offer the ad ladder, a series of rewards for videos.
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
    /// Scrolls to an item on the first tab, or in the list if the layout has no tabs. Returns false if the item is not
    /// there.
    bool ScrollToItem(std::string_view item);
    const char* Source() const override { return "shop"; }

    void OnPromoCodeTapped() { WrapErrors(EnterPromotionCode()); }
    platform::Task<void> EnterPromotionCode();

    platform::Ref<ResourceWidget> coins, gems;
    platform::Ref<TabContainer> Tabs;
    /// `promoCode` is the button for entering promotion codes. It is hidden if `PromotionService::Check` is not set,
    /// since the codes cannot be checked then.
    platform::Ref<platform::Node> ViewContainer, promoCode;
    std::map<std::string, platform::Ref<ShelfLayout>> shelves;
    platform::Ref<ShelfLayout> List;
};

} // namespace client
