#include "app/GameConstants.h"
#include "game/GameTest.h"
#include "match/rules/TurnProgress.h"
#include "platform/core/Dates.h"
#include "platform/core/TestTimeZone.h"
#include "platform/widgets/RecyclingList.h"
#include "progression/achievements/Goals.h"
#include "progression/seasons/SeasonalAchievementsManager.h"
#include "progression/seasons/SeasonViews.h"
#include "services/TestService.h"
#include "social/ranking/SampleRanking.h"
#include "state/ISimulationManager.h"
#include "state/Rewards.h"
#include "state/TestHook.h"
#include "ui/places/HomeEntries.h"
#include "ui/TextsThatDoNotFit.h"

namespace client {

using namespace std::chrono_literals;
using std::chrono::days;

/// Tests the bundled seasons. The tests change the start dates of the seasons.
class SeasonsTest : public RunningGameTest {
protected:
    SeasonsTest() { UnlockByTurns(50); }

    static game::EntityTemplate& Record(const char* name) {
        return const_cast<game::EntityTemplate&>(
            *GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name));
    }
    static void SetStartDate(const char* name, platform::Time start) {
        auto& date = *Record(name).mutable_components()->mutable_seasonal_achievement()->mutable_start_date();
        const std::chrono::year_month_day day(std::chrono::floor<days>(
            std::chrono::sys_seconds(std::chrono::seconds(std::int64_t(platform::ToUnixTime(start))))));
        date.set_type(game::DateType_Utc);
        date.set_month(int(unsigned(day.month())));
        date.set_day(int(unsigned(day.day())));
        date.set_hour(0);
    }
    /// Lets this season start at `start`, and all others four months later.
    static void ScheduleOnly(const char* name, platform::Time start) {
        for (const char* other : {"e_season_winter", "e_season_spring", "e_season_summer", "e_season_autumn"})
            SetStartDate(other, start + days(120));
        SetStartDate(name, start);
    }
    static SeasonalAchievementsManager& Manager() { return *ServiceLocator::SeasonalAchievements; }
    void StartSeason() {
        Manager().CheckAndStartSeasonalAchievement();
        RunUntilIdle();
    }
    void CollectItems(int items) {
        WrapErrors(ScoreGoals(game::SubmitTurn, {{game::SeasonalTilePlaced, items}}));
        RunUntilIdle();
    }
    static game::GoalTrack Track() {
        return game::TrackOf(*GameState::Player, Record("e_season_spring"), GameTime::Now());
    }
    /// Sets the game's clock to `time` while the game keeps running.
    void AdvanceTo(platform::Time time) {
        ServiceLocator::Time->SetTimeOffset(ServiceLocator::Time->TimeOffset() + (time - GameTime::Now()));
        engine->Step();
    }

    // Allows the test to change the clock, which release builds forbid.
    const game::TestHook<bool> developerBuild{GameConstants::IsReleaseBuild, false};
};

TEST_F(SeasonsTest, ASeasonRepeatsEachYearAfterExtraTimeWasBought) {
    const platform::Time start = GameTime::Now();
    ScheduleOnly("e_season_spring", start);
    StartSeason();
    ASSERT_TRUE(Manager().IsUnlocked());
    CollectItems(12);
    EXPECT_EQ(Track().ReachedTiers, 1);

    AdvanceTo(start + days(15));
    EXPECT_FALSE(Manager().IsUnlocked());
    EXPECT_TRUE(Manager().FindUnclaimedSeason()) << "a tier reached in time can still be claimed";
    EXPECT_TRUE(Manager().ShouldShowExtendDialog());
    GiveCoins(20 - CoinsHeld());
    WrapErrors(HomeEntries::Get().Prompts().at(HomePrompt::Season)(HomeArrival::Start));
    RunUntilIdle();
    EXPECT_EQ(Read("SeasonalAchievementDialog/extraTime"), "24 more hours");
    EXPECT_EQ(Read("SeasonalAchievementDialog/coinCost"), "20");
    EXPECT_EQ(Read("SeasonalAchievementDialog/Quantity[2]"), "x20") << "the reward of the second milestone";
    EXPECT_EQ(driver.Find("SeasonalAchievementDialog/markState[0]")->Get<StateSwitch>()->State(), "waiting");
    TapWithoutCoins("SeasonalAchievementDialog/pay");
    Tap("SeasonalAchievementDialog/pay");
    EXPECT_EQ(CoinsHeld(), 0);
    EXPECT_TRUE(Manager().IsUnlocked()) << "the purchase extends the season by a day";
    AdvanceTo(start + days(16) + 1h);
    EXPECT_FALSE(Manager().IsUnlocked());
    EXPECT_TRUE(Manager().ShouldShowEndedDialog()) << "a season can be extended only once";

    WrapErrors(ClaimReachedTiers({Record("e_season_spring").entity_template_id()}));
    RunUntilIdle();
    AdvanceTo(start + days(366));
    StartSeason();
    EXPECT_TRUE(Manager().IsUnlocked());
    EXPECT_EQ(Track().Points, 0);
    EXPECT_FALSE(Manager().ShouldShowExtendDialog());
    CollectItems(3);
    AdvanceTo(start + days(380));
    EXPECT_TRUE(Manager().ShouldShowExtendDialog()) << "the extension is offered again in the next year";
}

