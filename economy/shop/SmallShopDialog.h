#pragma once

#include "economy/shop/ItemSeller.h"
#include "economy/shop/ShopItemView.h"

namespace client {

class ResourceWidget;

/// A small shop with a few bundles, which opens during a match or a puzzle.
class SmallShopDialog : public ItemSeller {
public:
    /// Opens the small shop for matches. If the player has not unlocked it, opens the main shop.
    static game::FeatureHooks::Shopping DisplayMini(game::ShoppingContext fallbackContext);
    /// Opens the small shop for solo puzzles. Players outside its experiment get the main shop.
    static game::FeatureHooks::Shopping DisplaySolo(game::ShoppingContext fallbackContext);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void Rebuild() override;
    void ShowShelfFor(game::ShoppingContext context) override { WrapErrors(game::FeatureHooks::OpenShop(context)); }
    const char* Source() const override { return "mini_shop"; }
    /// Opens the main shop above this one.
    void OpenMainShop();
    void OnWatchClicked() { WrapErrors(WatchVideo()); }
    platform::DetachedTask<void> WatchVideo();

    platform::Ref<ResourceWidget> Coins;
    std::vector<platform::Ref<ShopItemView>> items;
    platform::Ref<platform::Node> watchRvItem; // offers coins for a video; only for players who have never paid
    /// Whether the shop closes after a purchase, so that the player can continue.
    bool closesWhenBought = false;
    bool isWatching = false;
};

} // namespace client
