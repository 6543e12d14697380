#include "backend/ServiceClient.h"
#include "backend/Standings.h"
#include "content/TestTemplates.h"
#include "game/boot/LocalIdentity.h"
#include "game/GameTest.h"
#include "modes/events/EventDialog.h"
#include "modes/events/EventPrizes.h"
#include "modes/events/GameEventManager.h"
#include "modes/leagues/SeasonPrizes.h"
#include "platform/core/Dates.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/achievements/GoalStates.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "social/teams/HelpRewards.h"
#include "state/ISimulationManager.h"
#include "state/TrustedGains.h"
#include "ui/places/HomeEntries.h"

namespace client {

constexpr backend::Id secondsPerDay = 24 * 60 * 60;

/// Runs the game with a service that has two events: one with a ranking, and one with goals for each player.
class EarnedPointsTest : protected TestService, public GameTest {
protected:
    EarnedPointsTest() : TestService(ServiceSettings()) { Start(); }
    static backend::Settings ServiceSettings() {
        backend::Settings settings = SettingsWithCommunity();
        settings.signingSalt = ""; // accepts unsigned requests, which the simulated other players send
        const auto tier = [](int threshold, int coins) {
            return fmt::format(R"({{"ThresholdType": 0, "StartThreshold": {0}, "EndThreshold": {0},
                "Rewards": {{"Grants": [{{"grantType": "ResourceGrant", "grantSubjectId": "e_resource_coin",
                "grantAmount": {1}}}]}}}})",
                               threshold, coins);
        };
        const auto event = [](int number, const char* scope, const std::string& tiers) {
            return json::parse(fmt::format(R"({{
                "Number": {}, "FirstStart": 1704096000, "RepeatSeconds": 604800, "LengthSeconds": 604800,
                "TemplateName": "week",
                "Configuration": {{
                    "Registration": {{"Ruleset": "{{}}"}},
                    "Scope": {{"{}": {{}}}},
                    "Scoring": {{"PrimaryScoreName": "points"}},
                    "Presentation": {{}},
                    "RewardStructure": {{"Tiers": [{}]}}}}}})",
                                           number, scope, tiers));
        };
        settings.community["Events"] = json::array{event(3, "Global", tier(0, 50)),
                                                   event(4, "Solo", fmt::format("{},{}", tier(3, 1), tier(10, 2)))};
        return settings;
    }
    static EventInstance Event(EventType type = EventType::Global) {
        const auto events = ServiceLocator::Social->Events->GetCurrentActiveEvents();
        return *std::ranges::find(events, type, &EventInstance::Type);
    }
    static void Earn(int points, EventType type = EventType::Global) {
        ServiceLocator::Events->ForceRegisterAndScore(Event(type), points);
    }
    void StepFrames(int frames = 60) {
        for (; frames > 0; --frames) engine->Step();
    }
    int PointsAtService() {
        const auto board = ServiceLocator::Social->Events->GetLeaderboardForEvent(Event());
        RunUntilIdle();
        return board.Result() && board.Result()->Me ? board.Result()->Me->Score : -1;
    }
    /// Returns the number of coins that `claim` grants.
    template <class Claim> int CoinsFrom(Claim claim) {
        const int before = CoinsHeld();
        claim();
        RunUntilIdle();
        return CoinsHeld() - before;
    }
};

TEST_F(EarnedPointsTest, UnsentPointsAreSentAfterARestart) {
    Earn(5);
    RunUntilIdle();
    host.Fail("Social/Event/IncrementScore", 100);
    Earn(7);
    StepFrames();
    EXPECT_EQ(ServiceLocator::Social->Events->GetScore(Event()), 12)
        << "points count before the service has confirmed them";
    EXPECT_TRUE(exists(PendingRequestsFile(GameState::GameAccountId)))
        << "pending requests are stored for each account";
    Start();
    host.Fail("Social/Event/IncrementScore", 0);
    RunUntilIdle();
    EXPECT_EQ(PointsAtService(), 12);
    EXPECT_EQ(ServiceLocator::Social->Events->GetScore(Event()), 12);
}

/// The network loses requests, and the game restarts three times.
TEST_F(EarnedPointsTest, PointsCountOnceDespiteNetworkFaults) {
    int earned = 0;
    host.InjectFaults(7, 30);
    for (int day = 0; day < 7; ++day) {
        for (int points : {3, 4, 5}) {
            Earn(points);
            earned += points;
            StepFrames(20);
        }
        if (day % 2) Start();
    }
    host.InjectFaults(0, 0);
    EXPECT_EQ(PointsAtService(), earned);
    EXPECT_EQ(ServiceLocator::Social->Events->GetScore(Event()), earned);
}

