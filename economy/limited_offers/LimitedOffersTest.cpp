#include "economy/limited_offers/LimitedOffers.h"
#include "ads/offers/AdOffers.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/TestTemplates.h"
#include "economy/limited_offers/LTOBundleDialog.h"
#include "economy/limited_offers/ShopItemLTOView.h"
#include "economy/offers/BuildYourBundleDialog.h"
#include "economy/offers/OfferDialog.h"
#include "economy/piggy_bank/PiggyBank.h"
#include "economy/piggy_bank/PiggyBankDialog.h"
#include "economy/progressive/ProgressiveChain.h"
#include "economy/progressive/ProgressiveIAPDialog.h"
#include "economy/progressive/ProgressiveIapManager.h"
#include "economy/shop/ShopContents.h"
#include "economy/shop/ShopDialog.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/IapManager.h"
#include "economy/store/PurchaseCommand.h"
#include "economy/store/StorePurchaseFlow.h"
#include "game/GameTest.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/core/TestDate.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"
#include "state/Purchases.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

using namespace std::chrono_literals;

namespace client {

namespace {
platform::Time March(int day, int hour) {
    return platform::StartOf(std::chrono::year(2024) / 3 / day) + std::chrono::hours(hour); // 11 March 2024 is a Monday
}
} // namespace

TEST(LimitedOfferRuleTest, ARunEndsByWeekdayElseByDateElseAfterItsLength) {
    const struct {
        const char* name;
        const char* weekday;
        int offsetSeconds, durationSeconds;
        platform::Time now;
        std::optional<platform::Time> end;
    } cases[] = {
        {"later on the same day", "Monday", 36000, 0, March(11, 9), March(11, 10)},
        {"a week later", "Monday", 36000, 0, March(11, 10), March(18, 10)},
        {"a misspelt weekday", "Mondy", 36000, 3600, March(11, 10), March(11, 11)},
        {"no end is configured", "", 0, 0, March(11, 10), {}},
    };
    for (const auto& c : cases) {
        game::LimitedTimeOfferComponent offer;
        offer.set_end_time_day_of_week(c.weekday);
        offer.set_end_time_day_of_week_offset_seconds(c.offsetSeconds);
        offer.set_duration_seconds(c.durationSeconds);
        EXPECT_EQ(game::EndOfLtoRun(offer, c.now), c.end) << c.name;
    }
}

TEST(LimitedOfferRuleTest, WinterOfferSpansNewYear) {
    game::LivePlayer player(PackedTemplates());
    player.record.set_turns_completed(20);
    const int winter =
        player.Templates().GetEntityTemplateByNameThisIsExpensive("e_lto_secondary_03")->entity_template_id();
    using std::chrono::year;
    const std::pair<std::chrono::sys_days, bool> cases[] = {{year(2026) / 12 / 17, false},
                                                            {year(2026) / 12 / 18, true},
                                                            {year(2027) / 1 / 3, true},
                                                            {year(2027) / 1 / 4, false}};
    for (const auto& [day, isOpen] : cases) {
        platform::SetTestDate(platform::FromLocalTime(platform::StartOf(day) + 12h));
        ServiceLocator::Time = std::make_shared<TimeManager>();
        EXPECT_EQ(game::CanStartLto(player, winter, GameTime::Now()), isOpen) << platform::ToIsoText(GameTime::Now());
    }
}

class LimitedOfferTest : public RunningGameTest {
protected:
    const int offer =
        GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive("e_lto_starter_01")->entity_template_id();
    const game::LTOState& State() const { return GameState::Player->record.lto_state().at(offer); }
    static std::shared_ptr<const game::ShopItem> FindInShop() {
        return game::FindShopItem(*GameState::Player, game::KnownETs::MainShopEtid, "e_lto_starter_01",
                                  GameTime::Now());
    }
    void StartMainOffer() {
        GameState::Player->record.set_turns_completed(5);
        driver.Wait(platform::Seconds(1));
    }
};

TEST_F(LimitedOfferTest, StartsAutomaticallyAndEndsWithThePurchase) {
    driver.Wait(platform::Seconds(1));
    EXPECT_FALSE(FindInShop()) << "new players see no offer";
    StartMainOffer();
    const auto item = FindInShop();
    ASSERT_TRUE(item);
    const auto* gems = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive("e_iap_gem_bundle_01");
    WrapErrors(PurchaseProduct(gems->entity_template_id(), "test"));
    driver.Wait(platform::Seconds(1));
    EXPECT_TRUE(FindInShop()) << "other purchases must not end the offer";
    Tap("LTOHUDButton/button");
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen());
    WrapErrors(PurchaseProduct(item->iap_entity_template_id(), "test"));
    driver.Wait(platform::Seconds(1));
    EXPECT_FALSE(FindInShop());
    EXPECT_EQ(State().completion_count(), 1);
    EXPECT_TRUE(State().current_is_completed());
}

