#include "game/GameTest.h"
#include "modes/events/EventPrizes.h"
#include "modes/events/GameEventManager.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"

namespace client {

/// The game at a service that runs an event in which points are collected.
class EarnedPointsTest : protected TestService, public GameTest {
protected:
    EarnedPointsTest() : TestService(Rules()) { Start(); }
    static backend::Settings Rules() {
        backend::Settings settings = SettingsOfGame();
        settings.community["Events"] = json::parse(R"([{
            "Number": 3, "FirstStart": 1704096000, "RepeatSeconds": 604800, "LengthSeconds": 604800,
            "TemplateName": "stakes_week",
            "Configuration": {
                "Registration": {"Ruleset": "{}"},
                "Scope": {"Global": {}},
                "Scoring": {"PrimaryScoreName": "points"},
                "RewardStructure": {"Tiers": [{
                    "ThresholdType": 0, "StartThreshold": 0, "EndThreshold": 0,
                    "Rewards": {"Grants": [
                        {"grantType": "ResourceGrant", "grantSubjectId": "e_resource_coin", "grantAmount": 50}]}}]}}}])");
        return settings;
    }
    static EventInstance Event() { return ServiceLocator::Social->Events->GetCurrentActiveEvents().at(0); }
    static void Earn(int points) { ServiceLocator::Events->ForceRegisterAndScore(Event(), points); }
    int PointsAtService() {
        const auto board = ServiceLocator::Social->Events->GetLeaderboardForEvent(Event());
        ComeToRest();
        return board.Result() && board.Result()->Me ? board.Result()->Me->Score : -1;
    }
};

TEST_F(EarnedPointsTest, NoneIsLostWhenTheGameEndsBeforeTheServiceHasHeardOfThem) {
    Earn(5);
    ComeToRest();
    host.Fail("Social/Event/IncrementScore", 100);
    Earn(7);
    for (int frames = 0; frames < 60; ++frames) engine->Step();
    EXPECT_EQ(ServiceLocator::Social->Events->GetScore(Event()), 12) << "they count at once";
    Start();
    host.Fail("Social/Event/IncrementScore", 0);
    ComeToRest();
    EXPECT_EQ(PointsAtService(), 12);
    EXPECT_EQ(ServiceLocator::Social->Events->GetScore(Event()), 12);
}

/// Over a bad network, in a game that is closed now and then.
TEST_F(EarnedPointsTest, AWeekCountsOnceWhateverGetsLost) {
    int earned = 0;
    host.Suffer(7, 30);
    for (int day = 0; day < 7; ++day) {
        for (int points : {3, 4, 5}) {
            Earn(points);
            earned += points;
            for (int frames = 0; frames < 20; ++frames) engine->Step();
        }
        if (day % 2) Start();
    }
    host.Suffer(0, 0);
    EXPECT_EQ(PointsAtService(), earned);
    EXPECT_EQ(ServiceLocator::Social->Events->GetScore(Event()), earned);
}

/// The game is killed between the service's yes and the disk.
TEST_F(EarnedPointsTest, APrizeComesOnceHoweverOftenItIsFetched) {
    Earn(5);
    ComeToRest();
    host.SetClockOffset(604'800);
    Start();
    ASSERT_EQ(FindUnclaimedEvents().size(), 1u);
    const EventInstance event = FindUnclaimedEvents().front();
    const auto asked = ServiceLocator::Social->Events->ClaimPlace(event);
    ComeToRest();
    EXPECT_TRUE(asked.Result());
    Start(); // before the player had anything
    const int coins = CoinsHeld();
    for (int taps = 0; taps < 2; ++taps) WrapErrors(ClaimEventPrize(event));
    ComeToRest();
    EXPECT_EQ(CoinsHeld(), coins + 50);
    EXPECT_TRUE(FindUnclaimedEvents().empty());
}

TEST_F(EarnedPointsTest, TroubleInsideTheServiceIsNoRefusal) {
    Earn(5);
    ComeToRest();
    const auto run = [this](const char* sql) {
        host.Do([sql](backend::Service& service) { service.GetWorld().data.Run(sql); });
    };
    run("ALTER TABLE score RENAME TO away");
    Earn(7);
    for (int frames = 0; frames < 60; ++frames) engine->Step();
    run("ALTER TABLE away RENAME TO score");
    EXPECT_EQ(PointsAtService(), 12);
}

TEST_F(EarnedPointsTest, WhoJoinedWithoutANetworkIsHeardAfterTheEnd) {
    const EventInstance event = Event();
    host.Fail("Social/Event/EventRegister", 100);
    Earn(7);
    for (int frames = 0; frames < 60; ++frames) engine->Step();
    host.SetClockOffset(8 * 24 * 60 * 60);
    host.Fail("Social/Event/EventRegister", 0);
    Start();
    EXPECT_EQ(ServiceLocator::Social->Events->GetScore(event), 7);
}

} // namespace client
