// Tests the weekly events on the home screen, with the event calendar that the service uses.
#include "backend/ServiceClient.h"
#include "game/GameTest.h"
#include "modes/duel_journey/DuelJourneyEvent.h"
#include "modes/duel_journey/DuelJourneyManager.h"
#include "modes/events/EventButtons.h"
#include "modes/events/EventDialog.h"
#include "modes/events/GameEventManager.h"
#include "modes/solo/journey/SoloJourneyManager.h"
#include "platform/core/Files.h"
#include "platform/core/TestFolders.h"
#include "services/social/LeaderboardManager.h"
#include "services/social/PushNotificationManager.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"
#include "social/ranking/Leaderboards.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

class EventsTest : protected TestService, public GameTest {
protected:
    static constexpr backend::Int hour = 60 * 60, day = 24 * hour;

    EventsTest() : TestService(ServiceSettings()) {}
    static backend::Settings ServiceSettings() {
        backend::Settings settings = SettingsWithCommunity();
        settings.signingSalt = ""; // accepts unsigned requests, which the simulated other players send
        return settings;
    }
    /// Starts the game `hours` after a fixed Monday at midnight (UTC). The time determines which of the scheduled
    /// events are running. The player has played `turns` turns.
    void StartAt(double hours, int turns = 42) {
        constexpr backend::Int monday = 1'767'571'200, weeksAhead = 60 * 7 * day;
        host.SetClockOffset(0);
        const backend::Int now = NowOfService();
        host.SetClockOffset(monday + weeksAhead + backend::Int(hours * hour) - now);
        Start();
        UnlockByTurns(turns);
        HomeEntries::Get().changed();
        WrapErrors(Enqueue(game::CreateDummyCommand())); // a command without effect, which triggers a save
        RunUntilIdle();
        ServiceLocator::SimulationManager->ForceSave();
    }
    backend::Int NowOfService() {
        backend::Int now = 0;
        host.Do([&](backend::Service& service) { now = service.GetContext().Now(); });
        return now;
    }
    static std::vector<std::string> RunningEventNames() {
        std::vector<std::string> names;
        for (const EventInstance& event : ServiceLocator::Events->GetActiveEvents())
            names.push_back(event.TemplateName);
        std::ranges::sort(names);
        return names;
    }
    static EventInstance FindRunningEvent(std::string_view name) {
        for (const EventInstance& event : ServiceLocator::Events->GetActiveEvents())
            if (event.TemplateName == name) return event;
        throw std::runtime_error("the event is not running");
    }
};

/// The game must be able to load each event in data/community/events, with its texts, pictures and rewards.
TEST_F(EventsTest, TheGameCanLoadAllScheduledEvents) {
    StartAt(30);
    const auto& raw =
        ServiceLocator::Social->InitResponse().at("EventInit").at("Catalog").at("ActiveEvents").as_array();
    EXPECT_EQ(ServiceLocator::Social->Events->Catalog().size(), raw.size());
    for (EventInstance event : ServiceLocator::Social->Events->Catalog()) {
        if (const std::string& button = event.Presentation.HudIconPrefab; !button.empty()) {
            platform::Node* buttonNode = platform::Assets::Get().Create(button);
            EXPECT_TRUE(buttonNode && buttonNode->Get<EventHUDButton>()) << button;
        }
        event.PrizeTiers.clear();
        EXPECT_FALSE(DuelJourneyEvent::Parse(event)) << "a journey without prizes is rejected";
    }
}

