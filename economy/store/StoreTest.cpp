#include "analytics/AnalyticsManager.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/GameFile.h"
#include "app/util/Trial.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "cosmetics/CosmeticUnlock.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/IapManager.h"
#include "economy/store/PurchaseCommand.h"
#include "economy/store/StorePurchaseFlow.h"
#include "game/GameTest.h"
#include "platform/core/TestDate.h"
#include "platform/devices/Devices.h"
#include "simulation/LocalSimulationManager.h"
#include "simulation/PassFrames.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/Purchases.h"
#include "state/Resources.h"
#include "ui/UIManager.h"

#include <csignal>
#include <sys/wait.h>

namespace client {

using platform::Devices;

/// Buys on a device of its own. The product holds coins alone, without a bonus for the first purchase.
class StoreTest : public RunningGameTest {
protected:
    static int Product() {
        return GameState::Player->Templates()
            .GetEntityTemplateByNameThisIsExpensive("e_iap_solo_bundle_low_payer")
            ->entity_template_id();
    }
    static int PackSize() { return ET::Find<game::IAPComponent>(Product())->grants(0).grant_amount(); }
    platform::Task<platform::DeviceAnswer<platform::StorePurchase>> BuyAtTheStore() {
        const auto bought = Devices::Get().products.Buy(*ServiceLocator::IapManager->Find(Product()));
        ComeToRest();
        return bought;
    }
    void Answer(std::string_view script) { Devices::Get().desk.Script(platform::json::parse(script).as_object()); }
};

TEST_F(StoreTest, WhatIsBoughtIsGivenOnce) {
    const int before = CoinsHeld();
    const auto bought = PurchaseProduct(Product(), "test"), secondTap = PurchaseProduct(Product(), "test");
    ComeToRest();
    EXPECT_TRUE(bought.Result());
    EXPECT_FALSE(secondTap.Result());
    ASSERT_EQ(bought.Result().Given.size(), 1u);
    EXPECT_EQ(CoinsHeld(), before + PackSize());
    EXPECT_EQ(game::GetIAPPackagePurchasedCount(*GameState::Player, Product()), 1);
    EXPECT_TRUE(Devices::Get().products.UnfinishedPurchases().empty());
}

TEST_F(StoreTest, EachProductGivesAllThatItNames) {
    const auto describe = [](std::vector<game::Grant> grants) {
        std::vector<std::string> texts;
        for (const auto& grant : game::GetFlattenedAndOtherGrants(grants)) texts.push_back(grant.ShortDebugString());
        return texts;
    };
    const auto& tiles = ET::Find<game::ShopTileComponent>(game::KnownETs::FeatureShopTile)->premium_tile_etids();
    GameState::Player->record.mutable_shop_tile_state()->set_premium_tile_etid(tiles[0]);
    for (const auto* record : GameState::Player->Templates().GetEntityTemplatesByTag(game::IAP, false)) {
        const auto& product = record->components().iap();
        if (product.grants().empty() || product.subscription_duration_days() > 0) continue;
        SCOPED_TRACE(ET::GetName(*record));
        const auto shown = game::GetRequirementPassingGrants(*GameState::Player, product.grants(), GameTime::Now());
        const auto bought = PurchaseProduct(record->entity_template_id(), "test");
        ComeToRest();
        ASSERT_TRUE(bought.IsReady());
        if (product.grants(0).grant_type() == game::ShopTilePremiumGrant ||
            product.grants(0).grant_type() == game::ShopTilePremiumGrantIapReview)
            EXPECT_EQ(bought.Result().Given.size(), 1u); // the tile that the shop shows
        else
            EXPECT_EQ(describe(bought.Result().Given), describe(shown));
    }
}

TEST_F(StoreTest, OnlyGemsThatCameCountAsBought) {
    const int product = GameState::Player->Templates()
                            .GetEntityTemplateByNameThisIsExpensive("e_iap_gem_bundle_01")
                            ->entity_template_id();
    const auto gems = [] { return game::GetGems(*GameState::Player, GameTime::Now()); };
    const int before = gems();
    for (int i = 0; i < 2; ++i) { // the first one brings more
        WrapErrors(PurchaseProduct(product, "test"));
        ComeToRest();
    }
    EXPECT_EQ(GameState::Player->record.gems_purchased(), gems() - before);
}

TEST_F(StoreTest, WhatIsNotBoughtCostsAndGivesNothing) {
    const int before = CoinsHeld();
    for (const char* refusal :
         {R"({"ProductStore.Buy": {"answer": false}})", R"({"ProductStore.Buy": {"error": 3}})"}) {
        SCOPED_TRACE(refusal);
        Answer(refusal);
        const auto bought = PurchaseProduct(Product(), "test");
        ComeToRest();
        if (driver.IsShown("AlertDialog")) driver.Tap("AlertDialog/ButtonText");
        ComeToRest();
        EXPECT_FALSE(bought.Result());
        EXPECT_EQ(CoinsHeld(), before);
    }
}

TEST_F(StoreTest, APurchaseIsCountedFromItsBeginningToItsEnd) {
    std::vector<StatsAction> counted;
    ServiceLocator::Analytics->AddProvider([&counted](StatsAction action, const StatsProps& properties) {
        if (properties.contains(StatsProp::product_id)) counted.push_back(action);
    });
    Answer(R"({"ProductStore.Buy": [{"answer": false, "times": 1}, {"answer": true}]})");
    for (int i = 0; i < 2; ++i) {
        WrapErrors(PurchaseProduct(Product(), "test"));
        ComeToRest();
    }
    using enum StatsAction;
    EXPECT_EQ(counted, (std::vector{iap_transaction_initiated, iap_transaction_failed, iap_transaction_initiated,
                                    iap_transaction_completed}));
    Start(); // nobody listens any more
}

TEST_F(StoreTest, WhoReadsAnotherLanguageHearsThatTheWordsAreEnglishBeforeHePays) {
    ServiceLocator::Preferences->SetLocale("ru-RU");
    const int before = CoinsHeld();
    int bought = 0;
    for (const char* answer : {"GreyButton", "GreenButton", ""}) {
        SCOPED_TRACE(answer);
        WrapErrors(PurchaseProduct(Product(), "test"));
        ComeToRest();
        ASSERT_EQ(driver.IsShown("ConfirmDialog"), *answer != 0) << "once he has gone on he is not asked again";
        if (*answer) Tap(answer);
        bought += answer != std::string("GreyButton");
        EXPECT_EQ(CoinsHeld(), before + bought * PackSize());
    }
}

TEST_F(StoreTest, AStoreThatDidNotAnswerIsAskedAgain) {
    Answer(R"({"ProductStore.LoadCatalogue": {"error": 3, "times": 1}})");
    ServiceLocator::IapManager = std::make_shared<IapManager>();
    ServiceLocator::IapManager->Init();
    ComeToRest();
    const auto refused = PurchaseProduct(Product(), "test");
    ComeToRest();
    ASSERT_TRUE(driver.IsShown("AlertDialog"));
    driver.Tap("AlertDialog/ButtonText");
    ComeToRest();
    EXPECT_FALSE(refused.Result());
    const auto bought = PurchaseProduct(Product(), "test");
    ComeToRest();
    EXPECT_TRUE(bought.Result());
}

TEST_F(StoreTest, WhatWasPaidForArrivesAlsoWhenItIsNoLongerSold) {
    const int before = CoinsHeld();
    ASSERT_TRUE(BuyAtTheStore().Result());
    Answer(R"({"ProductStore.LoadCatalogue": {"answer": [], "times": 1}})");
    ServiceLocator::IapManager = std::make_shared<IapManager>();
    ServiceLocator::IapManager->Init();
    ComeToRest();
    EXPECT_EQ(ServiceLocator::IapManager->Find(Product()), nullptr);
    EXPECT_EQ(CoinsHeld(), before + PackSize());
}

TEST_F(StoreTest, ARestartInTheMiddleOfAPurchaseLeavesTheStoreOpen) {
    Answer(R"({"ProductStore.Buy": {"answer": true, "delay": 1000000, "times": 1}})");
    WrapErrors(PurchaseProduct(Product(), "test"));
    while (platform::MainLoop::Get().IsBusyElsewhere()) engine->Step();
    EXPECT_TRUE(IsPurchaseRunning());
    Start();
    EXPECT_FALSE(IsPurchaseRunning());
    const auto bought = PurchaseProduct(Product(), "test");
    ComeToRest();
    EXPECT_TRUE(bought.Result());
}

TEST_F(StoreTest, ATileThatWasPaidForArrivesThoughTheGameEndedRightAfterItWasShown) {
    HavePlayed(10);
    ASSERT_TRUE(ServiceLocator::SimulationManager->ForceSave());
    WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default));
    const auto offered = GameState::Player->record.shop_tile_state();
    ASSERT_GT(offered.premium_tile_etid(), 0);
    Answer(R"({"ProductStore.Buy": {"answer": true, "delay": 1000000, "times": 1}})");
    WrapErrors(PurchaseProduct(offered.premium_tile_iap_etid(), "test"));
    while (platform::MainLoop::Get().IsBusyElsewhere()) engine->Step(); // the store is asked once the offer is saved
    const auto sold = Devices::Get().products.Buy(*ServiceLocator::IapManager->Find(offered.premium_tile_iap_etid()));
    driver.Wait(platform::Seconds(1));
    ASSERT_TRUE(sold.Result());
    Start();
    EXPECT_TRUE(game::OwnsCosmetic(*GameState::Player, game::CosmeticType_Tile, offered.premium_tile_etid()));
}

