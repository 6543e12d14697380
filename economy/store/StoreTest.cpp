#include "economy/store/Store.h"
#include "analytics/AnalyticsManager.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/GameFile.h"
#include "app/util/Json.h"
#include "app/util/Lists.h"
#include "app/util/Trial.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "cosmetics/CosmeticUnlock.h"
#include "economy/offers/OfferDialog.h"
#include "economy/piggy_bank/PiggyBank.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/IapManager.h"
#include "economy/store/PurchaseCommand.h"
#include "economy/store/StorePurchaseFlow.h"
#include "game/GameTest.h"
#include "platform/core/TestDate.h"
#include "platform/devices/Devices.h"
#include "progression/reward_pass/RewardPassSamples.h"
#include "simulation/CommandRunner.h"
#include "simulation/LocalSimulationManager.h"
#include "simulation/PassFrames.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/Purchases.h"
#include "state/Resources.h"
#include "ui/Features.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/UIManager.h"

#include <csignal>
#include <sys/wait.h>

namespace client {

using platform::Devices;

/// Runs each test with its own simulated device and store. The default product contains only coins, and no
/// first-purchase bonus.
class StoreTest : public RunningGameTest {
protected:
    static int Product(const char* name = "e_iap_solo_bundle_low_payer") {
        return GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name)->entity_template_id();
    }
    static int ProductCoins() { return ET::Find<game::IAPComponent>(Product())->grants(0).grant_amount(); }
    platform::Task<platform::DeviceResult<platform::StorePurchase>> BuyAtTheStore() {
        const auto bought = Devices::Get().products.Buy(*ServiceLocator::IapManager->Find(Product()));
        RunUntilIdle();
        return bought;
    }
    void ScriptBridgeAnswers(std::string_view script) {
        Devices::Get().bridge.Script(platform::json::parse(script).as_object());
    }
};

TEST_F(StoreTest, PurchaseIsGrantedOnce) {
    const int before = CoinsHeld();
    const auto bought = PurchaseProduct(Product(), "test"), secondTap = PurchaseProduct(Product(), "test");
    RunUntilIdle();
    EXPECT_TRUE(bought.Result());
    EXPECT_FALSE(secondTap.Result());
    ASSERT_EQ(bought.Result().Grants.size(), 1u);
    EXPECT_EQ(CoinsHeld(), before + ProductCoins());
    EXPECT_EQ(game::GetIAPPackagePurchasedCount(*GameState::Player, Product()), 1);
    EXPECT_TRUE(Devices::Get().products.UnfinishedPurchases().empty());
    const auto calls = Devices::Get().bridge.CallsOf("Telemetry.AttributionRevenue");
    ASSERT_EQ(calls.size(), 1u);
    EXPECT_EQ(calls[0].at("amount").to_number<double>(),
              ET::Find<game::IAPComponent>(Product())->msrp_pennies() / 100.);

    ServiceLocator::SimulationManager->SetPersistenceEnabled(false); // makes saving fail, as on a full disk
    WrapErrors(PurchaseProduct(Product(), "test"));
    RunUntilIdle();
    EXPECT_EQ(Devices::Get().products.UnfinishedPurchases().size(), 1u)
        << "a purchase that was not saved must stay unfinished in the store";
}

TEST_F(StoreTest, ProductsGrantAllListedContents) {
    const auto describe = [](std::vector<game::Grant> grants) {
        std::vector<std::string> texts;
        for (auto& grant : game::GetFlattenedAndOtherGrants(grants)) {
            grant.clear_requirements();
            texts.push_back(grant.ShortDebugString());
        }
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
        RunUntilIdle();
        ASSERT_TRUE(bought.IsReady());
        if (product.grants(0).grant_type() == game::ShopTilePremiumGrant ||
            product.grants(0).grant_type() == game::ShopTilePremiumGrantIapReview ||
            product.grants(0).grant_type() == game::RewardPassGrant)
            EXPECT_EQ(bought.Result().Grants.size(), 1u);
        else
            EXPECT_EQ(describe(bought.Result().Grants), describe(shown));
    }
}

