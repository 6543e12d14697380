#include "analytics/AnalyticsManager.h"
#include "app/util/Json.h"
#include "game/GameTest.h"
#include "lobby/home/HomePrompts.h"
#include "match/bots/BotCommands.h"
#include "match/game_over/DuelJourneyEnd.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/practice/PracticeCommands.h"
#include "match/QuibbletsGameboard.h"
#include "match/rules/DuelJourneyHooks.h"
#include "match/rules/Match.h"
#include "modes/duel_journey/DuelJourneyDialogs.h"
#include "modes/duel_journey/DuelJourneyView.h"
#include "platform/core/Dates.h"
#include "platform/widgets/Button.h"
#include "services/social/events/EventManager.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"
#include "ui/BaseScene.h"

namespace client {

using DuelConfiguration = DuelJourneyConfiguration;
using namespace std::chrono_literals;
namespace KnownETs = game::KnownETs;

namespace {

DuelJourneyEvent MakeEvent(int levels, std::int64_t id = 7) {
    DuelJourneyEvent event{.uniqueId = id};
    event.config.levelRules.levels = {
        {100, levels, {{{1, 2}, KnownETs::BotDifficultyEasy}, {{3, 0}, KnownETs::BotDifficultyHard}}}};
    event.config.levelRules.boards = {{{1, 2}, {{100, "Easy"}}}, {{3, 0}, {{100, "Medium"}}}};
    event.config.reviveCosts = {{{1, 1}, 10}, {{2, 0}, 5}};
    event.rewards.emplace_back();
    event.rewards.back().set_grant_type(game::ResourceGrant);
    event.rewards.back().set_grant_subject_id(KnownETs::Coins);
    event.rewards.back().set_grant_amount(15);
    return event;
}

} // namespace

TEST(JourneyLevelsTest, LevelsEndWithTheBossAndAreReproducible) {
    google::protobuf::RepeatedPtrField<std::string> names;
    for (const char* name : {"Ada", "Bo", "Cleo"}) *names.Add() = name;
    JourneyOpponents opponents{&names, {"Cat", "Frog"}};
    opponents.boss.set_name("Captain Owl");
    opponents.boss.set_bot_icon("Owl");
    const auto event = MakeEvent(4);
    auto levels = GenerateJourneyLevels(event, event.config.levelRules, opponents);
    ASSERT_EQ(levels.size(), 4u);
    EXPECT_EQ(levels, GenerateJourneyLevels(event, event.config.levelRules, opponents));
    EXPECT_EQ(levels[1].botDifficultyEtid, KnownETs::BotDifficultyEasy);
    EXPECT_EQ(levels[2].botDifficultyEtid, KnownETs::BotDifficultyHard);
    EXPECT_EQ(levels[2].boardDifficulty, "Medium");
    EXPECT_EQ(levels[3].opponentName, "Captain Owl");
    EXPECT_EQ(levels[3].opponentIcon, "Owl");
    opponents.bossDifficultyEtid = KnownETs::BotDifficultyVeryHard;
    EXPECT_EQ(GenerateJourneyLevels(event, event.config.levelRules, opponents)[3].botDifficultyEtid,
              KnownETs::BotDifficultyVeryHard);
    MakeOpponentsHard(levels, true);
    EXPECT_EQ(levels[2].botDifficultyEtid, KnownETs::BotDifficultyHard);
    EXPECT_EQ(levels[3].botDifficultyEtid, KnownETs::BotDifficultyVeryHard);
    EXPECT_EQ(ReviveCostOf(event.config, 1), 10);
    EXPECT_EQ(ReviveCostOf(event.config, 4), 5);
}

/// Runs the whole game with two duel journeys: the current one has two levels, the next one has three.
class DuelJourneyTest : public RunningGameTest {
protected:
    DuelJourneyTest() {
        UnlockByTurns(200);
        (*GameState::Player->record.mutable_experiment_overrides())["duel_journey_hard_mode"] = 1;
        ScheduleJourneys();
        RunUntilIdle();
    }
    void ScheduleJourneys(platform::TimeSpan length = 24h * 7) {
        auto current = MakeEvent(2), next = MakeEvent(3, 8);
        current.startsOn = journeyStart;
        current.endsOn = next.startsOn = journeyStart + length;
        next.endsOn = next.startsOn + 24h * 7;
        DuelJourneys().SetEvents({current, next});
    }
    static DuelJourneyManager& DuelJourneys() { return *ServiceLocator::DuelJourney; }
    static const game::DuelJourneyLocalState& State() { return GameState::Player->record.duel_journey_local_state(); }
    void OpenMap() {
        HomeEntries::Get().OpenFeature(KnownETs::FeatureDuelJourney, "test");
        RunUntilIdle();
    }
    void CompleteMatch(bool isWon) {
        auto state = GameState::Player->record.practice_matches().at(matchId).save_state();
        for (auto& player : *state.mutable_players())
            player.set_score((player.player_id() == GameState::Player->record.id()) == isWon ? 9 : 3);
        WrapErrors(Enqueue(game::CreateCompletePracticeMatchCommand(std::move(state), matchId, false, "")));
        RunUntilIdle();
    }
    void EndMatch(bool isWon) {
        CompleteMatch(isWon);
        ServiceLocator::Matches->OnOpenMatchRequested(matchId);
        RunUntilIdle();
    }
    void PlayLevel(bool isWon) {
        Tap("DuelJourneyView/playButton");
        ASSERT_FALSE(driver.IsShown("DuelJourneyView")) << "the board replaces the map";
        EndMatch(isWon);
    }
    void BeatBossAtTheLastMinute() {
        ScheduleJourneys(GameTime::Now() - journeyStart + 1min);
        WrapErrors(Enqueue(game::CreateDuelJourneyMatchFinishedCommand(7, true, false)));
        OpenMap();
        Tap("DuelJourneyView/playButton");
        CompleteMatch(true);
        platform::MainLoop::Get().AdvanceSuspended(platform::Seconds(60));
        RunUntilIdle();
    }
    void TapTwice(std::string_view button) {
        const platform::Ref<platform::Button> tapped = driver.Find(button)->GetBelow<platform::Button>();
        tapped->tapped();
        if (tapped) tapped->tapped();
        RunUntilIdle();
    }
    static void RunRewardPrompt() {
        WrapErrors(HomeEntries::Get().Prompts().at(HomePrompt::DuelJourneyIntro)(HomeArrival::Start));
    }
    /// Closes the open dialog and all that follow it.
    void CloseDialogs() {
        for (int i = 0; i < 9 && ServiceLocator::UI->IsDialogOpen(); ++i) PressBack();
    }