TEST_F(StoreTest, APurchaseThatWasCutOffArrivesAtTheNextStart) {
    const int before = CoinsHeld(), pack = PackSize();
    ASSERT_TRUE(BuyAtTheStore().Result());
    Start(); // sold, but the game has never heard of it
    EXPECT_EQ(CoinsHeld(), before + pack);
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<IAPCelebrationDialog>());

    const auto purchase = *BuyAtTheStore().Result();
    WrapErrors(Enqueue(game::CreateApplyTrustedPurchaseCommand(Product(), purchase.transactionId)));
    EXPECT_EQ(CoinsHeld(), before + 2 * pack);
    Start(); // given, but the store still calls it unfinished
    EXPECT_EQ(CoinsHeld(), before + 2 * pack);
    EXPECT_TRUE(Devices::Get().products.UnfinishedPurchases().empty());
    Start();
    EXPECT_EQ(CoinsHeld(), before + 2 * pack);
    for (const auto& [flag, value] : GameState::Player->record.flags())
        EXPECT_FALSE(value && flag.starts_with(game::PurchaseFlagPrefix)) << "nobody needs it any more";
}

namespace {

/// Only what a purchase needs: the device, the player with his commands and saves, and the store.
struct BareShop {
    explicit BareShop(const std::filesystem::path& folder, const std::shared_ptr<EntityTemplateManager>& templates) {
        platform::SetTestDate({}); // each program starts later than the one that was killed
        Devices::Use({folder}).desk.RecordTo(folder / "calls.txt");
        const auto commands = std::make_shared<game::CommandTable>();
        game::AddPurchaseCommands(*commands);
        game::AddFlagCommands(*commands);
        ServiceLocator::Time = std::make_shared<TimeManager>();
        const auto simulation = std::make_shared<LocalSimulationManager>(
            commands, templates, SaveSettings{folder, "phrase", "salt", "blob", &GameTime::Now});
        ServiceLocator::SimulationManager = simulation;
        const auto player = simulation->Init(42, "1.2.005", nullptr);
        PassFramesUntil([&] { return player.IsReady(); });
        GameState::Player = player.Result().PlayerState;
        ServiceLocator::IapManager = std::make_shared<IapManager>();
        ServiceLocator::IapManager->Init();
        PassFramesUntil([&] { return IsStoreLoaded() && Devices::Get().products.UnfinishedPurchases().empty(); });
    }
    ~BareShop() {
        platform::MainLoop::Get().EndAllWaits();
        ServiceLocator::IapManager = nullptr;
        ServiceLocator::SimulationManager = nullptr;
        ServiceLocator::Time = nullptr;
        GameState::Player = nullptr;
    }
    void Buy(int product) {
        Devices::Get().desk.Tell("Trial.Begin");
        const auto bought = PurchaseProduct(product, "trial");
        PassFramesUntil([&] { return bought.IsReady(); });
    }
};

/// How many purchases the store has sold since it was last asked, up to the moment of the kill.
int CountSold(const std::filesystem::path& folder, std::streamoff& from) {
    std::ifstream calls(folder / "calls.txt");
    calls.seekg(from);
    int sold = 0;
    bool isOpen = false;
    for (std::string line; std::getline(calls, line); from += std::streamoff(line.size()) + 1) {
        if (line.contains("Trial.Begin")) isOpen = true;
        if (line.contains("ProductStore.Finish") && std::exchange(isOpen, false)) ++sold;
    }
    const auto unfinished = ReadAllText(folder / "Purchases.json").value_or("");
    return sold + (isOpen && unfinished.contains(".quibblets."));
}

void WaitForFirstPurchase(const std::filesystem::path& folder, std::streamoff from) {
    for (int i = 0; i < 10'000; ++i) {
        const auto calls = ReadAllText(folder / "calls.txt").value_or("");
        if (calls.find("Trial.Begin", std::size_t(from)) != calls.npos) return;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

/// How often a product was sold to somebody whose game is killed again and again. The shop that opens last is asked
/// what he has got.
void BuyBetweenKills(const char* name, int seed, int rounds, const std::function<int(int product)>& countGot) {
    const TempFolder folder;
    const auto templates = PackedTemplates();
    const int product = templates->GetEntityTemplateByNameThisIsExpensive(name)->entity_template_id();
    std::mt19937 random(seed);
    int sold = 0, longest = 40'000; // microseconds
    std::streamoff read = 0;
    // On a busy machine many are killed before they have sold anything: those say little, so more follow, and live
    // longer.
    for (int i = 0; i < rounds || (sold <= rounds / 2 && i < 10 * rounds); ++i) {
        const pid_t child = fork();
        if (child == 0) {
            BareShop shop(folder.Path(), templates);
            while (true) shop.Buy(product);
        }
        if (i % 2) WaitForFirstPurchase(folder.Path(), read); // every other kill may come in the middle of the start
        std::this_thread::sleep_for(std::chrono::microseconds(random() % longest));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        const int soldNow = CountSold(folder.Path(), read);
        if (!soldNow) longest = std::min(longest * 5 / 4, 2'000'000);
        sold += soldNow;
    }
    {
        const BareShop shop(folder.Path(), templates);
        EXPECT_EQ(countGot(product), sold);
    }
    EXPECT_GT(sold, 0);
    Devices::Use({});
}

/// Whatever is sold is given, and once only.
const Trial purchases("purchases_cut_by_kills", 12, 500, [](int seed, int rounds) {
    BuyBetweenKills("e_iap_coin_bundle_01a", seed, rounds,
                    [](int product) { return game::GetIAPPackagePurchasedCount(*GameState::Player, product); });
    return fmt::format("{} kills", rounds); // how much was sold until then is up to the machine
});

const Trial subscriptions("subscriptions_cut_by_kills", 12, 500, [](int seed, int rounds) {
    const auto begin = platform::UtcClock::now();
    BuyBetweenKills("e_iap_subscription_18", seed, rounds, [begin](int product) {
        const int paid = GameState::Player->record.lifetime_spend_subscription_cents() /
                         ET::Find<game::IAPComponent>(product)->msrp_pennies();
        const auto end = Devices::Get().products.Subscriptions().at(0).endsAt;
        EXPECT_GE(end, begin + paid * std::chrono::days(7)) << "each week that he has paid for";
        return paid;
    });
    return fmt::format("{} kills", rounds);
});

} // namespace

} // namespace client