TEST_F(StoreTest, PurchasesGrantWhatWasShownEvenInAnotherGame) {
    UnlockByTurns(100);
    ScheduleSampleSeasons(3);
    game::LivePlayer& payer = *GameState::Player;
    const auto& templates = payer.Templates();
    const auto& tiles = ET::Find<game::ShopTileComponent>(game::KnownETs::FeatureShopTile)->premium_tile_etids();
    payer.record.mutable_shop_tile_state()->set_premium_tile_etid(tiles[0]);
    WrapErrors(Enqueue(game::CreateFillPiggyBankCommand(120)));
    game::GrantResource(payer, game::KnownETs::RewardPassResource, 170, GameTime::Now(), game::GrantContextType::Admin);
    RunUntilIdle();
    std::map<int, game::SoldProduct> soldProducts;
    for (const auto* record : templates.GetEntityTemplatesByTag(game::IAP, false))
        if (const int etid = record->entity_template_id(); record->components().iap().subscription_duration_days() == 0)
            soldProducts[etid] = game::DescribeSale(payer, etid, GameTime::Now());

    // Applies the purchases to another save of the player, which must not change what they grant. The other save has a
    // different season and tile style, no first-purchase bonus, another amount in the piggy bank, and a later clock.
    ScheduleSampleSeasons(35);
    const auto describe = [](const auto& grants) {
        std::vector<std::string> texts;
        for (const auto& grant : grants) texts.push_back(grant.ShortDebugString());
        return texts;
    };
    const std::shared_ptr originalPlayer = GameState::Player;
    for (const auto& [etid, sold] : soldProducts) {
        SCOPED_TRACE(templates.GetEntityTemplateName(etid));
        const auto otherPlayer = std::make_shared<game::LivePlayer>(ServiceLocator::GlobalEntityTemplateManager);
        otherPlayer->record.mutable_shop_tile_state()->set_premium_tile_etid(tiles[1]);
        (*otherPlayer->record.mutable_counters())["first_pack_bonus"] = 1;
        otherPlayer->record.mutable_piggy_bank_state()->set_amount(140);
        GameState::Player = otherPlayer;
        auto command = game::CreateApplyTrustedPurchaseCommand(sold, std::to_string(etid));
        game::CommandStamps().Stamp(command, GameTime::Now() + std::chrono::days(40));
        const auto result = game::RunCommand(*engine->Part<Features>().commands, *otherPlayer, command);
        EXPECT_EQ(describe(result.generic_grants_command_result().grants()), describe(sold.grants()));
        EXPECT_FALSE(sold.grants().empty());
    }
    GameState::Player = originalPlayer;
}

TEST_F(StoreTest, OnlyGrantedGemsCountAsPurchased) {
    const int product = GameState::Player->Templates()
                            .GetEntityTemplateByNameThisIsExpensive("e_iap_gem_bundle_01")
                            ->entity_template_id();
    const auto gems = [] { return game::GetGems(*GameState::Player, GameTime::Now()); };
    const int before = gems();
    for (int i = 0; i < 2; ++i) { // only the first purchase has a bonus
        WrapErrors(PurchaseProduct(product, "test"));
        RunUntilIdle();
    }
    EXPECT_EQ(GameState::Player->record.gems_purchased(), gems() - before);
}

TEST_F(StoreTest, FailedPurchasesGrantNothing) {
    const int before = CoinsHeld();
    SimulateStoreSheets();
    WrapErrors(PurchaseProduct(Product(), "test"));
    driver.Wait(platform::Seconds(1));
    Tap("ConfirmDialog/GreyButton");
    EXPECT_EQ(CoinsHeld(), before);
    for (const char* refusal :
         {R"({"ProductStore.Buy": {"answer": false}})", R"({"ProductStore.Buy": {"error": 3}})"}) {
        SCOPED_TRACE(refusal);
        ScriptBridgeAnswers(refusal);
        const auto bought = PurchaseProduct(Product(), "test");
        RunUntilIdle();
        if (driver.IsShown("AlertDialog")) driver.Tap("AlertDialog/ButtonText");
        RunUntilIdle();
        EXPECT_FALSE(bought.Result());
        EXPECT_EQ(CoinsHeld(), before);
    }
}