    const std::string matchId{game::DuelsJourneyMatchId};
    const platform::Time journeyStart = GameTime::Now() - 24h;
};

TEST_F(DuelJourneyTest, AllLevelsLeadToTheRewardAndToHardMode) {
    static int leagueWins;
    leagueWins = 0;
    const game::TestHook points(game::FeatureHooks::GetLeaguePointsForAction,
                                [](const std::string&, int) { return 5; });
    const game::TestHook league(game::FeatureHooks::LogLeagueAction, [](const std::string& action, int times) {
        leagueWins += action == "WinDuelJourney" ? times : 0;
    });
    const std::string deed = GameState::Player->record.last_deed();
    TapCard("UI/DuelJourney/DuelJourneyLobbyItem", "playJourney");
    ASSERT_TRUE(driver.IsShown("DuelJourneyView"));
    EXPECT_EQ(GameState::Player->record.last_deed(), deed) << "opening the map is not recorded as an action";
    PlayLevel(true);
    EXPECT_EQ(State().progress(), 1);
    EXPECT_TRUE(driver.IsShown("nextLevelButton"));
    EXPECT_TRUE(driver.IsShown("duelJourney/leaveButton"));
    ServiceLocator::Matches->OnOpenMatchRequested(matchId); // opens the finished match again
    RunUntilIdle();
    EXPECT_EQ(State().progress(), 1);
    EXPECT_EQ(leagueWins, 1);
    Tap("nextLevelButton");
    EXPECT_FALSE(driver.IsShown("GameOverOverlay")) << "the next board is shown";
    EXPECT_GT(game::FindBotDifficulty(*GameState::Player, ShownBoard()->Model().Match()), 0)
        << "each level sets the difficulty of the bot";
    EndMatch(true);
    EXPECT_EQ(State().progress(), 2);
    EXPECT_EQ(GameState::Player->record.duel_journey_boss_counts().at(DuelJourneys().GetBossCharacter().id()), 1);
    const int coinsBefore = CoinsHeld();
    TapTwice("duelJourney/claimButton");
    const auto claimOnAnotherDevice = [this] {
        WrapErrors(Enqueue(game::CreateClaimDuelJourneyRewardsCommand(7, MakeEvent(2).rewards)));
        RunUntilIdle();
    };
    claimOnAnotherDevice();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 15);
    EXPECT_TRUE(State().hard_mode());
    EXPECT_EQ(DuelJourneys().GetTotalLives(), 1);
    EXPECT_EQ(State().lives_left(), 1);
    EXPECT_EQ(DuelJourneys().GetLevels()[0].botDifficultyEtid, KnownETs::BotDifficultyHard);
    CloseDialogs();
    EXPECT_FALSE(driver.IsShown("GameOverOverlay")) << "the finished board is closed";
    WrapErrors(Enqueue(game::CreateDuelJourneyMatchFinishedCommand(7, true, false)));
    OpenMap();
    PlayLevel(true);
    Tap("duelJourney/claimButton");
    claimOnAnotherDevice();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 30);
    EXPECT_FALSE(DuelJourneys().HasPlayableDuelJourney()) << "there is no third round";
}

