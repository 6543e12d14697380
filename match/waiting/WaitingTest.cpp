// Tests the board during the opponent's turn.
#include "cosmetics/CosmeticsManager.h"
#include "match/board/TurnLetters.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/OnlineTest.h"
#include "match/powerups/HelpOfferDialog.h"
#include "match/presentation/MatchEmojiSequence.h"
#include "match/QuibbletsGameboard.h"
#include "match/rules/TurnProgress.h"
#include "match/waiting/EndTurnVideo.h"
#include "match/waiting/OnlineOpponent.h"
#include "match/waiting/QuibbletChatView.h"
#include "platform/draw/Text.h"
#include "services/social/chat/GameChatManager.h"
#include "simulation/VideoReward.h"
#include "state/TestHook.h"
#include "ui/places/HomeEntries.h"

namespace client {

TEST(EndTurnVideoTest, VideosAreLimitedPerTurnAndPerDay) {
    const VideoLimits defaultLimits{.DaysSinceInstall = 3, .TenureDays = 14, .MaxPerTurn = 1, .MaxPerDay = 5};
    const auto checkLimits = [&](auto change) {
        VideoLimits limits = defaultLimits;
        change(limits);
        return std::pair(limits.IsTurnLimited(), limits.IsDayLimited());
    };
    EXPECT_EQ(checkLimits([](auto&) {}), std::pair(false, false));
    EXPECT_EQ(checkLimits([](auto& l) { l.WatchedThisTurn = 1; }), std::pair(true, false));
    EXPECT_EQ(checkLimits([](auto& l) { l.WatchedToday = 5; }), std::pair(false, true));
    EXPECT_EQ(checkLimits([](auto& l) { l.WatchedToday = 9, l.WatchedThisTurn = 9, l.DaysSinceInstall = 15; }),
              std::pair(false, false))
        << "the limits end after the first weeks";
    EXPECT_EQ(checkLimits([](auto& l) { l.WatchedToday = 2, l.FrequencyVariant = 2, l.DaysSinceInstall = 15; }),
              std::pair(false, true));
    EXPECT_EQ(BoostedVideoCoins(25, 2), 62);
    EXPECT_EQ(BoostedVideoCoins(25, 3), 75);
}

class WaitingTest : public OnlineTest {
protected:
    WaitingTest() {
        UnlockByTurns(24);
        opponent = &SignIn();
        id = ReceiveChallengeFrom(*opponent);
        Tap("ContinueButton");
    }
    ~WaitingTest() override { TurnProgressBars::Add(TurnProgressBars::Missions, {}); }

    void PlayOpponentTurn() { OnlineTest::PlayTurnAs(*opponent, id); }
    void TakeTurn() {
        Tap("StartGameBtn");
        Pass();
        RunUntilIdle();
    }
    /// Loads the opponent's turn from the service.
    void LoadOpponentTurn() { Await(ServiceLocator::Social->Matches->RefreshMatches(false)); }
    int TurnsAtService() {
        Await(opponent->social->Matches->RefreshMatches(false));
        return opponent->Find(id)->TurnCount;
    }
    std::shared_ptr<ChatRoom> EnterRoom() {
        auto room = Await(opponent->social->Chat->BeginJoinRoomIfRequired(*opponent->Find(id)->ChatRoom));
        EXPECT_TRUE(room);
        return room;
    }

