#include "app/net/ServiceClient.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticUnlock.h"
#include "economy/free_coins/DailyDeal.h"
#include "economy/free_coins/FreeCoins.h"
#include "economy/limited_offers/LimitedOffers.h"
#include "economy/limited_offers/LTOBundleDialog.h"
#include "economy/offers/OfferDialog.h"
#include "economy/offers/OutOfResources.h"
#include "economy/progressive/ProgressiveChain.h"
#include "economy/promo_codes/PromotionCodes.h"
#include "economy/shop/ShopContents.h"
#include "economy/shop/ShopDialog.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/IapManager.h"
#include "economy/store/PurchaseCommand.h"
#include "economy/store/StorePurchaseFlow.h"
#include "economy/subscriptions/Subscriptions.h"
#include "economy/subscriptions/SubscriptionSignupDialog.h"
#include "economy/tile_shop/TileShop.h"
#include "economy/tile_shop/TileShopView.h"
#include "economy/wheel/ShopPrizeWheel.h"
#include "game/GameTest.h"
#include "lobby/settings/DeleteAccountDialog.h"
#include "platform/core/Dates.h"
#include "platform/core/TestTimeZone.h"
#include "platform/devices/Devices.h"
#include "platform/widgets/Slider.h"
#include "platform/widgets/TextField.h"
#include "simulation/CommandRunner.h"
#include "simulation/VideoReward.h"
#include "state/AdRevenue.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Purchases.h"
#include "state/ResourceConversion.h"
#include "state/TestHook.h"
#include "state/TrustedGains.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/PlannedPrompts.h"
#include "ui/RewardLook.h"

