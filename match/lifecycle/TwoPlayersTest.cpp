// Two clients play against each other through the real service.
#include "match/lifecycle/OnlineTest.h"

#include "app/PlayerPreferencesManager.h"
#include "app/util/Trial.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/OpponentLanguage.h"
#include "match/lifecycle/PlayedMatches.h"
#include "match/records/MatchRecords.h"
#include "match/stakes/GameStakesManager.h"
#include "services/identity/UserAccountManager.h"
#include "social/account/AccountCommands.h"
#include "state/ISimulationManager.h"
#include "ui/Loc.h"

#include <gmock/gmock.h>

namespace client {

namespace {

using Player = OnlineTest::OnlinePlayer;

const Trial badNetwork("bad_network", 3, 500, [](int seed, int rounds) {
    struct OnlineTestInstance : OnlineTest {
        void TestBody() override {}
        using GameTest::engine;
    } test;
    Player &one = test.SignIn(), &two = test.SignIn();
    test.host.InjectFaults(seed, 25);
    Random random(seed);
    MatchTotals totals;
    for (int i = 0; i < rounds; ++i) {
        PlayMatch(*test.engine, i % 2 ? std::array{&one, &two} : std::array{&two, &one}, random, totals);
        if (testing::Test::HasFatalFailure()) break;
    }
    // These numbers are printed instead of returned, since they differ between runs.
    fmt::print("{} turns, {} matches given up\n", totals.turns, totals.conceded);
    return fmt::format("{} matches, the same on both sides", totals.matches);
});

/// Begins a match for gems, in which each player takes a turn. Without these turns, the match could not be won.
std::string BeginForGems(OnlineTest& test, const Player& one, const Player& other, int stakes) {
    const auto begun = test.Await<CreateMatchResult>(
        one.matches->Starter().CreateCustomMatch(other.id, "test", {.difficulty = "Easy", .stakes = stakes}));
    const std::string id = begun.value().MatchState.UniqueId;
    EXPECT_TRUE(test.Await(other.social->Matches->DepositStakes(id, stakes)).Successful);
    for (const Player* player : {&one, &other}) test.PlayTurnAs(*player, id);
    return id;
}

} // namespace

TEST_F(OnlineTest, ARetryAfterALostResponseReturnsTheSameMatch) {
    OnlinePlayer &one = SignIn(), &two = SignIn();
    MatchStarter& starter = one.matches->Starter();
    int lostResponses = 0;
    for (int seed = 0; seed < 16; ++seed) {
        SCOPED_TRACE(seed);
        const auto begin = [&] {
            return Await<CreateMatchResult>(seed % 2
                                                ? starter.BeginMatch({.difficulty = "Easy", .forceBotMatch = true})
                                                : starter.CreateCustomMatch(two.id, "test", {.difficulty = "Easy"}));
        };
        host.InjectFaults(seed, 100);
        CreateMatchResult begun = begin();
        host.InjectFaults(0, 0);
        lostResponses += !begun;
        if (!begun) begun = begin();
        ASSERT_TRUE(begun);
        Await(one.social->Matches->RefreshMatches(false));
        EXPECT_EQ(one.matches->CountUnfinishedMatches(), 1);
        const Match* match = one.Find(begun->MatchState.UniqueId);
        ASSERT_TRUE(match && match->IsInProgress());
        EXPECT_EQ(match->Level, begun->GameState.level_id());
        EXPECT_TRUE(Await<bool>(one.matches->Turns().ConcedeMatch(*match)));
    }
    EXPECT_GT(lostResponses, 2);

    const OnlinePlayer& three = SignIn();
    const auto challenge = [&](const OnlinePlayer& player) {
        return Await<CreateMatchResult>(starter.CreateCustomMatch(player.id, "test", {.difficulty = "Easy"}));
    };
    host.LoseAnswers("Social/Match/CreateCustomMatch", 100);
    EXPECT_FALSE(challenge(two));
    host.LoseAnswers("Social/Match/CreateCustomMatch", 0);
    EXPECT_EQ(challenge(three).value().MatchState.OpponentId(), three.id)
        << "a challenge to another player creates a new match";
}

TEST_F(OnlineTest, TheBuyInIsTakenAgainAfterTheSaveIsRestored) {
    const OnlinePlayer me = Myself(), &other = SignIn();
    const struct {
        const char* name;
        const OnlinePlayer* givesUp;
        int expectedGems;
    } cases[] = {
        {"the match continues", nullptr, 0}, {"the player has lost", &me, 0}, {"the player has won", &other, 24}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        SetGems(12); // exactly the buy-in
        const game::Player savedPlayer = GameState::Player->record;
        const std::string id = BeginForGems(*this, me, other, 12);
        for (const OnlinePlayer* player : {&me, &other}) Await(player->social->Matches->RefreshMatches(false));
        if (c.givesUp) EXPECT_TRUE(Await<bool>(c.givesUp->matches->Turns().ConcedeMatch(*c.givesUp->Find(id))));
        Await(me.social->Matches->RefreshMatches(false));
        RunUntilIdle();
        EXPECT_EQ(GemsHeld(), c.expectedGems);
        GameState::Player->record = savedPlayer;
        EXPECT_EQ(GemsHeld(), 12);
        for (int times = 0; times < 2; ++times) {
            Await(me.social->Matches->RefreshMatches(false));
            RunUntilIdle();
            EXPECT_EQ(GemsHeld(), c.expectedGems);
        }
        if (c.givesUp) continue;
        const game::Player playerAfterPayment = GameState::Player->record;
        GameState::Player->record.clear_high_stakes();
        SetGems(11);
        Await(me.social->Matches->RefreshMatches(false));
        RunUntilIdle();
        EXPECT_EQ(GemsHeld(), 11);
        EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << "the match continues although the player cannot pay";
        GameState::Player->record = playerAfterPayment;
    }
}

TEST_F(OnlineTest, TheBuyInOfALostMatchIsRefunded) {
    constexpr int stakes = 12;
    game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, 100, GameTime::Now(),
                        game::GrantContextType::Admin);
    const OnlinePlayer me = Myself(), &other = SignIn();
    const auto runSql = [this](const char* sql) {
        host.Do([sql](backend::Service& service) { service.GetContext().data.Run(sql); });
    };
    const struct {
        const char* name;
        std::function<void(const std::string& id)> disturb;
        int refundedGems;
    } cases[] = {
        {"the service has deleted the match", [&](const std::string&) { runSql("DELETE FROM match"); }, stakes},
        {"the match is only hidden, and continues", [&](const std::string&) { runSql("UPDATE seat SET hidden = 1"); },
         0},
        {"the player has won without a notification, and the match was cleared",
         [&](const std::string& id) {
             Await(other.social->Matches->ConcedeMatch(id, {}, false));
             Await(me.social->Matches->ClearRecentMatches());
         },
         2 * stakes}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const int before = GemsHeld();
        c.disturb(BeginForGems(*this, me, other, stakes));
        host.Fail("Social/Match/DepositStakes", 2); // the first two requests fail
        for (int times = 0; times < 5; ++times) {
            Await(me.social->Matches->RefreshMatches(true));
            RunUntilIdle();
        }
        EXPECT_EQ(GemsHeld(), before - stakes + c.refundedGems);
    }
}