TEST_F(LimitedOfferTest, ExpiresAndDoesNotRestart) {
    StartMainOffer();
    ASSERT_TRUE(FindInShop());
    ComeBackAfter(49h);
    driver.Wait(platform::Seconds(1));
    EXPECT_FALSE(FindInShop());
    EXPECT_TRUE(State().marked_finished());
    EXPECT_FALSE(game::CanAutoStartLto(*GameState::Player, offer, GameTime::Now()));
    *GameState::Player->record.mutable_lto_state()->at(offer).mutable_expires_on() =
        game::ToTimestamp(GameTime::Now() + 9999h);
    EXPECT_TRUE(game::HasLtoExpired(*GameState::Player, offer, GameTime::Now()))
        << "an end too far in the future counts as expired";
}

TEST_F(LimitedOfferTest, AnOfferOfSeveralProductsSellsOneAfterTheOther) {
    game::LimitedTimeOfferComponent offerOfThree;
    for (const int product : {11, 12, 13}) offerOfThree.add_lto_items()->set_iap_entity_template_id(product);
    game::LTOState state;
    state.add_purchased_etids(11);
    EXPECT_EQ(game::GetLtoProduct(offerOfThree, state), 13);
    state.add_purchased_etids(13);
    EXPECT_EQ(game::GetLtoProduct(offerOfThree, state), 12);
    state.add_purchased_etids(12);
    EXPECT_EQ(game::GetLtoProduct(offerOfThree, state), 0);
}

/// Tests limited-time and progressive offers together with the shop.
class ShopOffersTest : public LimitedOfferTest {
protected:
    static int FindEtid(const char* name) {
        return GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name)->entity_template_id();
    }
    /// Unlocks the offers by setting this number of completed turns. Ends the winter offer, which would otherwise take
    /// precedence over them.
    void UnlockOffers(int turns) {
        GameState::Player->record.set_turns_completed(turns);
        driver.Wait(platform::Seconds(1));
        if (const int winter = FindEtid("e_lto_secondary_03"); game::IsLtoActive(*GameState::Player, winter))
            WrapErrors(Enqueue(game::CreateMarkLTOCompleteCommand(winter, false)));
        driver.Wait(platform::Seconds(1));
    }
    /// Returns the shop's products for real money, without the limited-time offers.
    static game::ShopItems PacksInShop() {
        game::ShopItems packs;
        for (const auto& shelf : game::GetShopView(*GameState::Player, game::KnownETs::MainShopEtid, GameTime::Now()))
            if (shelf.Name == "iap")
                std::ranges::copy_if(shelf.Items, std::back_inserter(packs), &game::ShopItem::iap_entity_template_id);
        return packs;
    }
    static std::vector<std::string> RunningOffers() {
        std::vector<std::string> names;
        for (const auto* offer : game::GetActiveLtos(*GameState::Player)) names.push_back(ET::GetName(*offer));
        return names;
    }
};