namespace client {

class ShopTest : public RunningGameTest {
protected:
    static int Hints() {
        return game::GetResourceValue(*GameState::Player, game::KnownETs::PowerUpHint, GameTime::Now());
    }
    static bool IsInShop(const std::string& itemId) {
        const auto shelves = game::GetShopView(*GameState::Player, game::KnownETs::MainShopEtid, GameTime::Now());
        return std::ranges::any_of(shelves | std::views::transform(&game::ShopShelfContents::Items) | std::views::join,
                                   [&](const auto& item) { return item->item_id() == itemId; });
    }
    /// Runs a command as if the time were `when`.
    static bool RunAt(platform::Time when, game::PlayerCommand command) {
        game::CommandTable commands;
        game::AddProgressiveCommands(commands);
        game::AddSubscriptionCommands(commands);
        game::AddTileShopCommands(commands);
        game::CommandStamps().Stamp(command, when);
        return game::RunCommand(commands, *GameState::Player, command).successful();
    }
};

TEST_F(ShopTest, EveryItemIsUniqueAndHasAPrice) {
    const auto shelves = game::FetchShop(*GameState::Player, game::KnownETs::MainShopEtid, GameTime::Now());
    ASSERT_FALSE(shelves.empty());
    std::set<std::string> ids;
    for (const auto& shelf : shelves) {
        if (shelf.Name != "subscription") EXPECT_FALSE(shelf.Items.empty()) << shelf.Name;
        for (const auto& item : shelf.Items) {
            SCOPED_TRACE(item->item_id());
            EXPECT_TRUE(ids.insert(item->item_id()).second);
            EXPECT_GT(item->item_height(), 0);
            if (!item->contents().empty())
                EXPECT_FALSE(game::GetCost(*item, *GameState::Player, GameTime::Now()).empty());
        }
    }
}

namespace {

/// Returns the regular price of this amount in cents. Uses the rate of the largest pack that does not exceed the
/// amount.
double RegularPriceInCents(int currency, int amount) {
    const auto* catalog =
        ET::Find<game::ShopCatalog>(GameState::Player->Templates()
                                        .GetEntityTemplateByNameThisIsExpensive("e_shop_catalog_premium_currency")
                                        ->entity_template_id());
    std::map<int, int> packs; // prices by amount
    for (const auto& item : catalog->contents())
        if (const auto* pack = ET::Find<game::IAPComponent>(item.iap_entity_template_id());
            pack && pack->grants(0).grant_subject_id() == currency)
            packs[pack->grants(0).grant_amount()] = pack->msrp_pennies();
    auto pack = packs.upper_bound(amount);
    if (pack != packs.begin()) --pack;
    return double(pack->second) / pack->first * amount;
}

double RegularPriceInCents(const game::IAPComponent& product) {
    int coins = 0, gems = 0;
    for (const auto& grant : product.grants()) {
        if (grant.grant_type() != game::ResourceGrant || !grant.requirements().empty()) continue;
        const int subject = grant.grant_subject_id(), amount = grant.grant_amount();
        if (subject == game::KnownETs::ResourceGems)
            gems += amount;
        else
            coins += subject == game::KnownETs::Coins
                         ? amount
                         : game::GetPremiumPrice(*GameState::Player, subject, amount, GameTime::Now());
    }
    return (coins ? RegularPriceInCents(game::KnownETs::Coins, coins) : 0) +
           (gems ? RegularPriceInCents(game::KnownETs::ResourceGems, gems) : 0);
}

} // namespace

TEST_F(ShopTest, StatedDiscountsAreTrueAndEqualPricesBuyEqualCoins) {
    const auto expectDiscount = [](int productEtid, int percentOff) {
        const auto& product = *ET::Find<game::IAPComponent>(productEtid);
        constexpr double roundedOff = 1; // tolerance in cents, since the regular price is not rounded
        EXPECT_LE(product.msrp_pennies(), RegularPriceInCents(product) * (1 - percentOff / 100.) + roundedOff)
            << ET::GetName(productEtid) << " is advertised with " << percentOff << " % off";
    };
    const auto& templates = GameState::Player->Templates();
    std::map<int, int> coinsByPrice;
    for (const auto* record : templates.GetEntityTemplatesByTag(game::IAP, false)) {
        const auto& product = record->components().iap();
        const int etid = record->entity_template_id(), percentOff = product.display_discount_percentage();
        if (percentOff > 0) expectDiscount(etid, percentOff);
        const bool isOffer = percentOff > 0 || ET::GetName(etid).starts_with("e_iap_lto_");
        if (isOffer || !std::ranges::all_of(product.grants(), [](const game::Grant& grant) {
                return grant.grant_subject_id() == game::KnownETs::Coins;
            }))
            continue;
        if (product.grants().empty()) continue;
        const int coins = product.grants(0).grant_amount();
        EXPECT_EQ(coinsByPrice.try_emplace(product.msrp_pennies(), coins).first->second, coins) << ET::GetName(etid);
    }
    for (const auto* record : game::GetAllLtos(*GameState::Player)) {
        const auto& offer = record->components().lto();
        for (const auto& item : offer.lto_items())
            expectDiscount(item.iap_entity_template_id(),
                           GetPercentOff(item.iap_entity_template_id(), item.normal_iap_entity_template_id()));
        if (offer.lto_items().empty())
            expectDiscount(offer.iap_entity_template_id(),
                           std::atoi(Loc::alize(game::IAPLocalizationSheet, offer.discount_key()).c_str()));
    }
    for (const int etid : {game::KnownETs::LowCoinsPayerDialog, game::KnownETs::FeaturePerfectDeal02}) {
        const auto& deals = *ET::Find<game::LowCoinsComponent>(etid);
        for (int i = 0; i < deals.rotating_package_percent_offs_size(); ++i)
            expectDiscount(deals.rotating_package_etids(i), deals.rotating_package_percent_offs(i));
    }
}

TEST_F(ShopTest, CelebrationArrangesRewardsInLines) {
    using namespace game::KnownETs;
    const auto resourceGrant = [](int etid, int amount) { return game::MakeGrant(game::ResourceGrant, etid, amount); };
    const std::vector<game::Grant> bundle{resourceGrant(Coins, 500), resourceGrant(ResourceGems, 10),
                                          game::MakeGrant(game::ExtendAdFreeGrant, 0, 7 * 24 * 60),
                                          resourceGrant(PowerUpSwap, 2), resourceGrant(PowerUpHint, 3)};
    const struct {
        std::vector<game::Grant> given;
        std::vector<std::vector<std::string>> lines;
    } cases[] = {
        {{bundle[0], bundle[4]}, {{"x3", "x500"}}},
        {{bundle[0], bundle[3], bundle[4]}, {{"x3"}, {"x2", "x500"}}},
        {bundle, {{"7 days without ads"}, {"x3", "x2", "x500"}, {"x10"}}},
    };
    for (const auto& c : cases) {
        const auto dialogClosed = IAPCelebrationDialog::Display(c.given);
        driver.Wait(platform::Seconds(3));
        std::vector<std::vector<std::string>> lines;
        for (const platform::Node* line : driver.Find("IAPCelebrationDialog/lines")->Parent()->Children()) {
            if (!line->IsActive()) continue;
            auto& texts = lines.emplace_back();
            for (const platform::Node* card : line->Children())
                if (card->IsActive()) texts.push_back(card->Find("Quantity")->Get<platform::Text>()->GetText());
        }
        EXPECT_EQ(lines, c.lines);
        driver.Tap("IAPCelebrationDialog/take");
        driver.Wait(platform::Seconds(1));
    }
}

TEST_F(ShopTest, SellsAnItemOnceAndOffersMissingCoins) {
    GiveCoins(50 - CoinsHeld());
    const auto shopResult = game::FeatureHooks::OpenShop(game::ShoppingContext::Default);
    driver.Wait(platform::Seconds(1));
    ASSERT_TRUE(ServiceLocator::UI->IsDialogOpen<ShopDialog>());
    EXPECT_TRUE(driver.IsShown("ShopDialog/BarTab[3]")); // the subscription tab
    auto* shop = ServiceLocator::UI->FindDialog<ShopDialog>();
    const auto shelves = game::FetchShop(*GameState::Player, game::KnownETs::MainShopEtid, GameTime::Now());
    std::shared_ptr<const game::ShopItem> hints;
    for (const auto& shelf : shelves)
        for (const auto& item : shelf.Items)
            if (item->item_id() == "hint_5") hints = item;
    ASSERT_TRUE(hints);
    const int before = Hints();
    Tap("ShopDialog/BarTab[2]");
    EXPECT_EQ(Read("pay[0]/CurrencyLabel"), "20");
    driver.Tap("pay[0]");
    EXPECT_EQ(Hints(), before + 5);
    WrapErrors(shop->BeginPurchase(hints)); // simulates a double tap
    driver.Wait(platform::Seconds(2));
    EXPECT_EQ(Hints(), before + 5);
    EXPECT_EQ(CoinsHeld(), 30);
    ASSERT_TRUE(ServiceLocator::UI->IsDialogOpen<IAPCelebrationDialog>());
    driver.Tap("IAPCelebrationDialog/take");
    driver.Wait(platform::Seconds(1));

    GiveCoins(-25);
    WrapErrors(shop->BeginPurchase(hints)); // the player no longer has enough coins
    driver.Wait(platform::Seconds(1));
    EXPECT_EQ(Hints(), before + 5);
    ASSERT_TRUE(ServiceLocator::UI->IsDialogOpen<OfferDialog>()) << "a pack that covers the missing coins is offered";
    driver.Tap("BundleOffer/buy");
    driver.Wait(platform::Seconds(2));
    EXPECT_GE(CoinsHeld(), 20);
    driver.Tap("IAPCelebrationDialog/take");
    driver.Wait(platform::Seconds(1));
    driver.Tap("ShopDialog/close");
    driver.Wait(platform::Seconds(1));
    ASSERT_TRUE(shopResult.IsReady());
    EXPECT_TRUE(shopResult.Result().DidPurchase);

    WrapErrors(OutOfPremiumDialog::Display()); // tells the player that there are not enough gems
    RunUntilIdle();
    Tap("AlertDialog/ButtonText");
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<ShopDialog>());
    CloseOpenDialogs();
    ResourceWidget::Shops.at(game::KnownETs::ResourceGems)(); // simulates a tap on the gem counter
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<ShopDialog>());
    CloseOpenDialogs();
    WrapErrors(game::FeatureHooks::OfferCustomPicture("test"));
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<OfferDialog>());
}

