// Tests leagues with a running service. The tests advance the clock by weeks.
#include "app/util/Lists.h"
#include "app/util/Trial.h"
#include "game/GameTest.h"
#include "match/rules/LeagueHooks.h"
#include "modes/leagues/GameLeagueManager.h"
#include "modes/leagues/LeagueBooster.h"
#include "modes/leagues/LeagueHudButton.h"
#include "modes/leagues/LeagueRewardsDialog.h"
#include "modes/solo/SoloModeManager.h"
#include "progression/achievements/GoalStates.h"
#include "services/social/matches/Match.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

namespace client {

namespace {

constexpr backend::Id week = 604'800;

backend::Settings LeagueRules() {
    backend::Settings settings = SettingsWithCommunity();
    settings.community["Events"] = json::array();
    settings.community["LiveOps"] = json::array();
    return settings;
}

LeagueManager& Service() { return GameLeagueManager::Service(); }

} // namespace

class SeasonTest : protected TestService, public GameTest {
protected:
    SeasonTest() : TestService(LeagueRules()) {
        Start();
        UnlockByTurns(40);
        game::SetCounter(*GameState::Player, "MatchesStarted", 20);
        (*GameState::Player->record.mutable_experiment_overrides())["feature_daily_login_calendar"] = 0;
        (*GameState::Player->record.mutable_flags())["LeaguesTutorialAutoPrompt"] = 1;
        ServiceLocator::SimulationManager->ForceSave();
    }
    void LoadStandings() {
        WrapErrors(Service().Refresh());
        RunUntilIdle();
    }
    /// Closes dialogs until the rewards of an ended season appear. If there are none, opens the league's screen.
    void GoToLeague() {
        for (int i = 0; i < 9 && ServiceLocator::UI->IsDialogOpen() && !driver.IsShown("LeagueRewardsDialog"); ++i)
            PressBack();
        HomeEntries::Get().changed();
        if (!driver.IsShown("LeagueRewardsDialog")) ShowLeague("test");
        RunUntilIdle();
    }
    void LetWeeksPass(int weeks) {
        ServiceLocator::SimulationManager->ForceSave();
        host.SetClockOffset(clockOffset += weeks * week);
        Start();
        GoToLeague();
    }
    void TapThroughSeasonEnd() {
        for (int i = 0; i < 9 && driver.IsShown("LeagueRewardsDialog"); ++i)
            Tap(driver.IsShown("LeagueRewardsDialog/open") ? "LeagueRewardsDialog/open"
                                                           : "LeagueRewardsDialog/continue");
    }
    backend::Id clockOffset = 0;
};

TEST_F(SeasonTest, PointsCountAtOnceAndAWeekLaterThePlayerMovesUpWithAChest) {
    host.Fail("Social/League/IncrementScore", 100);
    for (const int letters : {4, 1}) game::FeatureHooks::LogLeagueAction("PlayValidLetter", letters);
    game::FeatureHooks::LogLeagueAction("WinHardMatch", 1);
    EXPECT_EQ(Service().Points(), 25);
    EXPECT_GT(Service().SeasonEnd(), GameTime::Now());
    host.Fail("Social/League/IncrementScore", 0);
    WrapErrors(Enqueue(
        game::CreateRewardGrantsCommand({Reward(game::LeagueScoreGrant, 0, 2000)}, game::GrantContextType::Event)));
    LoadStandings();
    EXPECT_EQ(Service().Points(), 2025);
    EXPECT_EQ(ServiceLocator::Leagues->Position(), 1);
    EXPECT_EQ(Service().Standings()->Members.size(), 30u);

    const int coins = CoinsHeld();
    LetWeeksPass(1);
    ASSERT_TRUE(driver.IsShown("LeagueRewardsDialog")) << "the result is shown on the home screen";
    EXPECT_EQ(CoinsHeld(), coins + 30) << "the prize is paid before the player taps anything";
    TapThroughSeasonEnd();
    EXPECT_TRUE(driver.IsShown("LeagueView"));
    EXPECT_EQ(Service().CurrentTier()->Id, "Beginner2");
    EXPECT_EQ(Service().Points(), 0);
    ServiceLocator::Leagues->AddPoints(7);
    RunUntilIdle();
    const int counted = game::FindGoalState(*GameState::Player, KnownETs::LeaguePointsAchievement)->score();
    EXPECT_EQ(counted, 2032);
    LetWeeksPass(0);
    EXPECT_EQ(game::FindGoalState(*GameState::Player, KnownETs::LeaguePointsAchievement)->score(), counted)
        << "a restart counts no points twice";
    EXPECT_FALSE(driver.IsShown("LeagueRewardsDialog"));
    EXPECT_EQ(CoinsHeld(), coins + 30);
}

TEST_F(SeasonTest, TheOpenPageShowsTheSeasonResult) {
    ServiceLocator::Leagues->AddPoints(2000);
    LoadStandings();
    GoToLeague();
    EXPECT_EQ(Read("LeagueView/MessageLabel"), "You're in first place!");
    Tap("LeagueView/divisions");
    EXPECT_TRUE(platform::DumpScene().contains("The best 10 move up each Monday."));
    PressBack();
    const platform::Seconds untilSeasonEnd(Service().SeasonEnd() - GameTime::Now());
    host.SetClockOffset(backend::Id(untilSeasonEnd.count()) + 3600); // the game's clock has advanced more than this one
    platform::MainLoop::Get().AdvanceSuspended(untilSeasonEnd);
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("LeagueRewardsDialog"));
    TapThroughSeasonEnd();
    EXPECT_TRUE(driver.IsShown("LeagueView/ScorePointsMessage")) << "the new season starts without points";
    Tap("LeagueView/ways");
    Tap("LeagueActionsDialog/go[0]");
    EXPECT_TRUE(driver.IsShown("HowToPlayDialog")) << "the button leads to a match, which opens with its rules";
}