TEST_F(DuelJourneyTest, TheFirstDefeatOfABossIsAnnouncedOnce) {
    (*GameState::Player->record.mutable_flags())["duel_journey_ftue"] = 1;
    WrapErrors(DuelJourneys().ActivateFtue());
    RunUntilIdle();
    for (size_t i = 0, levels = DuelJourneys().GetLevels().size(); i < levels; ++i)
        WrapErrors(
            Enqueue(game::CreateDuelJourneyMatchFinishedCommand(DuelJourneys().GetEventInstanceId(), true, false)));
    CloseDialogs();
    for (const bool isShown : {true, false}) {
        WrapErrors(ShowJourneyNews());
        RunUntilIdle();
        EXPECT_EQ(driver.IsShown("DuelJourneyNewsDialog"), isShown);
        CloseDialogs();
    }
}

TEST_F(DuelJourneyTest, AnalyticsDistinguishesHardMatches) {
    game::SetCounter(*GameState::Player, "MatchesStarted", 10); // the first matches count as tutorials
    const auto modes = std::make_shared<std::vector<std::string>>();
    ServiceLocator::Analytics->AddProvider([modes](StatsAction action, StatsProps about) {
        if (action == StatsAction::game_started) modes->push_back(std::get<std::string>(about[StatsProp::game_mode]));
    });
    OpenMap();
    PlayLevel(true);
    Tap("nextLevelButton");
    EndMatch(true);
    Tap("duelJourney/claimButton");
    CloseDialogs();
    OpenMap();
    Tap("DuelJourneyView/playButton");
    EXPECT_EQ(*modes, (std::vector<std::string>{"duel_journey", "duel_journey", "duel_journey_hard"}));
}

TEST_F(DuelJourneyTest, WithoutLivesThePlayerRevivesOrRestarts) {
    TapCard("UI/DuelJourney/DuelJourneyEventView", "card/play");
    PlayLevel(true);
    WrapErrors(EnqueueTogether(DuelJourneyHooks::CreateMatchEndCommands(false, true))); // a draw costs no life
    Tap("nextLevelButton");
    for (int life = 3; life > 0; --life) {
        EXPECT_EQ(State().lives_left(), life);
        EndMatch(false);
        if (life > 1) Tap("tryAgainButton");
    }
    Tap("duelJourney/lobbyButton");
    ASSERT_TRUE(driver.IsShown("DuelJourneyOutOfLivesDialog"));
    GiveCoins(100 - CoinsHeld());
    TapWithoutCoins("revive");
    ASSERT_TRUE(driver.IsShown("DuelJourneyOutOfLivesDialog")) << "the dialog stays open";
    TapTwice("revive");
    EXPECT_EQ(CoinsHeld(), 90) << "a revival before the boss costs 10 coins";
    EXPECT_EQ(State().lives_left(), 3);
    EXPECT_EQ(State().progress(), 1);
    EXPECT_TRUE(driver.IsShown("DuelJourneyView"));

    GameState::Player->record.mutable_duel_journey_local_state()->set_lives_left(0);
    EXPECT_EQ(DuelJourneys().BeginDuelsJourneyMatch().Result(), "") << "no match starts without a life";
    Tap("DuelJourneyView/playButton");
    Tap("giveUp");
    EXPECT_EQ(State().lives_left(), 3);
    EXPECT_EQ(State().progress(), 0);
    EXPECT_EQ(DuelJourneys().GetReviveCost(), 5) << "a revival costs less far from the boss";
}

