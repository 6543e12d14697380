#include "economy/shop/ShopDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/shop/ShelfLayout.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/core/Log.h"
#include "platform/scene/Assets.h"
#include "simulation/ISimulationManager.h"
#include "ui/dialogs/OutOfPremium.h"
#include "ui/Payment.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"
#include "ui/UIUtils.h"

namespace client {

using game::ShoppingContext;

namespace {

const platform::Log logger("client.ShopDialog");

constexpr const char *moneyShelf = "iap", *firstShelf = "special";

struct Params : AnswerDialogParams<game::ShopPurchaseResult> {
    ShoppingContext Context = ShoppingContext::Default;
};

} // namespace

void ShopDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ShopDialog::coins, &ShopDialog::gems, &ShopDialog::Tabs, &ShopDialog::ViewContainer>();
}

game::FeatureHooks::Shopping ShopDialog::Display(ShoppingContext context) {
    if (auto* open = ServiceLocator::UI ? ServiceLocator::UI->FindDialog<ShopDialog>() : nullptr) {
        open->TurnTo(context);
        return open->ParametersAs<Params>().promise.Wait();
    }
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = "UI/Shop/ShopDialog_NEW";
    parameters->Context = context;
    return ShowForAnswer(std::move(parameters));
}

void ShopDialog::Show() {
    Stats::Count(StatsAction::view_shop);
    coins->Init(game::KnownETs::Coins);
    gems->Init(game::KnownETs::ResourceGems);
    for (const auto& shelf : game::GetShopView(*GameState::Player, game::KnownETs::MainShopEtid, GameTime::Now()))
        AddShelf(shelf);
    Tabs->OnActiveTabChanged = [](TabButton& tab) {
        Stats::Count(StatsAction::shop_change_tab, {{StatsProp::tab_name, tab.TabName}});
    };
    Tabs->Init(shelves.contains(firstShelf) ? firstShelf : "");
    Tabs->node->SetActive(shelves.size() > 1);
    TurnTo(ParametersAs<Params>().Context);
}

void ShopDialog::AddShelf(const game::ShopShelfContents& shelf) {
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
    if (Tabs->AddTab(shelf.Name, Loc::alize(game::Shop, "shop_tab_" + shelf.Name), *page, shelf.Shelf->tab_prefab()))
        shelves[shelf.Name] = *layout;
}

void ShopDialog::TurnTo(ShoppingContext context) {
    const bool wantsCoins = context == ShoppingContext::Coins || context == ShoppingContext::OOR;
    if ((!wantsCoins && context != ShoppingContext::PremiumCurrency) || !shelves.contains(moneyShelf)) return;
    Tabs->SetTabActive(moneyShelf);
    shelves[moneyShelf]->ScrollTo(wantsCoins ? "coins_label" : "gems_label");
}

void ShopDialog::Rebuild() {
    for (const auto& shelf : game::GetShopView(*GameState::Player, game::KnownETs::MainShopEtid, GameTime::Now()))
        if (const auto found = shelves.find(shelf.Name); found != shelves.end()) found->second->Update(shelf.Items);
}

platform::Errand<void> ShopDialog::BeginPurchase(std::shared_ptr<const game::ShopItem> item) {
    const BusyScope busy(isBusy);
    if (!busy) co_return;
    Stats::Count(StatsAction::shop_begin_currency_purchase, {{StatsProp::item_id, item->item_id()}});
    const auto costs = game::GetCost(*item, *GameState::Player, GameTime::Now());
    if (costs.empty()) co_return;
    if (const auto affordable = game::CheckCosts(*GameState::Player, costs, GameTime::Now()); !affordable) {
        const int currency = affordable.FirstFailedRequirement->check_subject_id();
        const bool wantsMore = co_await DisplayOutOfPremium(1, currency, true);
        if (wantsMore && node)
            TurnTo(currency == game::KnownETs::ResourceGems ? ShoppingContext::PremiumCurrency
                                                            : ShoppingContext::Coins);
        co_return;
    }
    const auto bought =
        co_await Enqueue(game::CreatePurchaseShopItemCommand(item->item_id(), game::KnownETs::MainShopEtid));
    if (!bought.successful()) co_return;
    const auto& grants = bought.generic_grants_command_result().grants();
    co_await Celebrate({grants.begin(), grants.end()});
}

platform::Errand<void> ShopDialog::BeginPremiumPurchase(std::shared_ptr<const game::ShopItem> item) {
    const BusyScope busy(isBusy);
    if (!busy) co_return;
    const PurchaseResult bought = co_await PurchaseProduct(item->iap_entity_template_id(), "shop");
    if (bought) co_await Celebrate(bought.Given);
}

platform::Errand<void> ShopDialog::Celebrate(std::vector<game::Grant> given) {
    answer.DidPurchase = true;
    if (node) Rebuild();
    co_await IAPCelebrationDialog::Display(std::move(given), true);
}

void ShopDialog::Close() {
    if (!IsPurchaseRunning()) AnswerDialog::Close(); // what is being bought stays in sight
}

} // namespace client