    OnlinePlayer* opponent = nullptr;
    std::string id;
};

TEST_F(WaitingTest, WaitingPanelShowsTheProgressOfTheTurn) {
    TurnProgressBars::Add(TurnProgressBars::DailyGoal, [](const TurnSummary&) -> std::optional<TurnProgress> {
        throw std::runtime_error("broken");
    });
    TurnProgressBars::Add(TurnProgressBars::Missions, [](const TurnSummary&) {
        return std::optional(TurnProgress{"Art/Icons/Star", "Three turns", 1, 2, 3});
    });
    TakeTurn();
    EXPECT_TRUE(driver.IsShown("NotYourTurnOverlay"));
    EXPECT_EQ(Read("NotYourTurnOverlay/Title"), "Three turns");
    EXPECT_EQ(Read("NotYourTurnOverlay/progressBarText"), "2/3");
    TurnProgressBars::Add(TurnProgressBars::DailyGoal, {});
}

TEST_F(WaitingTest, LargeButtonLeadsToAMatchThatWaitsForThePlayer) {
    TakeTurn();
    EXPECT_TRUE(driver.IsShown("NotYourTurnOverlay/NewMatchButton"));
    EXPECT_TRUE(driver.IsShown("NotYourTurnOverlay/LobbyButton"));
    const std::string nextMatchId = ReceiveChallengeFrom(*opponent);
    EXPECT_FALSE(driver.IsShown("NotYourTurnOverlay/NewMatchButton"));
    Tap("NotYourTurnOverlay/NextMatchButton");
    EXPECT_EQ(ShownBoard()->Model().Match().UniqueId, nextMatchId);
}

TEST_F(WaitingTest, LiveMarkIsShownWhileTheOpponentPlays) {
    TakeTurn();
    EXPECT_FALSE(driver.IsShown("LiveMark"));
    const auto room = EnterRoom();
    opponent->social->Chat->SendUserMessage({.Text = "**_TurnStarted_**", .Format = "GameplayUpdate", .Persist = false},
                                            room->RoomId);
    EXPECT_TRUE(Until([&] { return driver.IsShown("LiveMark"); }));
    room->LeaveChatRoom();
    EXPECT_TRUE(Until([&] { return !driver.IsShown("LiveMark"); }));
}

TEST_F(WaitingTest, TheOpponentMayBeginWhileTheTurnIsStillShown) {
    const auto board = GameState::Gameboard.lock();
    Tap("StartGameBtn");
    Pass();
    ASSERT_TRUE(Until([&] { return board->Model().Match().ActivePlayer == opponent->id; }));
    ASSERT_FALSE(driver.IsShown("NotYourTurnOverlay"));
    board->node->Get<OnlineOpponent>()->ShowLiveDisplay(true);
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("LiveMark"));
}

TEST_F(WaitingTest, RetryContinuesIfTheServiceAlreadyHasTheTurnAndAReply) {
    host.Fail("Social/Match/PassTurn", 100);
    TakeTurn();
    ASSERT_TRUE(driver.IsShown("retryTurn"));
    host.Fail("Social/Match/PassTurn", 0);
    const auto board = GameState::Gameboard.lock();
    const Match match = board->Model().Match();
    const auto sent = PlayTurn(match, board->Model().State(), random);
    EXPECT_TRUE(Await<PassTurnResult>(OnlineMatches()->Turns().PassTurn(match, sent, {})).WasSuccessful);
    PlayOpponentTurn();
    EXPECT_TRUE(Until([&] { return driver.IsShown("StartGameBtn"); }));
    EXPECT_EQ(board->Model().State().history_size(), TurnsAtService());
}

TEST_F(WaitingTest, VideosPayCoinsAndAFailedVideoDoesNotDelayTheReply) {
    static bool fails;
    fails = true;
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const game::TestHook watch(game::FeatureHooks::WatchRewardedVideo,
                               [](game::RewardedVideoOffer offer) -> platform::Task<game::WatchedVideo> {
                                   co_await platform::NextFrame();
                                   if (fails) throw std::runtime_error("the ad SDK has failed");
                                   co_return co_await GiveVideoReward(std::move(offer));
                               });
    const auto awaitReply = [&] {
        PlayOpponentTurn();
        return Until([&] { return driver.IsShown("StartGameBtn"); });
    };
    TakeTurn();
    Tap("Video/activeButton");
    ASSERT_TRUE(awaitReply());

    fails = false;
    (*GameState::Player->record.mutable_flags())["EOT_RV_DailyCount"] = 2;
    TakeTurn();
    const int before = CoinsHeld();
    Tap("Video/activeButton");
    EXPECT_EQ(CoinsHeld(), before + 3);
    EXPECT_FALSE(driver.IsShown("Video")) << "one video per turn";
    ASSERT_TRUE(awaitReply());
    TakeTurn();
    EXPECT_TRUE(driver.IsShown("Video/limitedButton")) << "three videos per day";
    Tap("NotYourTurnOverlay/NewMatchButton");
    EXPECT_TRUE(driver.IsShown("StartGameBtn")) << "another match opens";
}