TEST_F(SeasonTest, ASeasonWithoutAPrizeIsShownOnceToo) {
    ServiceLocator::Leagues->AddPoints(1);
    RunUntilIdle();
    const int coins = CoinsHeld();
    LetWeeksPass(9); // the player was away for a long time
    ASSERT_TRUE(driver.IsShown("LeagueRewardsDialog"));
    PressBack();
    LetWeeksPass(0);
    EXPECT_FALSE(driver.IsShown("LeagueRewardsDialog"));
    EXPECT_EQ(CoinsHeld(), coins);
}

TEST_F(SeasonTest, NothingIsAboveTheHighestLeague) {
    host.Do([](backend::Service& service) { service.GetContext().data.Run("UPDATE player SET league = 'Champion'"); });
    LoadStandings();
    ASSERT_EQ(ServiceLocator::Social->Me().CurrentLeague, "Champion");
    for (int bot = 0; bot < 5; ++bot) EXPECT_NE(ServiceLocator::Leagues->GetBotLeague(bot), "");
    WrapErrors(LeagueRewardsDialog::Display({.NewLeague = "Champion"}, false));
    RunUntilIdle();
    Tap("LeagueRewardsDialog/continue");
    EXPECT_EQ(Read("LeagueRewardsDialog/TierItems[0]/NameLabel"), "Champion");
}

TEST_F(SeasonTest, LockedLeaguesEarnNoPoints) {
    (*GameState::Player->record.mutable_flags())["LeaguesTutorialAutoPrompt"] = 0;
    GameState::Player->record.clear_counters();
    GameState::Player->record.clear_flags();
    EXPECT_FALSE(GameLeagueManager::IsOpen());
    game::FeatureHooks::LogLeagueAction("WinHardMatch", 1);
    EXPECT_EQ(Service().Points(), 0);
    EXPECT_EQ(game::FeatureHooks::GetLeaguePointsForAction("WinHardMatch", 1), 0);
}