TEST_F(DuelJourneyTest, AMatchIsFoundAsItWasLeftAndCostsALifeWhenGivenUp) {
    OpenMap();
    Tap("DuelJourneyView/playButton");
    EXPECT_NE(ShownBoard()->Model().Match().BotDifficultyEtid, 0) << "each level sets the difficulty of the bot";
    const auto board = GameState::Player->record.practice_matches().at(matchId).save_state().SerializeAsString();
    engine->Pause(); // pausing the game saves the player's record
    Start();
    UnlockByTurns(200);
    ScheduleJourneys();
    OpenMap();
    CloseDialogs();
    Tap("DuelJourneyView/playButton");
    EXPECT_EQ(GameState::Player->record.practice_matches().at(matchId).save_state().SerializeAsString(), board);
    CloseDialogs();
    PressBack();
    ASSERT_TRUE(driver.IsShown("DuelJourneyConceedMatchDialog"));
    Tap("DuelJourneyConceedMatchDialog/resume");
    PressBack();
    Tap("concede");
    EXPECT_EQ(State().lives_left(), 2);
    EXPECT_TRUE(driver.IsShown("DuelJourneyView"));
    Tap("DuelJourneyView/playButton");
    EXPECT_NE(GameState::Player->record.practice_matches().at(matchId).save_state().SerializeAsString(), board);
    ScheduleJourneys(GameTime::Now() - journeyStart);
    WrapErrors(DuelJourneys().PlayLevel());
    RunUntilIdle();
    EXPECT_EQ(GameState::Player->record.practice_matches().at(matchId).event_id(), 8)
        << "a match of the new journey replaces the old one";
}

TEST_F(DuelJourneyTest, NothingOfAJourneyStaysOpenWhenTheNextOneBegins) {
    for (const int lives : {3, 0}) { // without lives, a dialog that sells lives is open too
        SCOPED_TRACE(lives);
        ScheduleJourneys(GameTime::Now() - journeyStart + 1min);
        for (int life = 3; life > lives; --life)
            WrapErrors(Enqueue(game::CreateDuelJourneyMatchFinishedCommand(7, false, false)));
        OpenMap();
        EXPECT_EQ(driver.IsShown("DuelJourneyOutOfLivesDialog"), lives == 0);
        platform::MainLoop::Get().AdvanceSuspended(platform::Seconds(60));
        RunUntilIdle();
        EXPECT_FALSE(driver.IsShown("DuelJourneyOutOfLivesDialog"));
        EXPECT_FALSE(driver.IsShown("DuelJourneyView"));
        CloseDialogs();
    }
}

TEST_F(DuelJourneyTest, ContinuesAfterTheClockWasWrong) {
    const auto win = [](std::int64_t journey) {
        WrapErrors(Enqueue(game::CreateDuelJourneyMatchFinishedCommand(journey, true, false)));
        return game::DuelJourneyOf(*GameState::Player, journey).progress();
    };
    EXPECT_EQ(win(7), 1);
    EXPECT_EQ(win(8), 1) << "the next journey starts if the clock is ahead";
    EXPECT_EQ(game::DuelJourneyOf(*GameState::Player, 7).progress(), 1) << "the progress of the first journey is kept";
    EXPECT_EQ(win(7), 2);
    EXPECT_EQ(win(8), 2) << "the next journey continues when it really starts";
}