/// The game is killed after the service has responded to the claim, but before the prize is saved.
TEST_F(EarnedPointsTest, ARepeatedClaimGrantsThePrizeOnce) {
    Earn(5);
    RunUntilIdle();
    EXPECT_TRUE(FindUnclaimedEvents().empty()) << "the event is still running";
    ReportSettledEvents(); // runs at each start of the game; must not settle an event that is still running
    RunUntilIdle();
    host.SetClockOffset(604'800);
    Start();
    ASSERT_EQ(FindUnclaimedEvents().size(), 1u);
    const EventInstance event = FindUnclaimedEvents().front();
    EXPECT_EQ(ServiceLocator::Social->Events->GetEventState(event.UniqueId)->HighestThresholdClaimed, 0)
        << "the event remains unclaimed at the service until the prize is paid";
    const auto claim = ServiceLocator::Social->Events->ClaimPlace(event);
    RunUntilIdle();
    EXPECT_TRUE(claim.Result());
    Start(); // restarts the game before the prize is granted
    const int coins = CoinsHeld();
    for (int taps = 0; taps < 2; ++taps) WrapErrors(ClaimEventPrize(event));
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), coins + 50);
    EXPECT_TRUE(FindUnclaimedEvents().empty());
    const game::LivePlayer other(PackedTemplates());
    EXPECT_EQ(game::FindMissingGains(other, GameState::Player->record).size(), 1u)
        << "the prize is transferred if the player continues another save";
}

TEST_F(EarnedPointsTest, ServiceErrorsDiscardNoPoints) {
    Earn(5);
    RunUntilIdle();
    const auto run = [this](const char* sql) {
        host.Do([sql](backend::Service& service) { service.GetContext().data.Run(sql); });
    };
    run("ALTER TABLE score RENAME TO away");
    Earn(7);
    StepFrames();
    run("ALTER TABLE away RENAME TO score");
    EXPECT_EQ(PointsAtService(), 12);
}

TEST_F(EarnedPointsTest, PointsEarnedOfflineCountAfterTheEventEnds) {
    const EventInstance event = Event();
    host.Fail("Social/Event/EventRegister", 100);
    Earn(7);
    StepFrames();
    constexpr backend::Id firstStart = 1704096000, week = 7 * secondsPerDay;
    // Advances to a day after the event's end.
    host.SetClockOffset(week - (backend::ServiceContext::DeviceNow() - firstStart) % week + secondsPerDay);
    host.Fail("Social/Event/EventRegister", 0);
    Start();
    EXPECT_EQ(ServiceLocator::Social->Events->GetScore(event), 7);
}

TEST_F(EarnedPointsTest, AnOpenGameNoticesChangesOfFutureEvents) {
    UnlockByTurns(100);
    ASSERT_TRUE(ServiceLocator::SimulationManager->ForceSave());
    for (const bool isMoved : {true, false}) { // true: the event is postponed; false: it is removed
        SCOPED_TRACE(isMoved);
        const backend::Id now = backend::ServiceContext::DeviceNow();
        const auto scheduleEvent = [&](std::optional<backend::Id> start) {
            host.ChangeSettings([&](backend::Settings& files) {
                json::array events = ServiceSettings().community["Events"].as_array();
                json::object other = events.at(0).as_object();
                other["Number"] = 9;
                other["FirstStart"] = start.value_or(0);
                if (start) events.push_back(std::move(other));
                files.community["Events"] = std::move(events);
            });
        };
        scheduleEvent(now + 3600);
        host.SetClockOffset(0);
        Start();
        const auto countRunning = [] { return ServiceLocator::Social->Events->GetCurrentActiveEvents().size(); };
        const auto countStarts = [&](backend::Id start) {
            return std::ranges::count(ServiceLocator::Social->Events->Catalog(), platform::FromUnixTime(start),
                                      &EventInstance::StartsOn);
        };
        EXPECT_EQ(countRunning(), 2u);
        EXPECT_EQ(countStarts(now + 3600), 1);
        scheduleEvent(isMoved ? std::optional(now + 7200) : std::nullopt);
        for (int minutes = 0; minutes < 70; ++minutes) engine->Step(std::chrono::minutes(1));
        RunUntilIdle();
        EXPECT_EQ(countRunning(), 2u);
        EXPECT_EQ(countStarts(now + 7200), isMoved);
    }
}

/// The service has counted the points, but its response is lost. Then the game stays closed for more than a month.
TEST_F(EarnedPointsTest, PointsWithALostResponseCountOnceAfterAMonth) {
    Earn(5);
    RunUntilIdle();
    const EventInstance event = Event();
    host.LoseAnswers("Social/Event/IncrementScore", 100);
    Earn(7);
    StepFrames();
    host.Do([](backend::Service& service) { // makes the service delete its old request ids, as it does after a day
        service.GetContext().data.Run("UPDATE done SET at = at - ?", 40 * secondsPerDay);
        service.RunMaintenance();
    });
    host.SetClockOffset(40 * secondsPerDay);
    Start();
    EXPECT_EQ(CoinsFrom([&] { WrapErrors(ClaimEventPrize(event)); }), 0)
        << "no prize until the service has confirmed the last points";
    host.LoseAnswers("Social/Event/IncrementScore", 0);
    Start();
    EXPECT_EQ(ServiceLocator::Social->Events->GetScore(event), 12);
    EXPECT_EQ(CoinsFrom([&] { WrapErrors(ClaimEventPrize(event)); }), 50);
}

