#include "economy/tile_shop/TileShopView.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "cosmetics/CosmeticUnlock.h"
#include "cosmetics/CosmeticUnlockedDialog.h"
#include "economy/shop/ItemSeller.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/StorePurchaseFlow.h"
#include "economy/tile_shop/TileShop.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/PlayerStats.h"
#include "ui/dialogs/ConfirmSpendDialog.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/Payment.h"
#include "ui/places/HomeEntries.h"
#include "ui/Reminders.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void RefreshTileShop() {
    if (auto select = game::CreateShopTileSelectCommand(*GameState::Player, GameTime::Now()))
        WrapErrors(Enqueue(std::move(*select)));
}

void TileOffer::Describe(platform::Description& d) {
    d.Bind<&TileOffer::buy, &TileOffer::done, &TileOffer::timer>();
    d.Optional<&TileOffer::image>();
}

void TileShopView::Describe(platform::Description& d) {
    using View = TileShopView;
    d.Bind<&View::gems, &View::basic, &View::premium, &View::gemAmount, &View::basicPrice, &View::premiumPrice,
           &View::info, &View::infoText, &View::OnInfoClicked, &View::OnFreeGemClicked, &View::OnBasicTileClicked,
           &View::OnPremiumTileClicked>();
}

void TileShopView::Render(std::shared_ptr<const game::ShopItem> item) {
    SetShopItem(std::move(item));
    const platform::Time now = GameTime::Now();
    const auto* shop = game::FindTileShop(*GameState::Player, now);
    node->SetActive(shop);
    if (!shop) return;
    const auto& state = GameState::Player->record.shop_tile_state();
    gemAmount->SetText(AmountText(shop->free_gem_amount()));
    const bool isDue = game::IsFreeGemDue(*GameState::Player, now);
    gems.buy->SetActive(isDue);
    gems.done->SetActive(!isDue);
    if (const auto end = game::NextPeriodStart(shop->free_gem_period_start(), shop->free_gem_period_seconds(), now))
        gems.timer->Show({.End = *end, .Format = &TimeLeftLabel::TwoParts, .OnEnd = [this] { RenderAgain(); }});

    // Returns the time at which the shop offers the next tile style. `reset` is updated only when the shop opens, so it
    // may be in the past.
    const auto getNextChange = [&](const google::protobuf::Timestamp& reset, const auto& periodStart,
                                   int periodSeconds) {
        const platform::Time end = game::ToTime(reset);
        return end > now ? end : game::NextPeriodStart(periodStart, periodSeconds, now).value_or(end);
    };
    ShowTile(
        basic, state.basic_tile_etid(), state.basic_tile_cost() > 0,
        getNextChange(state.basic_tile_reset(), shop->basic_tile_period_start(), shop->basic_tile_period_seconds()));
    if (state.basic_tile_etid() > 0) basicPrice->SetCurrency(state.basic_tile_cost_etid(), state.basic_tile_cost());
    ShowTile(premium, state.premium_tile_etid(), state.premium_tile_iap_etid() > 0,
             getNextChange(state.premium_tile_reset(), shop->premium_tile_period_start(),
                           shop->premium_tile_period_seconds()));
    if (state.premium_tile_iap_etid() > 0) premiumPrice->Show(state.premium_tile_iap_etid());
}

void TileShopView::ShowTile(TileOffer& offer, int tileEtid, bool isForSale, platform::Time end) {
    const bool isOwned = tileEtid > 0 && game::OwnsCosmetic(*GameState::Player, game::CosmeticType_Tile, tileEtid);
    SafeSetActive(offer.image, tileEtid > 0);
    offer.timer->node->Parent()->SetActive(tileEtid > 0); // `tileEtid` is 0 if no tile style is left to sell
    if (tileEtid > 0) SetIcon(offer.image, tileEtid);
    offer.buy->SetActive(tileEtid > 0 && isForSale && !isOwned);
    offer.done->SetActive(isOwned);
    const auto next = end > GameTime::Now() ? std::function<void()>([this] { RenderAgain(); }) : nullptr;
    offer.timer->Show({.End = end, .Format = &TimeLeftLabel::TwoParts, .OnEnd = next});
}