TEST_F(SeasonsTest, ASeasonContinuesAfterAWrongClock) {
    const platform::Time start = GameTime::Now();
    ScheduleOnly("e_season_spring", start);
    StartSeason();
    CollectItems(12);
    const auto claim = [this] {
        const int coinsBefore = CoinsHeld();
        WrapErrors(ClaimReachedTiers({Record("e_season_spring").entity_template_id()}));
        RunUntilIdle();
        return CoinsHeld() - coinsBefore;
    };
    EXPECT_GT(claim(), 0);
    AdvanceTo(start + days(121));
    StartSeason();
    ASSERT_TRUE(Manager().IsUnlocked());
    EXPECT_NE(Manager().GetActiveSeasonalAchievement()->Etid(), Record("e_season_spring").entity_template_id());
    AdvanceTo(start + days(1));
    StartSeason();
    ASSERT_TRUE(Manager().IsUnlocked());
    EXPECT_EQ(Track().Points, 12);
    EXPECT_EQ(claim(), 0) << "the reward was claimed before";
}

TEST_F(SeasonsTest, TheTextsFitIntoTheRow) {
    platform::Devices::Get().store.preferences.SetString("Locale", "ru"); // Russian has the longest words
    Start();
    UnlockByTurns(50);
    for (const char* name : {"e_season_winter", "e_season_spring", "e_season_summer", "e_season_autumn"}) {
        SCOPED_TRACE(name);
        GameState::Player->record.clear_seasonal_achievement_state();
        ScheduleOnly(name, GameTime::Now());
        StartSeason();
        platform::Node& row = *ServiceLocator::UI->AddRawToDialogCanvas("UI/Seasons/SeasonRow");
        row.SetSize({569, 128}); // the size of the row when the row "Invite a friend" stands beside it
        for (const bool isReached : {false, true}) {
            if (isReached) CollectItems(12);
            row.Get<SeasonalAchievementLobbyItem>()->Setup();
            RunUntilIdle();
            EXPECT_EQ(row.Find("Claim")->IsActiveInTree(), isReached);
            EXPECT_EQ(TextsThatDoNotFit(row), "");
        }
        Tap("SeasonalAchievementLobbyItem/Claim");
        EXPECT_EQ(game::TrackOf(*GameState::Player, Record(name), GameTime::Now()).ClaimedTiers, 1);
        row.Get<SeasonalAchievementLobbyItem>()->Setup();
        EXPECT_EQ(Read("SeasonalAchievementLobbyItem/Quantity"), "x20") << "the reward of the next milestone";
        DestroyNow(row);
    }
}

TEST_F(SeasonsTest, NoExtraTimeIsOfferedForACompleteSeason) {
    const platform::Time start = GameTime::Now();
    ScheduleOnly("e_season_spring", start);
    SetStartDate("e_season_summer", start + days(14));
    StartSeason();
    CollectItems(1000);
    AdvanceTo(start + days(15));
    Manager().CheckAndStartSeasonalAchievement();
    EXPECT_TRUE(Manager().FindUnclaimedSeason()) << "the next season starts only after the reward is claimed";
    EXPECT_FALSE(Manager().ShouldShowExtendDialog());
}