TEST_F(DuelJourneyTest, TheHomeRowSwitchesToTheNextJourney) {
    ScheduleJourneys(GameTime::Now() - journeyStart + 5s);
    platform::Assets::Get().Create("UI/DuelJourney/DuelJourneyLobbyItem",
                                   ServiceLocator::UI->ActiveScene()->node.Get());
    RunUntilIdle();
    const std::string before = Read("DuelJourneyLobbyItem/titleText");
    ASSERT_FALSE(before.empty());
    driver.Wait(platform::Seconds(6));
    EXPECT_NE(Read("DuelJourneyLobbyItem/titleText"), before);
}

TEST_F(DuelJourneyTest, AnEndedJourneyKeepsItsRewardAndDoesNotAffectTheNext) {
    OpenMap();
    PlayLevel(true);
    Tap("nextLevelButton");
    EndMatch(true); // wins against the boss, but does not claim the reward
    auto events = std::array{MakeEvent(2), MakeEvent(3, 8)};
    const auto now = GameTime::Now();
    events[0].startsOn = now - 24h * 8;
    events[0].endsOn = events[1].startsOn = now - 24h;
    events[1].endsOn = now + 24h;
    DuelJourneys().SetEvents({events.begin(), events.end()});
    EXPECT_TRUE(DuelJourneys().CanClaimRewards());
    EXPECT_EQ(DuelJourneys().GetEventInstanceId(), 7) << "a finished journey remains until its reward is claimed";
    const int before = CoinsHeld();
    RunRewardPrompt();
    RunUntilIdle();
    EXPECT_GE(CoinsHeld(), before + 15) << "the reward, and possibly others that are due";
    EXPECT_EQ(DuelJourneys().GetEventInstanceId(), 8);
    EXPECT_EQ(DuelJourneys().GetState().progress(), 0);
    EXPECT_EQ(DuelJourneys().GetTotalLives(), 3);
    // Recording the result of a match of the previous journey must not change the new journey.
    Match oldMatch = ToMatch(GameState::Player->record.practice_matches().at(matchId), 1);
    ++oldMatch.LastMoveOn; // makes it count as a match whose result was not recorded yet
    WrapErrors(SettleDuelJourney({.Match = oldMatch, .Outcome = MatchEnding::Lost}));
    RunUntilIdle();
    EXPECT_EQ(DuelJourneys().GetState().lives_left(), 3);
}

TEST_F(DuelJourneyTest, AWinCountsEvenIfTheClockWentBack) {
    OpenMap();
    PlayLevel(true);
    auto& matches = *GameState::Player->record.mutable_practice_matches();
    const auto ended = matches.at(matchId).last_move_on();
    Tap("nextLevelButton");
    CompleteMatch(true);
    matches.at(matchId).set_last_move_on(ended);
    ServiceLocator::Matches->OnOpenMatchRequested(matchId);
    RunUntilIdle();
    EXPECT_EQ(State().progress(), 2);
}

TEST_F(DuelJourneyTest, TheEndOfAnUnfinishedJourneyIsAnnouncedOnce) {
    WrapErrors(Enqueue(game::CreateDuelJourneyMatchFinishedCommand(7, true, false)));
    RunRewardPrompt();
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("AlertDialog")) << "no message while the journey is running";
    ScheduleJourneys(GameTime::Now() - journeyStart);
    for (const bool isShown : {true, false}) {
        RunRewardPrompt();
        RunUntilIdle();
        ASSERT_EQ(driver.IsShown("AlertDialog"), isShown);
        if (isShown) EXPECT_EQ(Read("AlertDialog/BodyText"), "Your journey is over: 1 win.");
        CloseDialogs();
    }
}

TEST_F(DuelJourneyTest, AnUnclaimedRewardCanBeClaimedOnTheCard) {
    for (int level = 0; level < 2; ++level)
        WrapErrors(Enqueue(game::CreateDuelJourneyMatchFinishedCommand(7, true, false)));
    RunUntilIdle();
    CloseDialogs();
    platform::Assets::Get().Create("UI/DuelJourney/DuelJourneyEventView",
                                   ServiceLocator::UI->ActiveScene()->node.Get());
    RunUntilIdle();
    CloseDialogs();
    const int before = CoinsHeld();
    Tap("DuelJourneyEventView/claim");
    EXPECT_EQ(CoinsHeld(), before + 15);
    CloseDialogs();
    EXPECT_FALSE(driver.IsShown("DuelJourneyEventView/claim"));
}