/// For each action that earns points in an event, some code must report this action. Otherwise the event would never
/// give any points.
TEST_F(EventsTest, TheGameReportsEachScoredAction) {
    std::string code;
    for (const char* folder : {"economy", "lobby", "match", "modes", "progression", "social"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(platform::SourceFolder() / folder))
            if (entry.path().extension() == ".cpp" && !entry.path().stem().string().ends_with("Test"))
                code += platform::ReadFile(entry.path()).value();
    StartAt(12);
    for (const EventInstance& event : ServiceLocator::Social->Events->Catalog())
        for (const EventAction& action : event.Scoring)
            EXPECT_TRUE(code.contains('"' + action.ActionType + '"'))
                << event.TemplateName << " counts " << action.ActionType << ", which no code reports";
}

TEST_F(EventsTest, EventsRunOnEveryDay) {
    const struct {
        int hours;
        std::vector<std::string> events;
    } days[] = {{12, {"long_words", "stakes_week"}},
                {73, {"big_turns", "stakes_week"}},
                {5 * 24 + 12, {"big_turns", "qb_wpt_pro", "stakes_week"}}};
    for (const auto& [hours, events] : days) {
        StartAt(hours, 60);
        for (const std::string& event : events)
            EXPECT_TRUE(Contains(RunningEventNames(), event)) << hours << " " << event;
    }
}

TEST_F(EventsTest, ClosingAnEventsDialogClaimsItsReward) {
    StartAt(12, 5);
    EXPECT_FALSE(driver.IsShown("SimpleEventHUD")) << "hidden from new players";
    UnlockByTurns(42);
    HomeEntries::Get().changed();
    RunUntilIdle();
    Tap("long_words/button");
    EXPECT_EQ(Read("EventDialog/Quantity"), "x1") << "the prize of the first goal";
    Tap("EventDialog/ok");
    WrapErrors(EventDialog::Display(FindRunningEvent("stakes_week"), "UI/Events/EventTutorialDialog"));
    RunUntilIdle();
    EXPECT_EQ(Read("EventDialog/Quantity"), "x50") << "the prize of the first place";
    PressBack();
    const int before = CoinsHeld();
    ServiceLocator::Events->LogAction("PlayWord", {{"length", 6}},
                                      GoalsOf(FindRunningEvent("long_words")).Points.at(0));
    WrapErrors(OpenEvent(FindRunningEvent("long_words")));
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("EventDialog/claim"));
    PressBack();
    EXPECT_EQ(CoinsHeld(), before + 1);
    EXPECT_TRUE(FindEventsWithUnclaimedGoals().empty());
}

TEST_F(EventsTest, HomeShowsTheNewStartOfAPostponedEvent) {
    StartAt(71);
    host.ChangeSettings([](backend::Settings& settings) {
        for (json::value& event : settings.community["Events"].as_array())
            if (event.at("TemplateName") == "big_turns")
                event.at("FirstStart") = event.at("FirstStart").as_int64() + 3 * hour;
    });
    for (int minutes = 0; minutes < 90; ++minutes) engine->Step(std::chrono::minutes(1));
    RunUntilIdle();
    EXPECT_TRUE(Read("big_turns/TimeRemainingLabel/Label").starts_with("in 2h"));
}

TEST_F(EventsTest, APostponedJourneyBeginsLater) {
    StartAt(14 * 24 - .5, 150);
    for (const int postponedHours : {2, 2, 0}) {
        host.ChangeSettings([&](backend::Settings& settings) {
            for (json::value& event : settings.community["Events"].as_array())
                if (std::string_view(event.at("TemplateName").as_string()).ends_with("_journey"))
                    event.at("FirstStart") = event.at("FirstStart").as_int64() + postponedHours * hour;
        });
        for (int steps = 0; steps < 12; ++steps) engine->Step(std::chrono::minutes(10));
        RunUntilIdle();
        EXPECT_EQ(ServiceLocator::DuelJourney->HasPlayableDuelJourney(), postponedHours == 0);
        EXPECT_EQ(ServiceLocator::SoloJourney->IsActive(), postponedHours == 0);
    }
}

TEST_F(EventsTest, OnlyTopicsOfJoinedRunningEventsAreSubscribed) {
    StartAt(12);
    const auto topicOf = [](std::int64_t event) {
        return PushNotificationManager::GetFullTopic(fmt::format("EventParticipants_{}", event), true, true);
    };
    constexpr std::int64_t endedEventId = 5;
    WrapErrors(ServiceLocator::Social->PushNotifs->SubscribeToTopic(topicOf(endedEventId)));
    ServiceLocator::Events->LogAction("PlayWord", {{"length", 6}}, 1);
    engine->Step(platform::Seconds(16));
    RunUntilIdle();
    EXPECT_TRUE(PushNotificationManager::IsSubscribedToTopic(topicOf(FindRunningEvent("long_words").UniqueId)));
    EXPECT_FALSE(PushNotificationManager::IsSubscribedToTopic(topicOf(endedEventId)));
}

/// Checks that at most one new tab and one new button appear on the home screen after every four turns, which is the
/// length of the shortest matches.
TEST_F(EventsTest, HomeUnlocksOneTabAndOneButtonAtATime) {
    StartAt(12, 0);
    std::set<const HomeEntry*> seen;
    const auto countNew = [&seen]<class Place>(Place) {
        return std::ranges::count_if(HomeEntries::Get().FindAllVisible<Place>(),
                                     [&](const HomeEntry* entry) { return seen.insert(entry).second; });
    };
    countNew(HomeShortcut());
    int buttons = 0;
    for (int turns = 4; turns <= 36; turns += 4) {
        UnlockByTurns(4);
        HomeEntries::Get().changed();
        RunUntilIdle();
        const auto tabs = countNew(HomeTab()), shortcuts = countNew(HomeShortcut());
        EXPECT_LE(tabs, 1) << turns;
        EXPECT_LE(shortcuts, 1) << turns;
        buttons += int(tabs + shortcuts);
    }
    EXPECT_GE(buttons, 5) << "new buttons appear as the player progresses";
}