TEST_F(ShopTest, TapOnCoinsScrollsToTheAnnouncedGift) {
    UnlockByTurns(10);
    const auto opensAtGifts = [&](bool areCoinsMissing = false) {
        if (areCoinsMissing)
            WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Coins));
        else
            ResourceWidget::Shops.at(game::KnownETs::Coins)();
        driver.Wait(platform::Seconds(1));
        const bool isShown = driver.IsShown("about_gems");
        ServiceLocator::UI->CloseAllDialogs();
        driver.Wait(platform::Seconds(1));
        return isShown;
    };
    EXPECT_TRUE(opensAtGifts()) << "free coins are available";
    const auto now = GameTime::Now();
    for (auto& command : CreateFreeCoinsCommands(GameState::Player->record, FreeCoinsState::Free, now))
        WrapErrors(Enqueue(std::move(command)));
    RunUntilIdle();
    EXPECT_TRUE(opensAtGifts()) << "a free gem is available";
    EXPECT_FALSE(opensAtGifts(true)) << "a player who lacks coins must not be led to a free gem";
    WrapErrors(Enqueue(game::CreateShopTileRedeemCommand(game::ShopTileRedeemType_FreeGem)));
    RunUntilIdle();
    EXPECT_TRUE(opensAtGifts()) << "a free spin is available";
    WrapErrors(Enqueue(game::CreateMarkShopPrizeWheelSpinCommand(true)));
    RunUntilIdle();
    EXPECT_FALSE(opensAtGifts());
}

TEST_F(ShopTest, ProgressiveOfferGrantsEachStepOnceWhileOpen) {
    const auto& chain = *game::ET::Find<game::ProgressiveIapComponent>(game::KnownETs::FeatureProgressiveIAP);
    const platform::Time firstWindowStart = platform::FromUnixTime(chain.start_timestamp());
    const auto isOpenAt = [&](std::chrono::seconds after) {
        return game::GetProgressiveWindow(chain, firstWindowStart + after)->IsOpen;
    };
    const std::chrono::seconds openDuration(chain.duration()), period(chain.duration() + chain.cooldown());
    EXPECT_TRUE(isOpenAt(std::chrono::seconds(0)));
    EXPECT_FALSE(isOpenAt(openDuration));
    EXPECT_TRUE(isOpenAt(period));
    EXPECT_TRUE(isOpenAt(-period)) << "windows also repeat before the configured start";

    game::LivePlayer& player = *GameState::Player;
    const auto steps = game::GetNextProgressiveItems(player, firstWindowStart).size();
    const auto claimAt = [](platform::Time now) {
        EXPECT_TRUE(RunAt(now, game::CreateClaimNextProgressiveIapRewardsCommand()));
    };
    const int before = CoinsHeld();
    claimAt(firstWindowStart - std::chrono::seconds(10));
    EXPECT_EQ(CoinsHeld(), before) << "no rewards outside a window";
    // The claims are 0.9 s apart, so that each has another fraction of a second. The fraction must not affect the
    // window.
    for (std::size_t i = 0; i < steps + 3; ++i) claimAt(firstWindowStart + std::chrono::milliseconds(900 * (i + 1)));
    EXPECT_EQ(CoinsHeld(), before + 68) << "each free step is granted once";
    EXPECT_TRUE(game::GetNextProgressiveItems(player, firstWindowStart + std::chrono::hours(1)).empty());
    EXPECT_EQ(game::GetNextProgressiveItems(player, firstWindowStart + period).size(), steps)
        << "the next window starts at the first step";
    claimAt(firstWindowStart + 99 * period);
    EXPECT_EQ(game::GetNextProgressiveItems(player, firstWindowStart + period).size(), steps)
        << "a claim with the clock ahead must not use up earlier windows";
}

TEST_F(ShopTest, TilesChangeWithTheirPeriodAndAreSoldOnce) {
    UnlockByTurns(10); // unlocks the tile shop
    game::LivePlayer& player = *GameState::Player;
    const auto& shop = *game::FindTileShop(player, GameTime::Now());
    // The first day of a three-day period.
    const auto now =
        *game::NextPeriodStart(shop.premium_tile_period_start(), shop.premium_tile_period_seconds(), GameTime::Now());
    const auto tomorrow = now + std::chrono::hours(24);
    ASSERT_TRUE(RunAt(now, *game::CreateShopTileSelectCommand(player, now)));
    const auto& state = player.record.shop_tile_state();
    const int tile = state.basic_tile_etid(), price = state.basic_tile_cost();
    EXPECT_GT(tile, 0);
    EXPECT_GT(state.premium_tile_iap_etid(), 0);
    EXPECT_FALSE(game::CreateShopTileSelectCommand(player, now))
        << "the offered tiles do not change within their period";

    const auto buy = [&] {
        return RunAt(now, game::CreateShopTileRedeemCommand(game::ShopTileRedeemType_BuyBasicTIle));
    };
    GiveCoins(price - 1 - CoinsHeld());
    EXPECT_FALSE(buy()) << "one coin too few";
    GiveCoins(price + 1);
    EXPECT_TRUE(buy());
    EXPECT_FALSE(buy()) << "an owned tile cannot be bought again";
    EXPECT_EQ(CoinsHeld(), price);
    ASSERT_TRUE(RunAt(tomorrow, *game::CreateShopTileSelectCommand(player, tomorrow)));
    EXPECT_NE(state.basic_tile_etid(), tile);
    const int premiumTile = state.premium_tile_etid();
    const auto dayAfterTomorrow = tomorrow + std::chrono::hours(24);
    ASSERT_TRUE(RunAt(dayAfterTomorrow, *game::CreateShopTileSelectCommand(player, dayAfterTomorrow)));
    EXPECT_EQ(state.premium_tile_etid(), premiumTile) << "the premium tile stays for three days";

    EXPECT_TRUE(game::NextPremiumTile(player, now));
    for (const int etid : shop.premium_tile_etids())
        game::UnlockCosmetic(player, game::CosmeticType_Tile, etid, dayAfterTomorrow);
    EXPECT_FALSE(game::NextPremiumTile(player, now)) << "no reminder of new tiles if the player owns all of them";

    const auto claimGem = [&](platform::Time when) {
        return RunAt(when, game::CreateShopTileRedeemCommand(game::ShopTileRedeemType_FreeGem));
    };
    EXPECT_TRUE(claimGem(now));
    EXPECT_FALSE(claimGem(now));
    EXPECT_TRUE(claimGem(tomorrow + std::chrono::years(9)));
    EXPECT_TRUE(claimGem(tomorrow)) << "a timestamp in the future must not lock the gem";
    EXPECT_FALSE(claimGem(tomorrow));
}

