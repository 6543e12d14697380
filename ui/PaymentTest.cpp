#include "ui/Payment.h"
#include "app/ServiceLocator.h"
#include "content/TestTemplates.h"
#include "simulation/TestSimulation.h"
#include "state/Resources.h"
#include "state/TestHook.h"

#include <gtest/gtest.h>

namespace client {

TEST(PaymentTest, TakesCurrentPriceOnceIfPlayerCanAffordIt) {
    const auto templates = std::make_shared<TestTemplates>();
    templates->Add(game::KnownETs::Coins, "e_resource_coin", R"({"resource": {"storage": 1, "maxValue": 1000}})");
    GameState::Player = std::make_shared<game::LivePlayer>(templates, game::Player());
    const auto simulation = std::make_shared<TestSimulation>();
    game::AddResourceCommands(simulation->commands);
    ServiceLocator::SimulationManager = simulation;
    ServiceLocator::Time = std::make_shared<TimeManager>();
    game::LivePlayer& player = *GameState::Player;
    const auto coins = [&] { return game::GetCoins(player, GameTime::Now()); };
    game::GrantResource(player, game::KnownETs::Coins, 25, GameTime::Now(), game::GrantContextType::Admin);

    static int shopVisits = 0;
    const game::TestHook shop(game::FeatureHooks::OpenShop, [](game::ShoppingContext) -> game::FeatureHooks::Shopping {
        ++shopVisits;
        const auto purchase = co_await Pay(OfferForCoins([] { return ResourcePrice{5}; }, "shop"));
        co_return game::ShopPurchaseResult{.DidPurchase = purchase.IsPaid};
    });
    int price = 10;
    std::optional<platform::Task<PaymentResult>> secondTap;
    const PaidOffer offer = OfferForCoins(
        [&]() -> std::optional<ResourcePrice> {
            if (!secondTap) secondTap = Pay(OfferForCoins([] { return ResourcePrice{1}; }, "test"));
            return price > 0 ? std::optional(ResourcePrice{price}) : std::nullopt;
        },
        "test");
    const auto pay = [&] {
        const auto paid = Pay(offer);
        platform::MainLoop::Get().RunReady();
        return paid.Result().IsPaid;
    };
    EXPECT_TRUE(pay());
    EXPECT_EQ(coins(), 15) << "the second tap must not pay";
    EXPECT_FALSE(secondTap->Result().IsPaid);
    price = 20;
    EXPECT_FALSE(pay());
    EXPECT_EQ(shopVisits, 1);
    EXPECT_EQ(coins(), 10) << "payments also work inside the shop";
    price = 0;
    EXPECT_FALSE(pay()) << "no longer for sale";
    price = 10;
    EXPECT_TRUE(pay()) << "the player has exactly the price";
    EXPECT_EQ(coins(), 0);
    const auto rejectedCommand = game::CreateGrantResourceCommand(game::KnownETs::Coins, -1, "test");
    EXPECT_FALSE(Pay(OfferForCoins([] { return ResourcePrice{}; }, "test", {rejectedCommand})).Result().IsPaid);
}

} // namespace client