TEST_F(SeasonTest, AllReportedActionsEarnPoints) {
    const auto pointsFor = [](const std::string& action) {
        return ServiceLocator::Leagues->GetLeaguePointsForAction(action, 1, false);
    };
    std::vector<std::string> actions{"PlayValidLetter", "CompleteLeagueTutorial"};
    for (const char* difficulty : {"Easy", "Medium", "Hard"}) {
        Match match{.Difficulty = difficulty};
        actions.push_back(match.GetLeagueActionKey());
        for (const int stakes : {12, 60, 120, 600}) {
            match.StakesAmount = stakes;
            actions.push_back(match.GetLeagueActionKey());
        }
        match.StakesAmount = 0;
        match.IsPractice = true;
        EXPECT_EQ(pointsFor(match.GetLeagueActionKey()), 0) << "practice matches pay no league points";
        for (const char* format : {"Fast", "Duel"}) actions.push_back(fmt::format("Win{}Match{}", difficulty, format));
        for (const int stars : {1, 2, 3}) actions.push_back(SoloModeManager::GetLeagueScoringAction(difficulty, stars));
    }
    for (const auto& action : actions) EXPECT_GT(pointsFor(action), 0) << action;
}

TEST_F(SeasonTest, TheShownBonusMatchesThePointsSent) {
    const auto campaign = [](int id, const std::string& effects) {
        return fmt::format(R"({{"Number": {}, "FirstStart": 1704096000, "RepeatSeconds": 604800,
            "LengthSeconds": 604800, "TemplateName": "bonus", "Configuration": {{"Effects": [{}]}}}})",
                           id, effects);
    };
    const auto bonus = [](const char* factor, const char* actions) {
        return fmt::format(R"({{"EffectType": "LeaguePointsModifier",
            "LeaguePointModifier": {{"Multiplier": {}, "Actions": {}}}}})",
                           factor, actions);
    };
    const auto bonusForPlayersWith = [&](int coins, const char* factor) {
        std::string effect = bonus(factor, R"(["*"])");
        effect.insert(1, fmt::format(R"("Requirements": {{"Visible": [{{"requirementType": "ResourceRequirement",
            "checkType": "GreaterThanOrEqualTo", "checkSubject": "e_resource_coin", "checkAmount": {}}}]}}, )",
                                     coins));
        return effect;
    };
    const std::string campaigns =
        "[" + campaign(1, bonus("9", R"(["*"])") + "," + bonus("1", R"(["*"])")) + "," +
        campaign(4, bonusForPlayersWith(99'999, "9")) + "," + // invalid, but the others must still work
        campaign(3, bonus("1.5", R"(["PlayValidLetter"])")) + "," + campaign(2, bonusForPlayersWith(0, "2")) + "]";
    host.ChangeSettings([&](backend::Settings& files) { files.community["LiveOps"] = json::parse(campaigns); });
    Start();
    // The exact values 12.5 and 17.5 are rounded to even numbers.
    const struct {
        const char* action;
        int count, points;
    } cases[] = {{"PlayValidLetter", 5, 12}, {"PlayValidLetter", 7, 18}, {"WinHardMatch", 1, 40}};
    int totalPoints = 0;
    for (const auto& c : cases) {
        EXPECT_EQ(game::FeatureHooks::GetLeaguePointsForAction(c.action, c.count), c.points) << c.action;
        game::FeatureHooks::LogLeagueAction(c.action, c.count);
        EXPECT_EQ(Service().Points(), totalPoints += c.points) << c.action;
    }
    platform::MainLoop::Get().AdvanceSuspended(platform::Seconds(9. * week));
    engine->Step();
    EXPECT_EQ(game::FeatureHooks::GetLeaguePointsForAction("WinHardMatch", 1), 20) << "the bonus event is over";
}

TEST_F(SeasonTest, TheTutorialAwardsItsPointsOnce) {
    (*GameState::Player->record.mutable_flags())["LeaguesTutorialAutoPrompt"] = 0;
    GoToLeague();
    ASSERT_TRUE(driver.IsShown("LeagueTutorialDialog"));
    EXPECT_FALSE(driver.IsShown("LeagueTutorialDialog/ContinueButton"));
    for (int i = 0; i < 2; ++i) Tap("LeagueTutorialDialog/ForwardButton");
    for (int i = 0; i < 2; ++i) Tap("LeagueTutorialDialog/BackButton");
    for (int i = 0; i < 2; ++i) Tap("LeagueTutorialDialog/ForwardButton");
    driver.Tap("LeagueTutorialDialog/ContinueButton");
    driver.Wait(platform::Seconds(.5));
    EXPECT_TRUE(driver.IsShown("FlyUpText")) << "the points appear once the dialog no longer covers them";
    RunUntilIdle();
    EXPECT_EQ(Service().Points(), 20);
    EXPECT_FALSE(driver.IsShown("LeagueView/ScorePointsMessage"))
        << "the message disappears once the player has points";
    CloseOpenDialogs();
    EXPECT_TRUE(game::CheckFlag(*GameState::Player, "LeaguesTutorialAutoPrompt"))
        << "the tutorial opens automatically only once";
    Tap("LeagueView/help");
    Tap("LeagueTutorialDialog/CloseButton");
    Tap("LeaderboardContents/ScoreLabel");
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen()) << "a tap anywhere on the row opens the profile of its player";
}

