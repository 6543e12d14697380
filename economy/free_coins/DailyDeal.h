#pragma once

#include "economy/shop/ShopItemView.h"
#include "platform/core/Time.h"
#include "platform/draw/Text.h"
#include "ui/Payment.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// One thing to wear, cheaper than elsewhere and for today only.
struct DailyDeal {
    game::CosmeticKind Kind = game::CosmeticType_Unset;
    int Etid = 0;
    ResourcePrice Price;
};
/// One deal for the whole day; none once the player has bought it, and when he has everything.
std::optional<DailyDeal> FindDailyDeal(const game::LivePlayer& player, game::CosmeticKind kind, platform::Time now);
/// Whether it is the card of such a deal, and he has all that it could ever offer.
bool IsSoldOut(const game::ShopItem& item, const game::LivePlayer& player, platform::Time now);
/// Pays, gives and notes it together.
std::vector<game::PlayerCommand> CreateDailyDealCommands(const DailyDeal& deal, platform::Time now);

/// Its card in the shop. The layout says whether it shows an avatar or a tile style.
class DailyDealView : public ShopItemView {
public:
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    void OnBuyClicked() { WrapErrors(Purchase()); }
    platform::Errand<void> Purchase();
    game::CosmeticKind CosmeticKind() const {
        return kind == "avatar" ? game::CosmeticType_Avatar : game::CosmeticType_Tile;
    }

    std::string kind;
    platform::Ref<platform::Node> picture;
    platform::Ref<CurrencyButton> price;
    platform::Ref<StateSwitch> state; // "offered" or "over"
    bool isBusy = false;
};

} // namespace client
