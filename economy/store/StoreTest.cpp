#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/ET.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/IapManager.h"
#include "economy/store/PurchaseCommand.h"
#include "economy/store/StorePurchaseFlow.h"
#include "game/GameTest.h"
#include "platform/devices/Devices.h"
#include "simulation/ISimulationManager.h"
#include "state/Purchases.h"
#include "state/Resources.h"
#include "ui/UIManager.h"

namespace client {

using platform::Devices;

/// Buys on a device of its own. The product is the pack of 100 coins.
class StoreTest : public GameTest {
protected:
    StoreTest() { Start(); }
    static int Product() {
        return GameState::Player->Templates()
            .GetEntityTemplateByNameThisIsExpensive("e_iap_coin_bundle_01a")
            ->entity_template_id();
    }
    static int Coins() { return game::GetCoins(*GameState::Player, GameTime::Now()); }
    static int PackSize() { return ET::Find<game::IAPComponent>(Product())->grants(0).grant_amount(); }
    platform::Task<platform::DeviceAnswer<platform::StorePurchase>> BuyAtTheStore() {
        const auto bought = Devices::Get().products.Buy(*ServiceLocator::IapManager->Find(Product()));
        ComeToRest();
        return bought;
    }
    void Answer(std::string_view script) { Devices::Get().desk.Script(platform::json::parse(script).as_object()); }
};

TEST_F(StoreTest, WhatIsBoughtIsGivenOnce) {
    const int before = Coins();
    const auto bought = PurchaseProduct(Product(), "test"), secondTap = PurchaseProduct(Product(), "test");
    ComeToRest();
    EXPECT_TRUE(bought.Result());
    EXPECT_FALSE(secondTap.Result());
    ASSERT_EQ(bought.Result().Given.size(), 1u);
    EXPECT_EQ(Coins(), before + PackSize());
    EXPECT_EQ(game::GetIAPPackagePurchasedCount(*GameState::Player, Product()), 1);
    EXPECT_TRUE(Devices::Get().products.UnfinishedPurchases().empty());
}

TEST_F(StoreTest, WhatIsNotBoughtCostsAndGivesNothing) {
    const int before = Coins();
    for (const char* refusal :
         {R"({"ProductStore.Buy": {"answer": false}})", R"({"ProductStore.Buy": {"error": 3}})"}) {
        SCOPED_TRACE(refusal);
        Answer(refusal);
        const auto bought = PurchaseProduct(Product(), "test");
        ComeToRest();
        if (driver.IsShown("AlertDialog")) driver.Tap("AlertDialog/ButtonText");
        ComeToRest();
        EXPECT_FALSE(bought.Result());
        EXPECT_EQ(Coins(), before);
    }
}

TEST_F(StoreTest, APurchaseThatWasCutOffArrivesAtTheNextStart) {
    const int before = Coins(), pack = PackSize();
    ASSERT_TRUE(BuyAtTheStore().Result());
    Start(); // sold, but the game has never heard of it
    EXPECT_EQ(Coins(), before + pack);
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<IAPCelebrationDialog>());

    const auto purchase = *BuyAtTheStore().Result();
    WrapErrors(Enqueue(game::CreateApplyTrustedPurchaseCommand(Product(), purchase.transactionId)));
    EXPECT_EQ(Coins(), before + 2 * pack);
    Start(); // given, but the store still calls it unfinished
    EXPECT_EQ(Coins(), before + 2 * pack);
    EXPECT_TRUE(Devices::Get().products.UnfinishedPurchases().empty());
    Start();
    EXPECT_EQ(Coins(), before + 2 * pack);
    for (const auto& [flag, value] : GameState::Player->record.flags())
        EXPECT_FALSE(flag.starts_with(game::PurchaseFlagPrefix)) << "nobody needs it any more";
}

} // namespace client