TEST_F(OnlineTest, AGuestsFriendsAndMatchesMoveToTheAccount) {
    game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, 100, GameTime::Now(),
                        game::GrantContextType::Admin);
    WrapErrors(Enqueue(game::CreateLogTurnTakenCommand({})));
    constexpr int stakes = 12;
    const int gems = GemsHeld();
    OnlinePlayer& other = SignIn();
    const std::int64_t guestId = Me();
    Await(other.social->UpdateFollowingStatus(true, guestId, false));
    const std::string matchId = ReceiveChallengeFrom(other), gemMatchId = ReceiveGemChallengeFrom(other, stakes);
    PlayTurnAs(Myself(), matchId);
    PlayTurnAs(other, matchId);
    ASSERT_TRUE(Await<std::optional<Match>>(ServiceLocator::GameStakes->DoBuyIn(*Myself().Find(gemMatchId))));
    const MatchRequest openRequest{.Difficulty = "Hard", .Locale = "en-US", .QueueName = "test"};
    const std::string openMatchId = Await(Myself().social->Matches->FindMatch(openRequest)).NewMatch.value().UniqueId;
    Await<CreateMatchResult>(
        ServiceLocator::Matches->Starter().StartMatch(*Myself().Find(openMatchId), {}, {.difficulty = "Hard"}, false));
    PlayTurnAs(Myself(), openMatchId);

    backend::ServiceClient account(host.Address());
    account.SignIn();
    account.Ask("Identity/AttachCredentials",
                {{"appId", 47},
                 {"credentials",
                  {{"credentialType", 2}, {"credentialKey", "anna@example.org"}, {"credentialValue", "secret"}}}});
    ASSERT_TRUE(
        Await(ServiceLocator::UserAccountManager->LoginToUserAccount("anna@example.org", "secret")).DidSwitchAccounts);
    host.Fail("Links/Link/Give", 4);
    Start();
    EXPECT_FALSE(OnlineMatches()) << "the game stays offline until the account's matches are available";
    Start();
    ASSERT_EQ(Me(), account.id);
    for (const std::string& id : {matchId, gemMatchId, openMatchId}) {
        const Match* match = Myself().Find(id);
        ASSERT_TRUE(match);
        const game::QuibbletGameState& board = *match->Board->State();
        EXPECT_TRUE(game::FindPlayer(board, account.id));
        EXPECT_FALSE(board.ShortDebugString().contains(fmt::format(": {} ", guestId)))
            << "placed letters belong to the account, too";
    }
    EXPECT_EQ(GemsHeld(), gems - stakes);
    PlayTurnAs(Myself(), gemMatchId);
    PlayTurnAs(Myself(), matchId);
    PlayTurnAs(other, matchId);
    EXPECT_EQ(other.Find(matchId)->OpponentId(), account.id);
    OnlinePlayer& stranger = SignIn();
    ASSERT_EQ(Await(stranger.social->Matches->FindMatch(openRequest)).NewMatch.value().UniqueId, openMatchId);
    const game::QuibbletGameState board = PlayTurnAs(stranger, openMatchId);
    EXPECT_TRUE(game::FindPlayer(board, stranger.id) && game::FindPlayer(board, account.id))
        << "both players are on the board";
    EXPECT_THAT(ServiceLocator::Social->Me().FollowerPlayerIds, testing::ElementsAre(other.id));

    Await(other.social->Matches->ConcedeMatch(gemMatchId, {}, false));
    Await(Myself().social->Matches->RefreshMatches(true));
    RunUntilIdle();
    EXPECT_EQ(GemsHeld(), gems + stakes);
    ASSERT_TRUE(ServiceLocator::UserAccountManager->SwitchToGuest());
    Start();
    RunUntilIdle();
    ASSERT_EQ(Me(), guestId);
    EXPECT_EQ(GemsHeld(), gems) << "the guest does not get back stakes of a match that now belongs to the account";
}

