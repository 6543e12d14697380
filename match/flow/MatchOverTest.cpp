#include "match/flow/MatchOver.h"
#include "economy/crowns_chest/CrownsChest.h"
#include "match/BoardTest.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OpponentName.h"
#include "match/rules/LeagueHooks.h"
#include "match/streaks/MatchStreak.h"
#include "social/profile/PlayerCard.h"
#include "state/FeatureHooks.h"
#include "state/PlayerNames.h"
#include "state/TestHook.h"
#include "ui/places/Pace.h"

namespace client {

namespace {

int completionsLogged = 0;

/// Copies the device's files, as they would remain if the game were killed now.
std::unique_ptr<TempFolder> CopyAsKilled(const TempFolder& device) {
    auto copy = std::make_unique<TempFolder>();
    std::error_code ignoredError; // the temporary file of a save may vanish during the copy
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(device.Path())) files.push_back(entry);
    for (const auto& file : files) {
        const auto target = copy->Path() / file.lexically_relative(device.Path());
        if (std::filesystem::is_directory(file, ignoredError))
            std::filesystem::create_directories(target, ignoredError);
        else
            std::filesystem::copy_file(file, target, ignoredError);
    }
    return copy;
}

} // namespace

class MatchOverTest : public BoardTest {
protected:
    MatchOverTest() : BoardTest(false) {
        // Marks the tutorial as complete, since the game would otherwise open a newcomer's match.
        (*GameState::Player->record.mutable_flags())[game::Flag_FTUEComplete] = 1;
    }

    /// Starts a match in which the player holds all missing letters.
    void BeginLastTurn() {
        auto state = game::test::MakeBoard(3, 3, {{"cat", {0, 0}}, {"ten", {0, 2}, true}}, game::ComputerPlayerId);
        for (auto& player : *state.mutable_players())
            if (player.player_id() == game::test::me) player.set_player_id(GameState::Player->record.id());
        Begin(std::move(state));
    }
    static int TimesRecorded(const std::string& id) {
        return int(std::ranges::count(GameState::Player->record.recent_matches_completed(), id));
    }
};

TEST_F(MatchOverTest, MatchEndIsRecordedOnceWheneverTheGameIsKilled) {
    const game::TestHook countCompletions(game::FeatureHooks::LogMatchCompleted, [](int) { ++completionsLogged; });
    BeginLastTurn();
    driver.Wait(Seconds(12)); // waits until the match is saved
    ASSERT_GT(PlaceAllLetters(), 0);
    completionsLogged = 0;
    driver.Tap("SubmitButton");
    std::vector<std::unique_ptr<TempFolder>> killedDevices;
    for (int moment = 0; moment < 6; ++moment) {
        killedDevices.push_back(CopyAsKilled(folder));
        driver.Wait(Seconds(moment < 3 ? .05 : 1.5));
    }
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("GameOverOverlay"));
    EXPECT_EQ(completionsLogged, 1);
    EXPECT_EQ(game::BoardGrid(SavedMatch().save_state()).CountOpen(), 0)
        << "the result includes the player's last turn";

    for (const auto& killedDevice : killedDevices) {
        SCOPED_TRACE(&killedDevice - killedDevices.data());
        engine.reset();
        Devices::Use({killedDevice->Path()});
        Start();
        const game::TestHook countAgain(game::FeatureHooks::LogMatchCompleted, [](int) { ++completionsLogged; });
        const bool wasRecorded = TimesRecorded(matchId) > 0;
        completionsLogged = 0;
        for (int viewing = 0; viewing < 2; ++viewing) { // checks that the second view pays nothing
            Open();
            if (!driver.IsShown("GameOverOverlay")) { // the turn was lost, so play it again
                PlaceAllLetters();
                Tap("SubmitButton");
            }
            EXPECT_TRUE(driver.IsShown("GameOverOverlay"));
            EXPECT_EQ(completionsLogged, wasRecorded ? 0 : 1);
            EXPECT_EQ(TimesRecorded(matchId), 1);
        }
    }
}

