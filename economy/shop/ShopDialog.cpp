#include "economy/shop/ShopDialog.h"

#include "ads/ladder/AdLadder.h"
#include "ads/ladder/AdLadderDialog.h"
#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/logging/Trace.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/free_coins/FreeCoins.h"
#include "economy/promo_codes/PromotionCodeEntryDialog.h"
#include "economy/shop/ShelfLayout.h"
#include "economy/tile_shop/TileShop.h"
#include "economy/tile_shop/TileShopView.h"
#include "economy/wheel/ShopPrizeWheel.h"
#include "platform/core/Log.h"
#include "platform/scene/Assets.h"
#include "services/reporting/AdjustManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "state/Purchases.h"
#include "state/Requirements.h"
#include "ui/places/Pace.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"
#include "ui/UIUtils.h"

namespace client {

using game::ShoppingContext;

namespace {

constexpr const char *moneyShelf = "iap", *firstShelf = "special", *tileShopItem = "shop_tiles";

struct Params : AnswerDialogParams<game::ShopPurchaseResult> {
    ShoppingContext Context = ShoppingContext::Default;
    // Whether the player opened the shop by tapping the coin balance.
    bool IsFromCoins = false;
};

} // namespace

void ShopDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ShopDialog::coins, &ShopDialog::gems, &ShopDialog::OnPromoCodeTapped>();
    d.Optional<&ShopDialog::promoCode, &ShopDialog::Tabs, &ShopDialog::ViewContainer, &ShopDialog::List>();
}

game::FeatureHooks::Shopping ShopDialog::Display(ShoppingContext context) { return Open(context, false); }
void ShopDialog::OpenFromCoins() { WrapErrors(Open(ShoppingContext::Coins, true)); }

game::FeatureHooks::Shopping ShopDialog::Open(ShoppingContext context, bool isFromCoins) {
    if (auto* open = ServiceLocator::UI ? ServiceLocator::UI->FindDialog<ShopDialog>() : nullptr) {
        open->ShowShelfFor(context);
        return open->ParametersAs<Params>().promise.Wait();
    }
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = GetExperimentVariant(ExperimentNames::ShopUxV3) == 1 ? ListLayout : TabsLayout;
    parameters->Context = context;
    parameters->IsFromCoins = isFromCoins;
    return ShowForAnswer(std::move(parameters));
}

void ShopDialog::Show() {
    Trace::Log("Shop Shown");
    if (ServiceLocator::Adjust) ServiceLocator::Adjust->LogEvent("enter_shop");
    Stats::Count(StatsAction::view_shop,
                 {{StatsProp::badge_on, game::IsFreeGemDue(*GameState::Player, GameTime::Now())}});
    coins->Init(game::KnownETs::Coins);
    gems->Init(game::KnownETs::ResourceGems);
    RefreshTileShop();
    // Stores when the shop was last opened. This hides the badge on the coin balance for a day.
    WrapErrors(Enqueue(game::CreateSetTimerCommand(game::CoinBadgeTimerKey, GameTime::Now())));
    SafeSetActive(promoCode, PromotionService::Check);
    if (List)
        List->Render(GetVisibleItems());
    else
        AddTabs();
    const auto& parameters = ParametersAs<Params>();
    if (!parameters.IsFromCoins || !ScrollToGift()) ShowShelfFor(parameters.Context);
}

ShopItems ShopDialog::GetVisibleItems() {
    const auto now = GameTime::Now();
    ShopItems items;
    for (const auto& shelf : game::GetShopView(*GameState::Player, game::KnownETs::MainShopEtid, now))
        std::ranges::copy_if(shelf.Items, std::back_inserter(items), [&](const auto& item) {
            return bool(game::CheckVisibleAndUnlocked(game::RequirementsOf(*item), *GameState::Player, now));
        });
    return items;
}

void ShopDialog::AddTabs() {
    for (const auto& shelf : game::GetShopView(*GameState::Player, game::KnownETs::MainShopEtid, GameTime::Now()))
        AddShelf(shelf);
    Tabs->OnActiveTabChanged = [](TabButton& tab) {
        Stats::Count(StatsAction::shop_change_tab, {{StatsProp::tab_name, tab.TabName}});
    };
    Tabs->Init(shelves.contains(firstShelf) ? firstShelf : "");
    Tabs->node->SetActive(shelves.size() > 1);
}

