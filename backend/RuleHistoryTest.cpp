// Tests what happens if the operator of the service changes events, leagues and offers while players take part in them.
#include "app/util/TempFolder.h"
#include "backend/Community.h"
#include "backend/ServiceClient.h"
#include "backend/ServiceHost.h"
#include "platform/core/TestFolders.h"

namespace backend {

class RuleHistoryTest : public testing::Test {
protected:
    using Change = std::function<void(json::object& rules)>;

    static json::object Prize(Int coins) {
        return {{"ThresholdType", 0}, {"StartThreshold", 0}, {"EndThreshold", 29}, {"Coins", coins}};
    }
    /// Returns an event that runs for four days of every seven and began two days ago.
    json::object Event() const {
        return {{"Number", 3},
                {"FirstStart", firstStart},
                {"RepeatSeconds", 7 * day},
                {"LengthSeconds", 4 * day},
                {"TemplateName", "stars"},
                {"Configuration",
                 {{"Scoring", {{"PrimaryScoreName", "stars"}}},
                  {"RewardStructure", {{"Tiers", json::array{Prize(100)}}}}}}};
    }
    static void PayLess(json::object& event) {
        event["Configuration"].at("RewardStructure").at("Tiers") = json::array{Prize(1)};
    }
    static json::array EventsOf(ServiceClient& player) {
        return player.Ask("Social/Init").at("EventInit").at("Catalog").at("ActiveEvents").as_array();
    }
    static Int CoinsOf(const json::value& event) {
        return event.at("Configuration").at("RewardStructure").at("Tiers").at(0).at("Coins").as_int64();
    }

    /// Sends a request that fails, because the restart of the service closed the connection. The client's next request
    /// then reconnects.
    static void Reconnect(ServiceClient& player) {
        try {
            player.Send("GET", "/Discover");
        } catch (const std::exception&) {
        }
    }