TEST_F(StoreTest, PurchasesReportStartAndEndToAnalytics) {
    std::vector<StatsAction> reportedActions;
    ServiceLocator::Analytics->AddProvider([&reportedActions](StatsAction action, const StatsProps& properties) {
        if (properties.contains(StatsProp::product_id)) reportedActions.push_back(action);
    });
    ScriptBridgeAnswers(R"({"ProductStore.Buy": [{"answer": false, "times": 1}, {"answer": true}]})");
    for (int i = 0; i < 2; ++i) {
        WrapErrors(PurchaseProduct(Product(), "test"));
        RunUntilIdle();
    }
    using enum StatsAction;
    EXPECT_EQ(reportedActions, (std::vector{iap_transaction_initiated, iap_transaction_failed,
                                            iap_transaction_initiated, iap_transaction_completed}));
    Start(); // restarts the game, which removes the callback before `reportedActions` is destroyed
}

TEST_F(StoreTest, WarnsPlayersOfOtherLanguagesAboutEnglishWords) {
    ServiceLocator::Preferences->SetLocale("ru-RU");
    const int before = CoinsHeld();
    int purchaseCount = 0;
    for (const char* answer : {"GreyButton", "GreenButton", ""}) {
        SCOPED_TRACE(answer);
        WrapErrors(PurchaseProduct(Product(), "test"));
        RunUntilIdle();
        ASSERT_EQ(driver.IsShown("ConfirmDialog"), *answer != 0)
            << "the question is not repeated after the player has confirmed it";
        if (*answer) Tap(answer);
        purchaseCount += answer != std::string("GreyButton");
        EXPECT_EQ(CoinsHeld(), before + purchaseCount * ProductCoins());
    }
}

TEST_F(StoreTest, CatalogueIsLoadedAgainAfterAFailure) {
    const auto failToLoad = [this] {
        ScriptBridgeAnswers(R"({"ProductStore.LoadCatalogue": {"error": 3, "times": 1}})");
        ServiceLocator::IapManager = std::make_shared<IapManager>();
        ServiceLocator::IapManager->Init();
        RunUntilIdle();
        EXPECT_FALSE(IsStoreLoaded());
    };
    failToLoad();
    WrapErrors(OfferDialog::Display(Product(), Offers::Package));
    RunUntilIdle();
    ComeBackAfter(platform::Seconds(1));
    EXPECT_TRUE(IsStoreLoaded());
    driver.Wait(platform::Seconds(1));
    EXPECT_NE(Read("buy/Label"), "Buy") << "an offer that was already open shows the price";
    CloseOpenDialogs();
    failToLoad();
    const auto refused = PurchaseProduct(Product(), "test");
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("AlertDialog"));
    driver.Tap("AlertDialog/ButtonText");
    RunUntilIdle();
    EXPECT_FALSE(refused.Result());
    const auto bought = PurchaseProduct(Product(), "test");
    RunUntilIdle();
    EXPECT_TRUE(bought.Result());
}

TEST_F(StoreTest, PaidProductArrivesAfterItLeftTheCatalogue) {
    const int before = CoinsHeld();
    ASSERT_TRUE(BuyAtTheStore().Result());
    ScriptBridgeAnswers(R"({"ProductStore.LoadCatalogue": {"answer": [], "times": 1}})");
    ServiceLocator::IapManager = std::make_shared<IapManager>();
    ServiceLocator::IapManager->Init();
    RunUntilIdle();
    EXPECT_EQ(ServiceLocator::IapManager->Find(Product()), nullptr);
    EXPECT_EQ(CoinsHeld(), before + ProductCoins());
}