TEST_F(ShopTest, FreeGemIsDueAtLocalMidnight) {
    UnlockByTurns(10);
    game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    const auto claimGem = [&](platform::Time when) {
        return RunAt(when, game::CreateShopTileRedeemCommand(game::ShopTileRedeemType_FreeGem));
    };
    for (const char* zone : {"UTC", "America/New_York", "Asia/Tokyo"}) {
        SCOPED_TRACE(zone);
        const platform::TestTimeZone timeZone(zone);
        const auto midnight = game::NextLocalMidnight(now);
        player.record.clear_shop_tile_state();
        EXPECT_TRUE(claimGem(now));
        EXPECT_FALSE(claimGem(midnight - std::chrono::seconds(1)));
        EXPECT_TRUE(claimGem(midnight));
    }
    const platform::TestTimeZone sydney("Australia/Sydney");
    EXPECT_FALSE(claimGem(now + std::chrono::hours(4))) << "travelling east must not give another gem";
}

static void UnlockAllTiles(bool includeCollections) {
    auto& owned = *GameState::Player->record.mutable_cosmetic_state()->mutable_owned_tile_styles();
    for (const auto* record : GameState::Player->Templates().GetEntityTemplatesByTag(game::Cosmetic))
        if (includeCollections || !record->components().cosmetic().associated_collection_event_id())
            owned[record->entity_template_id()] = true;
}

TEST_F(ShopTest, PlayersWithAllTilesSeeOnlyTheFreeGem) {
    UnlockByTurns(10);
    for (const bool hasAll : {false, true}) {
        if (hasAll) UnlockAllTiles(true);
        GameState::Player->record.clear_shop_tile_state();
        WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default));
        RunUntilIdle();
        EXPECT_TRUE(driver.IsShown("TileShopView/gems"));
        EXPECT_EQ(driver.IsShown("TileShopView/basic"), !hasAll);
        EXPECT_EQ(driver.IsShown("TileShopView/premium"), !hasAll);
        const int gems = game::GetGems(*GameState::Player, GameTime::Now());
        driver.Tap("TileShopView/claim");
        EXPECT_GT(game::GetGems(*GameState::Player, GameTime::Now()), gems);
        CloseOpenDialogs();
    }
}

TEST_F(ShopTest, TileShopIsAnnouncedOnce) {
    UnlockByTurns(10);
    game::SetCounter(*GameState::Player, "MatchesStarted", 9);
    for (const bool isShown : {true, false}) {
        WrapErrors(HomeEntries::Get().Prompts().at(HomePrompt::TileShop)(HomeArrival::Start));
        RunUntilIdle();
        EXPECT_EQ(driver.IsShown("ShopTilesNewFeatureDialog"), isShown);
        CloseOpenDialogs();
    }
}

TEST_F(ShopTest, CollectionTilesAreSoldOnlyAfterTheirEvent) {
    UnlockByTurns(10);
    game::LivePlayer& player = *GameState::Player;
    UnlockAllTiles(false);
    using std::chrono::year;
    const struct {
        std::chrono::sys_days day;
        bool isForSale;
    } cases[] = {{year(2030) / 12 / 1, true}, {year(2030) / 12 / 20, false}, {year(2031) / 2 / 1, true}};
    for (const auto& [day, isForSale] : cases) {
        const auto now = platform::StartOf(day);
        ASSERT_TRUE(RunAt(now, *game::CreateShopTileSelectCommand(player, now)));
        EXPECT_EQ(player.record.shop_tile_state().basic_tile_etid() > 0, isForSale) << platform::ToIsoText(now);
        EXPECT_EQ(player.record.shop_tile_state().premium_tile_etid() > 0, isForSale) << platform::ToIsoText(now);
    }
}

TEST_F(ShopTest, PaidTileArrivesAfterTheOfferHasChanged) {
    UnlockByTurns(10);
    RefreshTileShop();
    RunUntilIdle();
    auto& state = *GameState::Player->record.mutable_shop_tile_state();
    const int tile = state.premium_tile_etid();
    platform::Devices::Get().bridge.Script("ProductStore.Buy", {.error = {{platform::ProductStore::pending}}});
    WrapErrors(PurchaseProduct(state.premium_tile_iap_etid(), "test"));
    RunUntilIdle();
    Tap("AlertDialog/ButtonText");
    state.clear_premium_tile_reset(); // ends the offer of this tile style, so that the shop chooses another one
    RefreshTileShop();
    RunUntilIdle();
    EXPECT_NE(state.premium_tile_etid(), tile);
    platform::Devices::Get().products.PayPendingPurchases();
    ComeBackAfter(platform::Seconds(60)); // the player has completed the pending payment and returns to the game
    EXPECT_TRUE(game::OwnsCosmetic(*GameState::Player, game::CosmeticType_Tile, tile));
}

