#include "match/rules/WackyMode.h"
#include "app/GameConstants.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "game/GameTest.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/NewMatch.h"
#include "match/lifecycle/OldWackyMatches.h"
#include "match/QuibbletsGameboard.h"
#include "match/records/MatchResult.h"
#include "match/rules/MatchHooks.h"
#include "platform/core/Dates.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"
#include "ui/places/HomeEntries.h"

namespace client {

TEST(WackyModeTest, TheModeChangesWithEachRound) {
    constexpr std::int64_t first = 1'700'000'000, day = 86'400;
    const auto modeAt = [&](std::int64_t start, const char* modes) {
        EventInstance event{.UniqueId = 5, .StartsOn = platform::FromUnixTime(start)};
        event.Configuration = {
            {"Scope",
             {{"MetaData",
               fmt::format(R"({{"Modes": {}, "RecurBaseTime": {}, "RecurFreqSeconds": {}}})", modes, first, day)}}}};
        return WackyMode::GetEventModeId(event);
    };
    const struct {
        const char* name;
        std::int64_t start;
        const char* mode;
    } cases[] = {{"first mode", first, "a"},
                 {"second mode", first + day, "b"},
                 {"shortly after the start of the second mode", first + day + 600, "b"},
                 {"first mode again", first + 3 * day, "a"},
                 {"before the first mode", first - day, "c"}};
    for (const auto& c : cases) EXPECT_EQ(modeAt(c.start, R"(["a", "b", "c"])"), c.mode) << c.name;
    EXPECT_EQ(modeAt(first, "[]"), "");
}

/// Runs the game with a service that schedules the events of the wacky mode.
class WackyDaysTest : protected TestService, public GameTest {
protected:
    WackyDaysTest() : TestService(SettingsWithCommunity()) {}
    /// Starts the game at noon on the second day of an event. `weeksAhead` is 0 for this week's event, 1 for that of
    /// next week.
    void StartInWeek(int weeksAhead) {
        constexpr std::int64_t first = 1'767'657'600, week = 604'800;
        const auto now = std::int64_t(platform::ToUnixTime(platform::UtcClock::now()));
        host.SetClockOffset(first + ((now - first) / week + weeksAhead) * week + 129'600 - now);
        Start();
        UnlockByTurns(200);
        for (int i = 0; i < 9 && ServiceLocator::UI->IsDialogOpen(); ++i) PressBack();
    }
    void StartMatch() {
        HomeEntries::Get().OpenFeature(game::KnownETs::FeatureWackyMode, "feature_popup");
        RunUntilIdle();
        Tap("confirm"); // closes the dialog with the rules, which opens before the first match
    }
    /// Places a letter on a cell without bonus. Returns the points for the letter, without those for completed words.
    int PlaceOneLetter() {
        Tap("StartGameBtn");
        const auto board = ShownBoard();
        auto& letters = *board->node->Get<TurnLetters>();
        const game::BoardGrid grid(board->Model().State());
        const auto placeLetter = [&] {
            for (const auto& letter : letters.LettersIn(LetterPlace::Tray))
                for (const game::Cell cell : grid.OpenCells(letter->Letter()))
                    if (!grid.Find(cell)->bonus && !grid.Find(cell)->multiplier)
                        return letters.MoveLetter(*letter, LetterPlace::On(cell));
        };
        placeLetter();
        driver.Tap("SubmitButton");
        driver.Wait(platform::Seconds(.5));
        const auto& turn = *board->Model().State().history().rbegin();
        EXPECT_EQ(turn.letters_placed_size(), 1);
        int points = turn.total_score();
        for (const auto& modifier : turn.modifiers()) points -= modifier.word_completed().len_bonus();
        return points;
    }
    /// Advances by four days. The event has then ended, and the next one has not begun.
    void EndRound() {
        host.Do([](backend::Service& service) { service.GetContext().clockOffset += 4 * 86'400; });
        // Allows the test to move the clock, which release builds forbid.
        const game::TestHook<bool> developer{GameConstants::IsReleaseBuild, false};
        ServiceLocator::Time->SetTimeOffset(ServiceLocator::Time->TimeOffset() + std::chrono::days(4));
        EXPECT_FALSE(WackyMode::GetActiveEventInstance());
    }
};

TEST_F(WackyDaysTest, EachRoundHasMatchesByItsOwnRules) {
    std::set<std::string> formats;
    for (int round = 1; round <= 3; ++round) {
        StartInWeek(round);
        const auto* mode = WackyMode::GetActiveMatchConfig();
        ASSERT_NE(mode, nullptr) << "round " << round;
        formats.insert(mode->match_format());
        StartMatch();
        const auto board = ShownBoard();
        ASSERT_NE(board, nullptr) << mode->match_format();
        EXPECT_EQ(board->Model().Match().FormatName, mode->match_format());
        EXPECT_EQ(board->Model().Match().EventId(), WackyMode::GetActiveEventInstance()->UniqueId)
            << "without the id of the event, the next start would cancel the match";
        const auto& state = board->Model().State();
        const bool hasBonusEverywhere = state.bonuses_size() + state.multipliers_size() > 8;
        EXPECT_EQ(hasBonusEverywhere, mode->bonus_on_all_tiles()) << mode->match_format();
        for (const auto& cell : state.multipliers())
            EXPECT_GT(cell.multiplier_amount(), 1) << "a multiplier must change the score";
        if (!mode->only_words_score()) continue;
        EXPECT_EQ(PlaceOneLetter(), 0);
        board->ExitChosen()(MatchExit::NewMatch);
        RunUntilIdle();
        EXPECT_EQ(board->Model().State().history_size(), 0);
        EXPECT_EQ(board->Model().Match().FormatName, mode->match_format()) << "the next match has the same format";
    }
    EXPECT_EQ(formats.size(), 3u);
}

TEST_F(WackyDaysTest, MatchesOfAnEndedEventCountForNobody) {
    StartInWeek(1);
    StartMatch();
    ASSERT_NE(ShownBoard(), nullptr);
    const Match wackyMatch = ShownBoard()->Model().Match();
    const auto normalMatch = BeginNewMatch({.Source = "test", .Options = {.difficulty = "Easy"}});
    RunUntilIdle();
    WrapErrors(CancelOldWackyModeMatches());
    RunUntilIdle();
    EXPECT_FALSE(OnlineMatches()->Service().Find(normalMatch.Result())->IsComplete())
        << "normal matches are not cancelled";
    EXPECT_FALSE(OnlineMatches()->Service().Find(wackyMatch.UniqueId)->IsComplete())
        << "the event of the match is still running";
    const auto events = std::exchange(ServiceLocator::Social->Events, std::make_shared<EventManager>());
    WrapErrors(CancelOldWackyModeMatches());
    RunUntilIdle();
    EXPECT_FALSE(OnlineMatches()->Service().Find(wackyMatch.UniqueId)->IsComplete())
        << "no match is cancelled while the events are unknown";
    ServiceLocator::Social->Events = events;
    host.Do([](backend::Service& service) { service.GetContext().data.Run("UPDATE match SET turns = 4"); });
    auto& stats = *GameState::Player->record.mutable_player_stats();
    stats[wackyMatch.Difficulty].set_cur_win_streak(5);
    ServiceLocator::SimulationManager->ForceSave();
    StartInWeek(2);
    const Match* cancelledMatch = OnlineMatches()->Service().Find(wackyMatch.UniqueId);
    ASSERT_TRUE(cancelledMatch && cancelledMatch->IsComplete());
    EXPECT_TRUE(cancelledMatch->WinningPlayers.empty());
    EXPECT_EQ(WackyMode::GetMatchConfig(wackyMatch)->match_format(), wackyMatch.FormatName)
        << "a cancelled match keeps its rules";
    const auto& statsAfter = GameState::Player->record.player_stats().at(wackyMatch.Difficulty);
    EXPECT_EQ(statsAfter.cur_win_streak(), 5);
    EXPECT_EQ(statsAfter.games_played(), 0);
    EXPECT_EQ(GameState::Player->record.my_elo(), 1200);
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureWackyMode, "test");
    RunUntilIdle();
    EndRound();
    Tap("confirm");
    EXPECT_FALSE(ShownBoard()) << "no match starts after the event has ended";
}

TEST_F(WackyDaysTest, AMatchEndsInADialogThatClosesByItself) {
    StartInWeek(1);
    StartMatch();
    const auto board = ShownBoard();
    ASSERT_NE(board, nullptr);
    const game::TestHook points(game::FeatureHooks::GetLeaguePointsForAction,
                                [](const std::string& action, int) { return action == "WinMatchWacky" ? 40 : 0; });
    auto& record = GameState::Player->record;
    record.mutable_league_booster()->set_multiplier_percent(25);
    *record.mutable_league_booster()->mutable_expiration() = game::ToTimestamp(GameTime::Now() + std::chrono::hours(1));
    const Match originalMatch = board->Model().Match();
    auto state = board->Model().State();
    const struct {
        const char *name, *outcome, *points;
        int mine, theirs;
        bool isBoosted;
    } cases[] = {{"won", "won", "x50", 31, 30, true},
                 {"drawn", "draw", "x0", 30, 30, false},
                 {"lost again", "lost", "x0", 29, 30, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Match match = originalMatch;
        match.UniqueId = c.name;
        match.Status = MatchStatus_Complete;
        for (auto& player : *state.mutable_players())
            player.set_score(player.player_id() == match.MyPlayerId ? c.mine : c.theirs);
        const int coins = CoinsHeld();
        for (const bool isFirstLook : {true, false}) {
            board->RenderGameboard(match, state);
            board->StartGameLoop();
            driver.Wait(platform::Seconds(1));
            ASSERT_EQ(driver.IsShown("WackyModeMatchOverDialog"), isFirstLook);
            if (isFirstLook) {
                EXPECT_EQ(Read("WackyModeMatchOverDialog/playerScore"), std::to_string(c.mine));
                EXPECT_EQ(Read("WackyModeMatchOverDialog/opponentScore"), std::to_string(c.theirs));
                EXPECT_EQ(Read("leagueRewardAmount"), c.points);
                EXPECT_EQ(driver.IsShown("leagueBoosterIcon"), c.isBoosted);
                if (c.isBoosted) EXPECT_EQ(Read("leagueBoostPercentText"), "+25%");
                EXPECT_TRUE(Contains(record.recent_matches_completed(), c.name))
                    << "the result is counted before the dialog is closed";
                driver.Wait(platform::Seconds(10));
                EXPECT_FALSE(driver.IsShown("WackyModeMatchOverDialog"));
            }
            CloseOpenDialogs();
            EXPECT_EQ(driver.Find("wackyModeStateSwitch")->Get<StateSwitch>()->State(), c.outcome);
            EXPECT_FALSE(driver.IsShown("GameOverOverlay"));
            EXPECT_TRUE(driver.IsShown("wackyNewMatchButton"));
        }
        EXPECT_EQ(std::ranges::count(record.recent_matches_completed(), c.name), 1);
        EXPECT_EQ(CoinsHeld(), coins);
    }
    for (const bool isOver : {false, true}) {
        *record.mutable_league_booster()->mutable_expiration() =
            game::ToTimestamp(GameTime::Now() + std::chrono::seconds(isOver ? 0 : 1));
        EXPECT_EQ(BoostLeaguePoints(40), isOver ? 40 : 50);
    }
    EndRound();
    engine->Step();
    EXPECT_FALSE(driver.IsShown("wackyNewMatchButton"));
    EXPECT_TRUE(driver.IsShown("GameOverBottom/LobbyButton"));
}

TEST_F(WackyDaysTest, TurnsEarnRankingPointsAndTheWinnerGetsAPrize) {
    StartInWeek(1);
    const auto event = WackyMode::GetActiveEventInstance();
    ASSERT_TRUE(event);
    TapCard("UI/WackyMode/WackyModeCarouselItem");
    Tap("confirm");
    const auto board = ShownBoard();
    ASSERT_NE(board, nullptr);
    MatchHooks::TurnTaken({.Match = board->Model().Match(), .Points = 50'000});
    RunUntilIdle();
    EXPECT_EQ(ServiceLocator::Social->Events->GetScore(*event), 50'000);

    EndRound();
    for (const char* button : {"StartGameBtn", "SubmitButton", "ConfirmDialog/GreenButton"}) Tap(button);
    EXPECT_TRUE(driver.IsShown("NotYourTurnOverlay")) << "a match begun before the end can be continued";
    const int before = CoinsHeld();
    WrapErrors(HomeEntries::Get().Prompts().at(HomePrompt::WeekendTourneyReward)(HomeArrival::Start));
    RunUntilIdle();
    EXPECT_TRUE(Contains(GameState::Player->record.claimed_event_rewards(), event->UniqueId));
    EXPECT_GE(CoinsHeld(), before + 50) << "the prize, and possibly daily rewards";
    for (const auto& [id, match] : OnlineMatches()->AllMatches())
        EXPECT_TRUE(!match.IsWackyMode() || match.IsComplete()) << "matches of the event end with it";
}

} // namespace client