TEST_F(MatchOverTest, ResultAppearsSoonAfterHighScoringLastTurn) {
    std::vector<game::test::Word> words;
    for (int row = 0; row < 5; ++row) words.push_back({std::string("abcdefghi").substr(size_t(row), 5), {row, 0}});
    for (int col = 0; col < 3; ++col)
        words.push_back({std::string("abcdefghi").substr(size_t(col), 5), {0, col}, true});
    const struct {
        const char* name;
        bool isHurried, hasBotReply;
        double seconds;
    } cases[] = {{"the player's turn", false, false, 5},
                 {"the player's turn, sped up", true, false, 2},
                 {"the player's and the bot's turn", false, true, 7},
                 {"the player's and the bot's turn, sped up", true, true, 5}};
    for (const auto& [name, isHurried, hasBotReply, seconds] : cases) {
        SCOPED_TRACE(name);
        Devices::Get().store.preferences.SetInt("FastForwardEnabled", isHurried);
        auto state = game::test::MakeBoard(5, 5, words, game::ComputerPlayerId);
        for (auto& player : *state.mutable_players())
            if (player.player_id() == game::test::me) player.set_player_id(GameState::Player->record.id());
        for (int row = 0; row < 5; ++row)
            for (int col = 0; col < 5; ++col)
                if (row != col && (!hasBotReply || row != (col + 1) % 5)) game::test::Place(state, {row, col});
        matchId = name;
        Begin(std::move(state));
        ASSERT_EQ(PlaceAllLetters(), 5);
        driver.Tap("SubmitButton");
        const Seconds startTime = MainLoop::Get().RealTime();
        while (!driver.IsShown("GameOverOverlay") && MainLoop::Get().RealTime() - startTime < Seconds(15))
            engine->Step();
        EXPECT_LT((MainLoop::Get().RealTime() - startTime).count(), seconds);
        RunUntilIdle();
        Tap("GameOverOverlay/lobby");
        CloseOpenDialogs(); // closes the announcement of missions
    }
    Tap("rematchButton"); // the button in the match list
    EXPECT_TRUE(ShownBoard());
}

TEST_F(MatchOverTest, PrizeWheelOpensOnceAfterMatchAndPaysItsPrize) {
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo,
                                [](game::RewardedVideoOffer offer) -> Task<game::WatchedVideo> {
                                    co_return game::WatchedVideo{true, co_await EnqueueTogether(offer.Reward)};
                                });
    game::SetCounter(*GameState::Player, "game_finished_pw_seen", 0);
    BeginLastTurn();
    PlaceAllLetters();
    driver.Tap("SubmitButton");
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("GameOverOverlay")) << "the result is shown before the prize wheel";
    Tap("GameOverOverlay/closeButton");
    ASSERT_TRUE(driver.IsShown("GameFinishedPrizeWheelDialog"));
    const int before = CoinsHeld();
    driver.Tap("spinButton");
    driver.Wait(Seconds(.2));
    EXPECT_EQ(CoinsHeld(), before + 2) << "the first prize is paid before the wheel stops";
    RunUntilIdle();
    while (ServiceLocator::UI->IsDialogOpen()) PressBack(); // closes the celebration
    Open();
    Tap("GameOverOverlay/closeButton");
    EXPECT_FALSE(driver.IsShown("GameFinishedPrizeWheelDialog"));
}

TEST_F(MatchOverTest, LeaguePointsAreClaimedBeforeThePlayerContinues) {
    const game::TestHook league(LeagueHooks::FindStandings, [] {
        LeagueStandings standings{.Tier = {"pro1", 20, 5, 5}};
        for (int i = 0; i < 30; ++i) standings.Board.Members.push_back({i + 1, i, 900 - 30 * i});
        standings.Board.Me = standings.Board.Members[9];
        return std::optional(standings);
    });
    const game::TestHook booster(LeagueHooks::OfferBooster, [](std::string) -> Task<bool> {
        auto& bought = *GameState::Player->record.mutable_league_booster();
        bought.set_multiplier_percent(100);
        *bought.mutable_expiration() = game::ToTimestamp(GameTime::Now() + std::chrono::hours(1));
        co_return true;
    });
    static int added;
    added = 0;
    const game::TestHook add(LeagueHooks::AddPoints, [](int points) { added += points; });
    UnlockByTurns(200);
    BeginLastTurn();
    auto result = *ResultOf(board->Model().Match(), board->Model().State());
    result.IsFirstView = true;
    result.LeaguePoints = result.UnboostedPoints = 15;
    result.Match.IsPractice = false;
    board->node->GetBelow<GameOverOverlay>()->Display(result, false);
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("rematchButton"));
    EXPECT_TRUE(driver.IsShown("GameOverOverlay/homeButton"));
    Tap("myProfileUI/profilePic");
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<PlayerCard>()) << "a tap on a player opens the player card";
    PressBack();
    for (int bought = 0; bought < 2; ++bought) { // a second purchase must not add points
        Tap("leagueBoosterUpsell");
        EXPECT_EQ(added, 15) << "the booster also applies to this match";
    }
    Tap("leaguesClaimButton");
    EXPECT_TRUE(driver.IsShown("leaguesContinue"));
    Tap("leaguesContinue");
    EXPECT_FALSE(driver.IsShown("leaguesContinue"));
    EXPECT_TRUE(driver.IsShown("rematchButton"));
    EXPECT_FALSE(driver.IsShown("GameOverOverlay/homeButton")) << "only one button leads home";
}

