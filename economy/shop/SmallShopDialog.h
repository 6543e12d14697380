#pragma once

#include "economy/shop/ItemSeller.h"
#include "economy/shop/ShopItemView.h"

namespace client {

class ResourceWidget;

/// A few bundles over the board, where the whole shop would lead too far away from the game.
class SmallShopDialog : public ItemSeller {
public:
    /// The one of matches, once the player has it; else the whole shop.
    static game::FeatureHooks::Shopping DisplayMini(game::ShoppingContext otherwise);
    /// The one of solo puzzles, for players who have it; else the whole shop.
    static game::FeatureHooks::Shopping DisplaySolo(game::ShoppingContext otherwise);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void Rebuild() override;
    void TurnTo(game::ShoppingContext context) override { WrapErrors(game::FeatureHooks::OpenShop(context)); }
    const char* Source() const override { return "mini_shop"; }
    /// Lies above this one, to which it leads back.
    void OpenMainShop();
    void OnWatchClicked() { WrapErrors(Watch()); }
    platform::Errand<void> Watch();

    platform::Ref<ResourceWidget> Coins;
    std::vector<platform::Ref<ShopItemView>> items;
    platform::Ref<platform::Node> watchRvItem; // for who has never paid
    bool closesWhenBought = false;             // whoever has what he needs goes on playing
    bool isWatching = false;
};

} // namespace client