TEST_F(SeasonTest, ABoosterCostsTheShownPriceAndRaisesAllPoints) {
    const game::TestHook videos(game::FeatureHooks::IsRewardedVideoAvailable, [] { return false; });
    GiveCoins(15 - CoinsHeld());
    GoToLeague();
    EXPECT_EQ(Read("LeagueView/CoinCostLabel"), "5");
    EXPECT_EQ(Read("LeagueView/PercentLabel"), "50%");
    Tap("LeagueView/buy");
    EXPECT_EQ(CoinsHeld(), 10);
    game::FeatureHooks::LogLeagueAction("WinHardMatch", 1);
    EXPECT_EQ(Service().Points(), 30);
    EXPECT_EQ(Read("LeagueBoosterDialog/CoinCostLabel"), "10");
    Tap("LeagueBoosterDialog/buy"); // buys the next booster
    EXPECT_EQ(CoinsHeld(), 0);
    game::FeatureHooks::LogLeagueAction("WinHardMatch", 1);
    EXPECT_EQ(Service().Points(), 70);
    for (const auto& [minutes, points] : {std::pair(59, 40), {60, 20}})
        EXPECT_EQ(
            game::BoostLeaguePoints(GameState::Player->record, 20, GameTime::Now() + std::chrono::minutes(minutes)),
            points)
            << "the booster lasts an hour";
    WrapErrors(Enqueue(game::CreateRewardGrantsCommand(
        {Reward(game::LeagueBoosterGrant, 0, 1, 7200), Reward(game::LeagueScoreGrant, 0, 10)},
        game::GrantContextType::Event)));
    EXPECT_EQ(Service().Points(), 90) << "the booster also applies to prizes";
    EXPECT_EQ(game::BoostLeaguePoints(GameState::Player->record, 20, GameTime::Now() + std::chrono::minutes(119)), 40)
        << "a weaker booster received as a gift extends the active one";
    const auto offered = LeagueHooks::OfferBooster("game_over");
    PressBack();
    EXPECT_TRUE(offered.Result()) << "the booster also applies to the match just won";
    LeagueHooks::AddPoints(20);
    EXPECT_EQ(Service().Points(), 110);
}

