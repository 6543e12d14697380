#include "app/PlayerPreferencesManager.h"
#include "game/GameTest.h"
#include "lobby/motd/MOTDDialog.h"
#include "lobby/motd/MOTDManager.h"
#include "platform/core/Dates.h"
#include "platform/core/Files.h"
#include "platform/core/Log.h"
#include "platform/core/TestFolders.h"
#include "state/Requirements.h"
#include "ui/places/HomeEntries.h"

namespace client {

class MOTDTest : public RunningGameTest {
protected:
    /// Returns the JSON of a message with this id. A message with a higher id is newer.
    static std::string MessageJson(int id, std::string_view extraFields = R"("Template": "Body")") {
        return fmt::format(R"({{"Id": {}, "LiveDate": {}, "AlwaysLive": true, {}}})", id,
                           std::int64_t(ToUnixTime(GameTime::Now())) - 1000 + id, extraFields);
    }
    static auto Parse(const std::string& text) { return MOTD::Parse(*ParseJsonObject(text), *GameState::Player); }
    /// Replaces all messages by those in a JSON array, as if the service had sent them at startup.
    void Receive(const std::string& array) {
        GameState::ProductConfiguration.set_motds_configuration(array);
        ServiceLocator::MOTDs = std::make_shared<MOTDManager>();
        ServiceLocator::MOTDs->Init();
    }
    void OpenDialog() {
        WrapErrors(MOTDDialog::Display());
        RunUntilIdle();
    }
    static int CountPages() {
        const auto* dialog = ServiceLocator::UI->FindDialog<MOTDDialog>();
        // Subtract the six templates, which are children of the same node.
        return dialog ? int(dialog->node->Find("CarouselBody")->Children().size()) - 6 : 0;
    }
};

TEST_F(MOTDTest, ParsingReportsInvalidFields) {
    const std::string coins = R"("Grants": [{"entity_template_id": "e_resource_coin", "amount": 5}])";
    const struct {
        std::string extraFields, error;
    } cases[] = {
        {R"("Template": "Body")", ""},
        {R"("Template": "ImageWithTimer")", ""},
        {R"("Template": "RewardedBody", "RewardOnOpen": true, )" + coins, ""},
        {R"("Template": "RewardedBody", "ActionType": "Claim", )" + coins, ""},
        {R"("JsonPayload": "{\"Template\": \"Body\"}")", ""},
        {R"("JsonPayload": "[")", "payload was messed up 1 - ["},
        {R"("Header": "Hello")", "Motd 1 was missing a template"},
        {R"("Template": "body")", "Unknown template type body"},
        {R"("Template": "Body", "ActionType": "Dance")", "Unknown action type Dance"},
        {R"("Template": "Image")", "Template time was image, but no image url was present"},
        {R"("Template": "Body", "ActionType": "URL")", "Action type was url, but no url was present"},
        {R"("Template": "Body", "ActionType": "URL", "ActionUrl": "file:///etc/passwd")",
         "Action type was url, but no url was present"},
        {R"("Template": "RewardedBody")", "MOTD was rewarded, but no grants were present"},
        {R"("Template": "Body", )" + coins, "MOTD had grants but no way to claim it 1"},
        {R"("Template": "Body", "Grants": [{"entity_template_id": "e_feature_teams", "amount": 5}])",
         "Failed to find a resource to grant e_feature_teams"},
        {R"("Template": "Body", "Grants": [{"entity_template_id": "e_resource_coin", "amount": "5"}])",
         "Amount was missing or zero 1"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.extraFields);
        const auto motd = Parse(MessageJson(1, c.extraFields));
        EXPECT_EQ(motd ? "" : motd.error(), c.error);
    }
}

TEST_F(MOTDTest, FiltersMessagesByDateAndLanguage) {
    const auto now = std::int64_t(ToUnixTime(GameTime::Now()));
    *GameState::Player->record.mutable_install_date() = game::ToTimestamp(GameTime::Now() - std::chrono::hours(24));
    const auto hasUnreadAndCount = [&](const std::string& extraFields) {
        Receive("[" + extraFields + "]");
        return std::pair(ServiceLocator::MOTDs->HasUnreadMOTDs(), ServiceLocator::MOTDs->GetRelevantMOTDs().size());
    };
    const auto text = [&](std::int64_t live, std::string_view extraFields) {
        return fmt::format(R"({{"Id": 9, "Template": "Body", "LiveDate": {}{}}})", live, extraFields);
    };
    EXPECT_EQ(hasUnreadAndCount(text(now - 5, R"(, "AlwaysLive": true)")), std::pair(true, size_t(1)));
    EXPECT_EQ(hasUnreadAndCount(text(now + 9999, R"(, "AlwaysLive": true)")), std::pair(false, size_t(0)))
        << "the message has not started yet";
    EXPECT_EQ(hasUnreadAndCount(text(now - 999999, "")), std::pair(false, size_t(0)))
        << "the message is older than the player's installation";
    EXPECT_EQ(hasUnreadAndCount(text(now - 999999, R"(, "AlwaysLive": true, "Duration": 1)")),
              std::pair(false, size_t(1)))
        << "an ended message stays readable";
    for (const int secondsLeft : {60, -1})
        EXPECT_EQ(hasUnreadAndCount(text(now - 5, fmt::format(R"(, "ExpiresDate": {})", now + secondsLeft))),
                  std::pair(secondsLeft > 0, size_t(secondsLeft > 0)));
    EXPECT_EQ(hasUnreadAndCount(text(now - 5, R"(, "AlwaysLive": true, "SupportedLocales": ["fr"])")),
              std::pair(false, size_t(0)));
}

TEST_F(MOTDTest, SkipsInvalidMessages) {
    Receive("[7, " + MessageJson(1) + ", " + MessageJson(2, R"("Template": "Nonsense")") + ", " + MessageJson(3) + "]");
    EXPECT_EQ(ServiceLocator::MOTDs->GetRelevantMOTDs().size(), 2u);
    Receive("{ this is no list");
    EXPECT_TRUE(ServiceLocator::MOTDs->GetRelevantMOTDs().empty());
}

TEST_F(MOTDTest, OpensAutomaticallyWithFiveNewest) {
    std::string all = MessageJson(1);
    for (int id = 2; id <= 8; ++id) all += ", " + MessageJson(id);
    Receive("[" + all + "]");
    HomeEntries::Get().changed();
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("MOTDButton/Dot")) << "the unread badge is visible until the dialog opens";
    HomeEntries::Get().promptBecameDue();
    RunUntilIdle();
    ASSERT_EQ(CountPages(), 5);
    HomeEntries::Get().changed();
    EXPECT_FALSE(driver.IsShown("MOTDButton/Dot"));
    EXPECT_EQ(GameState::Player->record.seen_motds_size(), 5);
    driver.Tap("MOTDDialog/ForwardButton");
    ServiceLocator::UI->CloseAllDialogs();
    Receive("[" + all + "]"); // the service sends the same messages again at the next start
    HomeEntries::Get().promptBecameDue();
    RunUntilIdle();
    EXPECT_EQ(CountPages(), 0) << "the dialog must not open if its five messages were read";
    Tap("MOTDButton");
    EXPECT_EQ(CountPages(), 5) << "the button opens the messages again";
    ServiceLocator::UI->CloseAllDialogs();

    ServiceLocator::MOTDs->AddMOTD(*Parse(MessageJson(9)));
    ServiceLocator::MOTDs->SortMOTDs();
    HomeEntries::Get().promptBecameDue();
    RunUntilIdle();
    EXPECT_EQ(CountPages(), 5) << "read messages follow the new one";
}

TEST_F(MOTDTest, BecomesUnreadAtStartDateDuringSession) {
    Receive("[" + MessageJson(1000 + 60) + "]"); // a message whose start date is a minute from now
    EXPECT_FALSE(ServiceLocator::MOTDs->HasUnreadMOTDs());
    driver.Wait(platform::Seconds(61));
    EXPECT_TRUE(ServiceLocator::MOTDs->HasUnreadMOTDs());
}

TEST_F(MOTDTest, ButtonOpensFeature) {
    std::string source;
    HomeEntries::Get().AddDestination(game::KnownETs::FeatureRateApp, [&source](auto& from) { source = from; });
    Receive("[" + MessageJson(1, R"("Template": "Body", "ActionType": "Event", "ActionUrl": "e_feature_rate_app")") +
            "]");
    OpenDialog();
    driver.Tap("MOTDDialog/ActionButton");
    EXPECT_EQ(source, "motd");
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
    Receive("[" + MessageJson(2, R"("Template": "Body", "ActionType": "Store")") + "]");
    OpenDialog();
    Tap("MOTDDialog/ActionButton");
    EXPECT_TRUE(driver.IsShown("ShopDialog"));
}

/// Checks the weekly messages that the service sends. Each Monday's message must show the final opponent of that week's
/// duel journey. All messages must exist in both languages.
TEST_F(MOTDTest, WeeklyMessagesMatchEventSchedule) {
    const auto folder = platform::SourceFolder() / "data/community";
    const auto read = [&](const char* name) {
        return ParseJsonObject(platform::ReadFile(folder / name).value()).value();
    };
    const json::object rules = read("rules.json"), journey = read("events/duel_journey.json");
    const auto* bosses = game::FindComponent<game::DuelJourneyLocalComponent>(*GameState::Player,
                                                                              game::KnownETs::DuelJourneyLocalTuning);
    const platform::LogRecorder log;
    int mondays = 0;
    for (const json::value& campaign : rules.at("LiveOps").as_array()) {
        const bool isMonday = campaign.at("TemplateName") == "week_ahead";
        if (isMonday) {
            EXPECT_EQ(campaign.at("FirstStart"), journey.at("FirstStart"));
        }
        for (const json::value& campaignEntry : campaign.at("TakeTurns").as_array()) {
            std::multiset<std::string> languages;
            for (const json::value& effect : campaignEntry.at("Effects").as_array()) {
                if (effect.at("EffectType") != "MOTD") continue;
                json::object raw = effect.at("MOTD").as_object();
                raw.insert({{"Id", 1}, {"LiveDate", 1}});
                const auto message = MOTD::Parse(raw, *GameState::Player);
                ASSERT_TRUE(message) << message.error();
                languages.insert(message->SupportedLocales.front());
                EXPECT_TRUE(message->Requirements && !message->Requirements->unlock().empty()) << message->Header;
                EXPECT_FALSE(bool(game::CheckUnlock(&*message->Requirements, *GameState::Player, GameTime::Now())))
                    << message->Header << ": new players must not get this message";
                if (isMonday) {
                    EXPECT_EQ(message->ImageUrl, bosses->boss_characters(mondays).view_icon()) << message->Header;
                }
            }
            EXPECT_EQ(languages, (std::multiset<std::string>{"en-US", "ru"}));
            mondays += isMonday;
        }
    }
    EXPECT_EQ(mondays, bosses->boss_characters_size());
    EXPECT_EQ(log.Count("Failed to find entity template"), 0);
}

TEST_F(MOTDTest, GivesRewardsOnce) {
    const std::string coins = R"("Grants": [{"entity_template_id": "e_resource_coin", "amount": 5}])";
    const int coinsBefore = CoinsHeld();
    Receive("[" + MessageJson(1, R"("Template": "RewardedBody", "RewardOnOpen": true, )" + coins) + "]");
    OpenDialog();
    ServiceLocator::UI->CloseAllDialogs();
    OpenDialog();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 5);
    ServiceLocator::UI->CloseAllDialogs();

    int expectedCoins = 5;
    for (const char* action : {"Support", "Claim"}) {
        Receive("[" +
                MessageJson(expectedCoins,
                            fmt::format(R"("Template": "RewardedBody", "ActionType": "{}", {})", action, coins)) +
                "]");
        OpenDialog();
        EXPECT_EQ(CoinsHeld(), coinsBefore + expectedCoins);
        driver.Tap("MOTDDialog/ActionButton");
        RunUntilIdle();
        EXPECT_EQ(CoinsHeld(), coinsBefore + (expectedCoins += 5)) << action;
        ServiceLocator::UI->CloseAllDialogs();
    }
    OpenDialog();
    EXPECT_FALSE(driver.IsShown("MOTDDialog/ActionButton"));
    const auto expiringGrant =
        Parse(MessageJson(9, R"("Template": "RewardedBody", "RewardOnOpen": true, "Grants": [{"grant_type":
        "ExpiringResourceGrant", "entity_template_id": "e_resource_swap", "amount": 5, "expiring_seconds": 3600}])"));
    ASSERT_TRUE(expiringGrant);
    EXPECT_EQ(expiringGrant->Grants.at(0).expiring_seconds(), 3600);
}