TEST_F(SeasonsTest, TheEndIsShownWhenExtraTimeIsNoLongerSold) {
    const platform::Time start = GameTime::Now();
    ScheduleOnly("e_season_spring", start);
    StartSeason();
    AdvanceTo(start + days(13));
    EXPECT_FALSE(Manager().ShouldShowEndedDialog());
    CollectItems(3);
    AdvanceTo(start + days(15));
    EXPECT_TRUE(Manager().ShouldShowExtendDialog());
    EXPECT_FALSE(Manager().ShouldShowEndedDialog()) << "the extension dialog already says that the season has ended";
    WrapErrors(HomeEntries::Get().Prompts().at(HomePrompt::Season)(HomeArrival::Start));
    RunUntilIdle();
    GiveCoins(20);
    AdvanceTo(start + days(20));
    Tap("SeasonalAchievementDialog/pay");
    EXPECT_TRUE(Enqueue(game::CreateDummyCommand()).Result().successful()) << "the game still accepts commands";
    EXPECT_FALSE(Manager().ShouldShowExtendDialog());
    EXPECT_TRUE(Manager().ShouldShowEndedDialog());
}

TEST_F(SeasonsTest, TheNextSeasonWaitsForOpenRewardsAndOffers) {
    const platform::Time start = GameTime::Now();
    ScheduleOnly("e_season_spring", start);
    SetStartDate("e_season_summer", start + days(14));
    StartSeason();
    CollectItems(12);
    AdvanceTo(start + days(15));
    const auto activeSeason = [] {
        const auto season = Manager().GetActiveSeasonalAchievement();
        return season ? season->Record : nullptr;
    };
    for (int i = 0; i < 2; ++i) StartSeason();
    EXPECT_EQ(activeSeason(), nullptr) << "no season restarts while a reward or an extension is available";
    const auto showHomePrompt = [this](HomePrompt prompt = HomePrompt::Season) {
        WrapErrors(HomeEntries::Get().Prompts().at(prompt)(HomeArrival::Start));
        RunUntilIdle();
    };
    showHomePrompt(HomePrompt::SeasonReward);
    CloseOpenDialogs();
    EXPECT_EQ(Track().ClaimedTiers, 1);
    const int coins = CoinsHeld();
    showHomePrompt();
    Tap("SeasonalAchievementDialog/giveUp");
    Tap("SeasonalAchievementDialog/ended");
    EXPECT_EQ(CoinsHeld(), coins);
    EXPECT_EQ(activeSeason(), &Record("e_season_summer"));
    showHomePrompt();
    Tap("SeasonalAchievementDialog/play");
    EXPECT_TRUE(driver.IsShown("StartGameBtn"));
}

TEST_F(SeasonsTest, ASeasonKeepsItsYearAfterNewYear) {
    const auto year =
        std::chrono::year_month_day(std::chrono::floor<days>(std::chrono::sys_seconds(
                                        std::chrono::seconds(std::int64_t(platform::ToUnixTime(GameTime::Now()))))))
            .year();
    const platform::Time newYearsEve = platform::StartOf(std::chrono::sys_days(year / 12 / 31));
    ScheduleOnly("e_season_spring", newYearsEve);
    AdvanceTo(newYearsEve + days(5));
    StartSeason();
    EXPECT_TRUE(Manager().IsUnlocked());
    EXPECT_EQ(game::CurrentSeason(*GameState::Player)->Year, int(year));
    CollectItems(3);
    StartSeason();
    EXPECT_EQ(Track().Points, 3) << "a running season is not restarted";
}

TEST_F(SeasonsTest, ARankingBeginsAnewEachYear) {
    auto& record = Record("e_season_hearts");
    const int etid = record.entity_template_id();
    ScheduleOnly("e_season_hearts", GameTime::Now());
    record.mutable_components()->mutable_seasonal_achievement()->set_duration_seconds(24 * 60 * 60);
    const EventInstance event = StartSampleEvent("season_hearts", 30, 5);
    constexpr int removedSeason = 1; // id of a season that the content no longer contains
    for (const int last : {etid, removedSeason}) {
        SCOPED_TRACE(last);
        auto& seasons = *GameState::Player->record.mutable_seasonal_achievement_state();
        seasons.mutable_active_state()->set_etid(last);
        seasons.mutable_active_state()->set_start_date_year(2020);
        (*seasons.mutable_leaderboards())[etid].set_event_instance_id(event.UniqueId + 1);
        (*seasons.mutable_leaderboards())[etid].set_is_rewarded(true);
        StartSeason();
        EXPECT_TRUE(Manager().IsUnlocked());
        EXPECT_FALSE(seasons.leaderboards().at(etid).is_rewarded())
            << "the reward claimed last year does not count for this year";
        EXPECT_EQ(seasons.leaderboards().at(etid).event_instance_id(), event.UniqueId);
    }
}