TEST_F(EventsTest, HomeShowsRunningThenRecentlyEndedThenFutureEvents) {
    const struct {
        int hours, turns;
        std::vector<std::string> buttons;
    } cases[] = {{101, 30, {"stakes_week"}}, // next week's run of the same event must not be listed too
                 {7 * 24 + 5, 60, {"long_words", "stakes_week", "qb_wpt_pro"}},
                 {7 * 24 + 17, 60, {"long_words", "stakes_week", "survivor_week"}}};
    for (const auto& [hours, turns, buttons] : cases) {
        StartAt(hours, turns);
        std::vector<std::string> shown;
        for (const platform::Node* button : driver.Find("SimpleEventHUD")->Children())
            if (button->IsActive()) shown.emplace_back(button->Name());
        EXPECT_EQ(shown, buttons) << hours;
    }
}

TEST_F(EventsTest, GoalsDoNotRiseDuringAnEvent) {
    StartAt(12);
    const auto goalPoints = GoalsOf(FindRunningEvent("long_words")).Points;
    RunUntilIdle();
    auto& player = GameState::Player->record;
    for (int day = 0; day < 3; ++day) player.add_recent_days_turns_played(60);
    player.mutable_engagement_mod_values()->erase("dau"); // this cached value is deleted on every new day
    const auto events = std::exchange(ServiceLocator::Social->Events, std::make_shared<EventManager>());
    ReportSettledEvents(); // like a start of the game without a connection, when no events are known
    RunUntilIdle();
    ServiceLocator::Social->Events = events;
    const EventInstance event = FindRunningEvent("long_words");
    EXPECT_EQ(GoalsOf(event).Points, goalPoints);
    platform::MainLoop::Get().AdvanceSuspended(platform::Seconds(3. * day));
    RunUntilIdle();
    ASSERT_TRUE(event.HasEnded());
    ReportSettledEvents(); // runs at each start of the game; must not change the goals of an ended event
    RunUntilIdle();
    EXPECT_EQ(GoalsOf(event).Points, goalPoints) << "the goals remain the same until the prize is claimed";
}

TEST_F(EventsTest, RankingPrizesAreGrantedAtHome) {
    const struct {
        const char* event;
        // `turns` is the number of turns that the player has taken, which unlocks events. Prizes must be granted even
        // if other events are still locked.
        int turns, hoursAtPlay, hoursAtReturn, coins;
    } rankings[] = {{"stakes_week", 30, 12, 9 * 24, 50}, {"survivor_week", 120, 18 * 24, 23 * 24, 25}};
    for (const auto& [event, turns, hoursAtPlay, hoursAtReturn, coins] : rankings) {
        SCOPED_TRACE(event);
        StartAt(hoursAtPlay, turns);
        ServiceLocator::Events->ForceRegisterAndScore(FindRunningEvent(event), 90'000);
        RunUntilIdle();
        const int before = CoinsHeld();
        StartAt(hoursAtReturn, 0);
        EXPECT_GE(CoinsHeld(), before + coins) << "the prize, and possibly others that are due";
        EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen());
        EXPECT_TRUE(FindUnclaimedEvents().empty());
    }
}

/// The ranking of the survivor mode ends on Monday morning, but the mode itself can still be played. So the ended event
/// must be labelled as a ranking.
TEST_F(EventsTest, AnEndedRankingIsLabelledAsARanking) {
    StartAt(18 * 24, 150);
    ServiceLocator::Events->ForceRegisterAndScore(FindRunningEvent("survivor_week"), 1);
    RunUntilIdle();
    StartAt(21 * 24 + 10);
    CloseOpenDialogs();
    EXPECT_EQ(Read("survivor_week/EventNameLabel"), "Survivor ranking");
    Tap("survivor_week/button");
    EXPECT_TRUE(driver.IsShown("EventDialog/Ranking"));
}

/// The event ends while its dialog is open. The dialog must then say so.
TEST_F(EventsTest, AnOpenDialogShowsThatItsEventHasEnded) {
    StartAt(3 * 24 - 20. / 3600);
    WrapErrors(OpenEvent(FindRunningEvent("long_words")));
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("EventDialog/over"));
    driver.Wait(platform::Seconds(20));
    EXPECT_TRUE(driver.IsShown("EventDialog/over"));
    EXPECT_FALSE(Contains(RunningEventNames(), "long_words"));
    EXPECT_FALSE(ServiceLocator::Events->LogAction("PlayWord", {{"length", 6}}, 1));
}