TEST_F(ShopTest, MissingCoinsForATileLeadToTheCoinShelf) {
    UnlockByTurns(10);
    GiveCoins(-CoinsHeld());
    WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default));
    driver.Wait(platform::Seconds(1));
    const game::ShopTileState offered = GameState::Player->record.shop_tile_state();
    const int price = offered.basic_tile_cost();
    ASSERT_GT(price, 0);
    EXPECT_EQ(Read("payTile/CurrencyLabel"), std::to_string(price));
    EXPECT_EQ(Read("buyTile/Label"), ServiceLocator::IapManager->PriceText(offered.premium_tile_iap_etid()));
    driver.Tap("payTile");
    driver.Tap("AlertDialog/ButtonText");
    driver.Wait(platform::Seconds(1));
    EXPECT_FALSE(driver.IsShown("payTile")) << "the shop now shows coins instead of tiles";
    GiveCoins(price);
    driver.Tap("ShopDialog/BarTab[0]");
    Tap("payTile");
    Tap("ConfirmSpendDialog/PaleButton");
    EXPECT_EQ(CoinsHeld(), price) << "nothing is bought without confirmation";
    driver.Tap("payTile");
    driver.Tap("ConfirmSpendDialog/YellowButton");
    EXPECT_EQ(CoinsHeld(), 0);
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("CosmeticUnlockedDialog")) << "the dialog offers to use the tile at once";
    Tap("CosmeticUnlockedDialog/close");
    Tap("buyTile");
    EXPECT_TRUE(game::OwnsCosmetic(*GameState::Player, game::CosmeticType_Tile, offered.premium_tile_etid()));
    EXPECT_FALSE(driver.IsShown("buyTile")) << "an owned tile is not for sale";
}

TEST_F(ShopTest, DailyDealReturnsAfterMidnight) {
    GiveCoins(1000);
    auto& card = *ServiceLocator::UI->AddHUDElement("UI/Shop/ShopItems/DailyAvatar")->Get<DailyDealView>();
    card.Render(std::make_shared<game::ShopItem>());
    const auto deal = FindDailyDeal(*GameState::Player, game::CosmeticType_Avatar, GameTime::Now());
    const auto heldAmount = [&] {
        return game::GetResourceValue(*GameState::Player, deal->Price.Etid, GameTime::Now());
    };
    const int before = heldAmount();
    Tap("buyDeal");
    Tap("ConfirmSpendDialog/PaleButton");
    EXPECT_EQ(heldAmount(), before);
    const std::string price = Read("buyDeal/CurrencyLabel");
    driver.Tap("buyDeal");
    driver.Tap("ConfirmSpendDialog/YellowButton");
    EXPECT_EQ(std::to_string(before - heldAmount()), price);
    RunUntilIdle();
    CloseOpenDialogs();
    EXPECT_FALSE(driver.IsShown("buyDeal"));
    const auto tile = FindDailyDeal(*GameState::Player, game::CosmeticType_Tile, GameTime::Now());
    ASSERT_TRUE(tile) << "the daily tile is still for sale";
    const int gems = game::GetGems(*GameState::Player, GameTime::Now());
    WrapErrors(Enqueue(game::CreateGrantResourceCommand(tile->Price.Etid, tile->Price.Amount, "test")));
    WrapErrors(EnqueueTogether(CreateDailyDealCommands(*tile, GameTime::Now())));
    EXPECT_TRUE(game::OwnsCosmetic(*GameState::Player, game::CosmeticType_Tile, tile->Etid));
    EXPECT_EQ(game::GetGems(*GameState::Player, GameTime::Now()), gems) << "exactly the displayed price is charged";
    const auto midnight = game::NextLocalMidnight(GameTime::Now());
    EXPECT_FALSE(FindDailyDeal(*GameState::Player, game::CosmeticType_Avatar, midnight - std::chrono::seconds(1)));
    platform::MainLoop::Get().AdvanceSuspended(UntilMidnight());
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("buyDeal"));
    EXPECT_EQ(FindDailyDeal(*GameState::Player, game::CosmeticType_Tile, GameTime::Now())->Price.Etid,
              game::KnownETs::ResourceGems);

    std::set<int> currencies;
    for (int day = 1; day <= 30; ++day)
        currencies.insert(
            FindDailyDeal(*GameState::Player, game::CosmeticType_Avatar, GameTime::Now() + std::chrono::days(day))
                ->Price.Etid);
    EXPECT_EQ(currencies, (std::set{game::KnownETs::Coins, game::KnownETs::ResourceGems}))
        << "avatars are sold for coins and for gems";

    UnlockByTurns(100);
    EXPECT_TRUE(IsInShop("shop_daily_avatar"));
    auto& avatars = *GameState::Player->record.mutable_cosmetic_state()->mutable_avatar_state();
    for (const auto* record : GameState::Player->Templates().GetEntityTemplatesByTag(game::Cosmetic))
        avatars.add_owned_avatars(record->entity_template_id());
    EXPECT_FALSE(IsInShop("shop_daily_avatar")) << "players who own all avatars see no deal";
}

TEST_F(ShopTest, PromotionCodeGrantsItsContentsOnce) {
    static std::string contents;
    static int claims;
    claims = 0;
    const game::TestHook check(PromotionService::Check, [](std::string) -> platform::Task<CheckedPromotion> {
        co_return CheckedPromotion{.Successful = true, .Contents = contents};
    });
    const game::TestHook claim(PromotionService::Claim, [](CheckedPromotion) -> platform::Task<void> {
        // Adds 1 only if the code was applied before this call.
        claims += GameState::Player->record.applied_promotion_codes_size();
        co_return;
    });
    const auto applyCodeWithContents = [&](const char* text) {
        contents = text;
        const auto offer = ApplyPromotionCode("Hello");
        driver.Wait(platform::Seconds(.1));
        return offer.Result().Successful ? 0 : offer.Result().ErrorCode;
    };
    const int before = CoinsHeld();
    for (const char* bad : {"e_nothing,5", "e_resource_coin,-5", "e_resource_coin,many", "e_shop_main,1"})
        EXPECT_EQ(applyCodeWithContents(bad), 1000) << bad;
    WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default));
    RunUntilIdle();
    Tap("ShopDialog/code");
    driver.Find("PromotionCodeEntryDialog/InputField")->Get<platform::TextField>()->SetText("hello ");
    Tap("PromotionCodeEntryDialog/submit"); // the contents of the code are still invalid, and the player may try again
    contents = "e_resource_coin, 50\n\n e_resource_hint,2 \n";
    Tap("PromotionCodeEntryDialog/submit");
    EXPECT_EQ(CoinsHeld(), before + 50);
    EXPECT_EQ(applyCodeWithContents("e_resource_coin,50"), 5005);
    EXPECT_EQ(CoinsHeld(), before + 50);
    EXPECT_EQ(claims, 1);
    EXPECT_TRUE(game::HasGained(*GameState::Player, game::CreateApplyTrustedPromotionCodeCommand("hello", {})))
        << "the code counts as used in the player's other saves too";
    EXPECT_FALSE(game::HasGained(*GameState::Player, game::CreateApplyTrustedPromotionCodeCommand("another", {})));
    HomeEntries::Get().FindVisible(SettingsRow::PromotionCode)->button->open();
    EXPECT_TRUE(driver.IsShown("PromotionCodeEntryDialog"));
}