TEST_F(EarnedPointsTest, APrizeWithALostResponseIsGrantedAfterAMonth) {
    Earn(5);
    RunUntilIdle();
    host.SetClockOffset(7 * secondsPerDay);
    Start();
    host.Fail("Social/Event/ClaimRewards", 1, 200, // a response in a format that this version does not understand
              R"({"Successful": true, "ErrorCode": 0, "FullConfiguration": {}, "PrizeTier": {}})");
    EXPECT_EQ(CoinsFrom([] { WrapErrors(ClaimEventPrize(FindUnclaimedEvents().at(0))); }), 0);
    host.LoseAnswers("Social/Event/ClaimRewards", 100);
    EXPECT_EQ(CoinsFrom([] { WrapErrors(ClaimEventPrize(FindUnclaimedEvents().at(0))); }), 0);
    host.LoseAnswers("Social/Event/ClaimRewards", 0);
    host.SetClockOffset(47 * secondsPerDay);
    Start();
    ASSERT_EQ(FindUnclaimedEvents().size(), 1u);
    EXPECT_EQ(CoinsFrom([] { WrapErrors(ClaimEventPrize(FindUnclaimedEvents().at(0))); }), 50);
    for (int start = 0; start < 2; ++start) Start();
    EXPECT_FALSE(std::ranges::any_of(ServiceLocator::Social->Events->Catalog(), [](const EventInstance& event) {
        return event.EndsOn < GameTime::Now() - platform::Seconds(2 * secondsPerDay);
    })) << "the service is told that nothing is left to claim";
}

TEST_F(EarnedPointsTest, ReachedGoalsPayOnceAndInOrder) {
    const auto claim = [] {
        for (int taps = 0; taps < 2; ++taps) WrapErrors(ClaimEventGoals(Event(EventType::Solo)));
    };
    EXPECT_EQ(CoinsFrom(claim), 0);
    Earn(4, EventType::Solo);
    EXPECT_EQ(CoinsFrom(claim), 1);
    host.Fail("Social/Event/IncrementScore", 100);
    Earn(9, EventType::Solo);
    EXPECT_EQ(CoinsFrom(claim), 2) << "goals pay before the service has confirmed the points";
    EXPECT_TRUE(GoalsOf(Event(EventType::Solo)).AreAllClaimed());
    EXPECT_TRUE(FindEventsWithUnclaimedGoals().empty());
    const game::LivePlayer other(PackedTemplates());
    EXPECT_EQ(game::FindMissingGains(other, GameState::Player->record).size(), 2u)
        << "both prizes are transferred to another save";
    WrapErrors(OpenEvent(Event(EventType::Solo)));
    RunUntilIdle();
    EXPECT_EQ(Read("EventDialog/Quantity"), "x2") << "the prize of the last goal, though it was already claimed";
    PressBack();
    for (const int goal : {1, 2})
        EXPECT_EQ(CoinsFrom([goal] {
                      WrapErrors(Enqueue(game::CreateLogEventRewardClaimedCommand(
                          Event(EventType::Solo).UniqueId, Event(EventType::Solo).PrizeTiers[0].Rewards, "", goal)));
                  }),
                  0)
            << "a goal that another device has claimed pays nothing";
}

TEST_F(EarnedPointsTest, ReachedGoalsCanBeClaimedAfterTheEnd) {
    Earn(12, EventType::Solo);
    RunUntilIdle();
    host.SetClockOffset(20 * secondsPerDay);
    for (int start = 0; start < 2; ++start) Start();
    UnlockByTurns(100);
    CloseOpenDialogs();
    EXPECT_EQ(CoinsFrom([this] {
                  WrapErrors(HomeEntries::Get().Prompts().at(HomePrompt::SoloEventReward)(HomeArrival::Return));
                  RunUntilIdle();
                  PressBack();
              }),
              3);
    EXPECT_TRUE(FindUnclaimedEvents().empty()) << "this event has no ranking prizes";
}