TEST_F(EventsTest, WithoutAServiceHomeShowsNoEvents) {
    SetApiHost("");
    Start();
    UnlockByTurns(100);
    HomeEntries::Get().changed();
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("SimpleEventHUD"));
    EXPECT_FALSE(HomeEntries::Get().FindVisible(HomeShortcut::Leaderboards));
}

TEST_F(EventsTest, ModesThatGrantPrizesReportUnclaimedOnes) {
    Start(); // at startup, the modes register their functions in OwesEventPrize
    for (const EventTypeRules& type : eventTypes)
        if (type.Payer == PaidBy::Mode)
            EXPECT_TRUE(OwesEventPrize.contains(type.Type))
                << type.Name << " needs a function in OwesEventPrize, or unclaimed prizes are lost";
}

TEST_F(EventsTest, InvalidEventsAreRejected) {
    StartAt(12);
    const json::value raw =
        ServiceLocator::Social->InitResponse().at("EventInit").at("Catalog").at("ActiveEvents").at(0);
    ASSERT_TRUE(EventInstance::Parse(raw.as_object()));
    const struct {
        const char *name, *path, *value;
    } faults[] = {
        {"unknown action", "/Configuration/Registration/Ruleset", R"("{\"Actions\": [\"Juggle\"]}")"},
        {"invalid rules", "/Configuration/Registration/Ruleset", R"("{")"},
        {"unknown condition", "/Configuration/Registration/Ruleset",
         R"("{\"Requirements\": [{\"requirementType\": \"MoonPhaseRequirement\", \"checkType\": \"Equals\"}]}")"},
        {"unknown text", "/Configuration/Presentation/FullNameKey", R"("event_of_tomorrow")"},
        {"unknown picture", "/Configuration/Presentation/SplashPrefab", R"("../../secret")"},
        {"unknown reward", "/Configuration/RewardStructure/Tiers", R"([{"ThresholdType": 0, "Rewards":
                       {"Grants": [{"grantType": "ResourceGrant", "grantSubjectId": "e_tomorrow", "grantAmount": 1}]}}])"},
        {"invalid scope", "/Configuration/Scope", R"("Solo")"}};
    for (const auto& [name, path, value] : faults) {
        json::value broken = raw;
        broken.at_pointer(path) = json::parse(value);
        EXPECT_FALSE(EventInstance::Parse(broken.as_object())) << name;
    }
}

/// The leaderboards must list the player and other players of the same service.
TEST_F(EventsTest, LeaderboardsListFriendsAndAllPlayers) {
    StartAt(12);
    RunUntilIdle();
    backend::ServiceClient anna(host.Address());
    anna.SignIn();
    const json::object score{{"LeaderboardName", "gems_earned_real"}, {"LeaderboardScore", 70}};
    ASSERT_EQ(anna.Ask("Social/RecordLeaderboard", {{"Scores", json::array{score}}}).at("ErrorCode"), 0);
    const auto gemRanking = Leaderboards::QueryTop("gems", 9);
    RunUntilIdle();
    EXPECT_EQ(gemRanking.Result()->at(0).Score, game::GetGems(*GameState::Player, GameTime::Now()))
        << "the player is also listed";
    WrapErrors(LeaderboardDialog::Display("gems_earned_real"));
    RunUntilIdle();
    EXPECT_NE(platform::DumpScene().find(R"(TextLabel text="70")"), std::string::npos);
    Tap("LeaderboardDialog/tab_elo");
    Tap("LeaderboardDialog/friends");
    EXPECT_TRUE(driver.IsShown("LeaderboardDialog/invite"));
    PressBack();
}

/// The map shows other players at the stage after the highest one that they have completed. Anna has completed the
/// stages 4 and 7, so she is at stage 8.
TEST_F(EventsTest, TheMapShowsPlayersNearAStage) {
    StartAt(12);
    backend::ServiceClient anna(host.Address());
    anna.SignIn();
    for (const char* stage : {"4", "7"})
        anna.Ask("Social/RecordLeaderboard",
                 {{"Scores", json::array{json::object{{"LeaderboardName", "recent_stage"},
                                                      {"LeaderboardScore", 0},
                                                      {"LeaderboardParams", {{"STAGE_NAME", stage}}}}}}});
    GameLeaderboardManager& boards = *ServiceLocator::GameLeaderboard;
    const auto own = boards.RecordStageCompleted(5);
    RunUntilIdle();
    EXPECT_TRUE(own.Result());
    const auto map = boards.FetchWorldMapAroundStage(6), further = boards.FetchWorldMapAroundStage(30);
    RunUntilIdle();
    ASSERT_EQ(map.Result().size(), 1u);
    ASSERT_TRUE(map.Result().contains(8));
    EXPECT_EQ(map.Result().at(8).at(0).PlayerId, anna.id);
    EXPECT_TRUE(further.Result().empty());
}

} // namespace client
