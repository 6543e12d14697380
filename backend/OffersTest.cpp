// Boards on request, and what partners' offers bring.
#include "backend/ServiceClient.h"
#include "backend/ServiceHost.h"
#include "platform/core/Files.h"

#include <gtest/gtest.h>

namespace backend {

class OffersServiceTest : public testing::Test {
protected:
    static Settings Offers() {
        Settings settings;
        settings.levels = std::filesystem::canonical(platform::AssetsFolder()).parent_path() / "data/levels";
        const json::object product{{"product", {{"id", "card"}, {"skus", {{{"min", 2.0}, {"max", 50.0}}}}}}};
        settings.rewarded = {
            {"AllApps", {{{"AppId", 7}, {"Offers", {{{"OfferId", 70}, {"GrantAmount", 4321}}}}}}},
            {"Config",
             {{"CoinsPerPenny", 10},
              {"GiftCardConfig", {{"IndividualProductDetails", {{"card", json::serialize(product)}}}}}}}};
        return settings;
    }
    OffersServiceTest() { player.SignIn(); }
    static Id Sum(const json::object& answer, std::string_view currency) {
        Id sum = 0;
        if (const json::value* grants = answer.at("Me").as_object().if_contains(currency))
            for (const json::value& grant : grants->as_array()) sum += NumberOf(grant.as_object(), "GrantAmount");
        return sum;
    }
    static bool Succeeds(const json::object& answer) { return FlagOf(answer, "Successful"); }

    ServiceHost host{Offers()};
    ServiceClient player{host.Address()};
};

TEST_F(OffersServiceTest, AnOfferPaysOnceAndEveryCentIsAccountedFor) {
    EXPECT_TRUE(Succeeds(player.Ask("Rewarded/Init")));
    const json::object offer{{"OfferId", 70}, {"RewardedAppId", 7}};
    EXPECT_FALSE(Succeeds(player.Ask("Rewarded/CollectOffer", offer))) << "nothing was done for it";
    for (int i = 0; i < 3; ++i) player.Ask("Rewarded/DirectCompleteOffer", offer);
    EXPECT_EQ(Sum(player.Ask("Rewarded/Refresh"), "SoftCurrency"), 4321);

    const json::object paid = player.Repeat("Rewarded/Cashout", {}, 1000);
    EXPECT_EQ(paid.at("USDPenniesGenerated"), 432);
    EXPECT_EQ(player.Repeat("Rewarded/Cashout", {}, 1000).at("CoinsConsumed"), 4320) << "the answer was lost";
    EXPECT_EQ(Sum(paid, "SoftCurrency"), 1);

    const json::object order{{"Email", "anna@example.org"}, {"ProductId", "card"}, {"CampaignId", ""}};
    EXPECT_FALSE(Succeeds(player.Ask("Rewarded/Withdraw", {{"Email", "anna@example.org"}, {"ProductId", "boat"}})));
    const json::object ordered = player.Ask("Rewarded/Withdraw", order);
    EXPECT_TRUE(Succeeds(ordered));
    EXPECT_EQ(Sum(ordered, "USDPennies"), 0);
    EXPECT_EQ(ordered.at("Me").at("PendingOrders").at(0).at("USDPenniesGrant"), 432);
    EXPECT_FALSE(Succeeds(player.Ask("Rewarded/Withdraw", order))) << "nothing is left";
}

TEST_F(OffersServiceTest, GivesABoardThatThePlayersHaveNotHad) {
    const json::object first =
        player.Ask("LevelCreate/LevelCreator/CreateLevel", {{"Difficulty", "Easy"}, {"ForceLevelId", "easy_002"}});
    EXPECT_EQ(first.at("Level").at("LevelId"), "easy_002");
    json::array recent;
    for (const auto& file : std::filesystem::directory_iterator(Offers().levels / "medium"))
        if (file.path().stem() != "medium_003") recent.emplace_back(file.path().stem().string());
    const json::object other =
        player.Ask("LevelCreate/LevelCreator/CreateLevel", {{"Difficulty", "Medium"}, {"RecentLevels", recent}});
    EXPECT_EQ(other.at("Level").at("LevelId"), "medium_003");
    EXPECT_FALSE(other.at("Level").at("Hints").as_array().empty());
    EXPECT_FALSE(Succeeds(player.Ask("LevelCreate/LevelCreator/CreateLevel", {{"Difficulty", "../templates"}})));
}

} // namespace backend