/// Tests that the messages that come with the game have the same ids in every language.
TEST_F(MOTDTest, ReadStateIsSharedBetweenLanguages) {
    game::IncTurnsCompletedForFeatures(*GameState::Player, 40);
    auto& record = GameState::Player->record;
    const int coinsBefore = CoinsHeld();
    for (const char* language : {"ru", "en-US"}) {
        ServiceLocator::Preferences->SetLocale(language);
        EXPECT_EQ(ServiceLocator::MOTDs->GetRelevantMOTDs().size(), 3u);
        EXPECT_EQ(ServiceLocator::MOTDs->HasUnreadMOTDs(), record.seen_motds().empty()) << language;
        OpenDialog();
        ServiceLocator::UI->CloseAllDialogs();
        EXPECT_EQ(CoinsHeld(), coinsBefore + 25);
    }
    record.clear_seen_motds();
    for (const int former : {1011, 1021, 1031}) record.add_seen_motds(former);
    record.clear_rewarded_motds();
    record.add_rewarded_motds(1011);
    EXPECT_FALSE(ServiceLocator::MOTDs->HasUnreadMOTDs());
    OpenDialog();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 25);
}

TEST_F(MOTDTest, NamesGiftsOfLaterPagesOneByOne) {
    const std::string gift = R"(, "Template": "RewardedBody", "RewardOnOpen": true,
                                "Grants": [{"entity_template_id": "e_resource_coin", "amount": 5}])";
    Receive("[" + MessageJson(3) + ", " + MessageJson(2, R"("Header": "For you")" + gift) + ", " +
            MessageJson(1, R"("Header": "And this")" + gift) + "]");
    WrapErrors(MOTDDialog::Display());
    std::set<std::string> shown;
    for (int frame = 0; frame < 300; ++frame, engine->Step())
        if (driver.IsShown("FlyUpAchievementRewards/header")) shown.insert(Read("FlyUpAchievementRewards/header"));
    EXPECT_EQ(shown, (std::set<std::string>{"And this", "For you"}));
}

} // namespace client
