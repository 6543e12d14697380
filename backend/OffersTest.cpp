// Tests two parts of the service: creating boards on request, and rewarding the offers of partners.
#include "app/util/Trial.h"
#include "backend/Community.h"
#include "backend/KilledService.h"
#include "backend/ServiceClient.h"
#include "backend/ServiceHost.h"
#include "content/PackedContent.h"

#include <gtest/gtest.h>

namespace backend {

namespace {

Settings OfferSettings() {
    Settings settings;
    settings.levels = client::PackedContentFolder() / "LevelService";
    const auto product = [](const char* id, double minPrice) {
        return json::serialize(json::object{{"product", {{"id", id}, {"skus", {{{"min", minPrice}, {"max", 50.0}}}}}}});
    };
    settings.rewarded = {
        {"AllApps",
         {{{"AppId", 7}, {"Offers", {{{"OfferId", 70}, {"GrantAmount", 4321}}}}},
          {{"AppId", 1}, {"TarnwickAppId", 47}, {"Offers", {{{"OfferId", 1}, {"GrantAmount", 5000}}}}},
          {{"AppId", 2}, {"TarnwickAppId", 48}, {"Offers", {{{"OfferId", 2}, {"GrantAmount", 5000}}}}}}},
        {"Config",
         {{"CoinsPerPenny", 10},
          {"GiftCardConfig",
           {{"MultiProductCampaignId", "any card"},
            {"MultiProductRewardMinValuePennies", 433},
            {"IndividualProductDetails", {{"card", product("card", 4.32)}, {"ring", product("ring", 4.33)}}}}}}}};
    return settings;
}

Int Sum(const json::object& answer, std::string_view list, std::string_view amount = "GrantAmount") {
    Int sum = 0;
    if (const json::value* grants = answer.at("Me").as_object().if_contains(list))
        for (const json::value& grant : grants->as_array()) sum += NumberOf(grant.as_object(), amount);
    return sum;
}

const json::object order{{"Email", "anna@example.org"}, {"ProductId", "card"}, {"CampaignId", ""}};

} // namespace

class OffersServiceTest : public testing::Test {
protected:
    OffersServiceTest() { player.SignIn(); }
    static bool Succeeds(const json::object& answer) { return FlagOf(answer, "Successful"); }