TEST_F(WaitingTest, ChatShowsAButtonWhenThePlayersTurnHasCome) {
    TakeTurn();
    Tap("ChatButton");
    EXPECT_FALSE(driver.IsShown("YourTurnButton"));
    PlayOpponentTurn();
    LoadOpponentTurn();
    ASSERT_TRUE(Until([&] { return driver.IsShown("YourTurnButton"); }));
    Tap("YourTurnButton");
    EXPECT_TRUE(Until([&] { return driver.IsShown("StartGameBtn"); }));
}

TEST_F(WaitingTest, MessagesReadInTheChatAreNotUnreadAtHome) {
    const auto room = EnterRoom();
    Tap("ChatButton");
    room->SendUserMessage("Good luck!");
    EXPECT_TRUE(Until([&] { return driver.IsShown("SentOnLabel"); }));
    // Clients send each chat message twice: to the chat room and to the match. Here the match receives it three seconds
    // later.
    host.SetClockOffset(3);
    Await<MatchResponse>(opponent->social->Matches->PostUserChatMessage(id, "Good luck!", "", "", false, UnixNow()));
    LoadOpponentTurn();
    host.CloseWebSockets();
    ASSERT_TRUE(Until([] { return !ServiceLocator::Social->Chat->IsConnected(); }));
    EXPECT_FALSE(ShownBoard()->node->GetBelow<QuibbletChatView>()->Send("Thanks!"))
        << "the message stays in the text field";
    ASSERT_TRUE(Until(
        [&] { return ServiceLocator::Social->Chat->IsConnected() && opponent->social->Chat->IsConnected(); }, 20'000));
    EnterRoom()->SendUserMessage("Still there?");
    EXPECT_TRUE(Until([&] {
        return std::ranges::any_of(ShownBoard()->node->GetAllBelow<platform::Text>(),
                                   [](const auto* text) { return text->GetText() == "Still there?"; });
    })) << "the chat continues after the connection is restored";
    Tap("CloseChat");
    PressBack();
    ASSERT_TRUE(driver.IsShown("ContinueButton"));
    EXPECT_FALSE(driver.IsShown("chatBadgeText"));
}

TEST_F(WaitingTest, MessagesArriveThoughTheSenderLeftAndReturned) {
    const auto firstRoom = EnterRoom();
    const std::string roomId = firstRoom->RoomId;
    host.CloseWebSockets();
    firstRoom->SendUserMessage("Good luck!");
    firstRoom->LeaveChatRoom();
    const auto countArrived = [&] {
        const auto room = ServiceLocator::Social->Chat->FindRoom(roomId);
        return room ? std::ranges::count(room->LoadedMessages, "Good luck!", &ChatMessage::Text) : 0;
    };
    EXPECT_TRUE(Until([&] { return countArrived() == 1; }, 20'000));
    for (int visit = 0; visit < 2; ++visit) EnterRoom()->LeaveChatRoom();
    EnterRoom()->SendUserMessage("Are you there?");
    EXPECT_TRUE(Until([&] {
        const auto room = opponent->social->Chat->FindRoom(roomId);
        return room && !room->LoadedMessages.empty() && room->LoadedMessages.back().Text == "Are you there?";
    })) << "a message to a room that was left and entered again arrives";
    EXPECT_EQ(countArrived(), 1);
}

TEST_F(WaitingTest, TurnBeginsAfterTheChatIsClosed) {
    const auto board = GameState::Gameboard.lock();
    board->StartGameLoop();
    board->node->GetBelow<QuibbletChatView>()->Open(board->Model().Match()); // opens the chat as the match list does
    driver.Wait(platform::Seconds(5));
    EXPECT_EQ(board->Model().Phase(), MatchPhase::ShowingUnseenTurn);
    board->node->GetBelow<QuibbletChatView>()->OnBackClicked();
    driver.Wait(platform::Seconds(15));
    EXPECT_EQ(board->Model().Phase(), MatchPhase::StartingTurn);
    driver.Tap("StartGameBtn");
    driver.Tap("ChatButton"); // is still shown until the letters have appeared
    driver.Wait(platform::Seconds(5));
    EXPECT_EQ(board->Model().Phase(), MatchPhase::StartingTurn);
    PressBack();
    driver.Wait(platform::Seconds(2));
    EXPECT_EQ(board->Model().Phase(), MatchPhase::Playing);
}

TEST_F(WaitingTest, AnEmojiReachesTheOtherSide) {
    const auto room = EnterRoom();
    EXPECT_TRUE(Until([&] { return driver.IsShown("emojiButton"); }));
    driver.Tap("emojiButton");
    Tap("ChatButton");
    EXPECT_FALSE(driver.IsShown("emojiContainer")) << "the emoji panel closes when the chat opens";
    PressBack();
    EXPECT_FALSE(driver.IsShown("ChatView")) << "the back button closes the chat first";
    Tap("StartGameBtn");
    EXPECT_TRUE(driver.IsShown("SubmitButton"));
    EXPECT_FALSE(driver.IsShown("ChatButton")) << "there is no chat during the player's turn";
    driver.Tap("emojiButton");
    driver.Tap("emojiWidgets[0]");
    EXPECT_TRUE(Until([&] { return room->GetLastEmojiMessage(Me()); }));

    const auto* playerEmoji = room->GetLastEmojiMessage(Me());
    room->SendUserMessageWithSubType(playerEmoji->Text, ChatMessageSubType::Emoji);
    EXPECT_TRUE(Until([&] { return driver.IsShown("emojiBubble"); }))
        << "the opponent's emoji appears during the player's turn";
    EXPECT_TRUE(Until([&] { return !driver.IsShown("emojiBubble"); }));

    EXPECT_TRUE(Until([&] { return driver.IsShown("emojiButton"); }));
    driver.Tap("emojiButton");
    driver.Tap("muteStateSwitch");
    EXPECT_TRUE(ServiceLocator::CosmeticsManager->IsEmojiesMuted());
    const auto showEmojiAgain = [&] {
        GameState::Player->record.mutable_flags()->erase("last_emoji_" + id);
        ShownBoard()->node->Get<MatchEmojiSequence>()->ShowReceivedEmoji();
        return driver.IsShown("emojiBubble");
    };
    EXPECT_FALSE(showEmojiAgain());
    WrapErrors(ServiceLocator::CosmeticsManager->SetEmojiesMuted(false));
    Await(OnlineMatches()->Service().UpdateBlockList(opponent->id, true));
    EXPECT_FALSE(showEmojiAgain()) << "emojis of blocked players are hidden";
    Await(OnlineMatches()->Service().UpdateBlockList(opponent->id, false));
    EXPECT_TRUE(showEmojiAgain());
    for (const std::string unknown : {"emoji_of_a_later_version", "e_cosmetic_frame_gold"}) {
        room->SendUserMessageWithSubType(unknown, ChatMessageSubType::Emoji);
        const auto playersRoom = ServiceLocator::Social->Chat->FindRoom(room->RoomId);
        EXPECT_TRUE(Until([&] { return playersRoom->GetLastEmojiMessage(opponent->id)->Text == unknown; }));
        EXPECT_TRUE(Until([&] { return !driver.IsShown("emojiBubble"); }));
        EXPECT_FALSE(showEmojiAgain()) << unknown;
    }
}

TEST_F(WaitingTest, ResultAppearsSoonAfterTheLastTurnAndItsEmoji) {
    const auto room = EnterRoom();
    PressBack();
    for (bool isMine = true, isOver = false; !isOver; isMine = !isMine) {
        GameMatchManager& matches = isMine ? *ServiceLocator::Matches : *opponent->matches;
        Await(matches.Service().RefreshMatches(false));
        const Match match = *matches.Service().Find(id);
        const auto before = *Await(matches.Boards().FetchMatchState(match));
        auto state = PlayTurn(match, before, random);
        isOver = game::IsMatchOver(state, match.MyPlayerId, false);
        if (isOver && isMine) { // passes without a letter instead, so that the opponent takes the last turn
            state = PlayTurn(match, before, random, 0);
            isOver = false;
        }
        MatchTurns& turns = matches.Turns();
        EXPECT_TRUE(
            Await<PassTurnResult>(isOver ? turns.CompleteMatch(match, state, game::DetermineWinner(state), "over", {})
                                         : turns.PassTurn(match, state, {}))
                .WasSuccessful);
    }
    room->SendUserMessageWithSubType("e_cosmetic_emoji_wow", ChatMessageSubType::Emoji);
    LoadOpponentTurn();
    RunUntilIdle();
    ServiceLocator::Matches->OnOpenMatchRequested(id);
    EXPECT_TRUE(Until([&] { return ShownBoard() && ShownBoard()->Model().Phase() == MatchPhase::ShowingUnseenTurn; }));
    const auto startTime = platform::MainLoop::Get().RealTime();
    EXPECT_TRUE(Until([&] { return driver.IsShown("turnEmoji"); }));
    EXPECT_TRUE(Until([&] { return driver.IsShown("GameOverOverlay"); }));
    EXPECT_LT((platform::MainLoop::Get().RealTime() - startTime).count(), 5);

    const std::string nextMatchId = ReceiveChallengeFrom(*opponent);
    OnlineTest::PlayTurnAs(Myself(), nextMatchId);
    for (const OnlinePlayer& player : {*opponent, Myself(), *opponent}) OnlineTest::PlayTurnAs(player, nextMatchId, 0);
    CloseOpenDialogs();
    ServiceLocator::Matches->OnOpenMatchRequested(nextMatchId);
    RunUntilIdle();
    Tap("StartGameBtn");
    Tap("SubmitButton");
    Await(opponent->social->Matches->RefreshMatches(false));
    EXPECT_TRUE(opponent->Find(nextMatchId)->IsComplete()) << "the match also ends with the player's last turn";
}

TEST_F(WaitingTest, TurnThatCannotBeSentIsKeptOrSentAgain) {
    const auto& record = GameState::Player->record;
    const int turns = game::TotalTurnsAndFTUETurns(record), serviceTurns = TurnsAtService();
    host.Fail("Social/Match/PassTurn", 100);
    TakeTurn();
    ASSERT_TRUE(driver.IsShown("retryTurn"));
    Tap("cancelTurn");
    const QuibbletsGameboard& board = *GameState::Gameboard.lock();
    EXPECT_EQ(board.Model().Phase(), MatchPhase::Idle) << "the match is closed, even if no time is left in the turn";
    ServiceLocator::UI->CloseAllDialogs(); // closes the dialogs of the home screen
    ServiceLocator::Matches->OnOpenMatchRequested(id);
    RunUntilIdle();
    EXPECT_EQ(board.Model().Phase(), MatchPhase::Playing);
    EXPECT_FALSE(board.node->Get<TurnLetters>()->AllLetters().empty());
    EXPECT_EQ(game::TotalTurnsAndFTUETurns(record), turns);
    EXPECT_EQ(TurnsAtService(), serviceTurns);

    Pass();
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("retryTurn"));
    ServiceLocator::Matches->OnOpenMatchRequested(id); // opens the match again while the game offers to retry
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("retryTurn"));
    Pass();
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("retryTurn"));
    host.Fail("Social/Match/PassTurn", 0);
    Tap("retryTurn");
    EXPECT_TRUE(driver.IsShown("NotYourTurnOverlay"));
    EXPECT_EQ(game::TotalTurnsAndFTUETurns(record), turns + 1);
    EXPECT_EQ(TurnsAtService(), serviceTurns + 1);
}

TEST_F(WaitingTest, MatchContinuesByItselfWhenALateTurnArrives) {
    const int turns = game::TotalTurnsAndFTUETurns(GameState::Player->record);
    Tap("StartGameBtn");
    auto& httpClient = platform::HttpClient::Get();
    const auto frameWait = httpClient.FrameWait();
    httpClient.SetFrameWait(frameWait, 1000); // delays each request by 1000 frames
    Pass();
    EXPECT_TRUE(Until([&] { return driver.IsShown("retryTurn"); }));
    httpClient.SetFrameWait(frameWait);
    EXPECT_TRUE(Until([&] { return driver.IsShown("NotYourTurnOverlay"); }));
    EXPECT_EQ(game::TotalTurnsAndFTUETurns(GameState::Player->record), turns + 1);
}

TEST_F(WaitingTest, TurnIsKeptWhileThePlayerSignsInAgain) {
    const int serviceTurns = TurnsAtService();
    Tap("StartGameBtn");
    host.Do([](backend::Service& service) { // signs the player out, as a new password would
        service.GetContext().data.Run("UPDATE account SET generation = generation + 1 WHERE id = "
                                      "(SELECT account FROM player WHERE id = ?)",
                                      GameState::GameAccountId);
    });
    Pass();
    RunUntilIdle();
    Tap("SessionPanicPopup/ButtonGO");
    CloseOpenDialogs();
    ServiceLocator::Matches->OnOpenMatchRequested(id);
    RunUntilIdle();
    EXPECT_FALSE(GameState::Gameboard.lock()->node->Get<TurnLetters>()->AllLetters().empty());
    Pass();
    RunUntilIdle();
    EXPECT_EQ(TurnsAtService(), serviceTurns + 1);
}

TEST_F(WaitingTest, ConcessionEndsTheMatchDuringThePlayersTurn) {
    Tap("StartGameBtn");
    const auto board = GameState::Gameboard.lock();
    ASSERT_EQ(board->Model().Phase(), MatchPhase::Playing);
    EXPECT_TRUE(Await<bool>(opponent->matches->Turns().ConcedeMatch(*opponent->Find(id))));
    LoadOpponentTurn();
    RunUntilIdle();
    EXPECT_EQ(board->Model().Phase(), MatchPhase::Over);
    EXPECT_TRUE(driver.IsShown("GameOverOverlay"));
    EXPECT_FALSE(driver.IsShown("SubmitButton"));
}

TEST_F(WaitingTest, ExpiredMatchClosesAnOfferOfMoreTime) {
    Tap("StartGameBtn");
    WrapErrors(HelpOfferDialog::Display({.Header = "More time?", .Body = "", .IsFree = true, .Source = "test"}));
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("HelpOfferDialog"));
    host.Do([](backend::Service& service) { service.GetContext().data.Run("UPDATE match SET expires = 1"); });
    Await(opponent->social->Matches->RefreshMatches(false)); // makes the service end the match
    EXPECT_TRUE(Until([&] { return driver.IsShown("GameOverOverlay"); }));
    EXPECT_FALSE(driver.IsShown("HelpOfferDialog"));
}