TEST_F(StoreTest, RestartDuringAPurchaseAllowsNewPurchases) {
    ScriptBridgeAnswers(R"({"ProductStore.Buy": {"answer": true, "delay": 1000000, "times": 1}})");
    WrapErrors(PurchaseProduct(Product(), "test"));
    while (platform::MainLoop::Get().HasBackgroundWork()) engine->Step();
    EXPECT_TRUE(IsPurchaseRunning());
    Start();
    EXPECT_FALSE(IsPurchaseRunning());
    const auto bought = PurchaseProduct(Product(), "test");
    RunUntilIdle();
    EXPECT_TRUE(bought.Result());
}

TEST_F(StoreTest, PaidTileArrivesAfterTheGameWasKilled) {
    UnlockByTurns(10);
    ASSERT_TRUE(ServiceLocator::SimulationManager->ForceSave());
    WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default));
    const auto offered = GameState::Player->record.shop_tile_state();
    ASSERT_GT(offered.premium_tile_etid(), 0);
    ScriptBridgeAnswers(R"({"ProductStore.Buy": {"answer": true, "delay": 1000000, "times": 1}})");
    WrapErrors(PurchaseProduct(offered.premium_tile_iap_etid(), "test"));
    // Waits until the game has saved the offer. Only then does it call the store.
    while (platform::MainLoop::Get().HasBackgroundWork()) engine->Step();
    const auto sold = Devices::Get().products.Buy(*ServiceLocator::IapManager->Find(offered.premium_tile_iap_etid()));
    driver.Wait(platform::Seconds(1));
    ASSERT_TRUE(sold.Result());
    Start();
    EXPECT_TRUE(game::OwnsCosmetic(*GameState::Player, game::CosmeticType_Tile, offered.premium_tile_etid()));
}

TEST_F(StoreTest, InterruptedPurchaseIsGrantedAtTheNextStart) {
    const int before = CoinsHeld(), pack = ProductCoins();
    ASSERT_TRUE(BuyAtTheStore().Result());
    Start(); // restarts the game after the store sold the product, but before the game received the answer
    EXPECT_EQ(CoinsHeld(), before + pack);
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<IAPCelebrationDialog>());

    const auto purchase = *BuyAtTheStore().Result();
    WrapErrors(Enqueue(game::CreateApplyTrustedPurchaseCommand(Product(), purchase.transactionId)));
    EXPECT_EQ(CoinsHeld(), before + 2 * pack);
    Start(); // restarts the game when the purchase is granted, but not yet marked as finished in the store
    EXPECT_EQ(CoinsHeld(), before + 2 * pack);
    EXPECT_TRUE(Devices::Get().products.UnfinishedPurchases().empty());
    WrapErrors(PurchaseProduct(Product(), "test"));
    RunUntilIdle();
    WrapErrors(Enqueue(game::CreateApplyTrustedPurchaseCommand(Product(), purchase.transactionId)));
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), before + 3 * pack) << "a finished purchase that the store delivers again must be ignored";

    auto recorded = game::CreateApplyTrustedPurchaseCommand(Product(), "by an older program");
    *recorded.mutable_apply_trusted_purchase_command()->add_override_grants() =
        Reward(game::ResourceGrant, game::KnownETs::Coins, 7);
    WrapErrors(Enqueue(recorded));
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), before + 4 * pack + 7);
}