TEST_F(OnlineTest, TheBuyInOfAMatchThatNeverBeganIsRefundedAtTheNextStart) {
    game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, 100, GameTime::Now(),
                        game::GrantContextType::Admin);
    const int gems = GemsHeld();
    const auto created =
        Await(ServiceLocator::Social->Matches->CreateCustomMatch(SignIn().id, {.Difficulty = "Easy", .Stakes = 12}));
    ASSERT_TRUE(Await<std::optional<Match>>(ServiceLocator::GameStakes->DoBuyIn(created.NewMatch.value())));
    EXPECT_EQ(GemsHeld(), gems - 12);
    Start(); // the game restarts before the match has a board
    RunUntilIdle();
    EXPECT_EQ(GemsHeld(), gems);
}

TEST_F(OnlineTest, AGuestsGameGetsNoGemsForWinsOfTheAccount) {
    const auto createPlayedGame = [] {
        game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, 100, GameTime::Now(),
                            game::GrantContextType::Admin);
        WrapErrors(EnqueueTogether({game::CreateFinalizeAccountSetupCommand(), game::CreateLogTurnTakenCommand({})}));
        return GemsHeld();
    };
    const int before = createPlayedGame();
    ASSERT_TRUE(Await(ServiceLocator::UserAccountManager->AttachEmail("anna@example.org", "secret")).Successful);
    const OnlinePlayer me = Myself(), &other = SignIn();
    Await(other.social->Matches->ConcedeMatch(BeginForGems(*this, me, other, 12), {}, false));
    Await(me.social->Matches->RefreshMatches(true));
    RunUntilIdle();
    EXPECT_EQ(GemsHeld(), before + 12);
    EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
    RunUntilIdle();

    const TempFolder phone;
    engine.reset();
    platform::Devices::Use({phone.Path()});
    Start();
    const int guestGems = createPlayedGame();
    const auto signingIn = ServiceLocator::UserAccountManager->LoginToUserAccount("anna@example.org", "secret");
    ASSERT_TRUE(Until([&] { return driver.IsShown("TwoGamesDialog/here"); }));
    driver.Tap("TwoGamesDialog/here");
    ASSERT_TRUE(Await(signingIn).DidSwitchAccounts);
    Start();
    ASSERT_EQ(Me(), me.id);
    EXPECT_EQ(GemsHeld(), guestGems);
    engine.reset();
}