TEST_F(ShopOffersTest, ProductsOfAShelfAreBoughtOneAfterTheOther) {
    // Simulates a time that was saved while the clock was ahead.
    game::SetTimer(*GameState::Player, "lto_rest_after_purchase",
                   std::int64_t(platform::ToUnixTime(GameTime::Now() + 9999h)));
    UnlockOffers(60);
    EXPECT_EQ(RunningOffers(), (std::vector<std::string>{"e_lto_starter_01", "e_lto_secondary_01"}));
    const int ltoEtid = FindEtid("e_lto_secondary_01");
    auto& state = GameState::Player->record.mutable_lto_state()->at(ltoEtid);
    ServiceLocator::UI->AddHUDElement("UI/Shop/ShopItems/LimitedOffers")
        ->Get<ShopItemLTOView>()
        ->Render(game::FindShopItem(*GameState::Player, game::KnownETs::MainShopEtid, "e_lto_secondary_01",
                                    GameTime::Now()));
    for (int bought = 0; bought < 3; ++bought) {
        ServiceLocator::UI->CloseAllDialogs();
        Tap("open");
        EXPECT_EQ(state.purchased_etids_size(), bought);
        EXPECT_EQ(driver.IsShown("BundleItems[0]/buy"), bought == 0)
            << "a product that was bought is no longer for sale";
        EXPECT_FALSE(state.marked_finished());
        Tap(fmt::format("BundleItems[{}]/buy", bought));
    }
    EXPECT_TRUE(state.marked_finished());
    EXPECT_EQ(state.completion_count(), 1);
    EXPECT_FALSE(game::CanStartLto(*GameState::Player, ltoEtid, GameTime::Now()))
        << "the offer must not restart at once";

    const std::pair<std::chrono::hours, bool> ends[] = {{9999h, true}, {-13 * 24h, false}, {-14 * 24h, true}};
    for (const auto& [end, isDue] : ends) { // an end in 9999 hours was saved while the device's clock was ahead
        *state.mutable_expires_on() = game::ToTimestamp(GameTime::Now() + end);
        EXPECT_EQ(game::CanStartLto(*GameState::Player, ltoEtid, GameTime::Now()), isDue);
    }
    WrapErrors(Enqueue(game::CreateStartLTOCommand(ltoEtid)));
    EXPECT_TRUE(state.purchased_etids().empty()) << "all products are for sale again";
    EXPECT_FALSE(state.marked_finished());

    ServiceLocator::UI->CloseAllDialogs();
    WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default));
    RunUntilIdle();
    const int before = CoinsHeld();
    Tap("ShopDialog/ShopItemLTOView[0]/buy"); // buys the main offer
    EXPECT_GT(CoinsHeld(), before);
    EXPECT_EQ(std::ranges::count(RunningOffers(), "e_lto_starter_01"), 0);
}

TEST_F(ShopOffersTest, ShopSellsAtTheBestPriceOfTheRunningOffers) {
    UnlockOffers(60);
    const auto sold = [] {
        std::vector<std::string> products;
        for (const auto& pack : PacksInShop()) products.push_back(ET::GetName(pack->iap_entity_template_id()));
        return products;
    };
    std::vector<std::string> expected{"e_iap_lto_starter",    "e_iap_coin_bundle_03", "e_iap_coin_bundle_04",
                                      "e_iap_coin_bundle_05", "e_iap_gem_bundle_01",  "e_iap_lto_gems",
                                      "e_iap_gem_bundle_03a", "e_iap_gem_bundle_04"};
    EXPECT_EQ(sold(), expected);
    WrapErrors(PurchaseProduct(FindEtid("e_iap_lto_gems"), "test"));
    RunUntilIdle();
    expected[5] = "e_iap_gem_bundle_02";
    EXPECT_EQ(sold(), expected) << "the normal pack returns after the offer's pack was bought";
    const int coins = CoinsHeld();
    WrapErrors(game::FeatureHooks::OpenMiniShop(game::ShoppingContext::OOR));
    RunUntilIdle();
    Tap("items[0]/buy");
    EXPECT_EQ(CoinsHeld(), coins + 275)
        << "the mini shop sells 275 coins, although the normal pack has 100 for this price";
}

TEST_F(ShopOffersTest, ShopSellsTheStarterBundleInPlaceOfWorseProducts) {
    UnlockByTurns(4); // after 4 turns, no limited-time offer has started yet
    constexpr int starter = game::KnownETs::IapStarterBundleControl;
    const auto isAmongPacks = [] {
        return std::ranges::any_of(PacksInShop(),
                                   [](const auto& pack) { return pack->iap_entity_template_id() == starter; });
    };
    EXPECT_TRUE(isAmongPacks());
    // Opens the dialog for a coin bundle. The starter bundle gives at least as much for no higher price, so the dialog
    // sells the starter bundle instead.
    WrapErrors(OfferDialog::Display(FindEtid("e_iap_coin_bundle_02"), Offers::Package));
    RunUntilIdle();
    EXPECT_EQ(Read("buy/Label"), ServiceLocator::IapManager->PriceText(starter));
    Tap("buy");
    EXPECT_TRUE(game::HasPurchasedStarterBundle(GameState::Player->record));
    EXPECT_FALSE(isAmongPacks());
}

