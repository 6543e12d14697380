#pragma once

#include "economy/shop/ShopItemView.h"
#include "platform/core/Time.h"
#include "platform/draw/Text.h"
#include "ui/Payment.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A cosmetic that is on offer for one day.
struct DailyDeal {
    game::CosmeticKind Kind = game::CosmeticType_Unset;
    int Etid = 0;
    ResourcePrice Price;
};
/// Returns today's deal. None if the player has bought it already, or owns everything that could be offered.
std::optional<DailyDeal> FindDailyDeal(const game::LivePlayer& player, game::CosmeticKind kind, platform::Time now);
/// Whether `item` is a daily deal that has nothing left to offer, because the player owns all cosmetics of its kind
/// that are for sale.
bool IsSoldOut(const game::ShopItem& item, const game::LivePlayer& player, platform::Time now);
/// Returns the commands that pay, unlock the cosmetic and record the purchase.
std::vector<game::PlayerCommand> CreateDailyDealCommands(const DailyDeal& deal, platform::Time now);

/// The deal's card in the shop. The layout's `kind` selects avatars or tile styles.
class DailyDealView : public ShopItemView {
public:
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    void OnBuyClicked() { WrapErrors(Purchase()); }
    platform::DetachedTask<void> Purchase();
    game::CosmeticKind CosmeticKind() const {
        return kind == "avatar" ? game::CosmeticType_Avatar : game::CosmeticType_Tile;
    }

    std::string kind;
    platform::Ref<platform::Node> picture;
    platform::Ref<CurrencyButton> price;
    platform::Ref<StateSwitch> state; // state "offered" or "over"
    bool isBusy = false;
};

} // namespace client