/// Seasons begin at 8:00 in the player's time zone. Covers summer and winter time, a season during which summer time
/// ends, and a time zone 14 hours ahead of UTC.
TEST_F(SeasonsTest, BeginsByThePlayersOwnClock) {
    const auto at = [](int year, unsigned month, unsigned day, int hour) {
        return platform::StartOf(std::chrono::sys_days(std::chrono::year(year) / month / day)) +
               std::chrono::hours(hour);
    };
    const struct {
        const char *zone, *season;
        platform::Time start; // 8:00 in the local time zone, given in UTC
    } cases[] = {{"Europe/Berlin", "e_season_winter", at(2027, 12, 15, 7)},
                 {"Europe/Berlin", "e_season_spring", at(2027, 4, 1, 6)},
                 {"Europe/Berlin", "e_season_autumn", at(2027, 10, 18, 6)}, // summer time ends during this season
                 {"America/New_York", "e_season_summer", at(2027, 7, 10, 12)},
                 {"Pacific/Kiritimati", "e_season_winter", at(2027, 12, 14, 18)}};
    for (const auto& c : cases) {
        SCOPED_TRACE(fmt::format("{} {}", c.zone, c.season));
        const platform::TestTimeZone timeZone(c.zone);
        const auto run = game::SeasonRunOf(*GameState::Player, Record(c.season).entity_template_id(), 2027);
        ASSERT_TRUE(run);
        EXPECT_EQ(run->Start, c.start);
        EXPECT_EQ(run->End - run->Start, days(14));
        const auto around = game::SeasonRunsAround(*GameState::Player, c.start);
        EXPECT_EQ(std::ranges::count_if(around, [&](const auto& other) { return other.IsOn(c.start); }), 1);
    }
}

TEST_F(SeasonsTest, ThePodiumShowsTheFirstPlacesAndTheRowsThoseBehind) {
    const EventInstance event = StartSampleEvent("season_hearts", 30, 369);
    WrapErrors(SeasonalLeaderboardDialog::Display(Record("e_season_hearts"), event));
    RunUntilIdle();
    std::multiset<std::string> places;
    for (const platform::Text* text : driver.Find("SeasonalLeaderboardDialog")->GetAllBelow<platform::Text>())
        if (text->node->Name() == "Rank" && text->node->IsActiveInTree()) places.insert(text->GetText());
    for (const char* place : {"1", "2", "3", "5"}) EXPECT_EQ(places.count(place), 1) << place;
    EXPECT_EQ(places.count("4"), 2) << "the player's own row is repeated below the list";

    const auto rows = LoadEventLeaderboard(event, 20);
    RunUntilIdle();
    for (const EventRewardTier& tier : event.PrizeTiers)
        for (const int place : {tier.StartThreshold, tier.EndThreshold}) {
            const auto& prize = dynamic_cast<const EventLeaderboardCellData&>(*rows.Result().at(place)).Prize;
            ASSERT_EQ(prize.size(), 1u) << place;
            EXPECT_EQ(prize[0].grant_amount(), tier.Rewards.at(0).grant_amount()) << place;
        }
}

/// Tests the season of hearts, which has a ranking. The test's service ranks the players.
class HeartsTest : protected TestService, public GameTest {
protected:
    HeartsTest() : TestService(SettingsWithCommunity()) {}
    void StartOn(std::chrono::year_month_day day) {
        const auto noon = backend::Id(platform::ToUnixTime(platform::StartOf(std::chrono::sys_days(day)) + 12h));
        host.SetClockOffset(0);
        host.Do([&](backend::Service& service) {
            auto& context = service.GetContext();
            context.clockOffset = noon - context.Now();
        });
        Start();
    }
    /// Starts the game on this day, for a player who has unlocked seasons. Then begins the season that is due.
    void StartSeasonOn(std::chrono::year_month_day day) {
        StartOn(day);
        UnlockByTurns(60);
        ServiceLocator::SeasonalAchievements->CheckAndStartSeasonalAchievement();
        RunUntilIdle();
    }
    static const game::SeasonalLeaderboardState& Ranking() {
        return GameState::Player->record.seasonal_achievement_state().leaderboards().begin()->second;
    }
};

