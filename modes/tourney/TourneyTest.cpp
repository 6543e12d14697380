#include "backend/Standings.h"
#include "content/KnownETs.h"
#include "economy/daily_bonus/DailyBonus.h"
#include "economy/daily_bonus/DailyTurns.h"
#include "game/GameTest.h"
#include "match/rules/MatchHooks.h"
#include "modes/events/EventPrizes.h"
#include "modes/events/GameEventManager.h"
#include "modes/tourney/TourneyScreens.h"
#include "modes/tourney/WeekendPointsTourneyManager.h"
#include "platform/core/Dates.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"
#include "ui/BaseScene.h"
#include "ui/places/HomeEntries.h"

namespace client {

class TourneyTest : protected TestService, public GameTest {
protected:
    static constexpr backend::Id hour = 60 * 60;

    TourneyTest() : TestService(SettingsWithCommunity()) {}
    /// Starts the game `hours` after Friday, 16:00, when the tourney begins.
    void StartAt(double hours) {
        constexpr backend::Id friday = 1'767'571'200 + 60 * 7 * 24 * hour + 112 * hour;
        host.SetClockOffset(0);
        host.Do([&](backend::Service& service) {
            auto& context = service.GetContext();
            context.clockOffset = friday + backend::Id(hours * hour) - context.Now();
        });
        Start();
        UnlockByTurns(60);
        HomeEntries::Get().changed();
        RunUntilIdle();
    }
    static WeekendPointsTourneyManager& Tourney() { return *ServiceLocator::WeekendPointsTourney; }
    static int Points() { return ServiceLocator::Social->Events->GetScore(*Tourney().FindRegisteredEvent()); }
};

TEST_F(TourneyTest, EarlyRegistrationJoinsOnlyOneTourney) {
    StartAt(-30);
    EXPECT_FALSE(Tourney().RegisterForEvent()) << "registration opens one day before the start";
    StartAt(-20);
    host.Fail("Social/Event/EventRegister", 100);
    const auto first = Tourney().RegisterForEvent(), second = Tourney().RegisterForEvent();
    ASSERT_TRUE(first && second);
    EXPECT_EQ(first->UniqueId, second->UniqueId)
        << "both calls return the same tourney before the service has responded";
    EXPECT_FALSE(Tourney().TryScore(14)) << "no points count before the start";
    EXPECT_TRUE(HomeEntries::Get().FindVisible(HomeCard::WeekendTourney));
}

TEST_F(TourneyTest, AChangedLeagueOffersNoSecondTourney) {
    StartAt(5);
    const auto countTourneys = [] {
        return std::ranges::count(ServiceLocator::Events->GetActiveEvents(), EventType::League, &EventInstance::Type);
    };
    ASSERT_TRUE(Tourney().TryScore(14));
    for (const int turnsOfDay : {1, 15, 60}) {
        GameState::Player->record.clear_recent_days_turns_played();
        GameState::Player->record.add_recent_days_turns_played(turnsOfDay);
        EXPECT_EQ(countTourneys(), 1) << turnsOfDay;
    }
    RunUntilIdle();
    StartAt(5 + 7 * 24);
    EXPECT_TRUE(Tourney().TryScore(20));
    EXPECT_EQ(Points(), 20) << "points count for the new tourney, though the last one is still shown";
}

TEST_F(TourneyTest, APostponedTourneyIsReplacedByAnother) {
    StartAt(-20);
    const auto joined = Tourney().RegisterForEvent();
    ASSERT_TRUE(joined);
    RunUntilIdle();
    host.ChangeSettings([&](backend::Settings& files) {
        for (json::value& event : files.community.at("Events").as_array())
            if (backend::TextOf(event.as_object(), "TemplateName") == joined->TemplateName)
                event.at("FirstStart") = backend::Id(platform::ToUnixTime(joined->StartsOn)) + 28 * backend::day;
    });
    StartAt(5);
    GameState::Player->record.clear_recent_days_turns_played();
    // With 60 turns a day, the player belongs to a higher league than at the registration.
    GameState::Player->record.add_recent_days_turns_played(60);
    EXPECT_TRUE(Tourney().TryScore(14));
    EXPECT_EQ(Tourney().GetTourneyLeagueId(*Tourney().FindRegisteredEvent()), "champion");
}

TEST_F(TourneyTest, TheBoosterDoublesPointsAndTheWinnerGetsAPrize) {
    StartAt(5);
    auto& boosterEnds = (*GameState::Player->record.mutable_client_timers())[TourneyBoosterTimer];
    boosterEnds = std::int64_t(platform::ToUnixTime(GameTime::Now()));
    EXPECT_TRUE(Tourney().TryScore(40'000)); // must not be doubled, since the booster has just ended
    CloseOpenDialogs();
    TapCard("UI/Carousel/WeekendPointsTourneyCarouselItem", "card/ranking");
    EXPECT_EQ(Read("WeekendPointsTourneyStartDialog/Quantity[0]"), "x50") << "the prize of the first place";
    CloseOpenDialogs(); // closes the announcement, which opens the first time
    EXPECT_EQ(Read("WeekendPointsTourneyView/Quantity[0]"), "x50") << "the prize of the player's current place";
    WrapErrors(Tourney().ShowStartIfNew());
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("WeekendPointsTourneyStartDialog"));
    Tap("WeekendPointsTourneyView/booster");
    EXPECT_GT(Tourney().BoosterEndTime(), GameTime::Now() + std::chrono::minutes(29));
    EXPECT_TRUE(Tourney().TryScore(50'000));
    RunUntilIdle();
    EXPECT_EQ(Points(), 140'000);
    engine->Step(std::chrono::minutes(31));
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("WeekendPointsTourneyView/booster")) << "the booster is offered again";
    StartAt(60 - 20. / 3600);
    static int firstPlaces;
    firstPlaces = 0;
    const game::TestHook achievements(
        game::FeatureHooks::ScoreAchievements,
        [](game::AchievementScoreActionType action, std::vector<game::ActionProperty>) -> platform::Task<game::Scored> {
            firstPlaces += action == game::FirstPlacePointsTourney;
            co_return game::Scored();
        });
    const auto event = Tourney().FindRegisteredEvent();
    ASSERT_TRUE(event);
    CloseOpenDialogs();
    const int before = CoinsHeld();
    // Moves the service's clock past the end of the tourney.
    host.Do([](backend::Service& service) { service.GetContext().clockOffset += 40; });
    driver.Wait(platform::Seconds(25));
    // Closes other dialogs that open first.
    for (int i = 0; i < 5 && !driver.IsShown("WeekendPointsTourneyOverDialog"); ++i) PressBack();
    EXPECT_EQ(Read("WeekendPointsTourneyOverDialog/myRankLabel"), "#1");
    EXPECT_EQ(CoinsHeld(), before + 50) << "the prize is paid before the dialog is closed";
    Tap("WeekendPointsTourneyOverDialog/claim");
    for (const bool isServiceThere : {true, false}) {
        if (!isServiceThere) host.Stop();
        WrapErrors(Tourney().Open(*event)); // players can also open the result later, from the events page
        RunUntilIdle();
        EXPECT_EQ(Read("WeekendPointsTourneyOverDialog/myRankLabel"), "#1");
        Tap("WeekendPointsTourneyOverDialog/continue");
    }
    EXPECT_EQ(CoinsHeld(), before + 50);
    EXPECT_EQ(firstPlaces, 1);
}

TEST_F(TourneyTest, NoResultIsShownWithoutAScore) {
    StartAt(60 - 20. / 3600);
    ASSERT_TRUE(Tourney().RegisterForEvent());
    RunUntilIdle();
    CloseOpenDialogs();
    // Moves the service's clock ahead, so that the service already has the result when the tourney ends by the game's
    // clock.
    host.Do([](backend::Service& service) { service.GetContext().clockOffset += 40; });
    driver.Wait(platform::Seconds(25));
    for (int i = 0; i < 5; ++i, PressBack()) EXPECT_FALSE(driver.IsShown("WeekendPointsTourneyOverDialog"));
    EXPECT_TRUE(FindUnclaimedEvents().empty()) << "the tourney is settled";
}

TEST_F(TourneyTest, TheLeaguePageShowsTheTourneyScore) {
    StartAt(5);
    (*GameState::Player->record.mutable_flags())["LeaguesTutorialAutoPrompt"] = 1;
    WrapErrors(Enqueue(game::CreateUpdateDailyBonusStateCommand(game::KnownETs::DailyBonusTurns)));
    MatchHooks::TurnTaken(TurnSummary{.Points = 14});
    MatchHooks::TurnTaken(TurnSummary{.Points = 5, .IsCounted = false});
    MatchHooks::TurnTaken(TurnSummary{.Match = {.IsPractice = true}, .Points = 14});
    EXPECT_EQ(game::CountDailyTurns(GameState::Player->record), 2)
        << "practice turns count for the day, but not for the tourney";
    CloseOpenDialogs();
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureLeagues, "test");
    RunUntilIdle();
    Tap("LeagueView/tourney");
    EXPECT_EQ(Read("LeagueEventDetailsDialog/scoreText"), "14");
    Tap("LeagueEventDetailsDialog/ranking");
    EXPECT_TRUE(driver.IsShown("LeaderboardDialog/endsIn"));
}

} // namespace client