TEST_F(ShopTest, StarterBundleButtonDisappearsAfterThePurchase) {
    driver.Wait(platform::Seconds(.1)); // waits until the store has sent the prices
    const auto isButtonVisible = [] { return HomeEntries::Get().FindVisible(HomeShortcut::StarterBundle) != nullptr; };
    EXPECT_FALSE(isButtonVisible()) << "new players see no offer";
    game::SetCounter(*GameState::Player, "MatchesStarted", 50);
    for (const int session : {1, 2}) {
        GameState::Player->record.set_session_count(session);
        EXPECT_EQ(isButtonVisible(), session == 2) << "in the first session, the carousel shows the offer instead";
    }
    const auto opensAutomatically = [] {
        return PlannedPrompts::Get().Find(game::KnownETs::FeatureStarterBundle)->isAvailable("lobby_auto_pop");
    };
    EXPECT_TRUE(opensAutomatically());
    GameState::Player->record.set_session_count(1);
    for (const auto& [layout, button] : {std::pair("UI/Shop/ShopItems/BuildYourBundle", "look"),
                                         {"UI/Lobby/StarterBundleButton", "StarterBundleButton/button"},
                                         {"UI/Carousel/OfferCarouselItem", "OfferCarouselItem/see"}}) {
        CloseOpenDialogs();
        ServiceLocator::UI->AddHUDElement(layout);
        Tap(button);
        EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<OfferDialog>()) << layout;
    }
    EXPECT_FALSE(game::HasPurchasedStarterBundle(GameState::Player->record));
    EXPECT_TRUE(IsInShop("shop_starter_bundle"));
    Tap("buy");
    EXPECT_TRUE(game::HasPurchasedStarterBundle(GameState::Player->record));
    EXPECT_FALSE(isButtonVisible());
    EXPECT_FALSE(IsInShop("shop_starter_bundle"));
    EXPECT_FALSE(opensAutomatically());
    CloseOpenDialogs();
    Tap("OfferCarouselItem/see"); // the carousel now shows another offer
    Tap("buy");
    CloseOpenDialogs();
    // The winter layout has its own buy button.
    WrapErrors(OfferDialog::Display(game::KnownETs::BasicMixedBundle, Offers::Winter));
    RunUntilIdle();
    Tap("buy");
    EXPECT_EQ(game::GetIAPPackagePurchasedCount(*GameState::Player, game::KnownETs::BasicMixedBundle), 2);
    CloseOpenDialogs();
    GameState::Player->record.set_session_count(2);
    Tap("OfferCarouselItem/see"); // the carousel now shows the subscription
    EXPECT_TRUE(driver.IsShown("subscribe"));
}

TEST_F(ShopTest, BuildYourBundleSellsEveryCombination) {
    WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand({{"starter_bundles", 1}})));
    RunUntilIdle();
    const auto offer = DisplayStarterBundle();
    driver.Wait(platform::Seconds(1));
    auto &coins = *driver.Find("coinsSlider")->Get<platform::Slider>(),
         &days = *driver.Find("adSlider")->Get<platform::Slider>();
    for (float day = days.minValue; day <= days.maxValue; ++day)
        for (float step = coins.minValue; step <= coins.maxValue; ++step) {
            days.SetValue(day);
            coins.SetValue(step);
            EXPECT_TRUE(driver.IsShown("buy")) << step << " steps of the coin slider, " << day << " days";
        }
    coins.SetValue(coins.minValue);
    const int before = CoinsHeld();
    const std::string shownCoins = Read("coinsSliderAmount");
    driver.Tap("buy");
    driver.Wait(platform::Seconds(1));
    EXPECT_TRUE(offer.Result());
    EXPECT_EQ(AmountText(CoinsHeld() - before), shownCoins);
    EXPECT_TRUE(game::HasPurchasedStarterBundle(GameState::Player->record));
}

TEST_F(ShopTest, SubscriptionTermsAreLinkedOnlyWithAService) {
    const int product = GetOfferedSubscriptions().Monthly;
    EXPECT_FALSE(SubscriptionDialogUtils::GetDisclaimerText(product).contains("<link="));
    SetApiHost("0.0.0.0:9");
    for (const char* page : {"privacy-policy", "terms-of-use"})
        EXPECT_TRUE(SubscriptionDialogUtils::GetDisclaimerText(product).contains(
            fmt::format("<link=https://0.0.0.0:9/{}>", page)));
    SetApiHost("");
}

