#pragma once

#include "economy/shop/ItemSeller.h"
#include "economy/shop/ShopItemView.h"

namespace client {

class ResourceWidget;

/// A small shop with a few bundles, which opens above a running game.
class SmallShopDialog : public ItemSeller {
public:
    /// Opens the small shop of matches if the player has unlocked it, else the main shop.
    static game::FeatureHooks::Shopping DisplayMini(game::ShoppingContext fallbackContext);
    /// Opens the small shop of solo puzzles for players in its experiment, else the main shop.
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
    platform::Ref<platform::Node> watchRvItem; // coins for a video, for players who have never paid
    bool closesWhenBought = false;             // closes after a purchase, to continue the game
    bool isWatching = false;
};

} // namespace client
