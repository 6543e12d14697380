#include "economy/shop/Shop.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/free_coins/DailyDeal.h"
#include "economy/free_coins/FreeCoins.h"
#include "economy/shop/ShelfLayout.h"
#include "economy/shop/ShopContents.h"
#include "economy/shop/ShopDialog.h"
#include "economy/shop/ShopEntryItem.h"
#include "economy/shop/ShopItemView.h"
#include "economy/shop/SmallShopDialog.h"
#include "economy/tile_shop/TileShopView.h"
#include "state/LivePlayer.h"
#include "ui/places/HomeEntries.h"

namespace client {

using game::FeatureHooks;
using game::ShoppingContext;

void RegisterShop(Features& features) {
    game::AddShopCommands(*features.commands);
    RegisterTileShop(features);
    features.Widget<ShelfLayout>();
    features.Widget<ShopItemView>();
    features.Widget<ShopListVerticalItemContainer>();
    for (const char* shop : {ShopDialog::TabsLayout, ShopDialog::ListLayout}) features.Layout<ShopDialog>(shop);
    features.Layout<ShelfLayout>("UI/Shop/Shelves/VerticalList");
    for (const char* item : {"UI/Shop/ShopItems/ShopItem", "UI/Shop/ShopItems/CategoryHeader"})
        features.Layout<ShopItemView>(item);
    features.Layout<FreeCoinsView>("UI/Shop/ShopItems/FreeCoins");
    for (const char* deal : {"UI/Shop/ShopItems/DailyAvatar", "UI/Shop/ShopItems/DailyTile"})
        features.Layout<DailyDealView>(deal);
    for (const char* entry :
         {"UI/Shop/ShopItems/PartnerSignUp", "UI/Shop/ShopItems/SocialNetwork", "UI/Shop/ShopItems/BuildYourBundle"})
        features.Layout<ShopEntryItem>(entry);
    for (const char* tab :
         {"UI/Shop/Tabs/Iap", "UI/Shop/Tabs/Special", "UI/Shop/Tabs/Powerups", "UI/Shop/Tabs/Subscription"})
        features.Layout<TabButton>(tab);

    for (const char* small : {"UI/Dialogs/MiniShopDialog", "UI/Dialogs/SoloShop/SoloShopDialog"})
        features.Layout<SmallShopDialog>(small);

    HomeEntries::Get().AddBadge(HomeBadge::FreeCoins, [] {
        return GetFreeCoinsState(GameState::Player->record, GameTime::Now()) == FreeCoinsState::Free;
    });
    FeatureHooks::OpenShop = &ShopDialog::Display;
    FeatureHooks::OpenMiniShop = &SmallShopDialog::DisplayMini;
    FeatureHooks::OpenSoloShop = &SmallShopDialog::DisplaySolo;
    ResourceWidget::Shops[game::KnownETs::Coins] = &ShopDialog::OpenFromCoins;
    ResourceWidget::Shops[game::KnownETs::ResourceGems] = [] {
        WrapErrors(FeatureHooks::OpenShop(ShoppingContext::PremiumCurrency));
    };
}

} // namespace client