TEST_F(ShopTest, SubscriberRewardsComeOncePerPeriodDespiteRenewals) {
    WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default));
    RunUntilIdle();
    Tap("ShopDialog/BarTab[3]");
    const int before = CoinsHeld();
    platform::Devices::Get().bridge.Script("ProductStore.Buy", {.answer = false, .times = 1});
    Tap("subscribe"); // the player cancels the purchase, and the offer stays open
    driver.Tap("options[1]");
    for (const char* label : {"options[1]/Label", "DisclaimerText"})
        EXPECT_TRUE(Read(label).starts_with(ServiceLocator::IapManager->PriceText(GetOfferedSubscriptions().Monthly)));
    driver.Tap("subscribe");
    driver.Wait(platform::Seconds(2));
    EXPECT_EQ(FindActiveSubscription().value().Etid, GetOfferedSubscriptions().Monthly)
        << "the chosen subscription is bought";
    const int gift = CoinsHeld() - before;
    EXPECT_GT(gift, 0);
    driver.Tap("take");
    driver.Wait(platform::Seconds(1));
    EXPECT_FALSE(driver.IsShown("ShopDialog")) << "the shop closes after a subscription was bought";

    const int product = GameState::Player->Templates()
                            .GetEntityTemplateByNameThisIsExpensive("e_iap_subscription_18")
                            ->entity_template_id();
    WrapErrors(Enqueue(game::CreateApplyTrustedPurchaseCommand(product, "renewed")));
    WrapErrors(GrantSubscriberRewards());
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), before + gift);

    WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default));
    driver.Wait(platform::Seconds(1));
    EXPECT_TRUE(driver.IsShown("ShopDialog/BarTab[2]"));
    EXPECT_FALSE(driver.IsShown("ShopDialog/BarTab[3]")) << "subscribers see no subscription tab";
    driver.Tap("ShopDialog/close");
    WrapErrors(BeginSubscriptionSignup());
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("subscribe"));
    for (int tap = 0; tap < 2; ++tap)
        RunAt(GameTime::Now() + std::chrono::days(21), game::CreateClaimSubscriberRewardsCommand(3));
    EXPECT_EQ(CoinsHeld(), before + 2 * gift) << "rewards of several periods are granted only once";
}

TEST_F(ShopTest, APendingSubscriptionPreventsASecondOne) {
    const auto countOrders = [] { return platform::Devices::Get().bridge.CallsOf("ProductStore.Buy").size(); };
    platform::Devices::Get().bridge.Script("ProductStore.Buy",
                                           {.error = {{platform::ProductStore::pending}}, .times = 1});
    const auto offer = BeginSubscriptionSignup();
    RunUntilIdle();
    for (const char* option : {"options[0]", "options[1]"}) {
        driver.Tap(option);
        Tap("subscribe");
        EXPECT_EQ(Read("AlertDialog/HeaderText"), "Your order is on its way");
        EXPECT_EQ(countOrders(), 1u);
        Tap("AlertDialog/ButtonText");
    }
    platform::Devices::Get().products.PayPendingPurchases();
    ComeBackAfter(platform::Seconds(20));
    EXPECT_FALSE(driver.IsShown("subscribe")) << "the open offer must not sell a second subscription";
    Tap("take");
    EXPECT_TRUE(offer.Result());
}

TEST_F(ShopTest, AdFreeTimeIsPausedDuringASubscription) {
    const auto buy = [&](const char* product, auto purchase) {
        const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(product);
        WrapErrors(purchase(record->entity_template_id(), "test"));
        RunUntilIdle();
    };
    buy("e_iap_lto_winter", &PurchaseProduct); // this product includes three days without ads
    buy("e_iap_subscription_18", &PurchaseSubscription);
    buy("e_iap_lto_winter", &PurchaseProduct);
    EXPECT_FALSE(game::SeesAds(*GameState::Player, GameTime::Now()));
    ComeBackAfter(std::chrono::days(20)); // the subscription was for one week
    EXPECT_FALSE(game::IsSubscriptionActive());
    ComeBackAfter(platform::Seconds(5)); // gives the game time to start the stored days without ads
    const auto end = game::ToTime(GameState::Player->record.ad_free_date());
    EXPECT_EQ(std::chrono::round<std::chrono::days>(end - GameTime::Now()), std::chrono::days(6));
}

TEST_F(ShopTest, NewSubscriptionGrantsItsRewardImmediately) {
    const auto subscribe = [&] {
        const int before = CoinsHeld();
        WrapErrors(BeginSubscriptionSignup());
        driver.Wait(platform::Seconds(1));
        driver.Tap("subscribe");
        driver.Wait(platform::Seconds(3));
        driver.Tap("take");
        driver.Wait(platform::Seconds(1));
        return CoinsHeld() - before;
    };
    const int gift = subscribe();
    EXPECT_GT(gift, 0);
    WrapErrors(DeleteAccountDialog::BeginDeleteAccount());
    driver.Wait(platform::Seconds(1));
    EXPECT_TRUE(Read("ConfirmDialog/BodyText").contains(Loc::alize("confirm_delete_account_subscription")))
        << "a warning that the subscription continues";
    driver.Back();
    EXPECT_EQ(FindActiveSubscription().value().Etid, GetOfferedSubscriptions().Weekly)
        << "the shortest subscription is the default";
    ComeBackAfter(std::chrono::hours(6 * 24 + 23)); // an hour before the next weekly gift is due
    platform::Devices::Get().products.EndSubscriptions();
    EXPECT_FALSE(game::IsSubscriptionActive());
    EXPECT_EQ(subscribe(), gift);
}

TEST_F(ShopTest, EveryRewardTypeHasAnIcon) {
    for (const auto type : {game::ExtendAdFreeGrant, game::LeagueBoosterGrant, game::ProfilePictureUnlockGrant,
                            game::PrizeWheelSpinGrant}) {
        const auto look = LookOf(Reward(type, 0, 60, 3600));
        ASSERT_TRUE(look) << type;
        EXPECT_FALSE(look->Text.empty()) << type;
        platform::Node& slot = platform::Node::Create("slot", ServiceLocator::UI->Canvases().DialogCanvas.Get());
        look->ShowIcon(slot);
        EXPECT_EQ(slot.ChildCount(), 1) << type;
    }
}