TEST_F(StoreTest, SlowStoreBlocksNothingAndGrantsLater) {
    const int before = CoinsHeld(), pack = ProductCoins();
    ScriptBridgeAnswers(R"({"ProductStore.Buy": [{"answer": true, "delay": 80000, "times": 1},
                                    {"answer": true, "delay": 25000, "times": 1}]})");
    const auto bought = PurchaseProduct(Product(), "test");
    driver.Wait(platform::Seconds(31));
    EXPECT_EQ(Read("AlertDialog/HeaderText"), "Your order is on its way");
    driver.Tap("AlertDialog/ButtonText");
    driver.Wait(platform::Seconds(1));
    WrapErrors(PurchaseProduct(Product(), "test"));
    driver.Wait(platform::Seconds(1));
    EXPECT_EQ(Devices::Get().bridge.CallsOf("ProductStore.Buy").size(), 1u)
        << "a product must not be bought again while its purchase is pending";
    driver.Tap("AlertDialog/ButtonText");
    driver.Wait(platform::Seconds(30));
    // Starts a second purchase while the first one is pending.
    const auto other = PurchaseProduct(Product("e_iap_gem_bundle_01"), "test");
    RunUntilIdle();
    EXPECT_TRUE(other.Result());
    EXPECT_FALSE(bought.Result());
    EXPECT_FALSE(IsPurchaseRunning());
    EXPECT_FALSE(LoadingScreen::IsShowing());
    EXPECT_EQ(CoinsHeld(), before + pack) << "the delayed purchase is granted";
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<IAPCelebrationDialog>());
    WrapErrors(PurchaseProduct(Product(), "test"));
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), before + 2 * pack) << "the product can be bought again";
    ScriptBridgeAnswers(R"({"ProductStore.Buy": [{"answer": false, "delay": 40000, "times": 1}, {"answer": true}]})");
    WrapErrors(PurchaseProduct(Product(), "test"));
    driver.Wait(platform::Seconds(1));
    for (int i = 0; i < 4; ++i) engine->Step(platform::Seconds(10));
    Tap("AlertDialog/ButtonText");
    WrapErrors(PurchaseProduct(Product(), "test"));
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), before + 3 * pack) << "the product can be bought again after a late refusal";
}

TEST_F(StoreTest, PendingPurchaseIsSoldOnceAndGrantsWhatWasShown) {
    const auto find = [](const char* name) {
        return GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name)->entity_template_id();
    };
    const auto buy = [this](int product) {
        const int before = CoinsHeld();
        const auto bought = PurchaseProduct(product, "test");
        RunUntilIdle();
        if (driver.IsShown("AlertDialog")) Tap("AlertDialog/ButtonText");
        return CoinsHeld() - before;
    };
    ScriptBridgeAnswers(R"({"ProductStore.Buy": {"error": 2, "times": 1}})");
    const int small = find("e_iap_coin_bundle_01a"), large = find("e_iap_coin_bundle_02");
    EXPECT_EQ(buy(small), 0);
    EXPECT_EQ(buy(small), 0) << "a product with a pending payment cannot be bought again";
    EXPECT_EQ(Devices::Get().bridge.CallsOf("ProductStore.Buy").size(), 1u);
    EXPECT_EQ(buy(large), 550) << "includes the first-purchase bonus that the shop has shown";
    const int before = CoinsHeld();
    Devices::Get().products.PayPendingPurchases();
    Start();
    EXPECT_EQ(CoinsHeld(), before + 200) << "the pending purchase keeps the bonus that the shop has shown";
    CloseOpenDialogs();
    EXPECT_EQ(buy(small), 100);
}