static bool isLessonOn = false, wasAdRequested = false;

TEST_F(WaitingTest, ReplyWaitsForTheLessonAndSurvivesAFailedAd) {
    const game::TestHook ads(game::FeatureHooks::ShowInterstitial, [](std::string) -> platform::Task<bool> {
        if (!std::exchange(wasAdRequested, true)) throw std::runtime_error("the ad SDK has failed");
        co_return false;
    });
    isLessonOn = true;
    wasAdRequested = false;
    TakeTurn();
    HomeEntries::Get().isTutorialRunning = [] { return isLessonOn; };
    PlayOpponentTurn();
    LoadOpponentTurn();
    driver.Wait(platform::Seconds(3));
    EXPECT_TRUE(driver.IsShown("NotYourTurnOverlay"));
    isLessonOn = false;
    driver.Wait(platform::Seconds(2));
    EXPECT_TRUE(wasAdRequested);
    EXPECT_TRUE(driver.IsShown("NotYourTurnOverlay"));
    driver.Wait(platform::Seconds(5));
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("StartGameBtn"));
}

TEST_F(WaitingTest, ReplyIsShownAfterAButtonPressInAnExperiment) {
    (*GameState::Player->record.mutable_experiment_overrides())["ftue_daily_goals"] = 1;
    TakeTurn();
    EXPECT_FALSE(driver.IsShown("playOn"));
    ServiceLocator::Social->Chat->dataUpdated = {}; // the game is no longer told that the opponent has moved
    PlayOpponentTurn();
    EXPECT_TRUE(Until([&] { return driver.IsShown("playOn"); }, 4000))
        << "the client polls the service from time to time";
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("playOn"));
    EXPECT_FALSE(driver.IsShown("StartGameBtn"));
    Tap("playOn");
    EXPECT_TRUE(driver.IsShown("StartGameBtn"));
}

} // namespace client