TEST_F(ShopOffersTest, OpenShopUpdatesItsPricesWhenAnOfferStarts) {
    const auto isSold = [](const char* price) {
        const auto* shop = ServiceLocator::UI->FindDialog<ShopDialog>();
        return std::ranges::any_of(shop->node->GetAllBelow<platform::Text>(),
                                   [&](const auto* text) { return text->GetText() == price; });
    };
    WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::PremiumCurrency));
    RunUntilIdle();
    EXPECT_TRUE(isSold("$4.99"));
    EXPECT_FALSE(isSold("$2.99"));
    UnlockOffers(60);
    EXPECT_TRUE(isSold("$2.99")) << "the shop shows the lower price of the offer that has started";
}

TEST_F(ShopOffersTest, NoOfferStartsOnTheDayOfAPurchase) {
    WrapErrors(PurchaseProduct(FindEtid("e_iap_gem_bundle_02"), "test"));
    UnlockOffers(60);
    EXPECT_EQ(RunningOffers(), std::vector<std::string>());
    ComeBackAfter(24h);
    UnlockOffers(60);
    EXPECT_EQ(RunningOffers(), (std::vector<std::string>{"e_lto_starter_01", "e_lto_secondary_01"}));
}

TEST_F(ShopOffersTest, NoOfferStartsWithin12HoursOfAPurchase) {
    ComeBackAfter(UntilMidnight() - 10min);
    WrapErrors(PurchaseProduct(FindEtid("e_iap_gem_bundle_02"), "test"));
    RunUntilIdle();
    ComeBackAfter(20min);
    UnlockOffers(60);
    EXPECT_EQ(RunningOffers(), std::vector<std::string>());
    ComeBackAfter(12h);
    UnlockOffers(60);
    EXPECT_EQ(RunningOffers(), (std::vector<std::string>{"e_lto_starter_01", "e_lto_secondary_01"}));
}

TEST_F(ShopOffersTest, ProgressiveOfferShowsTheFirstPurchaseBonusUntilItIsUsed) {
    GameState::Player->experiments->ReceiveTarnwickConfig({{"first_iap_2x", "1"}});
    for (int day = 0; day < 7 && !ProgressiveIapManager::IsOpen(); ++day) ComeBackAfter(24h);
    CloseOpenDialogs();
    const auto showsBonus = [this] {
        WrapErrors(ProgressiveIAPDialog::Display(false));
        RunUntilIdle();
        const bool isShown = driver.IsShown("firstTimeSection");
        PressBack();
        return isShown;
    };
    EXPECT_TRUE(showsBonus());
    WrapErrors(PurchaseProduct(FindEtid("e_iap_gem_bundle_01"), "test"));
    RunUntilIdle();
    EXPECT_FALSE(showsBonus());

    game::SetCounter(*GameState::Player, "MatchesStarted", 50);
    game::SetTimer(*GameState::Player, "progressive_iap_prompt",
                   std::int64_t(platform::ToUnixTime(GameTime::Now() + 9999h)));
    for (const bool isDue : {true, false}) {
        WrapErrors(ProgressiveIapManager::Remind());
        RunUntilIdle();
        EXPECT_EQ(driver.IsShown("ProgressiveIAPDialog"), isDue)
            << "a timestamp in the future must not block the reminder";
        CloseOpenDialogs();
    }
}

TEST_F(ShopOffersTest, OfferThatExpiresDuringAPurchaseCloses) {
    UnlockOffers(60);
    for (const auto& [name, button] :
         {std::pair("e_lto_starter_01", "buy"), {"e_lto_secondary_01", "BundleItems[0]/buy"}}) {
        const int offer = FindEtid(name);
        WrapErrors(OfferDialog::DisplayLto(offer));
        RunUntilIdle();
        platform::Devices::Get().bridge.Script({{"ProductStore.Buy", {{"answer", false}}}});
        Tap(button);
        EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen()) << "the dialog stays open after a failed purchase";
        *(*GameState::Player->record.mutable_lto_state())[offer].mutable_expires_on() =
            game::ToTimestamp(GameTime::Now());
        Tap(button);
        EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << name;
    }
}