TEST_F(ShopTest, FreeCoinsCanBeClaimedOnceADay) {
    const game::Player& player = GameState::Player->record;
    const auto now = GameTime::Now();
    const auto claim = [&](FreeCoinsState kind, platform::Time when) {
        const int before = CoinsHeld();
        for (auto& command : CreateFreeCoinsCommands(player, kind, when)) WrapErrors(Enqueue(std::move(command)));
        RunUntilIdle();
        return CoinsHeld() - before;
    };
    using enum FreeCoinsState;
    EXPECT_EQ(claim(Video, now), 0) << "the free coins must be claimed before those for a video";
    auto& card = *ServiceLocator::UI->AddHUDElement("UI/Shop/ShopItems/FreeCoins")->Get<FreeCoinsView>();
    card.Render(std::make_shared<game::ShopItem>());
    const int coins = CoinsHeld();
    driver.Tap("claimCoins");
    EXPECT_EQ(CoinsHeld(), coins + 2) << "the free coins need no video";
    EXPECT_EQ(claim(Free, now), 0);
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    for (const bool isWatched : {false, true}) {
        const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo,
                                    isWatched ? &GiveVideoReward : &GiveNoVideo);
        CloseOpenDialogs();
        Tap("watchForCoins");
        EXPECT_EQ(CoinsHeld(), coins + 2 + (isWatched ? 5 : 0));
        EXPECT_EQ(ServiceLocator::UI->IsDialogOpen(), isWatched) << "a dialog opens only if coins were granted";
    }
    EXPECT_EQ(claim(Video, now), 0);
    EXPECT_EQ(claim(Free, now - std::chrono::hours(24)), 0) << "no free coins if the clock goes back a day";
    EXPECT_EQ(claim(Free, game::NextLocalMidnight(now) - std::chrono::seconds(1)), 0);
    EXPECT_EQ(claim(Free, game::NextLocalMidnight(now)), 2);
}

TEST_F(ShopTest, SmallShopSellsAndRewardsThreeVideosADay) {
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
    const int before = CoinsHeld();
    WrapErrors(game::FeatureHooks::OpenMiniShop(game::ShoppingContext::Coins));
    RunUntilIdle();
    {
        const game::TestHook cancelledVideo(game::FeatureHooks::WatchRewardedVideo, &GiveNoVideo);
        Tap("watch"); // a video that was not watched to the end does not count
    }
    for (int video = 0; video < 3; ++video) Tap("watch");
    EXPECT_EQ(CoinsHeld(), before + 15);
    EXPECT_FALSE(driver.IsShown("watch"));
    Tap("all");
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<ShopDialog>());
    PressBack();
    Tap("items[2]/buy");
    EXPECT_GT(CoinsHeld(), before + 15);
}

TEST_F(ShopTest, FirstCoinPurchaseIsDoubled) {
    game::InitializeExperiments(*GameState::Player, "{}");
    GameState::Player->experiments->ReceiveTarnwickConfig({{"first_iap_2x", "1"}});
    const std::pair<const char*, int> purchases[] = {
        {"e_iap_starter_bundle_02", 200}, {"e_iap_coin_bundle_02", 550}, {"e_iap_coin_bundle_01a", 100}};
    for (const auto& [name, coins] : purchases) {
        const int before = CoinsHeld();
        const auto* product = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name);
        WrapErrors(Enqueue(game::CreateApplyTrustedPurchaseCommand(product->entity_template_id(), {})));
        RunUntilIdle();
        EXPECT_EQ(CoinsHeld() - before, coins) << name;
    }
}

TEST_F(ShopTest, OpenDialogsDropAUsedFirstPurchaseBonus) {
    game::InitializeExperiments(*GameState::Player, "{}");
    GameState::Player->experiments->ReceiveTarnwickConfig({{"first_iap_2x", "1"}});
    const auto findPack = [](const char* name) {
        return GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name)->entity_template_id();
    };
    const auto countBonusTexts = [](const platform::Node& screen) {
        return std::ranges::count_if(screen.GetAllBelow<platform::Text>(), [](const auto* text) {
            return text->node->IsActiveInTree() && text->GetText().starts_with("With your first pack");
        });
    };
    WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::PremiumCurrency));
    RunUntilIdle();
    auto& list = *driver.Find("ShopDialog/Scroller")->Get<platform::RecyclingList>();
    const float gemsPosition = list.ScrollPosition();
    EXPECT_GT(gemsPosition, 0);
    WrapErrors(OfferDialog::Display(findPack("e_iap_coin_bundle_03"), Offers::Package));
    RunUntilIdle();
    const auto& shop = *ServiceLocator::UI->FindDialog<ShopDialog>()->node;
    const auto& offer = *ServiceLocator::UI->FindDialog<OfferDialog>()->node;
    EXPECT_GT(countBonusTexts(shop), 0);
    EXPECT_EQ(countBonusTexts(offer), 1);
    WrapErrors(Enqueue(game::CreateApplyTrustedPurchaseCommand(findPack("e_iap_coin_bundle_02"), "it arrives late")));
    RunUntilIdle();
    EXPECT_EQ(countBonusTexts(shop), 0);
    EXPECT_EQ(list.ScrollPosition(), gemsPosition);
    EXPECT_EQ(countBonusTexts(offer), 0);
}

TEST(OfferTest, ShowsTheRegularPriceAsTheStoreWritesPrices) {
    const struct {
        const char* text;
        double price;
        int percent;
        std::optional<std::string> regular;
    } cases[] = {{"$4.99", 4.99, 50, "$9.99"}, {"4,99 €", 4.99, 50, "9,99 €"}, {"¥600", 600, 40, "¥1000"},
                 {"$4.99", 4.99, 100, {}},     {"$4.99", 4.99, 0, {}},         {"free", 0, 50, {}}};
    for (const auto& c : cases) EXPECT_EQ(RegularPriceText(c.text, c.price, c.percent), c.regular) << c.text;
    EXPECT_EQ(PriceWithoutDiscount("$4.99", 4.99, .5f), "$10");
    EXPECT_EQ(PriceWithoutDiscount("2,99 €", 2.99, .25f), "4 €");
    EXPECT_EQ(PriceWithoutDiscount("$4.99", 4.99, 0), "");
}

} // namespace client