TEST_F(DuelJourneyTest, ABossBeatenInTimeCountsIfTheResultOpensLater) {
    BeatBossAtTheLastMinute();
    ServiceLocator::Matches->OnOpenMatchRequested(matchId);
    RunUntilIdle();
    EXPECT_EQ(State().progress(), 2);
    EXPECT_TRUE(driver.IsShown("duelJourney/claimButton"));
}

TEST_F(DuelJourneyTest, ABossBeatenInTimePaysEvenIfTheResultIsNeverOpened) {
    BeatBossAtTheLastMinute();
    auto& match = GameState::Player->record.mutable_practice_matches()->at(matchId);
    const auto ended = match.last_move_on();
    match.set_last_move_on(ended + 60);
    EXPECT_FALSE(DuelJourneys().CanClaimRewards()) << "a win one minute later is too late";
    match.set_last_move_on(ended);
    const int before = CoinsHeld();
    RunRewardPrompt();
    RunUntilIdle();
    EXPECT_GE(CoinsHeld(), before + 15) << "the reward, and possibly others that are due";
    EXPECT_EQ(DuelJourneys().GetEventInstanceId(), 8);
}

TEST_F(DuelJourneyTest, ABegunJourneyKeepsItsLevels) {
    const std::string levelRules =
        R"("Levels": [{"PickChance": 100, "NumLevels": 5, "BotDifficulties": []}], "Boards": [])";
    const auto raw = ParseJsonObject(fmt::format(
        R"({{"SeedSource": "EventId", {0}, "ReviveCosts": [], "OverrideConfigs": [{{}}, {{{0}}}]}})", levelRules));
    EXPECT_EQ(DuelConfiguration::Parse(*raw)->overrides.size(), 2u)
        << "damaged overrides are kept, since saves refer to overrides by index";

    auto event = MakeEvent(2);
    event.startsOn = journeyStart;
    event.endsOn = journeyStart + 24h * 7;
    game::Requirement manyCoins;
    manyCoins.set_requirement_type(game::ResourceRequirement);
    manyCoins.set_check_type(game::GreaterThanOrEqualTo);
    manyCoins.set_check_subject_id(KnownETs::Coins);
    manyCoins.set_check_amount(1000);
    event.config.overrides.emplace_back().levelRules = MakeEvent(5).config.levelRules;
    event.config.overrides[0].requirements.emplace().Add(std::move(manyCoins));
    DuelJourneys().SetEvents({event});
    EXPECT_EQ(DuelJourneys().GetLevels().size(), 2u);
    OpenMap();
    PlayLevel(true);
    GiveCoins(2000);
    DuelJourneys().SetEvents({event}); // reloads the events, as in a new session
    EXPECT_EQ(DuelJourneys().GetLevels().size(), 2u) << "the levels of a journey that has begun do not change";
    event.uniqueId = 9;
    DuelJourneys().SetEvents({event});
    WrapErrors(DuelJourneys().PlayLevel());
    RunUntilIdle();
    GiveCoins(-CoinsHeld());
    DuelJourneys().SetEvents({event});
    EXPECT_EQ(DuelJourneys().GetLevels().size(), 5u) << "the levels chosen at the beginning of the journey are kept";
}

TEST_F(DuelJourneyTest, TheEndReminderAvoidsTheNight) {
    const auto midnight = FromLocalTime(platform::GetStartOfDay(ToLocalTime(GameTime::Now())) + 48h);
    const struct {
        const char* name;
        std::chrono::minutes end, at; // end of the journey and expected reminder, relative to midnight
    } cases[] = {{"ends at night", 3h, -5h},
                 {"ends at noon", 12h, 9h},
                 {"ends in the morning", 8h, -5h},
                 {"ends in the evening", 18h + 30min, 13h + 30min}};
    WrapErrors(Enqueue(game::CreateDuelJourneyMatchFinishedCommand(7, true, false)));
    RunUntilIdle();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto event = MakeEvent(3);
        event.startsOn = journeyStart;
        event.endsOn = midnight + c.end;
        DuelJourneys().SetEvents({event});
        std::vector<platform::Time> planned;
        DuelJourneys().ScheduleEndReminder([&](platform::Time at, auto, auto) { planned.push_back(at); });
        EXPECT_EQ(planned, std::vector{midnight + c.at});
    }
}

