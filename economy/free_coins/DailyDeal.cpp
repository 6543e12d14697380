#include "economy/free_coins/DailyDeal.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "cosmetics/CosmeticUnlock.h"
#include "cosmetics/CosmeticUnlockedDialog.h"
#include "cosmetics/CosmeticUse.h"
#include "economy/shop/ItemSeller.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/PuzzleDates.h"
#include "state/Requirements.h"
#include "ui/dialogs/ConfirmSpendDialog.h"
#include "ui/Icons.h"
#include "ui/ObservedRun.h"

namespace client {

namespace {

constexpr int TilePrice = 1000; // in gems

/// Returns the name of the player's flag that holds the day of the last purchase.
std::string LastPurchaseFlag(game::CosmeticKind kind) {
    return kind == game::CosmeticType_Avatar ? "ShopFreeCoinsAvatarLastId" : "ShopFreeCoinsTileLastId";
}

bool IsForSale(const game::LivePlayer& player, const game::EntityTemplate& record, game::CosmeticKind kind,
               platform::Time now) {
    const auto& cosmetic = record.components().cosmetic();
    if (cosmetic.type() != kind || game::OwnsCosmetic(player, kind, record.entity_template_id())) return false;
    if (kind == game::CosmeticType_Avatar && (!cosmetic.can_purchase_in_inventory() || cosmetic.is_lto())) return false;
    return bool(game::CheckRequirements(cosmetic.requirements(), player, now));
}

/// Returns all cosmetics of this kind that the daily deal can offer to the player.
auto FindAllForSale(const game::LivePlayer& player, game::CosmeticKind kind, platform::Time now) {
    auto offered = player.Templates().GetEntityTemplatesByTag(game::Cosmetic, false);
    std::erase_if(offered, [&](const auto* record) { return !IsForSale(player, *record, kind, now); });
    return offered;
}

} // namespace

std::optional<DailyDeal> FindDailyDeal(const game::LivePlayer& player, game::CosmeticKind kind, platform::Time now) {
    const int today = game::LocalDayNumber(now);
    if (!game::IsNewDay(today, game::GetFlag(player, LastPurchaseFlag(kind), -1))) return {};
    const auto offered = FindAllForSale(player, kind, now);
    if (offered.empty()) return {};
    const game::EntityTemplate& chosen = *offered[std::size_t(Random(today).Next(int(offered.size())))];
    const auto price = game::GetCosmeticPrice(chosen.components().cosmetic(), player, now);
    return DailyDeal{kind, chosen.entity_template_id(),
                     kind == game::CosmeticType_Tile ? ResourcePrice{TilePrice, game::KnownETs::ResourceGems}
                                                     : ResourcePrice{price.Amount, price.Etid}};
}

bool IsSoldOut(const game::ShopItem& item, const game::LivePlayer& player, platform::Time now) {
    const auto kind = item.item_id() == "shop_daily_avatar" ? game::CosmeticType_Avatar
                      : item.item_id() == "shop_daily_tile" ? game::CosmeticType_Tile
                                                            : game::CosmeticType_Unset;
    return kind != game::CosmeticType_Unset && FindAllForSale(player, kind, now).empty();
}

std::vector<game::PlayerCommand> CreateDailyDealCommands(const DailyDeal& deal, platform::Time now) {
    game::CosmeticCosts costs;
    if (deal.Price.Amount > 0) costs[deal.Price.Etid] = deal.Price.Amount;
    return {game::CreateCosmeticUnlockCommand(deal.Kind, deal.Etid, costs),
            game::CreateSetFlagCommand(LastPurchaseFlag(deal.Kind), game::LocalDayNumber(now))};
}

void DailyDealView::Describe(platform::Description& d) {
    d.Optional<&DailyDealView::kind>();
    d.Bind<&DailyDealView::picture, &DailyDealView::price, &DailyDealView::state, &DailyDealView::OnBuyClicked>();
}

void DailyDealView::Render(std::shared_ptr<const game::ShopItem> item) {
    SetShopItem(std::move(item));
    ObserveRun(*this, &CurrentDay, [this] { Render(Item()); });
    const auto deal = FindDailyDeal(*GameState::Player, CosmeticKind(), GameTime::Now());
    state->SetState(deal ? "offered" : "over");
    if (!deal) return;
    SetIcon(picture, deal->Etid);
    price->SetCurrency(deal->Price.Etid, deal->Price.Amount);
}

platform::DetachedTask<void> DailyDealView::Purchase() {
    const ReentrancyGuard guard(isBusy);
    const auto now = GameTime::Now();
    const auto deal = FindDailyDeal(*GameState::Player, CosmeticKind(), now);
    if (!guard || !deal) co_return;
    if (!CanPay(deal->Price)) {
        if (auto* shop = node->GetUpwards<ItemSeller>()) co_await shop->OfferMissingCurrency(deal->Price.Etid);
        co_return;
    }
    const PaidOffer offer{.Price = [=] { return deal->Price; },
                          .Buy = [=](ResourcePrice) { return CreateDailyDealCommands(*deal, now); }};
    if (!co_await ConfirmSpendDialog::ConfirmCosmeticPurchase(deal->Price, deal->Etid) || !co_await Pay(offer))
        co_return;
    const bool isAvatar = deal->Kind == game::CosmeticType_Avatar;
    Stats::Count(isAvatar ? StatsAction::shop_buy_avatar : StatsAction::shop_buy_tile,
                 {{isAvatar ? StatsProp::avatar_id : StatsProp::tile_id, ET::GetName(deal->Etid)},
                  {StatsProp::source, "free_coins_flash_deal"}});
    if (!isAvatar) WrapErrors(game::FeatureHooks::ScoreAchievements(game::Purchase, {{game::CollectionTile, 1}}));
    if (node) Render(Item());
    co_await CosmeticUnlockedDialog::Display(deal->Etid, "shop_free_coins", true);
}

} // namespace client