void TileShopView::OnInfoClicked(std::string offer) {
    const bool isOpen = info->node->IsActive() && offer == explainedOffer;
    infoFadeOut.Stop();
    info->node->SetActive(!isOpen);
    if (isOpen) return;
    explainedOffer = offer;
    infoText->SetText(Loc::alize(game::Shop, "shop_tile_info_" + offer));
    info->opacity = 1;
    infoFadeOut = FadeTo(*info, 0, {.length = platform::Seconds(1), .delay = platform::Seconds(5)});
    infoFadeOut.OnComplete([this] { info->node->SetActive(false); });
}

platform::DetachedTask<void> TileShopView::ClaimFreeGems() {
    const ReentrancyGuard guard(isBusy);
    const auto* shop = game::FindTileShop(*GameState::Player, GameTime::Now());
    if (!guard || !shop || !game::IsFreeGemDue(*GameState::Player, GameTime::Now())) co_return;
    const int amount = shop->free_gem_amount();
    Stats::Count(StatsAction::shop_claim_free_gems);
    const auto claimed = co_await Enqueue(game::CreateShopTileRedeemCommand(game::ShopTileRedeemType_FreeGem));
    if (!claimed.successful()) co_return;
    if (node) RenderAgain();
    co_await IAPCelebrationDialog::Display({game::MakeGrant(game::ResourceGrant, game::KnownETs::ResourceGems, amount)},
                                           true);
}

platform::DetachedTask<void> TileShopView::BuyBasic() {
    const ReentrancyGuard guard(isBusy);
    const game::ShopTileState state = GameState::Player->record.shop_tile_state();
    if (!guard || game::OwnsCosmetic(*GameState::Player, game::CosmeticType_Tile, state.basic_tile_etid())) co_return;
    if (!CanPay({state.basic_tile_cost(), state.basic_tile_cost_etid()})) {
        if (auto* shop = node->GetUpwards<ItemSeller>())
            co_await shop->OfferMissingCurrency(state.basic_tile_cost_etid());
        co_return;
    }
    const PaidOffer tile{.Price = [=] { return ResourcePrice{state.basic_tile_cost(), state.basic_tile_cost_etid()}; },
                         .Buy =
                             [](ResourcePrice) {
                                 return std::vector{
                                     game::CreateShopTileRedeemCommand(game::ShopTileRedeemType_BuyBasicTIle)};
                             }};
    if (!co_await ConfirmSpendDialog::ConfirmCosmeticPurchase({state.basic_tile_cost(), state.basic_tile_cost_etid()},
                                                              state.basic_tile_etid()))
        co_return;
    const PaymentResult paid = co_await Pay(tile);
    if (!paid) co_return;
    Stats::Count(StatsAction::shop_buy_normal_tile,
                 {{StatsProp::cost_currency, state.basic_tile_cost_etid() == game::KnownETs::Coins ? "coins" : "gems"},
                  {StatsProp::cost_amount, state.basic_tile_cost()},
                  {StatsProp::tile_id, state.basic_tile_etid()}});
    if (node) RenderAgain();
    co_await CosmeticUnlockedDialog::Display(state.basic_tile_etid(), "shop", true);
}

platform::DetachedTask<void> TileShopView::BuyPremium() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const PurchaseResult purchase =
        co_await PurchaseProduct(GameState::Player->record.shop_tile_state().premium_tile_iap_etid(), "tile_shop");
    if (!purchase) co_return;
    if (node) RenderAgain();
    co_await IAPCelebrationDialog::Display(purchase.Grants, true);
}

void TileReviewView::Tile::Describe(platform::Description& d) {
    d.Bind<&Tile::image, &Tile::buy, &Tile::done, &Tile::price>();
}

void TileReviewView::Describe(platform::Description& d) {
    d.Bind<&TileReviewView::IapReviewTiles, &TileReviewView::OnPremiumTileClicked>();
}

