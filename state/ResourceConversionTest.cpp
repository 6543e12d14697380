#include "state/ResourceConversion.h"

#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "simulation/CommandRunner.h"
#include "state/Resources.h"
#include "state/TestHook.h"

#include <gtest/gtest.h>

namespace game {

class ResourceConversionTest : public testing::Test {
protected:
    static constexpr int gems = KnownETs::ResourceGems, coins = KnownETs::Coins, tea = 7, letters = 8, unpriced = 9;

    ResourceConversionTest() {
        AddResourceConversionCommands(commands);
        templates->Add(coins, "e_resource_coin", R"({"resource": {"storage": 1, "maxValue": 100000}})");
        templates->Add(gems, "e_resource_gems", R"({"resource": {"storage": 1, "maxValue": 100000}})");
        templates->Add(tea, "e_tea", R"({"resource": {"storage": 1, "maxValue": 10, "conversionOptions": [
            {"entityTemplateId": 29179, "conversionType": 1, "conversionMultiplier": 10},
            {"entityTemplateId": 29179, "conversionType": 1, "conversionMultiplier": 2.5, "conversionFloor": 5,
             "canBeDiscounted": true},
            {"entityTemplateId": 29179, "conversionType": 1, "conversionMultiplier": 1,
             "requirements": [{"requirementType": "Unachieveable"}]},
            {"entityTemplateId": 71609, "conversionType": 1, "conversionMultiplier": 3}],
            "conversionIncreases": [
            {"entityTemplateId": 71609, "amount": 4, "requirements": [{"requirementType": "Unachieveable"}]},
            {"entityTemplateId": 71609, "amount": 1}, {"entityTemplateId": 71609, "amount": 2}]}})");
        templates->Add(letters, "e_letters", R"({"resource": {"storage": 1, "maxValue": 10, "conversionOptions": [
            {"entityTemplateId": 29179, "conversionType": 2, "conversionMultiplier": 10}]}})");
        templates->Add(unpriced, "e_odd", R"({"resource": {"storage": 1, "maxValue": 10,
            "conversionOptions": [{"entityTemplateId": 29179}]}})");
        GrantResource(player, coins, 100, now, GrantContextType::Admin);
    }

    int PriceOf(int etid, int amount, int currency = coins) {
        const auto offer = GetResourceOffer(player, etid, amount, now, currency);
        return offer ? offer->CurrencyToPayAmount : -1;
    }
    PlayerCommandResult Buy(int etid, int amount) {
        auto command = CreateResourceConversionCommand(etid, amount, "test", coins);
        CommandStamps().Stamp(command, now);
        return RunCommand(commands, player, command);
    }

    const Time now = platform::StartOf(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2));
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    LivePlayer player{templates};
    CommandTable commands;
};

TEST_F(ResourceConversionTest, CheapestAvailablePriceApplies) {
    EXPECT_EQ(PriceOf(tea, 0), 0) << "only the discounted option has a minimum price";
    EXPECT_EQ(PriceOf(tea, 1), 5);
    EXPECT_EQ(PriceOf(tea, 3), 7) << "rounded down";
    EXPECT_EQ(PriceOf(tea, 3, gems), 10) << "the price increases only once";
    EXPECT_EQ(PriceOf(tea, 10), 25) << "exactly as much as the wallet can hold";
    EXPECT_EQ(PriceOf(tea, 11), -1) << "more than the wallet can hold";
    EXPECT_EQ(PriceOf(tea, 1, letters), -1);
    EXPECT_EQ(PriceOf(tea, -1), -1);
    EXPECT_EQ(GetResourceOffer(player, tea, 3, now, coins)->Candidates.size(), 2);
    EXPECT_THROW(PriceOf(unpriced, 1), std::logic_error);
}

TEST_F(ResourceConversionTest, DiscountsRoundHalvesToTheEvenNeighbour) {
    GrantResourceDiscount(player, tea, 50, now, 60, GrantContextType::Admin);
    EXPECT_EQ(PriceOf(tea, 1), 3) << "5 - 2.5, with the discount rounded to 2";
    EXPECT_EQ(PriceOf(tea, 3), 3) << "7 - 3.5, with the discount rounded to 4";
    EXPECT_EQ(GetResourceOffer(player, tea, 3, now, coins)->DiscountSaved, 4);
    GrantResourceDiscount(player, tea, 200, now, 60, GrantContextType::Admin);
    EXPECT_EQ(Buy(tea, 1).error_message(), "Bad currency conversion amount returned 0 x 29179");
}

TEST_F(ResourceConversionTest, BuyingChangesBothResources) {
    EXPECT_EQ(Buy(tea, 0).error_message(), "Can't convert to non positive number");
    EXPECT_EQ(Buy(tea, 11).error_message(), "Couldn't convert resource 7 11");
    const auto bought = Buy(tea, 4);
    EXPECT_TRUE(bought.successful());
    EXPECT_EQ(GetResourceValue(player, tea, now), 4);
    EXPECT_EQ(GetCoins(player, now), 90);
    ASSERT_EQ(bought.model_events_size(), 4);
    EXPECT_EQ(bought.model_events(1).resource_changed().amount_changed(), -10);
    EXPECT_EQ(bought.model_events(2).currency_converted().currency_to_use_amount(), 10);

    GrantResource(player, coins, -85, now, GrantContextType::Admin);
    EXPECT_EQ(Buy(tea, 4).error_message(), "Couldn't afford resource 7 4");
    EXPECT_EQ(GetResourceOffer(player, tea, 4, now, coins)->NetExtra, -5);
    EXPECT_TRUE(Buy(tea, 2).successful()) << "the player has exactly the price";
    EXPECT_EQ(GetCoins(player, now), 0);
}

TEST_F(ResourceConversionTest, OpenBoardDecidesThePriceOfReveals) {
    EXPECT_EQ(PriceOf(letters, 1), 10);
    const TestHook board(FeatureHooks::GetDirectRevealCost,
                         [](float basePrice) { return std::optional(basePrice + 10); });
    EXPECT_EQ(PriceOf(letters, 2), 40);
}

} // namespace game