TEST_F(ShopOffersTest, AnOpenOfferClosesWhenItsPurchaseArrivesLate) {
    UnlockOffers(60);
    UnlockByTurns(100); // unlocks the piggy bank
    WrapErrors(Enqueue(game::CreateFillPiggyBankCommand(150)));
    WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand({{"tired_of_ads", 2}}))); // sells days without ads
    const struct {
        const char* button;
        std::function<void()> open;
    } offers[] = {{"AdOfferDialog/iap/mainButton", [] { WrapErrors(DisplayTiredOfAds()); }},
                  {"buy", [] { WrapErrors(OfferDialog::DisplayLto(FindEtid("e_lto_starter_01"))); }},
                  {"BundleItems[0]/buy", [] { WrapErrors(OfferDialog::DisplayLto(FindEtid("e_lto_secondary_01"))); }},
                  {"buy", [] { WrapErrors(PiggyBankDialog::Display("test")); }},
                  {"buy", [] { WrapErrors(BuildYourBundleDialog::Display()); }},
                  {"AdOfferDialog/iap/mainButton", [] { WrapErrors(DisplayRVOffer(2)); }}}; // sells a pack of coins
    for (const auto& offer : offers) {
        SCOPED_TRACE(&offer - offers);
        platform::Devices::Get().bridge.Script(
            {{"ProductStore.Buy", {{"answer", true}, {"delay", 40'000}, {"times", 1}}}});
        offer.open();
        RunUntilIdle();
        driver.Tap(offer.button);
        driver.Wait(31s);
        driver.Tap("AlertDialog/ButtonText"); // tells the player that the order is on its way
        driver.Wait(1s);
        EXPECT_TRUE(driver.IsShown(offer.button));
        driver.Wait(10s);
        EXPECT_FALSE(driver.IsShown(offer.button)) << "the player must not buy the offer again by mistake";
        EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<IAPCelebrationDialog>());
        CloseOpenDialogs();
    }
}

TEST_F(ShopOffersTest, SinglePurchaseOfferEndsAfterOneProduct) {
    UnlockOffers(120);
    const int choice = FindEtid("e_lto_secondary_02");
    WrapErrors(Enqueue(game::CreateMarkLTOCompleteCommand(FindEtid("e_lto_secondary_01"), false)));
    driver.Wait(platform::Seconds(1));
    ASSERT_TRUE(game::IsLtoActive(*GameState::Player, choice));
    WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::OOR));
    RunUntilIdle();
    const auto packs = PacksInShop();
    const auto medium = std::ranges::find(packs, FindEtid("e_iap_lto_medium"), &game::ShopItem::iap_entity_template_id);
    ASSERT_NE(medium, packs.end());
    WrapErrors(ServiceLocator::UI->FindDialog<ShopDialog>()->BeginPremiumPurchase(*medium));
    RunUntilIdle();
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<LTOBundleDialog>()) << "the dialog shows all choices of the offer";
    EXPECT_TRUE(game::IsLtoActive(*GameState::Player, choice));
    EXPECT_EQ(Read("BundleItems[1]/buy/Label"), "$4.99");
    Tap("BundleItems[1]/buy");
    EXPECT_FALSE(game::IsLtoActive(*GameState::Player, choice));
}

TEST_F(ShopOffersTest, BuyingAProductOutsideOffersLogsNoError) {
    for (int day = 0; day < 7 && !ProgressiveIapManager::IsOpen(); ++day) ComeBackAfter(24h);
    ASSERT_EQ(game::GetNextProgressiveItems(*GameState::Player, GameTime::Now())[0]->iap_etid(), 0)
        << "the first step must be free";
    WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default));
    RunUntilIdle();
    const auto packs = PacksInShop();
    const auto gems =
        std::ranges::find(packs, FindEtid("e_iap_gem_bundle_01"), &game::ShopItem::iap_entity_template_id);
    ASSERT_NE(gems, packs.end());
    const platform::LogRecorder log;
    WrapErrors(ServiceLocator::UI->FindDialog<ShopDialog>()->BeginPremiumPurchase(*gems));
    RunUntilIdle();
    EXPECT_EQ(game::GetIAPPackagePurchasedCount(*GameState::Player, FindEtid("e_iap_gem_bundle_01")), 1);
    EXPECT_EQ(log.Count("Failed to find entity template"), 0);
}