namespace {

/// Returns the entity template ids of a tile style that the app store's reviewers can buy, and of its product. `number`
/// counts from 1.
std::pair<int, int> ReviewTile(int number) {
    const auto& shop = *ET::Find<game::ShopTileComponent>(game::KnownETs::FeatureShopTile);
    switch (number) {
    case 1: return {shop.iap_review_premium_etid_01(), shop.iap_review_premium_iap_etid_01()};
    case 2: return {shop.iap_review_premium_etid_02(), shop.iap_review_premium_iap_etid_02()};
    case 3: return {shop.iap_review_premium_etid_03(), shop.iap_review_premium_iap_etid_03()};
    case 4: return {shop.iap_review_premium_etid_04(), shop.iap_review_premium_iap_etid_04()};
    default: return {};
    }
}

} // namespace

void TileReviewView::Render(std::shared_ptr<const game::ShopItem> item) {
    SetShopItem(std::move(item));
    for (int i = 0; i < int(IapReviewTiles.size()); ++i) {
        Tile& tile = IapReviewTiles[std::size_t(i)];
        const auto [etid, product] = ReviewTile(i + 1);
        const bool isOwned = game::OwnsCosmetic(*GameState::Player, game::CosmeticType_Tile, etid);
        SetIcon(tile.image, etid);
        tile.buy->SetActive(!isOwned);
        tile.done->SetActive(isOwned);
        tile.price->Show(product);
    }
}

platform::DetachedTask<void> TileReviewView::Buy(int number) {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const PurchaseResult purchase = co_await PurchaseProduct(ReviewTile(number).second, "tile_shop");
    if (!purchase) co_return;
    if (node) Render(Item());
    co_await IAPCelebrationDialog::Display(purchase.Grants, true);
}

namespace {
constexpr const char* IntroSeenFlag = "shop_tiles_new_feature";
}

void ShopTilesNewFeatureDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ShopTilesNewFeatureDialog::OnConfirmClicked>();
}

bool ShopTilesNewFeatureDialog::ShouldDisplay() {
    const game::LivePlayer& player = *GameState::Player;
    const bool hasUsedTileShop = player.record.shop_tile_state().free_gem_claimed();
    return game::FindTileShop(player, GameTime::Now()) && !hasUsedTileShop &&
           game::GetFlag(player, IntroSeenFlag, 0) == 0 &&
           game::CountStartedMatches(player) > game::Newcomer::MatchesWithoutOffers;
}

platform::Task<bool> ShopTilesNewFeatureDialog::Display() {
    return ShowForAnswer<bool>("UI/Dialogs/ShopTilesNewFeatureDialog");
}

void ShopTilesNewFeatureDialog::Show() {
    Stats::Count(StatsAction::shoptile_new_feature_popup);
    WrapErrors(Enqueue(game::CreateSetFlagCommand(IntroSeenFlag, 1)));
}

void ShopTilesNewFeatureDialog::OnConfirmClicked() {
    WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Tiles));
    CloseWith(true);
}

void RegisterTileShop(Features& features) {
    game::AddTileShopCommands(*features.commands);
    features.Layout<TileShopView>("UI/Shop/ShopItems/TileShop");
    features.Layout<TileReviewView>("UI/Shop/ShopItems/TileShopReview");
    features.Layout<ShopTilesNewFeatureDialog>("UI/Dialogs/ShopTilesNewFeatureDialog");
    HomeEntries::Get().AddPrompt(HomePrompt::TileShop, [](HomeArrival) -> platform::Task<bool> {
        if (!ShopTilesNewFeatureDialog::ShouldDisplay()) co_return false;
        co_await ShopTilesNewFeatureDialog::Display();
        co_return true;
    });
    HomeEntries::Get().AddBadge(HomeBadge::Coins,
                                [] { return game::IsFreeGemDue(*GameState::Player, GameTime::Now()); });
    LocalNotifManager::Get().Add(
        {"shop_premium_tile", "new", [](const ScheduleReminder& schedule) {
             const auto now = GameTime::Now();
             if (const auto next = game::NextPremiumTile(*GameState::Player, now))
                 schedule(*next, "", Loc::alize(game::FindTileShop(*GameState::Player, now)->premium_tile_notif_loc()));
         }});
}

} // namespace client
