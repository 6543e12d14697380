#pragma once

#include "economy/shop/ShopItemView.h"
#include "platform/draw/Image.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// One of the three offers of the tile shop.
struct TileOffer {
    static void Describe(platform::Description& d);

    platform::Ref<platform::Image> image;
    platform::Ref<platform::Node> buy, done; // `done`: it is the player's
    platform::Ref<TimeLeftLabel> timer;
};

/// Free gems and two tiles, side by side, as one thing of the shop.
class TileShopView : public ShopItemView {
public:
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    void ShowTile(TileOffer& offer, int tileEtid, bool isForSale, const google::protobuf::Timestamp& end);
    void OnFreeGemClicked() { WrapErrors(Claim()); }
    void OnBasicTileClicked() { WrapErrors(BuyBasic()); }
    void OnPremiumTileClicked() { WrapErrors(BuyPremium()); }
    platform::Errand<void> Claim();
    platform::Errand<void> BuyBasic();
    platform::Errand<void> BuyPremium();
    void RenderAgain() { Render(shownItem); }

    TileOffer gems, basic, premium;
    platform::Ref<platform::Text> gemAmount;
    platform::Ref<CurrencyButton> basicPrice;
    platform::Ref<PriceLabel> premiumPrice;
    std::shared_ptr<const game::ShopItem> shownItem;
    bool isBusy = false;
};

/// New tiles, where the old ones have had their time.
void RefreshTileShop();

} // namespace client