TEST_F(EarnedPointsTest, TwoDevicesEarnTogether) {
    Earn(5);
    RunUntilIdle();
    host.Do([&](backend::Service& service) {
        backend::Standings(service.GetContext().data, fmt::format("event {} points", Event().UniqueId))
            .Add(GameState::Player->record.id(), 8, service.GetContext().Now());
    });
    Earn(2);
    EXPECT_EQ(PointsAtService(), 15);
    const auto ranking = LoadEventLeaderboard(Event(), 3);
    RunUntilIdle();
    EXPECT_EQ(dynamic_cast<const EventLeaderboardCellData&>(*ranking.Result().at(0)).Prize.at(0).grant_amount(), 50);
    host.Fail("Social/Event/RefreshEventLeaderboard", 9);
    engine->Step(std::chrono::minutes(2));
    EXPECT_EQ(PointsAtService(), 15) << "the last known score";
    EXPECT_EQ(ServiceLocator::Social->Events->GetCurrentActiveEvents().size(), 2u);
    EXPECT_EQ(ServiceLocator::Social->Events->GetScore(Event()), 15);
}

TEST_F(EarnedPointsTest, ASeasonOfTheLeagueCountsAndPaysLikeAnEvent) {
    const auto earn = [](int points) {
        ServiceLocator::Social->RequestQueue->Add({"League", "IncrementScore", {}, points});
    };
    host.Fail("Social/League/IncrementScore", 100);
    for (int points : {900, 700}) earn(points); // together, these are more points than one request may contain
    StepFrames();
    host.Fail("Social/League/IncrementScore", 0);
    Start();
    EXPECT_EQ(ServiceLocator::Social->Me().LeaguePoints, 1600);

    host.SetClockOffset(7 * secondsPerDay);
    earn(1); // the first points in the new season make the service calculate the results of the previous one
    RunUntilIdle();
    Start();
    const auto seasons = FindUnclaimedSeasons();
    ASSERT_EQ(seasons.size(), 1u);
    EXPECT_EQ(CoinsFrom([&] {
                  for (int taps = 0; taps < 2; ++taps) WrapErrors(ClaimSeason(seasons[0]));
              }),
              30);
    EXPECT_TRUE(FindUnclaimedSeasons().empty());

    UnlockByTurns(100); // unlocks achievements
    for (int session = 0; session < 2; ++session) {
        ServiceLocator::Achievements = std::make_shared<AchievementsManager>();
        ServiceLocator::Achievements->Init();
        WrapErrors(ServiceLocator::Achievements->OnSessionStart(false));
        RunUntilIdle();
        const auto* counted = game::FindGoalState(*GameState::Player, game::KnownETs::LeaguePointsAchievement);
        ASSERT_TRUE(counted);
        EXPECT_EQ(counted->score(), ServiceLocator::Social->Me().LeaguePoints) << "in session " << session;
    }
}

/// The player helps a team member, but the response is lost, and the game stays closed for a month. The player must
/// still get two rewards, each exactly once: one for giving help, and one for the help that other members gave.
TEST_F(EarnedPointsTest, TeamHelpIsRewardedOnceDespiteALateResponse) {
    backend::ServiceClient anna(host.Address());
    anna.SignIn();
    const auto team = anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}});
    const auto ask = [&](const char* action, json::object members) {
        const auto answer = ServiceLocator::Social->PostCommand("Team", std::move(members), "TeamAction", action);
        RunUntilIdle();
        return answer.Result().Members;
    };
    ask("Join", {{"TeamId", team.at("NewTeam").at("TeamId")}});
    const auto idOf = [](const json::object& answer) {
        return std::string(answer.at("NewRequest").at("UniqueId").as_string());
    };
    const std::string requestId = idOf(anna.Ask("Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}})),
                      ownRequestId = idOf(ask("CreateRequest", {{"RequestType", "CoinRequest"}}));
    for (int helper = 0; helper < 3; ++helper) { // enough helpers to complete the player's own request
        backend::ServiceClient other(host.Address());
        if (helper) other.SignIn();
        backend::ServiceClient& helperClient = helper ? other : anna;
        if (helper) helperClient.Ask("Social/Team/Join", {{"TeamId", team.at("NewTeam").at("TeamId")}});
        helperClient.Ask("Social/Team/ClickRequest", {{"RequestId", ownRequestId}});
    }

    const int coinsBefore = CoinsHeld();
    host.LoseAnswers("Social/Team/ClickRequest", 100);
    WrapErrors(SendHelp(requestId, anna.id));
    StepFrames();
    EXPECT_EQ(CoinsHeld(), coinsBefore);
    host.LoseAnswers("Social/Team/ClickRequest", 0);
    host.SetClockOffset(31 * secondsPerDay);
    Start();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 1) << "the reward is paid at the start of the game";
    const auto again = SendHelp(requestId, anna.id);
    const auto claimed = ClaimHelpReward(ownRequestId, anna.id);
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 4);
    ASSERT_TRUE(claimed.Result());
    EXPECT_EQ(claimed.Result()->at(0).grant_amount(), 3);
}

} // namespace client