TEST_F(OnlineTest, RematchesRequestedByBothPlayersAreOneMatch) {
    OnlinePlayer &one = SignIn(), &two = SignIn();
    const auto requestRematch = [&](OnlinePlayer& player, std::int64_t opponentId) {
        const auto begun = Await<CreateMatchResult>(player.matches->Starter().CreateCustomMatch(
            opponentId, "rematch", {.difficulty = "Easy"}, "", "the last one"));
        return begun ? begun->MatchState : Match();
    };
    const Match first = requestRematch(one, two.id), second = requestRematch(two, one.id);
    EXPECT_TRUE(first.IsMyTurn());
    EXPECT_EQ(second.UniqueId, first.UniqueId);
    EXPECT_FALSE(second.IsMyTurn());
    EXPECT_TRUE(Await<bool>(two.matches->Turns().ConcedeMatch(second)));
    EXPECT_NE(requestRematch(two, one.id).UniqueId, first.UniqueId) << "a finished match is not reused";
}

TEST_F(OnlineTest, SimultaneousRematchRequestsCreateOneMatch) {
    OnlinePlayer &one = SignIn(), &two = SignIn();
    const auto requestRematch = [](OnlinePlayer& player, std::int64_t opponentId) {
        return player.matches->Starter().CreateCustomMatch(opponentId, "rematch", {.difficulty = "Easy"}, "",
                                                           "the last one");
    };
    const auto first = requestRematch(one, two.id), second = requestRematch(two, one.id);
    const CreateMatchResult firstResult = Await<CreateMatchResult>(first),
                            secondResult = Await<CreateMatchResult>(second);
    ASSERT_TRUE(firstResult && secondResult);
    EXPECT_EQ(firstResult->MatchState.UniqueId, secondResult->MatchState.UniqueId);
    EXPECT_NE(firstResult->MatchState.IsMyTurn(), secondResult->MatchState.IsMyTurn());
    Await(one.social->Matches->RefreshMatches(false));
    EXPECT_EQ(one.matches->CountUnfinishedMatches(), 1);
}