    ServiceHost host{OfferSettings()};
    ServiceClient player{host.Address()};
};

TEST_F(OffersServiceTest, OffersPayOnceAndCashoutsAreExact) {
    EXPECT_TRUE(Succeeds(player.Ask("Rewarded/Init")));
    const json::object offer{{"OfferId", 70}, {"RewardedAppId", 7}};
    EXPECT_FALSE(Succeeds(player.Ask("Rewarded/CollectOffer", offer))) << "the offer is not completed";
    for (int i = 0; i < 3; ++i) player.Ask("Rewarded/DirectCompleteOffer", offer);
    EXPECT_EQ(Sum(player.Ask("Rewarded/Refresh"), "SoftCurrency"), 4321);

    const json::object paid = player.Repeat("Rewarded/Cashout", {}, 1000);
    EXPECT_EQ(paid.at("USDPenniesGenerated"), 432);
    host.Do([](Service& service) {
        service.GetContext().data.Run("UPDATE done SET at = at - ?", 23 * hour);
        service.RunMaintenance();
    });
    EXPECT_EQ(player.Repeat("Rewarded/Cashout", {}, 1000).at("CoinsConsumed"), 4320)
        << "a repeated request returns the same result";
    EXPECT_EQ(Sum(paid, "SoftCurrency"), 1);

    for (const auto& [kind, name] : {std::pair("ProductId", "boat"), // unknown product; the others cost a cent too much
                                     {"ProductId", "ring"},
                                     {"CampaignId", "any card"}})
        EXPECT_FALSE(Succeeds(player.Ask("Rewarded/Withdraw", {{"Email", "anna@example.org"}, {kind, name}}))) << name;
    const json::object ordered = player.Ask("Rewarded/Withdraw", order);
    EXPECT_TRUE(Succeeds(ordered));
    EXPECT_EQ(Sum(ordered, "USDPennies"), 0);
    EXPECT_EQ(ordered.at("Me").at("PendingOrders").at(0).at("USDPenniesGrant"), 432);
    EXPECT_EQ(ordered.at("Me").at("PendingOrders").at(0).at("ProductId"), "card")
        << "the order contains the chosen product";
    EXPECT_FALSE(Succeeds(player.Ask("Rewarded/Withdraw", order))) << "the balance is empty";
    player.Ask("Rewarded/DirectCompleteOffer", {{"OfferId", 1}});
    const json::value orders = player.Ask("Rewarded/Withdraw", order).at("Me").at("PendingOrders");
    ASSERT_EQ(orders.as_array().size(), 2u) << "the first order is still pending";
    EXPECT_EQ(orders.at(1).at("USDPenniesGrant"), 500);
    EXPECT_EQ(orders.at(1).at("EmailRecipient"), "anna@example.org");

    player.Ask("Identity/DeleteAccount");
    host.Do([](Service& service) {
        EXPECT_EQ(service.GetContext().data.Find<Int>("SELECT COUNT(*) FROM rewarded_user"), 0)
            << "deleting the account deletes the personal data";
    });
}

TEST_F(OffersServiceTest, OnlyOwnOffersCountWithoutConfirmation) {
    host.Do([](Service& service) { service.GetContext().settings.isTrial = false; });
    for (int i = 0; i < 3; ++i) player.Ask("Rewarded/DirectCompleteOffer", {{"OfferId", 1}});
    player.Ask("Rewarded/CollectOffer", {{"OfferId", 1}}); // would pay in coins, but the offer is already paid
    for (const int offerId : {70, 2})
        EXPECT_FALSE(Succeeds(player.Ask("Rewarded/DirectCompleteOffer", {{"OfferId", offerId}}))) << offerId;
    EXPECT_FALSE(Succeeds(
        player.Ask("Rewarded/DevAdmin", {{"DevAction", "CompleteOffer"}, {"DevParams", {{"OfferId", "70"}}}})));
    const json::object refreshed = player.Ask("Rewarded/Refresh");
    EXPECT_EQ(Sum(refreshed, "USDPennies"), 500);
    EXPECT_EQ(Sum(refreshed, "SoftCurrency"), 0);
}

TEST_F(OffersServiceTest, NewBoardsAvoidRecentLevels) {
    const json::object first =
        player.Ask("LevelCreate/LevelCreator/CreateLevel", {{"Difficulty", "Easy"}, {"ForceLevelId", "easy_002"}});
    EXPECT_EQ(first.at("Level").at("LevelId"), "easy_002");
    json::array recent; // the latest first
    for (const json::value& board : ReadJson(OfferSettings().levels / "medium.json").at("").as_array())
        if (board.at(0) != "medium_003") recent.push_back(board.at(0));
    const json::object other =
        player.Ask("LevelCreate/LevelCreator/CreateLevel", {{"Difficulty", "Medium"}, {"RecentLevels", recent}});
    EXPECT_EQ(other.at("Level").at("LevelId"), "medium_003");
    recent.push_back("medium_003");
    const json::object again =
        player.Ask("LevelCreate/LevelCreator/CreateLevel", {{"Difficulty", "Medium"}, {"RecentLevels", recent}});
    EXPECT_EQ(again.at("Level").at("LevelId"), "medium_003") << "the board that was played longest ago";
    EXPECT_FALSE(other.at("Level").at("Hints").as_array().empty());
    EXPECT_FALSE(Succeeds(player.Ask("LevelCreate/LevelCreator/CreateLevel", {{"Difficulty", "../templates"}})));
}

namespace {

/// Repeats each request until it is answered.
class RetryingPlayer {
public:
    explicit RetryingPlayer(std::string address) : address(std::move(address)) {
        RetryUntilAnswered([this](ServiceClient& client) { return client.SignIn("Identity/CreateAccount", key); });
    }
    json::object Repeat(std::string_view action, const json::object& body, int number) {
        return RetryUntilAnswered([&](ServiceClient& client) { return client.Repeat(action, body, number); });
    }

private:
    json::object RetryUntilAnswered(const std::function<json::object(ServiceClient&)>& ask) {
        for (int i = 0; i < 3000; ++i) {
            try {
                if (!client) {
                    client.emplace(address);
                    client->deviceId = key;
                    if (!accountToken.empty())
                        std::tie(client->accountToken, client->playerToken) = std::tie(accountToken, playerToken);
                }
                json::object answer = ask(*client);
                std::tie(accountToken, playerToken) = std::tie(client->accountToken, client->playerToken);
                return answer;
            } catch (const std::exception&) { // the service was killed before its answer arrived
                client.reset();
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
            }
        }
        throw std::runtime_error("the service does not restart");
    }

    std::string address, key = NewKey(), accountToken, playerToken;
    std::optional<ServiceClient> client;
};

/// Each balance is paid out exactly once, despite repeated requests and kills of the service.
const client::Trial withdrawals("withdrawals_cut_by_kills", 12, 200, [](int seed, int players) {
    KilledService service(OfferSettings());
    service.KillAtRandom(seed, players / 4, 100);
    std::atomic<Int> ordered = 0, unpaid = 0;
    std::atomic<int> next = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < std::min(players, 50); ++i)
        threads.emplace_back([&] {
            while (next++ < players) {
                RetryingPlayer player(service.Address());
                player.Repeat("Rewarded/Init", {}, 1);
                player.Repeat("Rewarded/DirectCompleteOffer", {{"OfferId", 1}}, 2);
                for (int attempt = 0; attempt < 3; ++attempt) player.Repeat("Rewarded/Withdraw", order, 3);
                const json::object refreshed = player.Repeat("Rewarded/Refresh", {}, 4);
                ordered += Sum(refreshed, "PendingOrders", "USDPenniesGrant");
                unpaid += Sum(refreshed, "USDPennies");
            }
        });
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(ordered, 500 * players);
    EXPECT_EQ(unpaid, 0);
    return fmt::format("{} players, {} kills, {} cents ordered", players, players / 4, ordered.load());
});

} // namespace

} // namespace backend