namespace {

enum class StoreBehaviour { AnswersImmediately, AlsoAnswersImmediately, AnswersTooLate, PaidLater };

/// Runs only what a purchase needs: the device with its store, and one of its players with commands and saves.
struct BareShop {
    BareShop(const std::filesystem::path& folder, const std::shared_ptr<EntityTemplateManager>& templates,
             int playerId) {
        platform::SetTestDate({}); // uses the real time, since a test date would begin again in each new process
        Devices::Use({folder}).bridge.RecordTo(folder / "calls.txt");
        const auto commands = std::make_shared<game::CommandTable>();
        game::AddPurchaseCommands(*commands);
        game::AddFlagCommands(*commands);
        ServiceLocator::Time = std::make_shared<TimeManager>();
        const auto simulation = std::make_shared<LocalSimulationManager>(
            commands, templates, SaveSettings{folder, "phrase", "salt", "blob", &GameTime::Now});
        ServiceLocator::SimulationManager = simulation;
        const auto player = simulation->Init(playerId, "1.2.005", nullptr);
        PassFramesUntil([&] { return player.IsReady(); });
        GameState::Player = player.Result().PlayerState;
        GameState::LoadComplete = true;
        Devices::Get().products.PayPendingPurchases();
        ServiceLocator::IapManager = std::make_shared<IapManager>();
        ServiceLocator::IapManager->Init();
        WaitForOwnPurchases();
    }
    ~BareShop() {
        platform::MainLoop::Get().CancelAllWaits();
        ServiceLocator::IapManager = nullptr;
        ServiceLocator::SimulationManager = nullptr;
        ServiceLocator::Time = nullptr;
        GameState::Player = nullptr;
        GameState::LoadComplete = false;
    }
    /// Waits until the current player has received all purchases. Those of the other player stay pending.
    static void WaitForOwnPurchases() {
        const auto isMine = [payer = fmt::format("{} ", GameState::Player->record.id())](const auto& purchase) {
            return purchase.note.starts_with(payer);
        };
        PassFramesUntil([&] {
            return IsStoreLoaded() && std::ranges::none_of(Devices::Get().products.UnfinishedPurchases(), isMine);
        });
    }
    /// Buys the product. Returns false if the store's answer will arrive only after the next start.
    static bool Buy(int product, StoreBehaviour behaviour) {
        auto& store = Devices::Get().products;
        platform::DeviceBridge::ScriptedAnswer answer;
        answer.times = 1;
        if (behaviour == StoreBehaviour::AnswersTooLate) answer.delay = std::chrono::hours(1);
        if (behaviour == StoreBehaviour::PaidLater)
            answer.error = platform::DeviceError{platform::ProductStore::pending};
        Devices::Get().bridge.Script("ProductStore.Buy", answer);
        Devices::Get().bridge.Send("Trial.Begin");
        const auto previousCallCount = Devices::Get().bridge.CallsOf("ProductStore.Buy").size();
        const auto bought = PurchaseProduct(product, "trial");
        // The player closes the game without waiting for the answer, but the store sells the product.
        if (behaviour == StoreBehaviour::AnswersTooLate) {
            PassFramesUntil(
                [&] { return Devices::Get().bridge.CallsOf("ProductStore.Buy").size() > previousCallCount; });
            const json::object purchase = Devices::Get().bridge.CallsOf("ProductStore.Buy").back();
            const auto sold = store.Buy(*ServiceLocator::IapManager->Find(product), SafeGetString(purchase, "note"));
            PassFramesUntil([&] { return sold.IsReady(); });
            return false;
        }
        PassFramesUntil([&] { return bought.IsReady(); });
        store.PayPendingPurchases();
        ServiceLocator::IapManager->OnResume();
        WaitForOwnPurchases();
        return true;
    }
};

/// Returns the purchases that the game has marked as finished in the store, in their order.
std::vector<platform::StorePurchase> ReadFinished(const std::filesystem::path& folder) {
    std::vector<platform::StorePurchase> finished;
    std::ifstream calls(folder / "calls.txt");
    for (std::string line; std::getline(calls, line);) {
        const auto call = ParseJsonObject(line.substr(std::min(line.rfind('{'), line.size())));
        // Skips other calls, and a last line that the kill has cut off.
        if (!call || !call->contains("transaction")) continue;
        platform::StorePurchase purchase{.productId = SafeGetString(*call, "product"),
                                         .transactionId = SafeGetString(*call, "transaction"),
                                         .note = SafeGetString(*call, "note")};
        if (!Contains(finished | std::views::transform(&platform::StorePurchase::transactionId),
                      purchase.transactionId))
            finished.push_back(std::move(purchase));
    }
    return finished;
}

/// Makes the store deliver an already finished purchase again.
void SendAgain(const std::filesystem::path& folder, const platform::StorePurchase& purchase) {
    platform::Preferences unfinished(folder / "Purchases.json");
    unfinished.SetString(purchase.transactionId, purchase.productId + " " + purchase.note);
    unfinished.Save();
}

void WaitForFirstPurchase(const std::filesystem::path& folder, std::uintmax_t fromOffset) {
    for (int i = 0; i < 10'000; ++i) {
        const auto calls = ReadAllText(folder / "calls.txt").value_or("");
        if (calls.find("Trial.Begin", fromOffset) != calls.npos) return;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

/// Buys a product in processes that are killed at random moments. Checks that the players get exactly what the store
/// has sold.
void BuyBetweenKills(const char* name, int seed, int rounds, const std::function<int(int product)>& countGranted) {
    const TempFolder folder;
    const auto templates = PackedTemplates();
    const int product = templates->GetEntityTemplateByNameThisIsExpensive(name)->entity_template_id();
    std::mt19937 random(seed);
    std::size_t soldCount = 0;
    constexpr int players[] = {42, 43};
    int maxKillDelay = 40'000; // maximum wait before each kill, in microseconds
    // On a busy machine, many processes are killed before they sell anything. The loop then runs more processes and
    // lets them live longer.
    for (int i = 0; i < rounds || (int(soldCount) <= rounds / 2 && i < 10 * rounds); ++i) {
        std::error_code fileSizeError;
        const auto previousFileSize = std::filesystem::file_size(folder.Path() / "calls.txt", fileSizeError);
        const auto childSeed = random();
        const pid_t child = fork();
        if (child == 0) {
            std::mt19937 childRandom(childSeed);
            while (true) {
                const BareShop shop(folder.Path(), templates, players[childRandom() % 2]);
                while (shop.Buy(product, StoreBehaviour(childRandom() % 4))) {
                }
            }
        }
        // In every second round, waits until the process begins to buy something. In the other rounds, the process may
        // be killed while it starts.
        if (i % 2) WaitForFirstPurchase(folder.Path(), fileSizeError ? 0 : previousFileSize);
        std::this_thread::sleep_for(std::chrono::microseconds(random() % maxKillDelay));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        const auto finished = ReadFinished(folder.Path());
        if (finished.size() == soldCount) maxKillDelay = std::min(maxKillDelay * 5 / 4, 2'000'000);
        soldCount = finished.size();
        if (soldCount > 0 && random() % 4 == 0)
            SendAgain(folder.Path(), finished[soldCount - 1 - random() % std::min<std::size_t>(soldCount, 9)]);
    }
    std::map<int, int> grantedCounts;
    for (const int playerId : players) {
        const BareShop shop(folder.Path(), templates, playerId);
        grantedCounts[playerId] = countGranted(product);
    }
    soldCount = ReadFinished(folder.Path()).size();
    EXPECT_EQ(grantedCounts[players[0]] + grantedCounts[players[1]], int(soldCount));
    EXPECT_GT(soldCount, 0u);
    Devices::Use({});
}

/// Every sale must be granted exactly once, even if the game's process is killed at any moment.
const Trial purchases("purchases_cut_by_kills", 12, 500, [](int seed, int rounds) {
    BuyBetweenKills("e_iap_coin_bundle_01a", seed, rounds,
                    [](int product) { return game::GetIAPPackagePurchasedCount(*GameState::Player, product); });
    return fmt::format("{} kills", rounds); // the number of sales depends on the machine
});

const Trial subscriptions("subscriptions_cut_by_kills", 12, 500, [](int seed, int rounds) {
    const auto begin = platform::UtcClock::now();
    BuyBetweenKills("e_iap_subscription_18", seed, rounds, [begin](int product) {
        const int paid = GameState::Player->record.lifetime_spend_subscription_cents() /
                         ET::Find<game::IAPComponent>(product)->msrp_pennies();
        const auto end = Devices::Get().products.Subscriptions().at(0).endsAt;
        EXPECT_GE(end, begin + paid * std::chrono::days(7)) << "the subscription must last for all paid weeks";
        return paid;
    });
    return fmt::format("{} kills", rounds);
});

} // namespace

} // namespace client