TEST_F(OnlineTest, SimultaneousSearchesForADuelCreateOneMatch) {
    OnlinePlayer &one = SignIn(), &two = SignIn();
    ASSERT_TRUE(Until([this] { return IsAnotherPlayerOnline(); }));
    const auto searchDuel = [](OnlinePlayer& player) {
        return player.matches->Starter().BeginMatch({.difficulty = "Easy", .format = "Duel"});
    };
    const auto first = searchDuel(one);
    EXPECT_TRUE(Until([&] { return one.matches->CountUnfinishedMatches() == 1; }))
        << "the first player waits in an open match";
    const CreateMatchResult secondResult = Await<CreateMatchResult>(searchDuel(two)),
                            firstResult = Await<CreateMatchResult>(first);
    ASSERT_TRUE(firstResult && secondResult);
    const std::string id = firstResult->MatchState.UniqueId;
    EXPECT_EQ(secondResult->MatchState.UniqueId, id);
    EXPECT_NE(firstResult->MatchState.IsMyTurn(), secondResult->MatchState.IsMyTurn());
    EXPECT_EQ(firstResult->GameState.level_id(), secondResult->GameState.level_id());

    host.SetClockOffset(200);
    Await(one.social->Matches->RefreshMatches(false));
    EXPECT_TRUE(one.Find(id)->IsComplete()) << "a match ends if the opponent does not return";
    EXPECT_TRUE(one.Find(id)->WinningPlayers.empty());
}

TEST_F(OnlineTest, ABotJoinsADuelAfterAFewSeconds) {
    OnlinePlayer& one = SignIn();
    SignIn(); // another player, who is online but does not join
    ASSERT_TRUE(Until([this] { return IsAnotherPlayerOnline(); }));
    const auto search = one.matches->Starter().BeginMatch({.difficulty = "Easy", .format = "Duel"});
    EXPECT_FALSE(Until([&] { return search.IsReady(); }, 300));
    host.SetClockOffset(11);
    const CreateMatchResult begun = Await<CreateMatchResult>(search);
    ASSERT_TRUE(begun);
    EXPECT_TRUE(begun->MatchState.IsBotMatch);
    EXPECT_EQ(one.matches->CountUnfinishedMatches(), 1);
}

TEST_F(OnlineTest, ADuelBeginsAlthoughOpponentsJoinButNeverStart) {
    OnlinePlayer &one = SignIn(), &two = SignIn();
    ASSERT_TRUE(Until([this] { return IsAnotherPlayerOnline(); }));
    const auto search = one.matches->Starter().BeginMatch({.difficulty = "Easy", .format = "Duel"});
    for (int visits = 1; visits < 20 && !Until([&] { return search.IsReady(); }, 300); ++visits) {
        Await(two.social->Matches->FindMatch(
            {.Difficulty = "Easy", .Format = "Duel", .Locale = "en-US", .QueueName = "MainQueue"}));
        host.SetClockOffset(5 * visits);
    }
    ASSERT_TRUE(search.IsReady()) << "the search must end";
    EXPECT_TRUE(search.Result() && search.Result()->MatchState.IsBotMatch);
}