TEST_F(HeartsTest, ThePrizeOfARankingWaitsUntilThePlayerIsAtHome) {
    using namespace std::chrono;
    StartSeasonOn(2027y / 2 / 9);
    const auto season = ServiceLocator::SeasonalAchievements->GetActiveSeasonalAchievement();
    ASSERT_TRUE(season && season->HasRanking());
    MatchHooks::TurnTaken(TurnSummary{.SeasonalTiles = 50'000});
    RunUntilIdle();
    const auto bar = TurnProgressBars::Of(TurnProgressBars::SeasonalAchievement, TurnSummary{.SeasonalTiles = 50'000});
    ASSERT_TRUE(bar);
    EXPECT_EQ(bar->Now, 50'000);
    EXPECT_TRUE(bar->Text.contains(" +50,000")) << bar->Text << ": lacks the tiles of this turn";
    EXPECT_FALSE(Ranking().is_rewarded());

    ServiceLocator::SimulationManager->ForceSave();
    RunUntilIdle();

    // The player returns after the season. At first the service does not answer.
    host.Fail("Social/Event/ClaimRewards", 100);
    StartOn(2027y / 3 / 9);
    CloseOpenDialogs();
    EXPECT_FALSE(Ranking().is_rewarded());
    host.Fail("Social/Event/ClaimRewards", 0);
    const int coinsBefore = CoinsHeld();
    StartOn(2027y / 3 / 10);
    CloseOpenDialogs();
    EXPECT_TRUE(Ranking().is_rewarded());
    EXPECT_GE(CoinsHeld(), coinsBefore + 50);
    const int coinsAfterPrize = CoinsHeld(),
              etid = GameState::Player->record.seasonal_achievement_state().active_state().etid();
    const auto secondClaim = Enqueue(game::CreateSeasonalLeaderboardCommand(
        game::SeasonalLeaderboardCommandType_Rewarded, etid, {Reward(game::ResourceGrant, game::KnownETs::Coins, 9)}));
    RunUntilIdle();
    EXPECT_TRUE(secondClaim.Result().successful());
    EXPECT_EQ(CoinsHeld(), coinsAfterPrize);
}

/// The player has a place in the ranking, but wins no prize. When the player returns, another reward is due as well.
/// The home screen must show both the place and the reward.
TEST_F(HeartsTest, APlaceWithoutPrizeIsShown) {
    using namespace std::chrono;
    StartSeasonOn(2027y / 2 / 9);
    MatchHooks::TurnTaken(TurnSummary{.SeasonalTiles = 1});
    game::GrantList gift;
    *gift.Add() = Reward(game::ResourceGrant, game::KnownETs::Coins, 1);
    WrapErrors(Enqueue(game::CreateAddPendingRewardCommand(gift, "varav_xpromo", 0)));
    RunUntilIdle();
    // The player has already started the next season.
    GameState::Player->record.mutable_seasonal_achievement_state()->mutable_active_state()->set_etid(
        GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive("e_season_spring")->entity_template_id());
    ServiceLocator::SimulationManager->ForceSave();
    RunUntilIdle();

    StartOn(2027y / 3 / 9);
    bool isShown = false;
    for (int i = 0; i < 9 && ServiceLocator::UI->IsDialogOpen(); ++i) {
        isShown |= ServiceLocator::UI->IsDialogOpen<SeasonalLeaderboardDialog>();
        PressBack();
    }
    EXPECT_TRUE(isShown);
    EXPECT_TRUE(Ranking().is_rewarded());
}

TEST_F(HeartsTest, TheRankingShowsTheEndOfCollecting) {
    using namespace std::chrono;
    StartSeasonOn(2027y / 2 / 14);
    const auto season = ServiceLocator::SeasonalAchievements->GetActiveSeasonalAchievement();
    const auto event = ServiceLocator::SeasonalAchievements->FindEvent(season.value());
    CloseOpenDialogs();
    WrapErrors(SeasonalLeaderboardDialog::Display(*season->Record, event.value()));
    RunUntilIdle();
    EXPECT_TRUE(Read("SeasonalLeaderboardDialog/timeLeft").starts_with("11h"))
        << "the countdown ends at local midnight, though the event lasts longer";
}

} // namespace client