TEST_F(MatchOverTest, ResultIsDescribedFromThePlayersView) {
    BeginLastTurn();
    auto state = board->Model().State();
    Match match = board->Model().Match();
    match.IsPractice = false;
    match.Status = MatchStatus_Complete;
    match.GameEndDescription = "Player1002 won, 70 to 62"; // as the opponent's client described it
    for (auto& player : *state.mutable_players()) player.set_score(player.player_id() == match.MyPlayerId ? 70 : 62);
    match.Board = std::make_shared<StoredBoard>(state);
    board->RenderGameboard(match, state);
    board->StartGameLoop();
    RunUntilIdle();
    EXPECT_EQ(Read("GameEndText"), "You won 70 : 62");
    match.Board.reset();
    match.WinningPlayers = {match.MyPlayerId};
    EXPECT_EQ(DescribeResult(match), "Won") << "the result is known without the board";
}

TEST_F(MatchOverTest, ResultShowsTheRatingsAfterTheMatch) {
    BeginLastTurn();
    auto state = board->Model().State();
    Match match = board->Model().Match();
    match.IsPractice = false;
    match.Status = MatchStatus_Complete;
    match.TurnCount = 6;
    const std::int64_t me = match.MyPlayerId, opponent = match.OpponentId();
    match.Stakes = {{me, {{me, {1000, 16}}, {opponent, {1200, -16}}}},
                    {opponent, {{me, {1000, -8}}, {opponent, {1200, 8}}}},
                    {0, {{me, {1000, 4}}, {opponent, {1200, -4}}}}};
    const struct {
        const char* name;
        std::int64_t winner;
        int myScore;
        const char* rating;
    } cases[] = {{"won", me, 70, "1,016"}, {"lost", opponent, 50, "992"}, {"draw", 0, 62, "1,004"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        match.UniqueId = c.name;
        match.WinningPlayers = {c.winner};
        for (auto& player : *state.mutable_players()) player.set_score(player.player_id() == me ? c.myScore : 62);
        board->RenderGameboard(match, state);
        board->StartGameLoop();
        RunUntilIdle();
        Tap("gameStats/toggle");
        EXPECT_EQ(Read("gameStats/playerAmountText[0]"), c.rating);
    }
}

TEST_F(MatchOverTest, NextMatchButtonIsAlsoShownAfterClosingTheResult) {
    BeginLastTurn();
    PlaceAllLetters();
    Tap("SubmitButton");
    ASSERT_TRUE(driver.IsShown("GameOverOverlay"));
    EXPECT_FALSE(driver.IsShown("GameOverOverlay/nextMatchButton"));
    const auto state = board->Model().State();
    Match match = board->Model().Match();
    WrapErrors(Enqueue(game::CreateBeginPracticeMatchCommand(
        {.board = game::test::MakeBoard(3, 3, {{"cat", {0, 0}}}), .id = "waits", .difficulty = "Easy"})));
    ServiceLocator::Matches->MarkPracticeMatchUpdated(match);
    EXPECT_TRUE(driver.IsShown("GameOverOverlay/nextMatchButton"));
    static std::string adContext;
    const game::TestHook ads(game::FeatureHooks::ShowInterstitial, [](std::string context) -> Task<bool> {
        adContext = std::move(context);
        co_return false;
    });
    Tap("GameOverOverlay/nextMatchButton");
    EXPECT_EQ(board->Model().Match().UniqueId, "waits");
    EXPECT_EQ(adContext, "view_next_match") << "an ad is requested before the next match";
    Open();
    Tap("GameOverOverlay/closeButton");
    Tap("GameOverBottom/NextMatchButton");
    EXPECT_EQ(board->Model().Match().UniqueId, "waits");

    match.LocalType = game::LocalMatchType::ThemedDaily;
    board->RenderGameboard(match, state);
    board->StartGameLoop();
    RunUntilIdle();
    Tap("GameOverOverlay/closeButton");
    EXPECT_FALSE(driver.IsShown("GameOverBottom/NextMatchButton"));
    Tap("GameOverBottom/LobbyButton"); // a daily puzzle leads to the home screen
    EXPECT_FALSE(driver.IsShown("GameOverBottom"));
    EXPECT_EQ(adContext, "themed_daily");
}

TEST_F(MatchOverTest, ResultShowsTheRewardsThatAreGranted) {
    BeginLastTurn();
    auto state = board->Model().State();
    for (auto& player : *state.mutable_players())
        player.set_score(player.player_id() == GameState::Player->record.id() ? 70 : 62);
    game::Player& record = GameState::Player->record;
    record.set_daily_point_count(game::CrownsChestCapacity - 1);
    const struct {
        const char* name;
        bool isGivenUp, opponentGivesUp, givesRewards;
        std::string crowns;
    } cases[] = {
        {"won", false, false, true, "x5"},
        {"given up", true, false, false, ""},
        {"the opponent gives up during the chest's cooldown, after the daily limit of coins", false, true, false, "0"}};
    static int leagueWins;
    leagueWins = 0;
    const game::TestHook league(game::FeatureHooks::LogLeagueAction, [](const std::string& action, int times) {
        leagueWins += action == "WinEasyMatch" ? times : 0;
    });
    static int completionsScored;
    completionsScored = 0;
    const game::TestHook achievements(
        game::FeatureHooks::ScoreAchievements,
        [](game::AchievementScoreActionType action, std::vector<game::ActionProperty>) -> Task<game::Scored> {
            completionsScored += action == game::CompleteMatch;
            co_return game::Scored();
        });
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Match match = board->Model().Match(); // the same match, but against a human
        match.IsPractice = false;
        match.UniqueId = c.name;
        match.Status = MatchStatus_Complete;
        match.TurnCount = 6;
        match.Conceded = c.isGivenUp || c.opponentGivesUp;
        match.ConcededBy = c.isGivenUp ? match.MyPlayerId : match.OpponentId();
        if (c.opponentGivesUp) {
            *record.mutable_daily_point_turn_in_time() = game::ToTimestamp(GameTime::Now());
            record.set_daily_coin_count(20);
        }
        const int crownsBefore = record.daily_point_count(), coinsBefore = CoinsHeld(), winsBefore = leagueWins,
                  completionsBefore = completionsScored;
        board->RenderGameboard(match, state);
        board->StartGameLoop();
        RunUntilIdle();
        EXPECT_EQ(record.daily_point_count() > crownsBefore, c.givesRewards);
        EXPECT_EQ(CoinsHeld() > coinsBefore, c.givesRewards);
        EXPECT_EQ(leagueWins - winsBefore, !c.isGivenUp);
        EXPECT_EQ(completionsScored - completionsBefore, !c.isGivenUp);
        EXPECT_EQ(driver.IsShown("crownsReward") ? Read("crownsRewardText") : "", c.crowns);
        if (!c.givesRewards) continue;
        Tap("openChest"); // this match has filled the chest
        Tap("take");
        EXPECT_EQ(record.daily_point_count(), 0);
        EXPECT_FALSE(driver.IsShown("openChest"));
    }
}