    const Int now = ServiceContext::DeviceNow(), firstStart = now - 2 * day;
};

TEST_F(RuleHistoryTest, RunningEventsKeepTheirRules) {
    constexpr Int none = 0;
    const struct {
        const char* name;
        Change change;
        Int next; ///< seconds from the start of the current event to the start of the next; 0 if there is no next one
    } cases[] = {
        {"nothing", [](auto&) {}, 7 * day},
        {"other rewards", PayLess, 7 * day},
        {"less frequent", [](auto& event) { event["RepeatSeconds"] = 14 * day; }, 14 * day},
        {"more frequent", [](auto& event) { event["RepeatSeconds"] = 5 * day; }, 5 * day},
        {"shorter", [](auto& event) { event["LengthSeconds"] = day; }, 7 * day},
        {"longer", [](auto& event) { event["LengthSeconds"] = 6 * day; }, 7 * day},
        {"first start a day later", [&](auto& event) { event["FirstStart"] = firstStart + day; }, 8 * day},
        {"first start next month", [&](auto& event) { event["FirstStart"] = firstStart + 30 * day; }, 30 * day},
        {"removed", [](auto& event) { event.clear(); }, none},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Settings settings;
        settings.community["Events"] = json::array{Event()};
        ServiceHost host(settings);
        ServiceClient anna(host.Address()), boris(host.Address());
        for (ServiceClient* player : {&anna, &boris}) player->SignIn();
        const json::value seenEvent = EventsOf(boris).at(0);
        json::object scoreRequest{{"EventId", seenEvent.at("UniqueId")}, {"ScoreName", "stars"}, {"Amount", 50}};
        const auto earn = [&](ServiceClient& player) {
            player.Ask("Social/Event/EventRegister", scoreRequest);
            EXPECT_TRUE(FlagOf(player.Ask("Social/Event/IncrementScore", scoreRequest), "Successful"));
        };
        earn(anna);
        const auto restart = [&](const Change& change) {
            host.Restart([&](Settings& newSettings) {
                json::array& events = newSettings.community["Events"].as_array();
                if (!events.empty()) change(events[0].as_object());
                if (!events.empty() && events[0].as_object().empty()) events.clear();
            });
            for (ServiceClient* player : {&anna, &boris}) Reconnect(*player);
        };
        restart(c.change);
        earn(boris); // boris joins the event only now, but had seen it before the change
        EXPECT_EQ(EventsOf(boris).at(0), seenEvent);
        restart([](auto&) {});

        host.SetClockOffset(2 * day + 60);
        EXPECT_TRUE(FlagOf(boris.Ask("Social/Event/EventRegister", scoreRequest), "Successful"))
            << "a delayed registration is accepted";
        for (const auto& [player, rank] : {std::pair(&anna, 0), std::pair(&boris, 1)}) {
            const json::object claim = player->Ask("Social/Event/ClaimRewards", scoreRequest);
            EXPECT_EQ(claim.at("Rank"), rank);
            EXPECT_EQ(claim.at("PrizeTier"), Prize(100));
        }
        std::vector<json::value> laterRuns;
        for (const json::value& event : EventsOf(anna))
            if (event.at("UniqueId") != seenEvent.at("UniqueId")) laterRuns.push_back(event);
        ASSERT_EQ(laterRuns.empty(), c.next == none);
        if (laterRuns.empty()) continue;
        EXPECT_EQ(laterRuns[0].at("StartsOn"), firstStart + c.next);
        host.SetClockOffset(c.next - 2 * day + 60);
        scoreRequest["EventId"] = laterRuns[0].at("UniqueId");
        const auto scores = anna.Ask("Social/Event/EventRegister", scoreRequest).at("UpdatedLeaderboard").at("Scores");
        EXPECT_EQ(scores.as_array().size(), 1u) << "the new run does not contain old scores";
        EXPECT_EQ(scores.at(0).at("Score"), 0);
    }
}

TEST_F(RuleHistoryTest, RunningSeasonsKeepTheirRulesAndLeagues) {
    const auto rules = [&](std::string_view names, Int length = 7 * day, Int coins = 100) {
        json::array tiers;
        for (const char name : names)
            tiers.push_back({{"Id", std::string(1, name)},
                             {"PromotionCount", 1},
                             {"StayCount", 29},
                             {"Rewards", {{"Tiers", json::array{Prize(coins)}}}}});
        return json::object{{"RecurSeconds", length}, {"RecurBaseTime", firstStart}, {"Tiers", std::move(tiers)}};
    };
    const struct {
        const char* name;
        json::object rules;
        const char* league; ///< the league to which the best player of league C moves
        Int end;            ///< end of the next season, in seconds after `firstStart`
    } cases[] = {
        {"nothing", rules("ABCDE"), "D", 14 * day},
        {"other rewards", rules("ABCDE", 7 * day, 1), "D", 14 * day},
        {"longer seasons", rules("ABCDE", 10 * day), "D", 10 * day},
        {"shorter", rules("ABCDE", day), "D", 8 * day},
        {"new league in between", rules("ABCNDE"), "D", 14 * day},
        {"one league renamed", rules("ABCNE"), "N", 14 * day},
        {"all leagues renamed", rules("VWXYZ"), "Y", 14 * day},
        {"next league removed", rules("ABCE"), "C", 14 * day},
        {"player's league removed", rules("ABDE"), "D", 14 * day},
        {"all higher leagues removed", rules("AB"), "B", 14 * day},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Settings settings;
        settings.community["League"] = rules("ABCDE");
        ServiceHost host(settings);
        ServiceClient anna(host.Address());
        anna.SignIn();
        const auto endOfSeason = [&] { // computed as the client does
            const json::object answer = anna.Ask("Social/Init");
            return NumberOf(answer.at("League").as_object(), "RecurBaseTime") +
                   answer.at("CurrentPlayer").at("LeagueSeason").as_int64() *
                       NumberOf(answer.at("League").as_object(), "RecurSeconds");
        };
        host.Do([](Service& service) { service.GetContext().data.Run("UPDATE player SET league = 'C'"); });
        anna.Ask("Social/League/IncrementScore", {{"Amount", 1000}});
        host.Restart([&](Settings& newSettings) { newSettings.community["League"] = c.rules; });
        Reconnect(anna);
        const auto before = anna.Ask("Social/League/Refresh").at("Player").as_object();
        EXPECT_EQ(before.at("LeaguePoints"), 1000);
        EXPECT_EQ(before.at("CurrentLeague"), "C");
        EXPECT_EQ(endOfSeason(), firstStart + 7 * day);

        host.SetClockOffset(5 * day + 60);
        const auto after = anna.Ask("Social/League/Refresh").at("Player").as_object();
        EXPECT_EQ(after.at("LeaguePoints"), 0);
        EXPECT_EQ(after.at("CurrentLeague"), c.league);
        ASSERT_EQ(after.at("LeagueRewards").as_array().size(), 1u);
        EXPECT_EQ(after.at("LeagueRewards").at(0).at("RewardTier"), Prize(100));
        EXPECT_EQ(after.at("LeagueRewards").at(0).at("NewLeague"), c.league);
        EXPECT_EQ(endOfSeason(), firstStart + c.end);
    }
}

TEST_F(RuleHistoryTest, InvalidRulesAreRejected) {
    const client::TempFolder folder;
    std::filesystem::create_directory(folder / "events");
    const json::object rules{{"League",
                              {{"RecurBaseTime", firstStart},
                               {"RecurSeconds", day},
                               {"Tiers", json::array{json::object()}},
                               {"Actions", json::array{json::object()}},
                               {"Rewards", json::object()}}},
                             {"TeamConfiguration", json::object()},
                             {"TeamEmblemOptions", json::array{"Emblem_01"}},
                             {"LiveOps", json::array{json::object{{"Number", 1},
                                                                  {"FirstStart", firstStart},
                                                                  {"RepeatSeconds", day},
                                                                  {"LengthSeconds", day},
                                                                  {"TakeTurns", json::array{json::object()}}}}}};
    const struct {
        const char *file, *path, *error;
        json::value replacement = {}; ///< null: the part is removed
    } cases[] = {{"rules.json", "", ""},
                 {"rules.json", "/League", "rules.json lacks the section \"League\""},
                 {"rules.json", "/League/RecurSeconds", "rules.json lacks a positive RecurSeconds"},
                 {"rules.json", "/TeamEmblemOptions", "rules.json lacks the list \"TeamEmblemOptions\""},
                 {"rules.json", "/League/Tiers/0", "rules.json lacks the list \"Tiers\""},
                 {"rules.json", "/LiveOps/0/TakeTurns/0", "rules.json lacks the list \"TakeTurns\""},
                 {"events/stars.json", "/RepeatSeconds", "stars.json lacks a positive RepeatSeconds"},
                 {"events/stars.json", "/Number", "stars.json: the Number must not exceed 9999999", 20'261'224},
                 {"events/stars.json", "/Configuration", "stars.json lacks the section \"Configuration\""},
                 {"events/stars.json", "/Configuration/Scoring", "stars.json lacks the section \"Scoring\""}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.path);
        for (const auto& [file, content] : {std::pair("rules.json", rules), {"events/stars.json", Event()}}) {
            json::value changed = content;
            if (const std::string_view path = c.path; !path.empty() && std::string_view(file) == c.file) {
                const auto slash = path.rfind('/');
                json::value& parent = changed.at_pointer(path.substr(0, slash));
                if (!c.replacement.is_null())
                    parent.at(path.substr(slash + 1)) = c.replacement;
                else if (parent.is_array())
                    parent.get_array().clear();
                else
                    parent.get_object().erase(path.substr(slash + 1));
            }
            std::ofstream(folder / file) << json::serialize(changed);
        }
        std::string error;
        try {
            ReadCommunity(folder.Path());
        } catch (const std::exception& exception) {
            error = exception.what();
        }
        EXPECT_EQ(error.substr(error.rfind('/') + 1), c.error);
    }
}