TEST_F(DuelJourneyTest, TheCollectionListsHardModeDefeatsSeparately) {
    const auto cells = DuelJourneyBossStatsDialog::MakeCells(
        {{"captain_owl", 2}, {"captain_owl_hard", 1}, {"madam_fox", 0}, {"big_bear_hard", 4}});
    ASSERT_EQ(int(cells.size()), DuelJourneyManager::AllBosses().size() + 1);
    EXPECT_TRUE(cells[1].isHard);
    EXPECT_EQ(std::ranges::count_if(cells, [](const auto& cell) { return cell.count > 0; }), 2);
    GameState::Player->record.mutable_duel_journey_boss_counts()->insert({"captain_owl", 0});
    const auto ofBot = DuelJourneyBossStatsDialog::GenerateBotBossCount(77);
    EXPECT_EQ(ofBot, DuelJourneyBossStatsDialog::GenerateBotBossCount(77));
    EXPECT_LE(ofBot.size(), 1u) << "only bosses that the player has met";
}

/// Runs the game with a service that schedules the journeys.
class JourneyWeeksTest : protected TestService, public GameTest {
protected:
    JourneyWeeksTest() : TestService(SettingsWithCommunity()) {
        Start();
        UnlockByTurns(1000);
        RunUntilIdle();
    }
};

TEST_F(JourneyWeeksTest, EachJourneyHasAnotherBossAndRewardsDoNotExpire) {
    auto& journey = *ServiceLocator::DuelJourney;
    ASSERT_TRUE(journey.HasPlayableDuelJourney());
    CloseOpenDialogs();
    Tap("SettingsButton");
    PressBack();
    EXPECT_EQ(GameState::Player->record.last_deed(), "")
        << "commands sent by the start are not recorded as the player's actions";
    EXPECT_TRUE(std::filesystem::exists(platform::AssetsFolder() /
                                        ("AvatarIcons/Avatar_" + journey.GetLevels()[0].opponentIcon + ".xml")))
        << journey.GetLevels()[0].opponentIcon;
    EXPECT_EQ(journey.GetReviveCost(), 5) << "the lowest price applies far from the boss";
    const std::string boss = journey.GetBossCharacter().id();
    const auto event = journey.GetEventInstanceId();
    const auto isListed = [event] { return ServiceLocator::Social->Events->HasRegistered(event); };
    for (size_t level = journey.GetLevels().size(); level > 0; --level) {
        EXPECT_FALSE(isListed());
        if (level == 1) {
            WrapErrors(journey.PlayLevel());
            RunUntilIdle();
            EXPECT_TRUE(isListed())
                << "registered before the match against the boss, since the event may end before the result is seen";
        }
        WrapErrors(Enqueue(game::CreateDuelJourneyMatchFinishedCommand(event, true, false)));
    }
    RunUntilIdle();
    ASSERT_TRUE(journey.CanClaimRewards());
    const int coinsBefore = CoinsHeld();
    const auto hints = [] {
        return game::GetResourceValue(*GameState::Player, KnownETs::PowerUpHint, GameTime::Now());
    };
    const auto hintsBefore = hints();
    engine->Pause(); // pausing the game saves the player's record
    host.SetClockOffset(5 * 604'800);
    for (int visits = 0; visits < 3; ++visits) {
        engine.reset();
        engine = std::make_unique<platform::Engine>();
        StartGame(*engine);
        HomePrompts::Get().SwitchOff(); // prevents the prompt that would announce the reward
        RunUntilIdle();
        EXPECT_TRUE(ServiceLocator::DuelJourney->CanClaimRewards());
    }
    WrapErrors(HomeEntries::Get().Prompts().at(HomePrompt::DuelJourneyIntro)(HomeArrival::Start));
    RunUntilIdle();
    EXPECT_GE(CoinsHeld(), coinsBefore + 15) << "the reward, and possibly others that are due";
    EXPECT_GT(hints(), hintsBefore) << "the reward includes hints";
    EXPECT_TRUE(ServiceLocator::DuelJourney->HasPlayableDuelJourney());
    EXPECT_NE(ServiceLocator::DuelJourney->GetBossCharacter().id(), boss);
}

} // namespace client