TEST_F(MatchOverTest, ALostStreakIsOfferedBackOnceAndTheMatchCountsOnce) {
    BeginLastTurn();
    Match match = board->Model().Match(); // the same match, but against a human, and conceded by the player
    match.IsPractice = false;
    match.UniqueId = "duel";
    match.Status = MatchStatus_Complete;
    match.TurnCount = 6;
    match.Conceded = true;
    match.ConcededBy = match.MyPlayerId;
    constexpr int wins = 9; // the longest streak that can be restored with a video
    (*GameState::Player->record.mutable_player_stats())["Easy"].set_cur_win_streak(wins);
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const auto state = board->Model().State();
    const auto& stats = GameState::Player->record.player_stats().at("Easy");
    // Enables the limit on prompts, and simulates that the player has just declined another offer of help.
    game::FeatureHooks::AreTutorialsAndLimitsOff = false;
    RecordPrompt(PromptKind::Help, false);
    for (const bool isFirst : {true, false}) {
        board->RenderGameboard(match, state);
        board->StartGameLoop();
        RunUntilIdle();
        Tap("GameOverOverlay/closeButton");
        EXPECT_EQ(driver.IsShown("KeepStreakDialog"), isFirst);
        EXPECT_EQ(driver.IsShown("KeepStreakDialog/watch"), isFirst);
        if (isFirst) PressBack();
        EXPECT_EQ(stats.games_lost(), 1);
        EXPECT_EQ(stats.prev_win_streak(), wins) << "the streak can still be restored";
    }
    (*GameState::Player->record.mutable_player_stats())["Easy"].set_prev_win_streak(2);
    EXPECT_TRUE(CanKeepStreak("Easy")) << "a streak of two matches can be kept";
    (*GameState::Player->record.mutable_player_stats())["Easy"].set_cur_win_streak(wins);
    EXPECT_FALSE(CanKeepStreak("Easy")) << "a new streak has begun";
    match.UniqueId = "the next one";
    GameState::SetCurrentGameDifficulty("Hard"); // differs from the difficulty of the match
    board->RenderGameboard(match, state);
    board->StartGameLoop();
    RunUntilIdle();
    Tap("GameOverOverlay/rematchButton");
    EXPECT_TRUE(driver.IsShown("KeepStreakDialog")) << "the streak can be kept only until the next match begins";
}

} // namespace client