TEST_F(ShopOffersTest, ProgressiveOfferUsesThePriceOfARunningOffer) {
    for (int day = 0; day < 7 && !ProgressiveIapManager::IsOpen(); ++day) ComeBackAfter(24h);
    UnlockOffers(120);
    ServiceLocator::UI->CloseAllDialogs();
    ServiceLocator::UI->AddHUDElement("UI/LTO/ProgressiveHUDButton");
    Tap("ProgressiveHUDButton/button");
    const int coins = CoinsHeld();
    Tap("steps[0]/take");
    EXPECT_EQ(CoinsHeld(), coins + 3) << "the first step is free";
    const auto countRemainingSteps = [] {
        return game::GetNextProgressiveItems(*GameState::Player, GameTime::Now()).size();
    };
    const auto before = countRemainingSteps();
    platform::Devices::Get().bridge.Script("ProductStore.Buy", {.answer = false, .times = 1});
    Tap("steps[0]/take");
    EXPECT_EQ(countRemainingSteps(), before) << "a failed purchase must not unlock the next steps";
    Tap("steps[0]/take");
    EXPECT_EQ(CoinsHeld(), coins + 3 + 275)
        << "the step gives 275 coins, although the normal pack has 100 for this price";
    EXPECT_TRUE(game::TryGetTimerDateTime(*GameState::Player, game::ProgressivePurchaseTimer))
        << "the time of the purchase is saved, which keeps the chain open";
    EXPECT_EQ(countRemainingSteps(), before - 1);

    for (const char* offer : {"e_lto_secondary_01", "e_lto_starter_01"})
        if (game::IsLtoActive(*GameState::Player, FindEtid(offer)))
            WrapErrors(Enqueue(game::CreateMarkLTOCompleteCommand(FindEtid(offer), false)));
    WrapErrors(Enqueue(game::CreateStartLTOCommand(FindEtid("e_lto_secondary_02"))));
    WrapErrors(Enqueue(game::CreateSetCounterCommand("starter_bundle_purchased", 1)));
    driver.Wait(platform::Seconds(1));
    ASSERT_TRUE(game::IsLtoActive(*GameState::Player, FindEtid("e_lto_secondary_02")));
    for (int gift = 0; gift < 2; ++gift) WrapErrors(Enqueue(game::CreateClaimNextProgressiveIapRewardsCommand()));
    ServiceLocator::UI->CloseAllDialogs();
    WrapErrors(ProgressiveIAPDialog::Display(false));
    RunUntilIdle();
    Tap("steps[0]/take");
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<LTOBundleDialog>()) << "the step offers a choice of three packs";
    Tap("BundleItems[0]/buy");
    EXPECT_EQ(countRemainingSteps(), before - 3) << "a smaller pack must not complete the step";
}

TEST_F(ShopOffersTest, ProgressiveOfferShowsTheNextStepWhenItsPurchaseArrivesLate) {
    for (int day = 0; day < 7 && !ProgressiveIapManager::IsOpen(); ++day) ComeBackAfter(24h);
    CloseOpenDialogs();
    WrapErrors(ProgressiveIAPDialog::Display(false));
    RunUntilIdle();
    Tap("steps[0]/take");
    EXPECT_FALSE(driver.IsShown("buttonText")) << "the second step has a price";
    WrapErrors(Enqueue(game::CreateApplyTrustedPurchaseCommand(FindEtid("e_iap_coin_bundle_01a"), "late")));
    RunUntilIdle();
    EXPECT_EQ(Read("buttonText"), "Free");
}

TEST_F(ShopOffersTest, GiftsAfterARunningPurchaseOutliveTheProgressiveOffer) {
    for (int day = 0; day < 7 && !ProgressiveIapManager::IsOpen(); ++day) ComeBackAfter(24h);
    const game::LivePlayer& player = *GameState::Player;
    const auto end = game::ToTime(game::GetProgressiveState(player, GameTime::Now())->ends_at());
    const auto countRemainingSteps = [&](auto timeAfterEnd) {
        return game::GetNextProgressiveItems(player, end + timeAfterEnd).size();
    };
    EXPECT_EQ(countRemainingSteps(5min), 0u);
    game::SetTimer(*GameState::Player, game::ProgressivePurchaseTimer, std::int64_t(platform::ToUnixTime(end - 1min)));
    EXPECT_GT(countRemainingSteps(5min), 0u);
    EXPECT_EQ(countRemainingSteps(1h), 0u);
}

TEST_F(ShopOffersTest, DiscountIsRoundedToFivePercent) {
    const struct {
        const char *product, *normal;
        int percent;
    } cases[] = {{"e_iap_lto_helps", "e_iap_coin_bundle_01a", 50},
                 {"e_iap_lto_gems", "e_iap_gem_bundle_02", 40},
                 {"e_iap_lto_coins", "e_iap_coin_bundle_02", 60}};
    for (const auto& c : cases)
        EXPECT_EQ(GetPercentOff(FindEtid(c.product), FindEtid(c.normal)), c.percent) << c.product;
    EXPECT_EQ(GetPercentOff(FindEtid("e_iap_lto_helps"), 0), 50);
}

} // namespace client