TEST_F(SeasonTest, ABoosterForAVideoCostsNoCoins) {
    const int coins = CoinsHeld();
    CloseOpenDialogs();
    HomeEntries::Get().changed();
    TapCard("UI/Leagues/LeagueHudButton", "card/button");
    Tap("LeagueView/watch");
    EXPECT_EQ(CoinsHeld(), coins);
    game::FeatureHooks::LogLeagueAction("WinHardMatch", 1);
    EXPECT_EQ(Service().Points(), 30);
    CloseOpenDialogs();
    Tap("LeagueView/GetMoreButtons");
    EXPECT_TRUE(driver.IsShown("LeagueBoosterDialog/buy")) << "the next booster is offered";
    CloseOpenDialogs();
    Tap("LeagueView/play");
    EXPECT_TRUE(GameState::Gameboard.lock());
}

TEST_F(SeasonTest, PointsEarnedOfflineCountOnceTheServiceIsBack) {
    ServiceLocator::Leagues->AddPoints(40);
    RunUntilIdle();
    EXPECT_TRUE(exists(platform::Devices::Get().store.Folder() / "LeagueRules.json"))
        << "other versions of the game also read this file";
    const auto port = static_cast<unsigned short>(std::stoi(host.Address().substr(host.Address().find(':') + 1)));
    host.Stop();
    for (int i = 0; i < 2; ++i) {
        Start();
        EXPECT_FALSE(GameLeagueManager::IsOpen()) << "leagues are closed while the standings are unknown";
        EXPECT_EQ(game::FeatureHooks::GetLeaguePointsForAction("WinHardMatch", 1), 20);
        game::FeatureHooks::LogLeagueAction("WinHardMatch", 1);
        LeagueHooks::AddPoints(5);
    }
    CloseOpenDialogs();
    ShowLeague("test");
    RunUntilIdle();
    host.Start(port);
    Tap("LeagueView/retry");
    EXPECT_TRUE(GameLeagueManager::IsOpen());
    EXPECT_EQ(Service().Points(), 90);
}

TEST_F(SeasonTest, InvalidResponsesChangeNothing) {
    ServiceLocator::Leagues->AddPoints(40);
    LoadStandings();
    for (const char* nonsense : {"", "[]", R"({"Successful": true})", R"({"Player": null, "Leaderboard": 5})"}) {
        host.Fail("Social/League/Refresh", 1, 200, nonsense);
        const auto answer = Service().Refresh();
        RunUntilIdle();
        EXPECT_TRUE(Service().Standings());
        EXPECT_EQ(Service().Points(), 40);
        EXPECT_FALSE(Service().IsOutdated()) << "an unreadable response is not requested again immediately";
    }
}

TEST_F(SeasonTest, ALateResponseTakesNoPointsAway) {
    ServiceLocator::Leagues->AddPoints(40);
    LoadStandings();
    host.SlowDown(0, std::chrono::milliseconds(500));
    WrapErrors(Service().Refresh());
    for (int i = 0; i < 10; ++i) engine->Step(); // sends the request
    host.Recover();
    ServiceLocator::Leagues->AddPoints(5);
    RunUntilIdle();
    EXPECT_EQ(Service().Points(), 45);
    EXPECT_FALSE(Service().IsOutdated()) << "the standings are not requested again";
}

// --- Simulates half a year with three players, and calculates their results independently

namespace {

/// A simulated player: the device with the player's files, and the results that the test expects.
struct Account {
    TempFolder device;
    int earned = 0; // points earned in the current season
    int coins = 0;
    std::string league = "Beginner1";
};

class HalfAYear : TestService, public GameTest {
public:
    explicit HalfAYear(int seed) : TestService(LeagueRules()), random(seed) {
        for (Account& account : accounts) {
            Play(account);
            UnlockByTurns(40);
            (*GameState::Player->record.mutable_flags())["LeaguesTutorialAutoPrompt"] = 1;
            (*GameState::Player->record.mutable_experiment_overrides())["feature_daily_login_calendar"] = 0;
            game::SetCounter(*GameState::Player, "MatchesStarted", 20);
            account.coins = CoinsHeld();
            ServiceLocator::SimulationManager->ForceSave();
        }
    }
    void TestBody() override {}