void ShopDialog::AddShelf(const game::ShopShelfContents& shelf) {
    const bool isSubscription = shelf.Name == "subscription";
    // A subscriber must not buy a second subscription.
    if (isSubscription && game::IsSubscriber(GameState::Player->record)) return;
    if (!shelf.Shelf->has_tab_prefab()) {
        logger.Error("No tab prefab for shelf {} found", shelf.Name);
        return;
    }
    platform::Node* page = platform::Assets::Get().Create(shelf.Shelf->layout().path(), ViewContainer.Get());
    auto* layout = page ? page->Get<ShelfLayout>() : nullptr;
    if (!layout) return;
    SetParent(*page, *ViewContainer, true);
    page->SetActive(false);
    layout->Render(shelf.Items);
    auto* tab =
        Tabs->AddTab(shelf.Name, Loc::alize(game::Shop, "shop_tab_" + shelf.Name), *page, shelf.Shelf->tab_prefab());
    if (!tab) return;
    shelves[shelf.Name] = *layout;
    if (isSubscription) tab->ClickOverrideHandler = [this](TabButton&) { WrapErrors(BeginSubscription()); };
}

bool ShopDialog::ScrollToGift() {
    const auto now = GameTime::Now();
    // If the free coins are available, the caller shows them instead.
    if (GetFreeCoinsState(GameState::Player->record, now) == FreeCoinsState::Free) return false;
    const bool hasFreeSpin = ShopPrizeWheelManager::IsUnlocked() && ShopPrizeWheelManager::IsFreeSpinReady();
    const std::string_view gift = game::IsFreeGemDue(*GameState::Player, now) ? tileShopItem
                                  : hasFreeSpin                               ? "shop_prize_wheel"
                                                                              : "";
    return ScrollToItem(gift);
}

bool ShopDialog::ScrollToItem(std::string_view item) {
    const auto first = shelves.find(firstShelf);
    const auto page = first == shelves.end() ? List : first->second;
    if (!page || !page->HasItem(item)) return false;
    page->ScrollTo(item);
    return true;
}

void ShopDialog::ShowShelfFor(ShoppingContext context) {
    if (context == ShoppingContext::Tiles) {
        if (Tabs) Tabs->SetTabActive(firstShelf);
        ScrollToItem(tileShopItem);
        return;
    }
    constexpr std::string_view freeCoins = "shop_free_coins";
    const bool wantsCoins = context == ShoppingContext::Coins || context == ShoppingContext::OOR;
    const bool leadsToFreeCoins = context == ShoppingContext::Coins &&
                                  GetFreeCoinsState(GameState::Player->record, GameTime::Now()) == FreeCoinsState::Free;
    if (List) {
        if (context == ShoppingContext::PremiumCurrency)
            List->ScrollTo("gems_label");
        else if (leadsToFreeCoins && List->HasItem(freeCoins))
            List->ScrollTo(freeCoins);
        else if (wantsCoins)
            List->ScrollTo("coins_label");
        return;
    }
    const auto first = shelves.find(firstShelf);
    if (leadsToFreeCoins && first != shelves.end() && first->second->HasItem(freeCoins))
        return Tabs->SetTabActive(firstShelf); // the tab need not scroll, since the free coins are near its top
    if ((!wantsCoins && context != ShoppingContext::PremiumCurrency) || !shelves.contains(moneyShelf)) return;
    Tabs->SetTabActive(moneyShelf);
    shelves[moneyShelf]->ScrollTo(wantsCoins ? "coins_label" : "gems_label");
}

platform::Task<void> ShopDialog::EnterPromotionCode() {
    const PromotionOffer offer = co_await PromotionCodeEntryDialog::Display();
    if (offer.Successful) Rebuild();
}

static platform::Task<void> OfferAdLadder() {
    const bool hasWatched =
        co_await AdLadderDialog::Display(game::KnownETs::FeatureW2ELadder, AdLadderDialog::GiftLayout);
    RecordPrompt(PromptKind::Offer, hasWatched);
}

void ShopDialog::Close() {
    const auto& promise = ParametersAs<Params>().promise;
    const bool wasOpen = !promise.IsResolved();
    ItemSeller::Close();
    if (!wasOpen || !promise.IsResolved() || answer.DidPurchase || answer.DidInteractAdLadder) return;
    // After a visit without a purchase, may offer the ad ladder. MayOpenPrompt limits how often this happens.
    if (ServiceLocator::AdLadders && ServiceLocator::AdLadders->CanClaimStep(game::KnownETs::FeatureW2ELadder) &&
        IsAdLadderUnvisited() && MayOpenPrompt(PromptKind::Offer))
        WrapErrors(OfferAdLadder());
}

void ShopDialog::Rebuild() {
    if (List) return List->Update(GetVisibleItems());
    for (const auto& shelf : game::GetShopView(*GameState::Player, game::KnownETs::MainShopEtid, GameTime::Now()))
        if (const auto found = shelves.find(shelf.Name); found != shelves.end()) found->second->Update(shelf.Items);
}

} // namespace client
