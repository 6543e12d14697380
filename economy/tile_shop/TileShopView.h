#pragma once

#include "economy/shop/ShopItemView.h"
#include "platform/draw/Image.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

struct Features;

/// One of the three offers of the tile shop.
struct TileOffer {
    static void Describe(platform::Description& d);

    platform::Ref<platform::Image> image;
    platform::Ref<platform::Node> buy, done; // `done` replaces `buy` if the player has claimed or owns the item
    platform::Ref<TimeLeftLabel> timer;
};

/// The shop's card with the free gems and the two tile styles.
class TileShopView : public ShopItemView {
public:
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    void ShowTile(TileOffer& offer, int tileEtid, bool isForSale, platform::Time end);
    /// Shows or hides the explanation of one offer: "gems", "basic" or "premium".
    void OnInfoClicked(std::string offer);
    void OnFreeGemClicked() { WrapErrors(ClaimFreeGems()); }
    void OnBasicTileClicked() { WrapErrors(BuyBasic()); }
    void OnPremiumTileClicked() { WrapErrors(BuyPremium()); }
    platform::DetachedTask<void> ClaimFreeGems();
    platform::DetachedTask<void> BuyBasic();
    platform::DetachedTask<void> BuyPremium();
    void RenderAgain() { Render(Item()); }

    TileOffer gems, basic, premium;
    platform::Ref<platform::Text> gemAmount;
    platform::Ref<CurrencyButton> basicPrice;
    platform::Ref<PriceLabel> premiumPrice;
    platform::Ref<platform::OpacityGroup> info;
    platform::Ref<platform::Text> infoText;
    platform::Tween infoFadeOut;
    std::string explainedOffer; // name of the offer whose explanation was last opened
    bool isBusy = false;
};

/// Sells four tile styles for real money. They are always the same, so that the app store's reviewers can find them.
class TileReviewView : public ShopItemView {
public:
    struct Tile {
        static void Describe(platform::Description& d);
        platform::Ref<platform::Image> image;
        platform::Ref<platform::Node> buy, done;
        platform::Ref<PriceLabel> price;
    };
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    void OnPremiumTileClicked(int number) { WrapErrors(Buy(number)); } // `number` counts from 1
    platform::DetachedTask<void> Buy(int number);

    std::vector<Tile> IapReviewTiles;
    bool isBusy = false;
};

/// Tells the player once that the shop now sells tile styles.
class ShopTilesNewFeatureDialog : public AnswerDialog<bool> {
public:
    static bool ShouldDisplay();
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnConfirmClicked();
};

void RegisterTileShop(Features& features);

/// Chooses new tile styles for the shop if the period of the old ones is over, or if an old one is now reserved for a
/// collection event.
void RefreshTileShop();

} // namespace client