TEST_F(OnlineTest, AnInvalidBoardOfAWaitingPlayerDoesNotPreventADuel) {
    OnlinePlayer& one = SignIn();
    SignIn(); // another player, who is online but does not join
    ASSERT_TRUE(Until([this] { return IsAnotherPlayerOnline(); }));
    const MatchRequest request{.Difficulty = "Easy", .Format = "Duel", .Locale = "en-US", .QueueName = "MainQueue"};
    int clockOffset = 0;
    for (const auto& board : {std::make_shared<StoredBoard>(game::QuibbletGameState()),
                              std::make_shared<StoredBoard>(R"("{\"rows\":\"x\",\"history\":[{}]}")", "")}) {
        OnlinePlayer& other = SignIn();
        Match waiting = Await(other.social->Matches->FindMatch(request)).NewMatch.value();
        waiting.StoreGameStateOnMatch = true;
        waiting.Board = board;
        Await(other.social->Matches->StartMatch(waiting, "", "Easy", "en-US", ""));
        const auto search = one.matches->Starter().BeginMatch({.difficulty = "Easy", .format = "Duel"});
        ASSERT_TRUE(Until([&] { return one.Find(waiting.UniqueId) && one.Find(waiting.UniqueId)->IsComplete(); }));
        EXPECT_TRUE(Until([&] { return one.matches->CountUnfinishedMatches() > 0; })) << "the search continues";
        host.SetClockOffset(clockOffset += 11);
        const auto begun = Await<CreateMatchResult>(search);
        ASSERT_TRUE(begun);
        Await<bool>(one.matches->Turns().ConcedeMatch(begun->MatchState, GivenUpBy::Player));
    }
}

TEST_F(OnlineTest, ABoardCreatedLaterCanBePlayed) {
    const OnlinePlayer& one = SignIn();
    const Match createdMatch =
        Await(one.social->Matches->FindMatch({.Difficulty = "Easy", .Locale = "en-US", .IsBotMatch = true}))
            .NewMatch.value();
    EXPECT_FALSE(Await(one.matches->Boards().FetchMatchState(createdMatch))) << "the match has no board yet";
    ASSERT_TRUE(
        Await<CreateMatchResult>(one.matches->Starter().StartMatch(createdMatch, {}, {.difficulty = "Easy"}, false)));
    EXPECT_EQ(one.matches->FindPlayable().size(), 1u);
}

TEST_F(OnlineTest, AWinCountsWithAnUnknownDifficultyFromTheOpponent) {
    const OnlinePlayer& other = SignIn();
    const std::string id =
        Await(other.social->Matches->CreateCustomMatch(Me(), {.Difficulty = "Enormous"})).NewMatch.value().UniqueId;
    Await(ServiceLocator::Social->Matches->RefreshMatches(false));
    EXPECT_EQ(Myself().Find(id)->GetLeagueActionKey(), "WinEasyMatch");
}

TEST_F(OnlineTest, FrequentMatchUpdatesCauseFewRefreshes) {
    MatchManager& matches = *ServiceLocator::Social->Matches;
    const auto refreshCount = std::make_shared<int>(0);
    matches.OnMatchDataRefreshed.Add(matches, [refreshCount] { ++*refreshCount; });
    const platform::Seconds end = platform::MainLoop::Get().RealTime() + platform::Seconds(5);
    Until([&] {
        matches.ProcessMatchUpdated("his");
        ServiceLocator::Social->Chat->dataUpdated({.Subject = "Missed"}); // sent after each loss of the connection
        return platform::MainLoop::Get().RealTime() > end;
    });
    EXPECT_GT(*refreshCount, 1);
    EXPECT_LT(*refreshCount, 8);
}

TEST_F(OnlineTest, ATurnSentTwiceCountsOnce) {
    OnlinePlayer &one = SignIn(), &two = SignIn();
    const auto begun =
        Await<CreateMatchResult>(one.matches->Starter().CreateCustomMatch(two.id, "test", {.difficulty = "Easy"}));
    ASSERT_TRUE(begun);
    const Match match = *one.Find(begun->MatchState.UniqueId);
    Random random(1);
    const auto state = PlayTurn(match, *Await(one.matches->Boards().FetchMatchState(match)), random);
    // Sends the same turn twice. This happens if the player leaves the match while the turn is being sent, and then
    // opens the match and submits the turn again.
    EXPECT_TRUE(Await<PassTurnResult>(one.matches->Turns().PassTurn(match, state, {})).WasSuccessful);
    const auto secondResult = Await<PassTurnResult>(one.matches->Turns().PassTurn(match, state, {}));
    EXPECT_FALSE(secondResult.WasSuccessful);
    EXPECT_TRUE(secondResult.IsOutdated) << "the caller has to show the current state of the match";

    PlayTurnAs(two, match.UniqueId);
    EXPECT_FALSE(Await<bool>(one.matches->Turns().ConcedeMatch(match, GivenUpBy::Opponent)))
        << "the opponent has taken a turn, so the match does not end";
}

TEST_F(OnlineTest, OnlyAVictoryIsAnnouncedToTheOpponent) {
    OnlinePlayer &one = SignIn(), &two = SignIn();
    for (const GivenUpBy givenUpBy : {GivenUpBy::Opponent, GivenUpBy::Player}) {
        const auto begun =
            Await<CreateMatchResult>(one.matches->Starter().CreateCustomMatch(two.id, "test", {.difficulty = "Easy"}));
        ASSERT_TRUE(begun);
        const std::string id = begun->MatchState.UniqueId;
        const bool isVictory = givenUpBy == GivenUpBy::Player;
        if (isVictory)
            for (OnlinePlayer* player : {&one, &two}) PlayTurnAs(*player, id);
        EXPECT_TRUE(Await<bool>(one.matches->Turns().ConcedeMatch(*one.Find(id), givenUpBy)));
        Await(two.social->Matches->RefreshMatches(false));
        EXPECT_EQ(two.Find(id)->HasWon(), isVictory);
        EXPECT_EQ(two.Find(id)->LastMoveMeta.contains("gave up"), isVictory);
    }
}

TEST_F(OnlineTest, ABotJoinsAMatchWithoutAnOpponent) {
    OnlinePlayer& one = SignIn();
    SignIn(); // another player, who is online but does not join
    const MatchResponse found = Await(one.social->Matches->FindMatch({.Difficulty = "Easy", .Locale = "en-US"}));
    ASSERT_TRUE(found.NewMatch);
    const auto begun = Await<CreateMatchResult>(
        one.matches->Starter().StartMatch(*found.NewMatch, std::nullopt, {.difficulty = "Easy"}, false));
    ASSERT_TRUE(begun);
    const std::string id = begun->MatchState.UniqueId;
    Random random(1);
    ASSERT_TRUE(PlayAndSendTurn(*engine, one, begun->MatchState, random));
    ASSERT_FALSE(one.Find(id)->IsMyTurn());
    host.SetClockOffset(700);
    ComeBackAfter(platform::Seconds(1000)); // more than the 700 s by which the service's clock is ahead
    Await(one.social->Matches->RefreshMatches(false));
    // Waits until the game's clock reaches the time of the bot's turn. The service's clock may be slightly ahead.
    ASSERT_TRUE(Until([&] { return one.Find(id)->BotActsOn <= UnixNow(); }));
    host.Fail("Social/Match/PassTurn", 99);
    Await<int>(one.matches->Bots().AdvanceBotGames());
    host.Fail("Social/Match/PassTurn", 0);
    EXPECT_FALSE(one.Find(id)->IsMyTurn());
    ComeBackAfter(platform::Seconds(6)); // now the game resends the bot's turn
    Match unreadableMatch = *one.Find(id);
    unreadableMatch.UniqueId = " comes first";
    unreadableMatch.Board = std::make_shared<StoredBoard>("{", unreadableMatch.UniqueId);
    one.social->Matches->ShowMatch(unreadableMatch);
    Await<int>(one.matches->Bots().AdvanceBotGames());
    EXPECT_TRUE(one.Find(id)->IsMyTurn()) << "a damaged match does not block the others";
    EXPECT_EQ(one.Find(id)->Board->State()->history_size(), 2);
    EXPECT_TRUE(IsBotActionDue(UnixNow() + 2 * 86400, UnixNow())) << "a date this far ahead comes from a wrong clock";
}

TEST_F(OnlineTest, NotificationsAreInTheOpponentsLanguage) {
    ServiceLocator::Preferences->SetLocale("ru");
    const OnlinePlayer& two = SignIn();
    ServiceLocator::Preferences->SetLocale("en-US");
    Await(ServiceLocator::Social->LoadPlayerProfiles({two.id}));
    Match match;
    match.MyPlayerId = Me();
    match.Players = {match.MyPlayerId, two.id};
    EXPECT_EQ(InOpponentsLanguage(match, [] { return Loc::alize("pn_your_move"); }), "Ваш ход!");
    EXPECT_EQ(Loc::alize("pn_your_move"), "Make your move!");
}

TEST_F(OnlineTest, InvalidBoardsAreRejectedButLongMatchesAreNot) {
    auto board = Await<CreateMatchResult>(
                     OnlineMatches()->Starter().CreateCustomMatch(SignIn().id, "test", {.difficulty = "Hard"}))
                     .value()
                     .GameState;
    EXPECT_GT(board.remaining_letters_size(), 30);
    // Simulates a very long match: two turns for each letter in the bag.
    for (int turn = 0; turn < 2 * board.remaining_letters_size(); ++turn) board.add_history();
    EXPECT_EQ(FindBoardFault(board), std::nullopt);
    constexpr int huge = 2'000'000'000;
    using Board = game::QuibbletGameState;
    const struct {
        const char* consequence;
        void (*damage)(Board& board);
    } cases[] = {
        {"a negative score lowers the player's total for good",
         [](Board& b) { b.mutable_players(0)->set_score(-huge); }},
        {"a multiplier causes an integer overflow",
         [](Board& b) { b.mutable_multipliers(0)->set_multiplier_amount(huge); }},
        {"a bonus causes an integer overflow", [](Board& b) { b.mutable_bonuses(0)->set_bonus_amount(huge); }},
        {"thousands of modifiers take hours to show",
         [](Board& b) {
             for (int i = 0; i < 4000; ++i) b.mutable_history(0)->add_modifiers()->mutable_word_completed();
         }},
        {"an invalid timestamp prevents saving the board",
         [](Board& b) { b.mutable_history(0)->mutable_turn_finished_on()->set_seconds(huge * 1000L); }},
        {"a long difficulty name is added to the player's save",
         [](Board& b) { b.set_difficulty(std::string(100'000, 'x')); }},
        {"a long theme name makes the next turn too large for the service",
         [](Board& b) { b.set_theme(std::string(30'000, '<')); }},
        {"duplicate words score several times", [](Board& b) { *b.add_hints() = b.hints(0); }},
        {"a long level name displaces the recently played levels",
         [](Board& b) { b.set_level_id(std::string(60'000, 'x')); }},
        {"a picture name leads to another URL", [](Board& b) { b.mutable_hints(0)->set_icon("../../../Discover?"); }},
        {"hundreds of missing pictures are requested repeatedly",
         [](Board& b) {
             b.set_rows(40);
             b.set_cols(40);
             for (int i = 0; i < 1000; ++i) (*b.add_hints() = b.hints(0)).set_icon(fmt::format("icon_{}", i));
         }},
        {"a row number causes an integer overflow", [](Board& b) { b.mutable_hints(0)->set_row(INT_MAX); }}};
    for (const auto& c : cases) {
        Board damagedBoard = board;
        c.damage(damagedBoard);
        EXPECT_TRUE(FindBoardFault(damagedBoard)) << c.consequence;
    }
}

TEST_F(OnlineTest, AMatchCanBePlayedToItsEnd) {
    Random random(1);
    MatchTotals totals;
    Player &one = SignIn(), &two = SignIn();
    PlayMatch(*engine, {&one, &two}, random, totals);
    EXPECT_EQ(totals.matches, 1);
}

} // namespace client