TEST_F(RuleHistoryTest, SeenOffersAndCodesStayValid) {
    Settings settings;
    settings.community = ReadCommunity(platform::SourceFolder() / "data/community");
    settings.promoCodes = {{"HELLO", "e_resource_coin,5"}, {"AGAIN", "e_resource_coin,5"}};
    const json::object offer{{"OfferId", 70}, {"GrantAmount", 500}},
        other{{"OfferId", 71}, {"GrantAmount", 300}, {"DurationSeconds", 30 * day}};
    settings.rewarded = {{"AllApps", json::array{json::object{{"AppId", 7}, {"Offers", json::array{offer, other}}}}},
                         {"Config", {{"CoinsPerPenny", 10}}}};
    ServiceHost host(settings);
    ServiceClient anna(host.Address()), boris(host.Address());
    for (ServiceClient* player : {&anna, &boris}) player->SignIn();
    const json::object code = anna.Ask("PromoCodes/PromoCode", {{"PromoCode", "hello"}}),
                       codeOfBoris = boris.Ask("PromoCodes/PromoCode", {{"PromoCode", "hello"}}),
                       otherCode = anna.Ask("PromoCodes/PromoCode", {{"PromoCode", "again"}});
    anna.Ask("Rewarded/MarkOffersExtended", {{"Offers", json::array{70, 71}}});
    const json::value team = anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}})
                                 .at("NewTeam")
                                 .at("TeamId");
    boris.Ask("Social/Team/Join", {{"TeamId", team}});
    const json::object helpRequest =
        anna.Ask("Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}}).at("NewRequest").as_object();

    host.Restart([](Settings& newSettings) {
        newSettings.promoCodes.clear();
        newSettings.rewarded["AllApps"].at(0).at("Offers") =
            json::array{json::object{{"OfferId", 70}, {"GrantAmount", 1}}};
        newSettings.rewarded["Config"].at("CoinsPerPenny") = 20;
        newSettings.community.erase("HelpRequests");
        newSettings.community["TeamConfiguration"].at("TeamRequestConfiguration").as_object().clear();
    });
    host.SetClockOffset(60);
    for (ServiceClient* player : {&anna, &boris}) Reconnect(*player);
    anna.Ask("Rewarded/MarkOffersExtended", {{"Offers", json::array{70, 71}}}); // anna opens the offers again
    const auto claim = [](ServiceClient& player, const json::object& code) {
        return player.Ask("PromoCodes/PromoCode", {{"PromoCodePayload", code.at("Payload")},
                                                   {"PromoCodeSignature", code.at("PayloadSignature")},
                                                   {"Claim", true}});
    };
    json::object forgedCode = code;
    forgedCode["PayloadSignature"] = "mine";
    EXPECT_FALSE(FlagOf(claim(anna, forgedCode), "Successful"));
    EXPECT_TRUE(FlagOf(claim(anna, code), "Successful"));
    EXPECT_FALSE(FlagOf(claim(anna, code), "Successful")) << "a code can be redeemed only once";
    EXPECT_TRUE(FlagOf(claim(anna, otherCode), "Successful"));
    EXPECT_FALSE(FlagOf(claim(boris, code), "Successful")) << "the code belongs to another player";
    EXPECT_TRUE(FlagOf(claim(boris, codeOfBoris), "Successful")) << "each player has a separate code";
    const auto shownApps = [](ServiceClient& player) {
        return player.Ask("Rewarded/Refresh").at("AllApps").as_array();
    };
    ASSERT_EQ(shownApps(anna).size(), 2u);
    EXPECT_EQ(shownApps(anna).at(1).at("Offers").at(0).at("GrantAmount"), 600)
        << "a removed offer stays visible to players who have seen it";
    EXPECT_EQ(shownApps(boris).size(), 1u);
    // A coin is now worth half as much. Anna had already seen the offer of 500 coins and now gets 1000 for it. Boris
    // had not seen it and gets the amount in the new rules: 1.
    for (const auto& [player, coins] : {std::pair(&anna, 1000), std::pair(&boris, 1)}) {
        EXPECT_EQ(shownApps(*player).at(0).at("Offers").at(0).at("GrantAmount"), coins);
        const json::object paid = player->Ask("Rewarded/DirectCompleteOffer", {{"OfferId", 70}});
        EXPECT_EQ(paid.at("Me").at("SoftCurrency").at(0).at("GrantAmount"), coins);
    }
    for (const auto& [days, apps] : {std::pair(30, 2u), std::pair(40, 1u)}) {
        host.SetClockOffset(days * day);
        EXPECT_EQ(shownApps(anna).size(), apps) << "a removed offer expires after thirty days, with a grace period";
        EXPECT_EQ(shownApps(anna).at(0).at("Offers").at(0).at("GrantAmount"), 1000)
            << "completed offers keep their reward";
    }
    host.SetClockOffset(60);
    const json::object helped = boris.Ask("Social/Team/ClickRequest", {{"RequestId", helpRequest.at("UniqueId")}});
    EXPECT_EQ(helped.at("ClickPayload"), helpRequest.at("ClickerPayload"));
    EXPECT_FALSE(FlagOf(anna.Ask("Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}}), "Successful"));
}

} // namespace backend
