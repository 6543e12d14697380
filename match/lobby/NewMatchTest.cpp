// Tests how new matches are offered and started.
#include "match/lifecycle/BotAnswers.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/OnlineTest.h"
#include "match/lobby/ClassicGameModeView.h"
#include "match/lobby/MatchOpener.h"
#include "match/lobby/OfferedMatches.h"
#include "match/lobby/TablesTutorial.h"
#include "match/QuibbletsGameboard.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"
#include "ui/Reminders.h"
#include "ui/UIManager.h"

namespace client {

namespace {

Match MakeMatch(std::int64_t opponent, std::string_view status, std::int64_t lastMove, bool isBot = false) {
    Match match{.UniqueId = std::to_string(opponent), .Status = std::string(status)};
    match.Players = {1, opponent};
    match.MyPlayerId = 1;
    match.TurnCount = 4;
    match.LastMoveOn = lastMove;
    match.IsBotMatch = isBot;
    return match;
}

std::vector<std::int64_t> IdsOf(const std::vector<OpponentChoice>& choices) {
    std::vector<std::int64_t> ids;
    for (const OpponentChoice& choice : choices) ids.push_back(choice.PlayerId);
    return ids;
}

} // namespace

TEST(OpponentChoicesTest, RecentOpponentsComeFirstWithoutDuplicates) {
    std::map<std::string, Match> matches;
    for (const Match& match :
         {MakeMatch(10, MatchStatus_InProgress, 500), MakeMatch(11, MatchStatus_Complete, 100),
          MakeMatch(12, MatchStatus_Complete, 300), MakeMatch(101, MatchStatus_Complete, 200, true),
          MakeMatch(13, MatchStatus_Complete, 400)})
        matches[match.UniqueId] = match;
    const KnownOpponents knownOpponents =
        FindKnownOpponents(matches, {"11", "12", "101"}); // the result against 13 is unseen
    EXPECT_EQ(knownOpponents.CurrentOpponents, (std::set<std::int64_t>{10}));
    EXPECT_EQ(knownOpponents.Recent, (std::vector<std::int64_t>{12, 11}));
    EXPECT_EQ(knownOpponents.Bots, (std::vector<std::int64_t>{101}));

    const auto chooseWithSeed = [&](int seed) {
        Random random(seed);
        return ChooseOpponents(
            knownOpponents, {101, 102, 103, 104, 105}, [](std::int64_t player) { return player == 102; }, random);
    };
    for (int seed = 0; seed < 50; ++seed) {
        const auto ids = IdsOf(chooseWithSeed(seed));
        EXPECT_EQ(ids[0], 12);
        EXPECT_EQ(ids[1], 11);
        EXPECT_EQ(std::set(ids.begin(), ids.end()).size(), ids.size());
        EXPECT_FALSE(Contains(ids, 102)) << "blocked players are not offered";
        EXPECT_EQ(chooseWithSeed(seed), chooseWithSeed(seed));
    }
}

TEST(OpponentChoicesTest, OnlyFriendsSeenWithinTheLastWeekAreOffered) {
    std::vector<PlayerProfile> friends(7);
    for (int i = 0; i < 7; ++i) {
        friends[size_t(i)].PlayerId = 10 + i;
        friends[size_t(i)].LastSeenTime = 1'000'000 - i * 100'800; // the last one exactly a week ago
    }
    Random random(1);
    EXPECT_EQ(IdsOf(ChooseFriends(friends, {.CurrentOpponents = {15}}, 1'000'000, random)),
              (std::vector<std::int64_t>{14, 13, 12, 11, 10}));
}

TEST(OfferedMatchesTest, ThereAreAtMostFourRowsInAnOrderThatDependsOnTheSession) {
    const auto chooseWithSession = [](int rowsTaken, int session) {
        ListItems offers;
        for (int i = 0; i < 6; ++i) {
            offers.push_back(std::make_shared<ListCellData>());
            offers.back()->CellIndex = i;
        }
        std::vector<int> chosen;
        for (const auto& row : ChooseOffers(std::move(offers), rowsTaken, session)) chosen.push_back(row->CellIndex);
        return chosen;
    };
    EXPECT_EQ(chooseWithSession(0, 1).size(), 4u);
    EXPECT_EQ(chooseWithSession(3, 1).size(), 1u);
    EXPECT_TRUE(chooseWithSession(7, 1).empty());
    EXPECT_EQ(chooseWithSession(0, 5), chooseWithSession(0, 5));
    std::set<std::vector<int>> orders;
    for (int session = 0; session < 10; ++session) orders.insert(chooseWithSession(0, session));
    EXPECT_GT(orders.size(), 3u);
}

TEST(RematchTest, WithoutAnEarlierOpponentItIsAgainstAnyPlayer) {
    EXPECT_EQ(RematchOf(MakeMatch(7, MatchStatus_Complete, 100)).Opponent, 7);
    EXPECT_EQ(RematchOf({.Players = {1}, .MyPlayerId = 1}).Opponent, 0);
}

TEST(RematchTest, ItKeepsBuyInBoardSizeAndFormat) {
    Match match = MakeMatch(7, MatchStatus_Complete, 100);
    match.Difficulty = "Medium";
    match.FormatName = "Duel";
    match.StakesAmount = 12;
    const MatchOptions options = RematchOf(match).Options;
    EXPECT_EQ(options.difficulty, "Medium");
    EXPECT_EQ(options.format, "Duel");
    EXPECT_EQ(options.stakes, 12);
}

TEST_F(RunningGameTest, TheTutorialOfStakesTablesClosesAfterTheLastPage) {
    WrapErrors(HighStakesTutorialView::Display());
    for (int page = 0; page < 2; ++page) Tap("HighStakesTutorialView/ForwardButton");
    Tap("HighStakesTutorialView/continueButton");
    EXPECT_FALSE(driver.IsShown("HighStakesTutorialView"));
}

TEST_F(OnlineTest, ADuelCanBeginFromItsTutorial) {
    UnlockByTurns(24);
    game::SetCounter(*GameState::Player, "MatchesStarted", 10);
    (*GameState::Player->record.mutable_flags())["new_game_ignore"] = 1; // turns off prompts for a new match
    RunUntilIdle();
    Tap("PlayButton");
    Tap("aboutDuel");
    driver.Tap("ok");
    ASSERT_TRUE(Until([&] { return driver.IsShown("StartGameBtn"); }, 20'000));
    EXPECT_TRUE(ShownBoard()->Model().Match().IsDuelMatch());
    const std::string id = ShownBoard()->Model().Match().UniqueId;
    Start();
    const Match* leftMatch = ServiceLocator::Matches->Service().Find(id);
    EXPECT_TRUE(!leftMatch || leftMatch->IsComplete()) << "the match was given up";
}

TEST_F(OnlineTest, NewPlayersGetFastMatchesInsteadOfDuels) {
    UnlockByTurns(24);
    game::SetCounter(*GameState::Player, "MatchesStarted", 5);
    (*GameState::Player->record.mutable_flags())["new_game_ignore"] = 1; // turns off prompts for a new match
    ServiceLocator::UI->ActiveScene()->ShowScreen("CreateMatch");
    RunUntilIdle();
    Tap("FastMatchesOption");
    Tap("ok"); // closes the explanation
    ASSERT_TRUE(ShownBoard());
    EXPECT_TRUE(ShownBoard()->Model().Match().IsFastMatch());
}

class NewMatchTest : public OnlineTest {
protected:
    NewMatchTest() {
        UnlockByTurns(24);
        game::SetCounter(*GameState::Player, "MatchesStarted", 10);
        (*GameState::Player->record.mutable_flags())["new_game_ignore"] = 1; // turns off prompts for a new match
        Await(Enqueue(game::CreateSetExperimentOverridesCommand({{"ui_new_game", 1}})));
        RunUntilIdle();
        Tap("PlayButton");
    }
};

TEST_F(NewMatchTest, ThePlayerCanChooseABotFromTheList) {
    Tap("classic");
    EXPECT_TRUE(Until([&] { return driver.IsShown("opponentRow[4]"); }));
    Tap("opponentRow[3]");
    EXPECT_TRUE(Until([&] { return driver.IsShown("StartGameBtn"); }));
    ASSERT_EQ(ServiceLocator::Matches->CountUnfinishedMatches(), 1);
    const Match& match = ServiceLocator::Matches->AllMatches().begin()->second;
    EXPECT_TRUE(match.IsBotMatch);
    Tap("StartGameBtn");
    Pass();
    ASSERT_TRUE(Until([&] { return match.PendingTurn && !match.IsMyTurn(); }));
    const_cast<Match&>(match).PendingTurn->HappensOn += 60; // a reply that is due too soon gets no notification
    LocalNotifManager::Get().DoFullSchedule();
    EXPECT_TRUE(std::ranges::any_of(platform::Devices::Get().messages.Scheduled(), [&](const auto& notification) {
        return notification.second.title == match.PendingTurn->BotNextMovePNTitle;
    })) << "a notification is scheduled for the bot's turn";
}

TEST_F(NewMatchTest, ADuelSearchesForAnOpponentFirst) {
    game::Player& player = GameState::Player->record;
    (*player.mutable_flags())["has_seen_duel_match_tutorial"] = 1;
    (*player.mutable_flags())["has_seen_fast_match_tutorial"] = 1;
    // Uses `driver`, since the Tap() of this test class waits until the game is idle. If the bot has the first turn,
    // the game does not become idle.
    driver.Tap("lightningGameModeButton");
    EXPECT_TRUE(Until([&] { return driver.IsShown("StartGameBtn"); }, 20'000));
    ASSERT_EQ(ServiceLocator::Matches->CountUnfinishedMatches(), 1);
    EXPECT_TRUE(ServiceLocator::Matches->AllMatches().begin()->second.IsDuelMatch());

    const auto isWaiting = [&] { return driver.IsShown("WaitingForPlayerProfile"); };
    // Sets the service's clock to the game's clock, which runs faster in this test. Otherwise the bot's reply would be
    // due too early.
    const auto setServiceClock = [&] {
        std::int64_t secondsAhead = 0;
        host.Do([&](backend::Service& service) { secondsAhead = UnixNow() - service.GetContext().DeviceNow(); });
        host.SetClockOffset(secondsAhead);
    };
    for (int turn = 0; turn < 8 && !isWaiting(); ++turn) { // passes until the game waits for the bot
        setServiceClock();
        driver.Tap("StartGameBtn");
        ASSERT_TRUE(Until([&] { return ShownBoard()->Model().Phase() == MatchPhase::Playing; }));
        Pass();
        Until([&] { return isWaiting() || driver.IsShown("StartGameBtn"); }, 20'000);
    }
    ASSERT_TRUE(isWaiting());
    Match match = ShownBoard()->Model().Match();
    match.LastBotMoveOn = match.BotActsOn = 0; // the bot has not moved yet
    // After 12 matches, bots get their delays from a list. Some of these delays last for hours, so live matches do not
    // use the list.
    for (int i = 0; i < 12; ++i) player.add_recent_matches_completed();
    EXPECT_LT(GenerateBotAnswer(match, ShownBoard()->Model().State()).TurnDelay, 30)
        << "bots answer quickly in live matches";
    match.FormatName = "Default";
    for (int turn = 0; turn < 2; ++turn) {
        EXPECT_EQ(GenerateBotAnswer(match, ShownBoard()->Model().State()).TurnDelay, 40)
            << "in other formats, the bot keeps its first delay";
        engine->Step();
    }
    EXPECT_EQ(player.bot_delay_state().next_index(), 1) << "the next match uses the next delay";
    for (const char* exitButton : {"LobbyButton", "SoloButton", "NewMatchButton", "NextMatchButton"})
        EXPECT_FALSE(driver.IsShown(exitButton)) << exitButton;
    EXPECT_TRUE(Until([&] { return driver.IsShown("StartGameBtn") || driver.IsShown("SubmitButton"); }, 20'000))
        << "the match continues by itself";
}

} // namespace client