    void PlaySeason() {
        host.InjectFaults(++season, 25);
        for (int visit = 0; visit < 6; ++visit) {
            Account& account = accounts[size_t(random.Next(3))];
            Play(account);
            for (int points = random.Next(4); points > 0; --points) {
                const int earned = 1 + random.Next(300);
                ServiceLocator::Leagues->AddPoints(earned);
                account.earned += earned;
                for (int frames = random.Next(30); frames > 0; --frames) engine->Step();
            }
        }
        host.InjectFaults(0, 0);
        for (Account& account : accounts) {
            Play(account); // starts the player's game, which sends all pending requests
            EXPECT_EQ(Service().Points(), account.earned);
        }
        host.SetClockOffset(season * week);
        host.InjectFaults(season, 25);
        for (Account& account : accounts) CheckSeasonEnd(account);
    }
    int prizes = 0, moves = 0;

private:
    /// Kills the running game, then starts the game on the device of this account.
    void Play(Account& account) {
        engine.reset();
        platform::Devices::Use({account.device.Path()});
        Start();
    }
    void CheckSeasonEnd(Account& account) {
        // Kills the game several times after the season's end. The prize must still be given exactly once.
        for (int visits = 0; visits < 3; ++visits) Play(account);
        host.InjectFaults(0, 0);
        Play(account);
        const int ended = Service().CurrentSeason() - 1;
        const auto& claimedSeasons = GameState::Player->record.league_rewards();
        for (int i = 0; i < 9 && ServiceLocator::UI->IsDialogOpen() && !claimedSeasons.contains(ended); ++i)
            PressBack(); // closes dialogs that may open before the season's result
        if (!claimedSeasons.contains(ended)) ShowLeague("test");
        RunUntilIdle();
        host.InjectFaults(season, 25);
        const auto& rewards = Service().Rewards();
        const auto reward = std::ranges::find(rewards, ended, &LeagueReward::Season);
        ASSERT_EQ(reward != rewards.end(), account.earned > 0);
        if (account.earned > 0) {
            ASSERT_TRUE(claimedSeasons.contains(ended));
            CheckSeasonResult(account, *reward);
        }
        EXPECT_EQ(ServiceLocator::Social->Me().CurrentLeague, account.league);
        EXPECT_EQ(CoinsHeld(), account.coins);
        account.earned = 0;
    }
    /// Checks the place, the new league and the prize against values calculated from the points.
    void CheckSeasonResult(Account& account, const LeagueReward& reward) {
        const auto& members = reward.FinalLeaderboard->Members;
        int place = 0;
        for (const auto& member : members) place += member.Score > account.earned;
        ASSERT_EQ(reward.FinalLeaderboard->Me->Score, account.earned);
        EXPECT_GE(reward.Position, place + 1);
        EXPECT_EQ(members[size_t(reward.Position) - 1].Score, account.earned);
        const auto& rules = *Service().Rules();
        const int tier = rules.IndexOf(account.league), lastTier = int(rules.Tiers.size()) - 1;
        const LeagueTier& playedTier = rules.Tiers[size_t(tier)];
        const int step = reward.Position <= playedTier.PromotionCount                         ? 1
                         : reward.Position > playedTier.PromotionCount + playedTier.StayCount ? -1
                                                                                              : 0;
        account.league = rules.Tiers[size_t(std::clamp(tier + step, 0, lastTier))].Id;
        const int coins = reward.Position == 1 ? 30 : reward.Position <= 3 ? 15 : reward.Position <= 10 ? 5 : 0;
        account.coins += coins;
        prizes += coins > 0;
        moves += step != 0;
    }

    std::array<Account, 3> accounts;
    Random random;
    int season = 0;
};

const Trial seasons("seasons", 2, 26, [](int seed, int rounds) {
    HalfAYear players(seed);
    for (int i = 0; i < rounds && !testing::Test::HasFatalFailure(); ++i) players.PlaySeason();
    return fmt::format("{} seasons of 3 players: {} prizes, {} moves", rounds, players.prizes, players.moves);
});

} // namespace

} // namespace client
