// Tests the game's screens with the real service. The other player is a client without a window.
#include "app/util/GameFile.h"
#include "game/CorrectLetter.h"
#include "levels/LevelCreatorManager.h"
#include "lobby/home/HomePrompts.h"
#include "lobby/notifications/PushNotificationPromptDialog.h"
#include "match/flow/UnconfirmedTurn.h"
#include "match/lifecycle/BotAnswers.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/MissedResults.h"
#include "match/lifecycle/NewMatch.h"
#include "match/lifecycle/OnlineTest.h"
#include "match/lifecycle/OpponentName.h"
#include "match/lifecycle/TurnDelivery.h"
#include "match/lobby/EndedMatches.h"
#include "match/lobby/MatchEndSummaryDialog.h"
#include "match/lobby/MatchList.h"
#include "match/lobby/MatchListItem.h"
#include "match/lobby/MatchOpener.h"
#include "match/lobby/MatchPrompts.h"
#include "match/lobby/NewMatches.h"
#include "match/practice/PracticeStarter.h"
#include "match/QuibbletsGameboard.h"
#include "match/records/MatchRecords.h"
#include "match/rules/MatchHooks.h"
#include "match/stakes/GameStakesManager.h"
#include "match/stakes/StakesCommands.h"
#include "match/stakes/StarsEvent.h"
#include "platform/devices/Devices.h"
#include "platform/devices/DeviceStore.h"
#include "platform/devices/MessageHub.h"
#include "platform/draw/Text.h"
#include "platform/input/Input.h"
#include "progression/achievements/GoalDestinations.h"
#include "services/identity/UserAccountManager.h"
#include "services/social/LeaderboardManager.h"
#include "services/social/PushNotificationManager.h"
#include "services/social/SocialManager.h"
#include "social/friends/FriendsListManager.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerStats.h"
#include "state/TestHook.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/Reminders.h"
#include "ui/UIManager.h"

namespace client {

class OnlineScreensTest : public OnlineTest {
protected:
    OnlineScreensTest() {
        game::SetCounter(*GameState::Player, "game_finished_pw_seen", 99); // no prize wheel after a match
    }

    /// Opens a match that the other player has started, and begins the player's turn. Returns the match's id.
    std::string BeginTurnAgainst(const OnlinePlayer& other) {
        const std::string id = ReceiveChallengeFrom(other);
        Tap("ContinueButton");
        Tap("StartGameBtn");
        return id;
    }
    /// Like BeginTurnAgainst, but also passes the turn. Returns the match as the other player sees it.
    Match PassTurnAgainst(const OnlinePlayer& other) {
        const std::string id = BeginTurnAgainst(other);
        Pass();
        RunUntilIdle();
        Await(other.social->Matches->RefreshMatches(false));
        return *other.Find(id);
    }
    /// Adds a stars event, in which gems won in matches count as points. It began ten minutes ago.
    void StartGemEvent(std::chrono::seconds duration) {
        host.ChangeSettings([duration](backend::Settings& files) {
            files.community["Events"] = {{{"Number", 9},
                                          {"TemplateName", "stars"},
                                          {"FirstStart", backend::ServiceContext::DeviceNow() - 600},
                                          {"RepeatSeconds", 86400},
                                          {"LengthSeconds", duration.count()},
                                          {"Configuration",
                                           {{"Registration", {{"Ruleset", R"({"Actions": ["EventStarsWon"]})"}}},
                                            {"Scope", {{"Global", json::object()}}},
                                            {"Scoring", {{"PrimaryScoreName", "points"}}},
                                            {"Presentation", json::object()},
                                            {"RewardStructure", {{"Tiers", json::array()}}}}}}};
        });
        Start();
    }
};

TEST_F(OnlineScreensTest, BotsChallengeAPlayerWhoStaysAway) {
    GameState::Player->record.set_bot_match_create_count(1); // bots challenge only players who have begun a bot match
    ComeBackAfter(std::chrono::minutes(1));
    EXPECT_EQ(OnlineMatches()->CountMyTurns(), 0);
    LocalNotifManager::Get().DoFullSchedule();
    EXPECT_TRUE(std::ranges::any_of(platform::Devices::Get().messages.Scheduled(), [](const auto& planned) {
        return planned.second.data.contains(R"("statsId":"bot","statsAdditional":"invite")");
    })) << "the notification contains its source for analytics";
    constexpr std::chrono::hours day(24);
    host.SetClockOffset(std::chrono::seconds(day).count());
    ComeBackAfter(day);
    EXPECT_GT(OnlineMatches()->CountMyTurns(), 0);
    host.SetClockOffset(std::chrono::seconds(2 * day).count());
    ComeBackAfter(day);
    std::set<std::int64_t> rivals;
    for (const auto& [id, match] : OnlineMatches()->AllMatches()) {
        EXPECT_TRUE(rivals.insert(match.OpponentId()).second) << "each match has another opponent";
        EXPECT_FALSE(match.Difficulty.empty()) << "an interrupted start leaves no incomplete match";
    }
}

TEST_F(OnlineScreensTest, TwoPlayersTakeTurns) {
    OnlinePlayer& other = SignIn();
    const std::string id = ReceiveChallengeFrom(other);
    for (const char* message : {"Hello", "Your turn"})
        Await<MatchResponse>(other.social->Matches->PostUserChatMessage(id, message, "", "", false, UnixNow()));
    Await(ServiceLocator::Social->Matches->RefreshMatches(true));
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("chatBadgeText"));
    EXPECT_EQ(driver.Find("chatBadgeText")->Get<platform::Text>()->GetText(), "2");
    Tap("ContinueButton");
    ASSERT_TRUE(driver.IsShown("StartGameBtn"));
    Tap("StartGameBtn");
    const auto& social = ServiceLocator::Social;
    const ServiceResponse responseBeforeTurn = Await(social->PostCommand("Match", {}, "MatchAction", "RefreshMatches"));
    Pass();
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("NotYourTurnOverlay"));
    EXPECT_TRUE(social->Matches->Init(responseBeforeTurn.Members));
    EXPECT_FALSE(social->Matches->Find(id)->IsMyTurn()) << "an outdated response does not undo the turn";
    json::object damaged = responseBeforeTurn.Members;
    json::object& matchData = damaged.at("MatchState").at("MatchData").as_object();
    const json::object validMatches = std::exchange(matchData, {{"nothing", json::object()}});
    matchData.insert(validMatches.begin(), validMatches.end());
    const auto reloadedMatches = std::make_shared<MatchManager>(*social);
    reloadedMatches->Init(damaged);
    EXPECT_TRUE(reloadedMatches->Find(id)) << "an unreadable match does not hide the others";
    EXPECT_FALSE(driver.IsShown("TrashCan")) << "the trash icon would be visible behind the overlay";
    Tap("ChatButton");
    driver.Tap("InputField");
    driver.Type("Good luck!");
    driver.Tap("SendButton");
    EXPECT_TRUE(Until([&] { return driver.IsShown("SentOnLabel"); }));
    Tap("CloseChat");
    PlayTurnAs(other, id);
    Await(ServiceLocator::Social->Matches->RefreshMatches(false));
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("NotYourTurnOverlay"));
    EXPECT_TRUE(driver.IsShown("StartGameBtn"));
    Tap("StartGameBtn");
    Pass();
    RunUntilIdle();

    Await(other.social->Matches->RefreshMatches(false));
    EXPECT_EQ(other.Find(id)->ChatMessages.back().Body, "Good luck!") << "the match keeps the message for later";
    EXPECT_TRUE(Await<bool>(other.matches->Turns().ConcedeMatch(*other.Find(id))));
    Await(ServiceLocator::Social->Matches->RefreshMatches(false));
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("GameOverOverlay"));
    EXPECT_TRUE(ServiceLocator::Matches->Service().Find(id)->HasWon());
    const auto ratings = Await(Leaderboards::QueryTop("elo", 9)).value();
    EXPECT_EQ(std::ranges::count(ratings, Me(), &EventLeaderboardMember::PlayerId), 1)
        << "the player is listed only once";
}

TEST_F(OnlineScreensTest, IfTheOpponentsTurnReplacesTheBoardTheNewBoardIsUsed) {
    OnlinePlayer& other = SignIn();
    const Match match = PassTurnAgainst(other);
    const auto answer = PlayTurn(match, *match.Board->State(), random);
    auto largerBoard = *Await(ServiceLocator::LevelCreator->CreateLevel(
        {.player = other.id, .opponent = Me(), .difficulty = "Hard"}, {}, "en-US", false));
    *largerBoard.mutable_history() = answer.history();
    EXPECT_TRUE(Await<PassTurnResult>(other.matches->Turns().PassTurn(match, largerBoard, {})).WasSuccessful);
    Await(ServiceLocator::Social->Matches->RefreshMatches(false));
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("StartGameBtn"));
    Tap("StartGameBtn");
    EXPECT_TRUE(driver.Find(fmt::format("Tile_{}_{}", largerBoard.rows() - 1, largerBoard.cols() - 1)));
    Pass();
    RunUntilIdle();
    Await(other.social->Matches->RefreshMatches(false));
    EXPECT_TRUE(other.Find(match.UniqueId)->IsMyTurn());
}

TEST_F(OnlineScreensTest, ATurnDeliveredWhileTheGameClosesCountsAtTheNextStart) {
    BeginTurnAgainst(SignIn());
    const auto countTurns = [] { return GameState::Player->record.daily_turns_completed(); };
    const int before = countTurns();
    host.Fail("Social/Match/PassTurn", 99);
    Pass();
    driver.Wait(platform::Seconds(1));
    Start();
    EXPECT_EQ(countTurns(), before) << "the turn has not reached the service";
    host.Fail("Social/Match/PassTurn", 0);
    Tap("ContinueButton");
    host.LoseAnswers("Social/Match/PassTurn", 99);
    Pass();
    driver.Wait(platform::Seconds(1));
    EXPECT_EQ(countTurns(), before) << "it is still unknown whether the turn has reached the service";
    const auto file = platform::Devices::Get().store.Folder() / "TurnsUnderWay.json";
    const std::string savedTurns = R"({"of a match that is gone/1": {},)" + ReadAllText(file).value().substr(1);
    for (int starts = 0; starts < 2; ++starts) {
        EXPECT_TRUE(
            WriteAllText(file, savedTurns)); // writes the turn back, as if the game had been killed before deleting it
        Start();
        EXPECT_EQ(countTurns(), before + 1);
    }
}

TEST_F(OnlineScreensTest, ADeliveredTurnCountsAlthoughThePlayerCancelledSending) {
    OnlinePlayer& other = SignIn();
    const std::string id = BeginTurnAgainst(other);
    const int before = GameState::Player->record.daily_turns_completed();
    const auto countLetters = [] {
        return GameState::Player->record.player_stats().at("Easy").total_letters_completed();
    };
    host.Fail("Social/Match/PassTurn", 99);
    Pass();
    RunUntilIdle();
    Tap("cancelTurn"); // gives up; the service never receives this turn
    host.LoseAnswers("Social/Match/PassTurn", 99);
    ServiceLocator::Matches->OnOpenMatchRequested(id);
    RunUntilIdle();
    EXPECT_TRUE(PlaceCorrectLetter(driver));
    Tap("SubmitButton");
    RunUntilIdle();
    Tap("cancelTurn");
    host.LoseAnswers("Social/Match/PassTurn", 0);
    for (int turn = 0; turn < 2; ++turn) {
        PlayTurnAs(other, id);
        Await(ServiceLocator::Social->Matches->RefreshMatches(false));
        RunUntilIdle();
        EXPECT_EQ(GameState::Player->record.daily_turns_completed(), before + 1 + turn)
            << "the turn counts as soon as its delivery is confirmed";
        EXPECT_EQ(countLetters(), 1) << "only the letters of the final turn count";
        ServiceLocator::Matches->OnOpenMatchRequested(id);
        RunUntilIdle();
        if (driver.IsShown("StartGameBtn")) Tap("StartGameBtn");
        ServiceLocator::SimulationManager->SetPersistenceEnabled(turn == 0); // the second turn cannot be saved
        Pass();
        RunUntilIdle();
    }
    for (int starts = 0; starts < 2; ++starts) {
        Start();
        EXPECT_EQ(GameState::Player->record.daily_turns_completed(), before + 3);
    }
}

TEST_F(OnlineScreensTest, ATurnConfirmedTwiceCountsOnce) {
    const std::string id = BeginTurnAgainst(SignIn());
    const UnconfirmedTurn turn{.Summary = {.Match = *ServiceLocator::Matches->Service().Find(id)},
                               .RecordCommand = game::CreateLogTurnTakenCommand({.difficulty = "Easy"})};
    const int before = GameState::Player->record.daily_turns_completed();
    ServiceLocator::SimulationManager->SetPersistenceEnabled(false);
    for (int answers = 0; answers < 2; ++answers) {
        turn.SaveNote();
        turn.Count();
        RunUntilIdle();
    }
    EXPECT_EQ(GameState::Player->record.daily_turns_completed(), before + 1);
    EXPECT_TRUE(ReadAllText(folder.Path() / "TurnsUnderWay.json")->contains(id))
        << "the turn is kept until the player's record is saved";
}

TEST_F(OnlineScreensTest, AChallengeIsAnnouncedAtHome) {
    game::SetCounter(*GameState::Player, "MatchesStarted", 3);
    // Marks the tile shop as announced. Otherwise, it would be announced before the challenge.
    (*GameState::Player->record.mutable_flags())["shop_tiles_new_feature"] = 1;
    Match match = *ServiceLocator::Matches->Service().Find(ReceiveChallengeFrom(SignIn()));
    match.LastMoveOn -= 24 * 3600; // as if the player returned a day later
    match.ExpiresOn -= 24 * 3600;
    ServiceLocator::Matches->Service().ShowMatch(match);
    EXPECT_EQ(Await<int>(OnlineMatches()->TimeOutGames()), 0) << "the player still has time";
    Match otherMatch = match;
    otherMatch.ExpiresOn += 3600; // the other match has an hour more
    EXPECT_GT(otherMatch.SecondsTillExpires(GameTime::Now()), match.SecondsTillExpires(GameTime::Now()) + 3000);
    otherMatch.Players.resize(1);
    EXPECT_GT(otherMatch.SecondsTillExpires(GameTime::Now()), 1'000'000'000)
        << "a match without an opponent does not expire";
    HomeEntries::Get().promptBecameDue();
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("FirstTimeInviteDialog"));
    EXPECT_EQ(Read("FirstTimeInviteDialog/ExpiryLabel"), "Time to answer: 48 hours");
    Tap("FirstTimeInviteDialog/play");
    EXPECT_TRUE(driver.IsShown("StartGameBtn"));
    PressBack();
    HomeEntries::Get().promptBecameDue();
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("FirstTimeInviteDialog")) << "the invitation is shown only once";
}

TEST_F(OnlineScreensTest, ARematchRequestedByBothPlayersOpensWithoutAChallenge) {
    game::SetCounter(*GameState::Player, "MatchesStarted", 3);
    OnlinePlayer& other = SignIn();
    const Match previousMatch = PassTurnAgainst(other);
    const game::TestHook noInterstitial(
        game::FeatureHooks::ShowInterstitial, [](std::string context) -> platform::Task<bool> {
            ADD_FAILURE() << context << ": no ad may appear before the result or the next match";
            co_return false;
        });
    EXPECT_TRUE(Await<bool>(other.matches->Turns().ConcedeMatch(previousMatch)));
    Await(ServiceLocator::Social->Matches->RefreshMatches(false));
    RunUntilIdle();
    const auto rematch = Await<CreateMatchResult>(other.matches->Starter().BeginRematch(previousMatch, "Easy"));
    ASSERT_TRUE(rematch);
    PlayTurnAs(other, rematch->MatchState.UniqueId);

    Tap("GameOverOverlay/rematchButton");
    ASSERT_TRUE(driver.IsShown("StartGameBtn"));
    EXPECT_EQ(ShownBoard()->Model().Match().UniqueId, rematch->MatchState.UniqueId);
    EXPECT_TRUE(Until([&] { return !WasChallenged(*OnlineMatches()->Service().Find(rematch->MatchState.UniqueId)); }));
}

TEST_F(OnlineScreensTest, BlockingTheOpponentHidesTheChatOfTheOpenMatch) {
    OnlinePlayer& other = SignIn();
    ReceiveChallengeFrom(other);
    Tap("ContinueButton");
    ASSERT_TRUE(driver.IsShown("ChatButton"));
    Await(OnlineMatches()->Service().UpdateBlockList(other.id, true));
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("ChatButton"));
}

TEST_F(OnlineScreensTest, ChallengesCanBeDeclinedAndBlockedPlayersCannotSendThem) {
    OnlinePlayer& other = SignIn();
    const std::string id = ReceiveChallengeFrom(other);
    EXPECT_EQ(Read("playText"), "Accept");
    EXPECT_EQ(Read("descText"), "Wants to play with you");
    Tap("detailsButton");
    EXPECT_EQ(Read("concedeBtnText"), "Decline");
    Tap("concedeButton");
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << "the player is not asked again";
    Await(other.social->Matches->RefreshMatches(false));
    EXPECT_TRUE(other.Find(id)->IsComplete());

    const PlayerProfile profile = Await(ServiceLocator::Social->LoadPlayerProfiles({other.id})).at(other.id);
    Await(other.social->Matches->UpdateBlockList(Me(), true));
    const std::string refused = "This player can't be challenged right now.";
    WrapErrors(ServiceLocator::FriendsListManager->StartMatchWithFriend(profile, "test"));
    RunUntilIdle();
    EXPECT_EQ(Read("AlertDialog/BodyText"), refused);
    PressBack();
    WrapErrors(BeginNewMatch({.Source = "findplayer", .Options = {.difficulty = "Easy"}, .Opponent = other.id}));
    RunUntilIdle();
    EXPECT_EQ(Read("AlertDialog/BodyText"), refused) << "also from the page of a new match";
    PressBack();

    Await(other.social->Matches->UpdateBlockList(Me(), false));
    Await(OnlineMatches()->Service().UpdateBlockList(other.id, true));
    const auto matches = OnlineMatches()->AllMatches().size();
    WrapErrors(BeginNewMatch(RematchOf(*OnlineMatches()->Service().Find(id))));
    RunUntilIdle();
    EXPECT_EQ(Read("ConfirmDialog/HeaderText"), "Unblock Player?")
        << "the player has blocked the opponent, and can undo this";
    Tap("ConfirmDialog/GreenButton");
    EXPECT_EQ(OnlineMatches()->AllMatches().size(), matches + 1);
}

TEST_F(OnlineScreensTest, TheMenuOfAMatchStaysOpenWhileTheListChanges) {
    OnlinePlayer& other = SignIn();
    const std::string id = ReceiveChallengeFrom(other);
    Tap("detailsButton");
    const std::string newerMatchId = ReceiveChallengeFrom(other); // listed above the first match, whose menu is open
    Tap("concedeButton");
    EXPECT_TRUE(OnlineMatches()->Service().Find(id)->IsComplete());
    EXPECT_FALSE(OnlineMatches()->Service().Find(newerMatchId)->IsComplete());
    EXPECT_FALSE(driver.IsShown("MatchDetails"));
    Tap("detailsButton");
    ASSERT_TRUE(driver.IsShown("MatchDetails"));
    PressBack();
    EXPECT_FALSE(driver.IsShown("MatchDetails"));
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << "the back button does not ask whether to leave the game";
    Tap("detailsButton");
    Tap("blockButton");
    Tap("PlayerQuestionDialog/RedButton");
    EXPECT_TRUE(OnlineMatches()->Service().IsBlocked(other.id));
}

TEST_F(OnlineScreensTest, ABlockedOpponentCannotBeBlockedAgain) {
    const std::string id = ReceiveChallengeFrom(SignIn());
    PlayTurnAs(Myself(), id); // now the match continues after the opponent is blocked
    RunUntilIdle();
    for (const char* button : {"detailsButton", "blockButton", "PlayerQuestionDialog/RedButton", "detailsButton"})
        Tap(button);
    EXPECT_TRUE(driver.IsShown("concedeButton"));
    EXPECT_FALSE(driver.IsShown("blockButton"));
}

TEST_F(OnlineScreensTest, ARowIsAsHighAsItsLines) {
    ReceiveChallengeFrom(SignIn()); // a match with a time limit of three days
    WrapErrors(PracticeStarter::Begin("Easy", "test"));
    ServiceLocator::Matches->MarkPracticeMatchUpdated(PracticeStarter::FindAll().front());
    RunUntilIdle();
    std::map<bool, float> heights;
    for (const MatchListItem* row : ServiceLocator::UI->ActiveScene()->node->GetAllBelow<MatchListItem>())
        if (row->node->IsActiveInTree())
            heights[row->node->Find("timeRemainingText")->IsActiveInTree()] = row->node->Size().y;
    ASSERT_EQ(heights.size(), 2u);
    EXPECT_GT(heights[true], heights[false]);
}

TEST_F(OnlineScreensTest, ATapOpensTheRowThatWasPressedEvenIfTheListMoves) {
    OnlinePlayer& other = SignIn();
    const std::string id = ReceiveChallengeFrom(other);
    RunUntilIdle();
    const platform::Node* button = driver.Find("ContinueButton");
    ASSERT_TRUE(button);
    const platform::Corners corners = button->WorldCorners();
    auto& input = platform::Input::Get();
    input.Press(0, engine->WorldToScreen((corners[0] + corners[2]) * .5f));
    ReceiveChallengeFrom(other); // the list now shows this match above the other one
    input.Release(0);
    RunUntilIdle();
    ASSERT_TRUE(ShownBoard());
    EXPECT_EQ(ShownBoard()->Model().Match().UniqueId, id);
}

TEST_F(OnlineScreensTest, CancellingAMatchNeedsConfirmationOnlyIfTheOpponentHasPlayed) {
    OnlinePlayer& other = SignIn();
    for (const bool hasPlayed : {false, true}) {
        SCOPED_TRACE(hasPlayed ? "the opponent has played, but only the service knows" : "the opponent has not played");
        const auto begun = Await<CreateMatchResult>(
            OnlineMatches()->Starter().CreateCustomMatch(other.id, "test", {.difficulty = "Easy"}));
        const auto state = PlayTurn(begun->MatchState, begun->GameState, random);
        Await<PassTurnResult>(OnlineMatches()->Turns().PassTurn(begun->MatchState, state, {}));
        RunUntilIdle();
        Tap("detailsButton");
        if (hasPlayed) {
            host.CloseWebSockets();
            PlayTurnAs(other, begun->MatchState.UniqueId);
        }
        Tap("concedeButton");
        EXPECT_EQ(Read("ConfirmDialog/HeaderText"), hasPlayed ? "Give up?" : "");
        if (hasPlayed) Tap("ConfirmDialog/GreyButton");
        const auto find = [&] { return OnlineMatches()->Service().Find(begun->MatchState.UniqueId); };
        EXPECT_EQ(!find() || find()->IsComplete(), !hasPlayed);
        if (!hasPlayed) continue;
        Tap("detailsButton");
        Tap("concedeButton");
        Tap("ConfirmDialog/GreenButton");
        EXPECT_EQ(find()->ConcededBy, Me());
    }
}

TEST_F(OnlineScreensTest, TurnsMissedWhileDisconnectedAppearAfterReconnecting) {
    OnlinePlayer& other = SignIn();
    const auto begun = Await<CreateMatchResult>(
        OnlineMatches()->Starter().CreateCustomMatch(other.id, "test", {.difficulty = "Easy"}));
    const auto state = PlayTurn(begun->MatchState, begun->GameState, random);
    Await<PassTurnResult>(OnlineMatches()->Turns().PassTurn(begun->MatchState, state, {}));
    RunUntilIdle();
    LoseConnection();
    PlayTurnAs(other, begun->MatchState.UniqueId);
    EXPECT_TRUE(Until([&] { return OnlineMatches()->Service().Find(begun->MatchState.UniqueId)->IsMyTurn(); }))
        << "the update arrives before the home screen polls the service";

    Tap("ContinueButton");
    Tap("StartGameBtn");
    Pass();
    PressBack();
    RunUntilIdle();
    ASSERT_FALSE(driver.IsShown("ContinueButton"));
    LoseConnection();
    const auto newMatch =
        Await<CreateMatchResult>(other.matches->Starter().CreateCustomMatch(Me(), "test", {.difficulty = "Easy"}));
    PlayTurnAs(other, newMatch->MatchState.UniqueId);
    EXPECT_TRUE(Until([&] { return driver.IsShown("ContinueButton"); })) << "also for a new match";
}

TEST_F(OnlineScreensTest, TheNewMatchButtonAtHomeSaysWhetherThePlayerChoosesTheMode) {
    const std::string other = SignIn().social->Me().ScreenNameWithoutSuffix();
    EXPECT_EQ(Read("NewMatchText"), "New match") << "the game chooses the board";
    game::SetCounter(*GameState::Player, "MatchesStarted", 10);
    driver.Wait(platform::Seconds(1));
    EXPECT_EQ(Read("NewMatchText"), "Choose a match");
    Tap("PlayButton");
    EXPECT_FALSE(driver.IsShown("GameboardCard"));
    Tap("friends");
    EXPECT_TRUE(driver.IsShown("FindPlayerView"));
    driver.Tap("searchInputField");
    driver.Type(other);
    host.Fail("Social/Search/FindPlayer", 1000);
    Tap("search");
    EXPECT_EQ(Read("SearchErrorText"), Loc::alize("account_no_answer"))
        << "a failed search does not mean that the player does not exist";
    host.Fail("Social/Search/FindPlayer", 0);
    Tap("search");
    EXPECT_EQ(Read("OpponentNameLabel"), other);
    PressBack();
    Tap("DuelMatchesOption");
    PressBack(); // closes the explanation of duels
    Tap("Difficulty/Hard");
    EXPECT_EQ(GameState::CurrentGameDifficulty(), "Hard");
    Tap("Difficulty/Medium");
    Tap("practice");
    ASSERT_TRUE(ShownBoard());
    EXPECT_TRUE(ShownBoard()->Model().Match().IsPractice) << "a practice match needs no opponent";
    EXPECT_EQ(ShownBoard()->Model().Match().Difficulty, "Medium");
}

TEST_F(OnlineScreensTest, WithoutMatchesThePlayButtonAtHomeBeginsOne) {
    Tap("MatchListView/play");
    ASSERT_TRUE(ShownBoard());
    const Match match = ShownBoard()->Model().Match();
    EXPECT_TRUE(match.IsBotMatch);
    EXPECT_TRUE(Await<bool>(OnlineMatches()->Turns().ConcedeMatch(match, GivenUpBy::Nobody)));
    PressBack();
    CloseOpenDialogs();
    game::SetCounter(*GameState::Player, "MatchesStarted", 12);
    WrapErrors(HomeEntries::Get().Prompts().at(HomePrompt::NewMatch)(HomeArrival::Start));
    RunUntilIdle();
    Tap("NewGamePromptDialog/ok");
    ASSERT_TRUE(ShownBoard());
    const std::string begun = ShownBoard()->Model().Match().UniqueId;
    EXPECT_NE(begun, match.UniqueId);
    PressBack();
    CloseOpenDialogs();
    EXPECT_FALSE(ShownBoard());
    WrapErrors(PlayMatchNow("test", {})); // the buttons of goals do the same
    RunUntilIdle();
    ASSERT_TRUE(ShownBoard());
    EXPECT_EQ(ShownBoard()->Model().Match().UniqueId, begun) << "the match that was already begun opens";
}

TEST_F(OnlineScreensTest, GoalsLeadToTheMatchInProgress) {
    WrapErrors(PracticeStarter::Begin("Easy", "test"));
    OpenGoalDestination("play_match", "test");
    RunUntilIdle();
    ASSERT_TRUE(ShownBoard());
    EXPECT_TRUE(ShownBoard()->Model().Match().IsPractice) << "no new match begins while a practice match is open";
    PressBack();
    CloseOpenDialogs();
    const std::string id = ReceiveChallengeFrom(SignIn());
    OpenGoalDestination("play_match", "test");
    RunUntilIdle();
    ASSERT_TRUE(ShownBoard());
    EXPECT_EQ(ShownBoard()->Model().Match().UniqueId, id) << "online matches come first";
}

TEST_F(OnlineScreensTest, AWaitingPlayerCanTurnOnNotifications) {
    SimulateNotifications();
    BeginTurnAgainst(SignIn());
    Pass();
    RunUntilIdle();
    driver.Tap("NotificationButton");
    EXPECT_TRUE(Until([&] { return Read("NotificationButtonText") == Loc::alize("pn_prompt_body"); }))
        << "the button confirms that notifications are enabled";
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << "the tap needs no confirmation";
    EXPECT_EQ(ServiceLocator::Social->PushNotifs->GetPermissionAnswer(), true);
}

TEST_F(OnlineScreensTest, AnUnsentSwapIsRestoredWhenTheMatchIsReopened) {
    game::SetCounter(*GameState::Player, "MatchesStarted", 9); // power-ups were explained before
    const std::string id = BeginTurnAgainst(SignIn());
    SetApiHost("127.0.0.1:9"); // an address without a service
    for (const char* step : {"PowerUpSwap", "pick", "SwapButton"}) Tap(step);
    SetApiHost(host.Address());
    auto& board = *ShownBoard();
    const auto letters = board.Model().Turn().LocalLetters;
    board.ExitMatchView();
    const Match match = *ServiceLocator::Matches->Service().Find(id);
    board.RenderGameboard(match, *Await(ServiceLocator::Matches->Boards().FetchMatchState(match)));
    EXPECT_TRUE(board.Model().Turn().HasUsedSwap);
    EXPECT_EQ(board.Model().Turn().LocalLetters, letters);
}

TEST_F(OnlineScreensTest, LettersSwappedOnAnotherDeviceAppearHere) {
    game::SetCounter(*GameState::Player, "MatchesStarted", 9); // power-ups were explained before
    const std::string id = BeginTurnAgainst(SignIn());
    auto& board = *ShownBoard();
    for (const char* step : {"PowerUpSwap", "pick", "SwapButton"}) Tap(step);
    Await(ServiceLocator::Matches->Service().RefreshMatches(true));
    const Match refreshedMatch = *ServiceLocator::Matches->Service().Find(id);
    EXPECT_EQ(
        board.Model().TrayAndBagLetters(*Await(ServiceLocator::Matches->Boards().FetchMatchState(refreshedMatch))),
        board.Model().TrayAndBagLetters(board.Model().State()))
        << "the player's other devices receive the swapped letters";
    auto otherDeviceState = board.Model().State();
    auto* trayLetter =
        game::FindPlayer(otherDeviceState, board.Model().MyPlayerId())->mutable_tray_contents(0)->mutable_letter();
    const auto bagLetter = std::ranges::find_if(*otherDeviceState.mutable_remaining_letters(),
                                                [&](const std::string& letter) { return letter != *trayLetter; });
    std::swap(*trayLetter, *bagLetter);
    EXPECT_TRUE(
        Await<bool>(ServiceLocator::Matches->Turns().UpdateMatchState(board.Model().Match(), otherDeviceState)));
    board.ExitMatchView();
    const Match match = *ServiceLocator::Matches->Service().Find(id);
    board.RenderGameboard(match, *Await(ServiceLocator::Matches->Boards().FetchMatchState(match)));
    EXPECT_EQ(board.Model().TrayAndBagLetters(board.Model().State()),
              board.Model().TrayAndBagLetters(otherDeviceState));
}

TEST_F(OnlineScreensTest, AConcessionClosesTheChoiceOfLettersToSwap) {
    game::SetCounter(*GameState::Player, "MatchesStarted", 9); // power-ups were explained before
    OnlinePlayer& other = SignIn();
    const std::string id = BeginTurnAgainst(other);
    Tap("PowerUpSwap");
    ASSERT_TRUE(driver.IsShown("SwapButton"));
    EXPECT_TRUE(Await<bool>(other.matches->Turns().ConcedeMatch(*other.Find(id))));
    EXPECT_TRUE(Until([&] { return driver.IsShown("GameOverOverlay"); }))
        << "the player would use up a swap in a match that is over";
}

TEST_F(OnlineScreensTest, ATurnKeepsItsTimeWhileAnotherMatchIsOpen) {
    OnlinePlayer& other = SignIn();
    const std::string id = BeginTurnAgainst(other);
    driver.Wait(platform::Seconds(20));
    const float secondsLeft = ShownBoard()->Model().Turn().TimeRemaining;
    // The player adds the opponent as a friend on the board, and begins another match at once.
    WrapErrors(ServiceLocator::FriendsListManager->StartMatchWithFriend(
        Await(ServiceLocator::Social->LoadPlayerProfiles({other.id})).at(other.id), "test"));
    RunUntilIdle();
    ASSERT_NE(ShownBoard()->Model().Match().UniqueId, id);
    ServiceLocator::Matches->OnOpenMatchRequested(id);
    EXPECT_TRUE(Until([&] { return ShownBoard()->Model().Match().UniqueId == id; }));
    EXPECT_NEAR(ShownBoard()->Model().Turn().TimeRemaining, secondsLeft, 1);
}

TEST_F(OnlineScreensTest, AMatchConcededOnAnotherDeviceIsOverHere) {
    OnlinePlayer& other = SignIn();
    const std::string id = BeginTurnAgainst(other);
    OnlinePlayer tablet;
    ASSERT_EQ(Await(tablet.social->Init(ServiceLocator::UserAccountManager->Caller(), {})), ServiceError::OK);
    tablet.matches = std::make_shared<GameMatchManager>(tablet.social->Matches);
    EXPECT_TRUE(Await(tablet.social->Matches->ConcedeMatch(id, {}, false)).Successful);
    const auto again = Await<CreateMatchResult>(
        tablet.matches->Starter().CreateCustomMatch(other.id, "rematch", {.difficulty = "Easy"}, "", id));
    ASSERT_TRUE(again);
    Pass();
    RunUntilIdle();
    EXPECT_EQ(ShownBoard()->Model().Match().UniqueId, id);
    EXPECT_TRUE(driver.IsShown("GameOverOverlay"));
    EXPECT_EQ(GameState::Player->record.daily_turns_completed(), 0) << "the rejected turn does not count";
}

TEST_F(OnlineScreensTest, AConcessionDuringTheReplayOfATurnEndsTheMatch) {
    OnlinePlayer& other = SignIn();
    const std::string id = BeginTurnAgainst(other);
    Pass();
    RunUntilIdle();
    PlayTurnAs(other, id);
    Await(ServiceLocator::Social->Matches->RefreshMatches(false));
    const auto& model = ShownBoard()->Model();
    ASSERT_TRUE(Until([&] { return model.Phase() == MatchPhase::ShowingUnseenTurn && model.UnseenTurn(); }));
    EXPECT_TRUE(Await<bool>(other.matches->Turns().ConcedeMatch(*other.Find(id))));
    Await(ServiceLocator::Social->Matches->RefreshMatches(false));
    ASSERT_EQ(model.Phase(), MatchPhase::ShowingUnseenTurn);
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("GameOverOverlay"));
}

TEST_F(OnlineScreensTest, ATurnThatIsPlayedOnAnotherDeviceIsOverHere) {
    const std::string id = BeginTurnAgainst(SignIn());
    OnlinePlayer tablet;
    ASSERT_EQ(Await(tablet.social->Init(ServiceLocator::UserAccountManager->Caller(), {})), ServiceError::OK);
    tablet.matches = std::make_shared<GameMatchManager>(tablet.social->Matches);
    const Match before = *OnlineMatches()->Service().Find(id);
    auto conflictingTurn = PlayTurnAs(tablet, id);
    conflictingTurn.mutable_history()->rbegin()->set_total_score(99);
    EXPECT_FALSE(Await<PassTurnResult>(OnlineMatches()->Turns().PassTurn(before, conflictingTurn, {})).WasSuccessful)
        << "another device has already sent this turn";
    Await(ServiceLocator::Social->Matches->RefreshMatches(false));
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("NotYourTurnOverlay"));
}

TEST_F(OnlineScreensTest, AWaitingPlayerCanPlayAPuzzleAndReturn) {
    UnlockByTurns(38);
    BeginTurnAgainst(SignIn());
    Pass();
    RunUntilIdle();
    Tap("SoloButton");
    ASSERT_TRUE(driver.IsShown("SoloGameScreen"));
    ServiceLocator::UI->ActiveScene()->GetActiveScreenView()->Back();
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("SoloGameScreen"));
    EXPECT_TRUE(driver.IsShown("NotYourTurnOverlay")); // the match is still open
}

TEST_F(OnlineScreensTest, TheWinnerTakesTheGems) {
    StartGemEvent(std::chrono::hours(24));
    constexpr int before = 12; // exactly the buy-in
    SetGems(before);
    OnlinePlayer& other = SignIn();
    const std::string id = ReceiveGemChallengeFrom(other, 12);
    EXPECT_EQ(GemsHeld(), before);
    Tap("ContinueButton");
    Tap("BuyInButton");
    EXPECT_EQ(GemsHeld(), before - 12);
    Tap("StartGameBtn");
    Pass();
    RunUntilIdle();
    Await(other.social->Matches->RefreshMatches(false));
    EXPECT_TRUE(Await<bool>(other.matches->Turns().ConcedeMatch(*other.Find(id))));
    for (int i = 0; i < 2; ++i) Await(ServiceLocator::Social->Matches->RefreshMatches(false));
    RunUntilIdle();
    WrapErrors(Enqueue(game::CreateConcludeStakesMatchCommand(id, 0, {.Payout = 24}))); // pays out the same match again
    RunUntilIdle();
    EXPECT_EQ(GemsHeld(), before + 12);
    EXPECT_EQ(GameState::Player->record.gems_earned_real(), 24) << "the gems count in the ranking";
    EXPECT_EQ(Await(Leaderboards::QueryTop("gems_earned_real", 1)).value().at(0).Score, 24);
    const auto event = FindStarsEvent();
    ASSERT_TRUE(event);
    for (int i = 0; i < 2; ++i) CountForStarsEvent("another match", 6); // the second call must not count
    RunUntilIdle();
    const auto ranking = Await(ServiceLocator::Social->Events->GetLeaderboardForEvent(*event));
    ASSERT_TRUE(ranking && ranking->Me);
    EXPECT_EQ(ranking->Me->Score, 30);

    const GameStakesManager& stakesManager = *ServiceLocator::GameStakes;
    const Match won = *ServiceLocator::Matches->Service().Find(id);
    EXPECT_EQ(stakesManager.GetMatchConclusion(won, false).Payout, 12)
        << "the payout excludes the stakes that this game could not pay";
    EXPECT_EQ(RematchOf(won).Options.stakes, 12) << "a rematch has the same stakes";
    Match unpaid = won;
    unpaid.DepositedStakes.clear();
    EXPECT_FALSE(IsAtLeastAsNew(unpaid, won)) << "an outdated response would request the stakes again";
    Match draw = won;
    draw.Conceded = false;
    draw.WinningPlayers = {0};
    EXPECT_EQ(stakesManager.GetMatchConclusion(draw, true).Payout, 12) << "a draw returns the stakes";
    Match unjoined = won;
    unjoined.Players = {Me()};
    EXPECT_EQ(stakesManager.GetMatchConclusion(unjoined, true).Payout, 12)
        << "the stakes are returned if no opponent has joined";
    Match unmatched = won;
    unmatched.DepositedStakes.erase(other.id);
    EXPECT_EQ(stakesManager.GetMatchConclusion(unmatched, true).Payout, 12)
        << "the payout is limited to the stakes that were deposited";
    Match concededBeforeDeposit = unmatched;
    concededBeforeDeposit.WinningPlayers = {other.id};
    EXPECT_EQ(stakesManager.GetMatchConclusion(concededBeforeDeposit, true).Payout, 12)
        << "the player gave up before the opponent had paid";

    constexpr std::chrono::hours day(24);
    host.SetClockOffset(std::chrono::seconds(day).count());
    ComeBackAfter(day);
    EXPECT_TRUE(IsStarsEventRunning()) << "the next event has begun, though the previous one is still shown";

    GameState::Player->record.mutable_high_stakes()->clear_matches(); // as if the record of the match had been deleted
    Match oldMatch = won;
    oldMatch.FinishedOn -= std::chrono::seconds(121 * day).count();
    const int gemsBefore = GemsHeld();
    ServiceLocator::Matches->Service().ShowMatch(oldMatch);
    RunUntilIdle();
    EXPECT_EQ(GemsHeld(), gemsBefore) << "an old match is not paid out again";
}

TEST_F(OnlineScreensTest, TheNextMatchButtonSkipsUnpaidMatches) {
    OnlinePlayer &stranger = SignIn(), &nextOpponent = SignIn(), &firstOpponent = SignIn();
    ReceiveGemChallengeFrom(stranger, 12);
    CloseOpenDialogs();
    host.SetClockOffset(5);
    const std::string nextMatchId = ReceiveChallengeFrom(nextOpponent),
                      firstMatchId = ReceiveChallengeFrom(firstOpponent);
    CloseOpenDialogs();
    ServiceLocator::Matches->OnOpenMatchRequested(firstMatchId);
    RunUntilIdle();
    Tap("StartGameBtn");
    Pass();
    RunUntilIdle();
    Tap("NextMatchButton");
    ASSERT_TRUE(driver.IsShown("StartGameBtn"));
    EXPECT_EQ(ShownBoard()->Model().Match().UniqueId, nextMatchId);
}

TEST_F(OnlineScreensTest, AfterTheOpponentDeletedTheAccountTheRematchIsAgainstAnotherPlayer) {
    backend::ServiceClient account(host.Address());
    account.SignIn();
    ReceiveGemChallengeFrom(*players.emplace_back(ConnectPlayer(*engine, account)), 12);
    Tap("ContinueButton");
    Tap("BuyInButton");
    Tap("StartGameBtn");
    Pass();
    RunUntilIdle();
    account.Ask("Identity/DeleteAccount");
    EXPECT_TRUE(Until([&] { return driver.IsShown("GameOverOverlay"); }));
    RunUntilIdle();
    EXPECT_EQ(Read("GameOverOverlay/rematchLabel"), "New opponent");
    EXPECT_FALSE(driver.IsShown("GameOverOverlay/stakesAmount")) << "a rematch against a new opponent costs nothing";
    Tap("GameOverOverlay/rematchButton");
    EXPECT_TRUE(driver.IsShown("StartGameBtn"));
}

TEST_F(OnlineScreensTest, AMatchForGemsKeepsItsBuyInAndPrizeWhenTheTableChanges) {
    const int before = GemsHeld();
    OnlinePlayer& other = SignIn();
    const std::string id = ReceiveGemChallengeFrom(other, 12);
    auto& table = const_cast<game::EntityTemplate&>(*ServiceLocator::GameStakes->GetTableByStakesLevel(12));
    table.mutable_components()->mutable_table_stakes()->set_buy_in(50);
    table.mutable_components()->mutable_table_stakes()->set_reward_amount(70);
    Tap("ContinueButton");
    EXPECT_EQ(Read("BuyInButton/BuyinAmount"), "12");
    EXPECT_EQ(Read("StakesBuyinPrompt/RewardAmount"), "24");
    Tap("BuyInButton");
    EXPECT_EQ(GemsHeld(), before - 12) << "the price is the one that was shown";
    EXPECT_EQ(game::FindStakes(*GameState::Player, id, 12)->buy_in(), 12) << "a refund would return the same amount";
    Tap("StartGameBtn");
    Pass();
    RunUntilIdle();
    table.mutable_components()->clear_table_stakes(); // the table is closed for new matches
    Await(other.social->Matches->RefreshMatches(false));
    EXPECT_TRUE(Await<bool>(other.matches->Turns().ConcedeMatch(*other.Find(id))));
    for (int i = 0; i < 2; ++i) Await(ServiceLocator::Social->Matches->RefreshMatches(false));
    RunUntilIdle();
    EXPECT_EQ(GemsHeld(), before + 12);
    EXPECT_EQ(Read("GameOverOverlay/stakesAmount"), "12") << "the price of a rematch is shown";
    PressBack();
    PressBack();
    CloseOpenDialogs();
    EXPECT_EQ(Read("rematchPriceText"), "12") << "the home screen shows the price, too";
}

TEST_F(OnlineScreensTest, StakesTablesShowTheGemEventOnlyWhileItRuns) {
    StartGemEvent(std::chrono::hours(1));
    UnlockByTurns(1000);
    game::SetCounter(*GameState::Player, "MatchesStarted", 10); // enough for choosing an opponent as well
    GameState::SetCurrentGameDifficulty("Medium");
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureHighStakes, "test");
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("EventLayout"));
    platform::MainLoop::Get().AdvanceSuspended(std::chrono::hours(1));
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("NormalLayout"));
    EXPECT_FALSE(driver.IsShown("EventLayout")) << "the event ended while the tables were open";

    CloseOpenDialogs(); // closes the tutorial, which opens at the first visit
    SetGems(11);
    Tap("Options/play[0]");
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen()) << "a dialog offers gems";
    CloseOpenDialogs();
    EXPECT_EQ(Read("Options/CurrencyLabel[0]"), "12");
    EXPECT_TRUE(Read("Options/RewardAmount[0]").ends_with("24")) << Read("Options/RewardAmount[0]");
    SetGems(12);
    EXPECT_NE(GameState::CurrentChallengesDifficulty(), "Medium") << "there are no tables with medium boards";
    Tap("Difficulty/Easy");
    Tap("Options/play[0]");
    ASSERT_TRUE(ShownBoard());
    EXPECT_EQ(ShownBoard()->Model().Match().Difficulty, "Easy");
    EXPECT_EQ(ShownBoard()->Model().Match().StakesAmount, 12);
    EXPECT_EQ(ShownBoard()->Model().Match().FormatName, "Challenges")
        << "the format determines the announced time per turn";
    EXPECT_EQ(GemsHeld(), 0) << "the player had exactly the price";

    SetGems(12);
    PressBack();
    CloseOpenDialogs();
    ServiceLocator::UI->ActiveScene()->ShowScreen("CreateMatch");
    RunUntilIdle();
    Tap("HighStakesOption");
    Tap("FindPlayerButton[0]");
    EXPECT_EQ(Read("BuyInAmount"), "12");
    Tap("start[0]");
    EXPECT_EQ(ShownBoard()->Model().Match().StakesAmount, 12) << "also against a chosen opponent";
    EXPECT_EQ(ShownBoard()->Model().Match().Difficulty, "Hard") << "the board has the announced difficulty";
    PressBack();
    CloseOpenDialogs();
    ServiceLocator::UI->ActiveScene()->ShowScreen("FindPlayer");
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("StakesHeader")) << "the stakes do not apply to the next search";
}

TEST_F(OnlineScreensTest, AMatchForGemsCannotBeginBeforeTheBuyInIsPaid) {
    const int before = GemsHeld();
    // Simulates that the game was closed after the match was created, but before the buy-in was paid.
    const auto created =
        Await(ServiceLocator::Social->Matches->CreateCustomMatch(SignIn().id, {.Difficulty = "Easy", .Stakes = 12}));
    ASSERT_TRUE(created.NewMatch);
    RunUntilIdle();
    Tap("ContinueButton");
    EXPECT_FALSE(driver.IsShown("StartGameBtn"));
    Tap("BuyInButton");
    EXPECT_EQ(GemsHeld(), before - 12);
    EXPECT_TRUE(Until([&] { return driver.IsShown("StartGameBtn"); }));
    EXPECT_TRUE(ServiceLocator::Matches->Service().Find(created.NewMatch->UniqueId)->HasCurrentPlayerDepositedStakes());
}

TEST_F(OnlineScreensTest, NoBuyInIsTakenForAMatchThatWasCancelledMeanwhile) {
    const int before = GemsHeld();
    OnlinePlayer& other = SignIn();
    for (const bool hasUpdates : {true, false}) {
        SCOPED_TRACE(hasUpdates ? "the player is notified of the cancellation"
                                : "the player accepts before the notification");
        const std::string id = ReceiveGemChallengeFrom(other, 12);
        Tap("ContinueButton");
        ASSERT_TRUE(driver.IsShown("BuyInButton"));
        auto& matchUpdates = ServiceLocator::Social->Chat->dataUpdated;
        const auto listeners = hasUpdates ? matchUpdates : std::exchange(matchUpdates, {});
        EXPECT_TRUE(Await<bool>(other.matches->Turns().ConcedeMatch(*other.Find(id), GivenUpBy::Nobody)));
        if (!hasUpdates) Tap("BuyInButton");
        EXPECT_TRUE(Until([this] { return !driver.IsShown("BuyInButton"); }));
        matchUpdates = listeners;
        RunUntilIdle();
        EXPECT_EQ(GemsHeld(), before);
        EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
        if (hasUpdates) continue;
        ServiceLocator::Matches->OnOpenMatchRequested(id);
        RunUntilIdle();
        EXPECT_FALSE(driver.IsShown("BuyInButton")) << "a cancelled match costs nothing";
    }
}

TEST_F(OnlineScreensTest, RemovingAPaidMatchRefundsTheBuyIn) {
    const int before = GemsHeld();
    for (const bool hasArrived : {true, false}) {
        SCOPED_TRACE(hasArrived ? "the stakes were deposited"
                                : "the player has paid, but the deposit has not reached the service");
        if (!hasArrived) host.Fail("Social/Match/DepositStakes", 100);
        Await(ServiceLocator::Social->Matches->CreateCustomMatch(SignIn().id, {.Difficulty = "Easy", .Stakes = 12}));
        RunUntilIdle();
        Tap("ContinueButton");
        Tap("BuyInButton");
        RunUntilIdle();
        EXPECT_EQ(GemsHeld(), before - 12);
        EXPECT_EQ(driver.IsShown("StartGameBtn"), hasArrived);
        if (!hasArrived) {
            CloseOpenDialogs();
            Tap("ContinueButton");
            EXPECT_FALSE(driver.IsShown("StartGameBtn")) << "another attempt does not start the match either";
        }
        for (int i = 0; i < 3 && (ServiceLocator::UI->IsDialogOpen() || !driver.IsShown("detailsButton")); ++i)
            PressBack(); // closes the match, or the notice that it cannot begin
        host.Fail("Social/Match/ConcedeMatch", 10);
        Tap("detailsButton");
        Tap("concedeButton");
        EXPECT_EQ(GemsHeld(), before - 12) << "the match continues, so the stakes are not returned";
        host.Fail("Social/Match/ConcedeMatch", 0);
        Tap("detailsButton");
        Tap("concedeButton");
        EXPECT_EQ(GemsHeld(), before);
        EXPECT_EQ(GameState::Player->record.gems_earned_real(), 0) << "returned stakes do not count in the ranking";
        for (const auto& [id, match] : OnlineMatches()->AllMatches())
            EXPECT_EQ(DescribeResult(match), "Match Cancelled");
    }
}

TEST_F(OnlineScreensTest, ABuyInWithoutAResponseIsRefunded) {
    const int before = GemsHeld();
    const std::int64_t other = SignIn().id;
    for (const bool hasArrived : {true, false}) {
        SCOPED_TRACE(hasArrived ? "the response is lost" : "the request is lost");
        if (hasArrived)
            host.LoseAnswers("Social/Match/DepositStakes", 10);
        else
            host.Fail("Social/Match/DepositStakes", 10);
        const auto begun = BeginNewMatch({.Source = "test",
                                          .Options = {.difficulty = "Easy", .stakes = 12},
                                          .Opponent = other,
                                          .RequiresThisOpponent = true});
        ASSERT_TRUE(Until([this] { return driver.IsShown("AlertDialog"); })) << "an alert reports the failure";
        host.Fail("Social/Match/DepositStakes", 0);
        PressBack();
        EXPECT_EQ(Await<std::string>(begun), "");
        Await(ServiceLocator::Social->Matches->RefreshMatches(false));
        RunUntilIdle();
        EXPECT_EQ(GemsHeld(), before);
        EXPECT_EQ(OnlineMatches()->CountUnfinishedMatches(), 0);
    }
    const int higherBuyIn = ServiceLocator::GameStakes->AllTables()[1]->components().table_stakes().buy_in();
    SetGems(higherBuyIn);
    host.LoseAnswers("Social/Match/CreateCustomMatch", 10);
    const auto begin = [&](int stakes) {
        return OnlineMatches()->Starter().CreateCustomMatch(other, "test", {.difficulty = "Easy", .stakes = stakes});
    };
    EXPECT_FALSE(Await<CreateMatchResult>(begin(12)));
    host.LoseAnswers("Social/Match/CreateCustomMatch", 0);
    EXPECT_EQ(Await<CreateMatchResult>(begin(higherBuyIn)).value().MatchState.StakesAmount, higherBuyIn)
        << "the last choice applies";
}

TEST_F(OnlineScreensTest, AMatchThatEndedWhileThePlayerWasAwayCounts) {
    OnlinePlayer& other = SignIn();
    const std::string id = ReceiveChallengeFrom(other);
    const auto find = [&] { return *ServiceLocator::Matches->Service().Find(id); };
    const auto state = PlayTurnAs(Myself(), id);
    // The game stores the opponent's winning streak when the player opens the match. This test does not open it.
    (*GameState::Player->record.mutable_match_opponent_win_streaks())[id] = 1;
    HomePrompts::Get().SwitchOff(); // prevents the summary of ended matches, which this test opens itself
    Await(other.social->Matches->RefreshMatches(false));
    Await<bool>(other.matches->Turns().ConcedeMatch(*other.Find(id)));
    Await(ServiceLocator::Social->Matches->RefreshMatches(false));
    RunUntilIdle();
    ASSERT_TRUE(GameState::Player->record.player_stats().empty());

    static int scored;
    scored = 0;
    const game::TestHook goals(
        game::FeatureHooks::ScoreAchievements,
        [](game::AchievementScoreActionType action, std::vector<game::ActionProperty>) -> platform::Task<game::Scored> {
            scored += action == game::CompleteMatch;
            co_return game::Scored();
        });
    int timesCounted = 0;
    MatchHooks::MatchOver.Add(*ServiceLocator::Social, [&](const MatchResult&) { ++timesCounted; });
    Match unreadableMatch = find(); // a match whose board cannot be loaded
    unreadableMatch.UniqueId = "broken";
    unreadableMatch.Board = std::make_shared<StoredBoard>("{", unreadableMatch.UniqueId);
    WrapErrors(MatchEndSummaryDialog::Display({unreadableMatch, find()}));
    RunUntilIdle();
    PressBack();
    EXPECT_EQ(scored, 1);
    EXPECT_EQ(timesCounted, 1) << "rankings count the match once";
    const auto& stats = GameState::Player->record.player_stats().at("Easy");
    EXPECT_EQ(stats.games_won(), 1);
    EXPECT_EQ(stats.cur_win_streak(), 2) << "both matches were won";
    EXPECT_EQ(stats.best_game_to_date(), game::FindPlayer(state, Me())->score());
    EXPECT_EQ(GameState::Player->record.recent_matches_completed_size(), 2);
}

TEST_F(OnlineScreensTest, AnUnseenVictoryStaysListedUntilItIsRecorded) {
    OnlinePlayer& other = SignIn();
    const std::string id = ReceiveChallengeFrom(other);
    PlayTurnAs(Myself(), id);
    Await(other.social->Matches->RefreshMatches(false));
    Await<bool>(other.matches->Turns().ConcedeMatch(*other.Find(id)));
    const auto isListedOnDay = [&](int day) {
        host.SetClockOffset(day * 86400);
        Await(ServiceLocator::Social->Matches->RefreshMatches(true));
        RunUntilIdle();
        return Myself().Find(id) != nullptr;
    };
    HomePrompts::Get().SwitchOff(); // so that the player never sees the result
    for (const int day : {1, 9, 16, 23}) EXPECT_TRUE(isListedOnDay(day)) << day;
    Start();
    for (int i = 0; i < 30 && !driver.IsShown("MatchEndSummaryDialog"); ++i) { // other dialogs may come first
        if (ServiceLocator::UI->IsDialogOpen()) {
            PressBack();
        } else {
            HomePrompts::Get().Arrive(HomeArrival::Start);
            RunUntilIdle();
        }
    }
    ASSERT_TRUE(driver.IsShown("MatchEndSummaryDialog"));
    ServiceLocator::SimulationManager->SetPersistenceEnabled(false);
    PressBack();
    EXPECT_EQ(GameState::Player->record.player_stats().at("Easy").games_won(), 1);
    for (int refreshes = 0; refreshes < 2; ++refreshes)
        EXPECT_TRUE(isListedOnDay(23))
            << "the result stays in the list until the record is saved, or a crash would lose the victory";
    ServiceLocator::SimulationManager->SetPersistenceEnabled(true);
    isListedOnDay(23); // the record can be saved now, so this refresh reports the result as seen
    EXPECT_FALSE(isListedOnDay(24));
}

TEST_F(OnlineScreensTest, ClearingTheListKeepsMatchesWithUnseenResults) {
    OnlinePlayer& other = SignIn();
    const std::string id = ReceiveChallengeFrom(other);
    const auto find = [&] { return ServiceLocator::Matches->Service().Find(id); };
    PlayTurnAs(Myself(), id);
    PlayTurnAs(other, id);
    Await<bool>(other.matches->Turns().ConcedeMatch(*other.Find(id)));
    Await(ServiceLocator::Social->Matches->RefreshMatches(false));
    const auto clear = [&] {
        RunUntilIdle();
        CloseOpenDialogs();
        Tap("trashButton");
        PressBack();
        EXPECT_TRUE(find()) << "the player has cancelled";
        Tap("trashButton");
        Tap("ConfirmDialog/GreenButton");
    };
    clear();
    ASSERT_TRUE(find()) << "a result that the player has not seen is kept";
    driver.Tap("descText");
    EXPECT_TRUE(Until([&] { return ShownBoard() && ShownBoard()->Model().UnseenTurn(); }))
        << "the last turn is shown, too";
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("WinnerTrophy"));
    EXPECT_EQ(GameState::Player->record.player_stats().at("Easy").games_won(), 1);
    CloseOpenDialogs();
    PressBack();
    PressBack();
    CloseOpenDialogs();
    for (const bool isSaved : {false, true}) {
        ServiceLocator::SimulationManager->SetPersistenceEnabled(isSaved);
        WrapErrors(Enqueue(game::CreateSetFlagCommand("HasSeenIt", 1)));
        clear();
        EXPECT_EQ(!find(), isSaved)
            << "the match is removed only if the record was saved, or a crash would lose the victory";
    }
}

TEST_F(OnlineScreensTest, AMatchWonWhileTheListIsClearedStaysListed) {
    OnlinePlayer& other = SignIn();
    const auto begin = [&] {
        const std::string id = ReceiveChallengeFrom(other);
        PlayTurnAs(Myself(), id);
        return id;
    };
    const std::string lost = begin(), won = begin();
    Await<bool>(ServiceLocator::Matches->Turns().ConcedeMatch(*ServiceLocator::Matches->Service().Find(lost)));
    RunUntilIdle();
    CloseOpenDialogs();
    Tap("trashButton");
    const auto listeners = std::exchange(ServiceLocator::Social->Chat->dataUpdated, {}); // the game receives no updates
    EXPECT_TRUE(Await(other.social->Matches->ConcedeMatch(won, {}, false)).Successful);
    Tap("ConfirmDialog/GreenButton");
    ServiceLocator::Social->Chat->dataUpdated = listeners;
    EXPECT_FALSE(ServiceLocator::Matches->Service().Find(lost));
    const Match* match = ServiceLocator::Matches->Service().Find(won);
    ASSERT_TRUE(match);
    EXPECT_TRUE(match->HasWon());
}

TEST_F(OnlineScreensTest, PullingDownTheListRefreshesItOnce) {
    ReceiveChallengeFrom(SignIn());
    int refreshed = 0;
    ServiceLocator::Social->Matches->OnMatchDataRefreshed.Add(*ServiceLocator::Social, [&] { ++refreshed; });
    driver.Drag("ContinueButton", "shopTab");
    RunUntilIdle();
    EXPECT_EQ(refreshed, 1);
    for (const char* match : {"of a match", "of another"}) ServiceLocator::Social->Matches->ProcessMatchUpdated(match);
    RunUntilIdle();
    EXPECT_EQ(refreshed, 3) << "a response that is on its way may not contain the latest changes";
    Tap("ContinueButton"); // works only if the list is back in its place and not covered
    EXPECT_TRUE(driver.IsShown("StartGameBtn"));
    MatchManager& matches = *ServiceLocator::Social->Matches;
    Match newMatch = matches.AllMatches().begin()->second;
    newMatch.UniqueId = "begun meanwhile";
    const auto refresh = matches.RefreshMatches(true);
    matches.ShowMatch(newMatch);
    Await(refresh);
    EXPECT_TRUE(matches.Find(newMatch.UniqueId)) << "a match that began during the request is kept";
    host.Fail("Social/Match/RefreshMatches", 1, 200, R"({"Successful": true, "ErrorCode": 0, "MatchState": {}})");
    Await(matches.RefreshMatches(true));
    EXPECT_FALSE(matches.AllMatches().empty()) << "a response without a list of matches removes nothing";
}

TEST_F(OnlineScreensTest, TheSecondPlayerToRequestARematchJoinsTheSameMatch) {
    OnlinePlayer& other = SignIn();
    const auto created = Await<CreateMatchResult>(
        other.matches->Starter().CreateCustomMatch(Me(), "rematch", {.difficulty = "Easy"}, "", "the last one"));
    ASSERT_TRUE(created);
    const std::string id = Await<std::string>(BeginNewMatch(
        {.Source = "rematch", .Options = {.difficulty = "Easy"}, .Opponent = other.id, .RematchOf = "the last one"}));
    EXPECT_EQ(id, created->MatchState.UniqueId);
    ServiceLocator::Matches->OnOpenMatchRequested(id);
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("NotYourTurnOverlay"));
    PlayTurnAs(other, id);
    EXPECT_TRUE(Until([&] { return OnlineMatches()->Service().Find(id)->IsMyTurn(); }));
    RunUntilIdle();
    EXPECT_TRUE(!driver.IsShown("NotYourTurnOverlay"));
}

TEST_F(OnlineScreensTest, ADrawWhileThePlayerWasAwayCountsOnce) {
    const auto begun =
        Await<CreateMatchResult>(SignIn().matches->Starter().CreateCustomMatch(Me(), "test", {.difficulty = "Easy"}));
    const std::string id = begun->MatchState.UniqueId;
    Await(ServiceLocator::Social->Matches->RefreshMatches(true));
    RunUntilIdle();
    Match match = *ServiceLocator::Matches->Service().Find(id); // neither player has points, as in a draw
    match.Status = MatchStatus_Complete;
    match.WinningPlayers = {0};
    match.TurnCount = 2;
    match.LastMoveOn = 1'700'000'000;
    ServiceLocator::Matches->Service().ShowMatch(match);
    for (int arrivals = 0; arrivals < 2; ++arrivals) {
        WrapErrors(HomeEntries::Get().Prompts().at(HomePrompt::EndedMatches)(HomeArrival::Start));
        RunUntilIdle();
    }
    const auto& stats = GameState::Player->record.player_stats().at("Easy");
    EXPECT_EQ(stats.games_tied(), 1);
    EXPECT_EQ(stats.games_played(), 1);
}

TEST_F(OnlineScreensTest, AMatchCancelledByTheOpponentIsRemovedFromTheRecord) {
    OnlinePlayer& other = SignIn();
    const std::string id = BeginTurnAgainst(other);
    PressBack();
    Tap("ConfirmDialog/GreenButton");
    const auto& streaks = GameState::Player->record.match_opponent_win_streaks();
    ASSERT_TRUE(streaks.contains(id));
    EXPECT_TRUE(Await<bool>(other.matches->Turns().ConcedeMatch(*other.Find(id), GivenUpBy::Nobody)));
    Await(ServiceLocator::Social->Matches->RefreshMatches(false));
    RunUntilIdle();
    EXPECT_FALSE(streaks.contains(id));
    EXPECT_TRUE(GameState::Player->record.player_stats().empty()) << "a cancelled match does not count";
}

TEST_F(OnlineScreensTest, AMatchWhoseCancellationFailsGoesOn) {
    const std::string id = BeginTurnAgainst(SignIn());
    PressBack();
    Tap("ConfirmDialog/GreenButton");
    host.Fail("Social/Match/ConcedeMatch", 10);
    const auto cancellation =
        OnlineMatches()->Turns().ConcedeMatch(*OnlineMatches()->Service().Find(id), GivenUpBy::Nobody);
    OnlineMatches()->Service().OnMatchDataRefreshed(); // the match list is refreshed during the request
    EXPECT_FALSE(Await<bool>(cancellation));
    host.Fail("Social/Match/ConcedeMatch", 0);
    RunUntilIdle();
    EXPECT_FALSE(OnlineMatches()->Service().Find(id)->IsComplete());
    EXPECT_FALSE(Contains(GameState::Player->record.recent_matches_completed(), id));
}

TEST_F(OnlineScreensTest, ThePlayerIsToldIfTheMatchCannotBeGivenUp) {
    const std::string id = ReceiveChallengeFrom(SignIn());
    PlayTurnAs(Myself(), id);
    RunUntilIdle();
    host.Fail("Social/Match/ConcedeMatch", 10);
    Tap("detailsButton");
    for (const char* button : {"concedeButton", "ConfirmDialog/GreenButton"}) driver.Tap(button);
    EXPECT_TRUE(Until([&] { return Read("CurrencyDisplayGroup/CurrencyAmount") == Loc::alize("account_no_answer"); }));
    EXPECT_FALSE(OnlineMatches()->Service().Find(id)->IsComplete());
}

TEST_F(OnlineScreensTest, AConcededMatchCountsOnceTheServiceConfirmsIt) {
    const std::string id = BeginTurnAgainst(SignIn());
    Pass();
    RunUntilIdle();
    PressBack();
    RunUntilIdle();
    const Match match = *OnlineMatches()->Service().Find(id);
    Match concededMatch = match;
    concededMatch.Status = MatchStatus_Complete;
    concededMatch.Conceded = concededMatch.IsUnconfirmed = true;
    concededMatch.ConcededBy = Me();
    const auto isCounted = [&] { return Contains(GameState::Player->record.recent_matches_completed(), id); };
    OnlineMatches()->Service().ShowMatch(concededMatch);
    EXPECT_TRUE(FindUnseenMatches({{id, concededMatch}}, {}, match.LastMoveOn + 200'000).empty());
    ServiceLocator::Matches->OnOpenMatchRequested(id);
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("GameOverOverlay"));
    EXPECT_FALSE(isCounted()) << "the match may still continue";
    OnlineMatches()->Service().ShowMatch(match);
    EXPECT_TRUE(Await<bool>(OnlineMatches()->Turns().ConcedeMatch(match)));
    RunUntilIdle();
    EXPECT_TRUE(isCounted());
}

TEST_F(OnlineScreensTest, WinsIncludeResultsThatThePlayerHasNotSeen) {
    OnlinePlayer& other = SignIn();
    const std::string id = ReceiveChallengeFrom(other);
    const auto find = [&] { return *OnlineMatches()->Service().Find(id); };
    auto state = PlayTurn(find(), *Await(OnlineMatches()->Boards().FetchMatchState(find())), random);
    for (auto& player : *state.mutable_players()) player.set_score(player.player_id() == Me() ? 5 : 50);
    const SubmissionCallbacks callbacks{.ShowSending = [](auto) {}};
    EXPECT_TRUE(Await<SubmissionOutcome>(DeliverTurn(find(), state, true, callbacks)).IsAccepted);
    const Match match = find();
    EXPECT_EQ(match.WinningPlayers, std::vector{other.id})
        << "the opponent has more points, though the player had the last turn";
    EXPECT_EQ(CountWins(other.id).Theirs, 1);
    WrapErrors(RecordMissedResults({match}));
    RunUntilIdle();
    EXPECT_EQ(GameState::Player->record.versus_stats().at(other.id).their_stats().games_won(), 1);
    EXPECT_EQ(CountWins(other.id).Theirs, 1);
}

TEST_F(OnlineScreensTest, AfterTheFirstMatchTheBotsDifficultyFollowsTheRating) {
    const auto newBotDifficulty = [this] {
        const std::string id = Await<std::string>(
            BeginNewMatch({.Source = "test", .Options = {.difficulty = "Easy", .forceBotMatch = true}}));
        ServiceLocator::Matches->OnOpenMatchRequested(id);
        RunUntilIdle();
        const auto& difficulties = GameState::Player->record.bot_match_difficulty();
        const auto found = difficulties.find(id);
        CloseOpenDialogs();
        PressBack();
        return found == difficulties.end() ? "" : ET::GetName(found->second);
    };
    EXPECT_EQ(newBotDifficulty(), "");
    (*GameState::Player->record.mutable_player_stats())["Easy"].set_games_played(1);
    EXPECT_EQ(newBotDifficulty(), "e_bot_difficulty_even");
}

TEST_F(OnlineScreensTest, EachUnseenLossIsListedAndOffersToKeepTheStreak) {
    const auto playToEnd = [this](int points) { // the player places no letter, and the bot completes the board
        const std::string id = Await<std::string>(BeginNewMatch(
            {.Source = "test", .Options = {.difficulty = "Easy", .forceBotMatch = true, .isAlmostWon = true}}));
        const auto find = [&] { return *OnlineMatches()->Service().Find(id); };
        for (int turn = 0; turn < 9 && !find().IsComplete(); ++turn) {
            auto state = *Await(OnlineMatches()->Boards().FetchMatchState(find()));
            game::ApplyTurn(state, game::ScoreTurn(state, Me(), {}), {});
            for (auto& player : *state.mutable_players()) player.set_score(player.player_id() == Me() ? points : 50);
            const BotAnswer answer = GenerateBotAnswer(find(), state);
            const auto passed = Await<PassTurnResult>(OnlineMatches()->Turns().PassTurn(find(), state, {}, answer));
            EXPECT_TRUE(passed.WasSuccessful);
            EXPECT_TRUE(Until([&] { return find().IsComplete() || find().IsMyTurn(); }));
        }
        return find().HasWon();
    };
    constexpr int wins = 10;
    static std::vector<std::string> outcomes;
    outcomes.clear();
    const game::TestHook goals(game::FeatureHooks::ScoreAchievements,
                               [](game::AchievementScoreActionType action,
                                  std::vector<game::ActionProperty> values) -> platform::Task<game::Scored> {
                                   if (action == game::CompleteMatch)
                                       for (const auto& value : values)
                                           if (value.type == game::MatchOutcome)
                                               outcomes.push_back(std::get<std::string>(value.value));
                                   co_return game::Scored();
                               });
    auto& stats = (*GameState::Player->record.mutable_player_stats())["Easy"];
    stats.set_cur_win_streak(wins);
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(playToEnd(5));
    RunUntilIdle();
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
    EXPECT_EQ(stats.games_lost(), 0);
    for (int seen = 1; seen <= 2; ++seen) {
        Tap("resultButton");
        ASSERT_TRUE(driver.IsShown("GameOverOverlay"));
        EXPECT_EQ(stats.games_lost(), seen);
        Tap("GameOverOverlay/closeButton");
        ASSERT_TRUE(driver.IsShown("KeepStreakDialog"));
        GiveCoins(game::GetKeepStreakCoinCost(*GameState::Player, wins) - CoinsHeld());
        Tap("KeepStreakDialog/keep");
        EXPECT_EQ(stats.cur_win_streak(), wins);
        EXPECT_EQ(CoinsHeld(), 0) << "the player had exactly the price";
        PressBack();
        CloseOpenDialogs();
    }
    EXPECT_EQ(outcomes, (std::vector<std::string>{"lost", "lost"})) << "results reported to achievements";
    EXPECT_FALSE(driver.IsShown("resultButton"));
    Tap("rematchButton");
    EXPECT_TRUE(driver.IsShown("StartGameBtn"));
    EXPECT_TRUE(playToEnd(900)) << "the total score decides, not the last turn";
}

class UnseenLossesTest : public OnlineScreensTest {
protected:
    /// Shows the summary of `lostCount` lost matches to a player with a winning streak of `streak` matches.
    void ShowSummary(int lostCount, int streak = 10) {
        OnlinePlayer& other = SignIn();
        std::vector<Match> ended;
        for (int i = 0; i < lostCount; ++i) {
            const std::string id = ReceiveChallengeFrom(other);
            const auto find = [&] { return *ServiceLocator::Matches->Service().Find(id); };
            PlayTurnAs(Myself(), id);
            Await<bool>(ServiceLocator::Matches->Turns().ConcedeMatch(find()));
            Await(ServiceLocator::Social->Matches->RefreshMatches(false));
            RunUntilIdle();
            ended.push_back(find());
            EXPECT_TRUE(ended.back().IsComplete());
            EXPECT_FALSE(ended.back().HasWon());
        }
        // Clears the player's records of these matches, as if they had timed out while the player was away.
        GameState::Player->record.clear_recent_matches_completed();
        GameState::Player->record.clear_player_stats();
        (*GameState::Player->record.mutable_player_stats())["Easy"].set_cur_win_streak(streak);
        WrapErrors(MatchEndSummaryDialog::Display(ended));
        RunUntilIdle();
    }
    static const game::PlayerStatistics& Stats() { return GameState::Player->record.player_stats().at("Easy"); }
};

TEST_F(UnseenLossesTest, ALostStreakCanBeRestoredLater) {
    ShowSummary(2);
    int timesCounted = 0;
    MatchHooks::MatchOver.Add(*ServiceLocator::Social, [&](const MatchResult&) { ++timesCounted; });
    GiveCoins(1000);
    const int coins = CoinsHeld();
    TapWithoutCoins("keep"); // opens the shop, but buys no coins
    PressBack();
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), coins) << "a streak that is not kept costs nothing";
    EXPECT_EQ(timesCounted, 2) << "missions and rankings count both matches";
    EXPECT_EQ(Stats().games_lost(), 2);
    EXPECT_EQ(Stats().cur_win_streak(), 0);
    EXPECT_EQ(Stats().prev_win_streak(), 10) << "the streak can be restored when the next match begins";
}

TEST_F(UnseenLossesTest, AStreakOfOneWinIsNotOffered) { // the next win restores such a streak for free
    ShowSummary(2, 1);
    EXPECT_FALSE(driver.IsShown("keep"));
    EXPECT_TRUE(driver.IsShown("ok"));
}

TEST_F(UnseenLossesTest, AKeptStreakIsSavedTogetherWithTheLosses) {
    for (const int lost : {1, 2}) {
        ShowSummary(lost);
        GiveCoins(game::GetKeepStreakCoinCost(*GameState::Player, 10) - CoinsHeld());
        const int before = CoinsHeld();
        TapWithoutCoins("keep");
        driver.Tap("keep");
        for (int frame = 0; frame < 200; ++frame) { // must hold in every frame, since the game may close at any time
            EXPECT_EQ(Stats().cur_win_streak(), 10);
            EXPECT_EQ(Stats().games_lost(), CoinsHeld() < before ? lost : 0);
            engine->Step();
        }
        EXPECT_EQ(Stats().games_lost(), lost);
        EXPECT_EQ(CoinsHeld(), 0) << "the player had exactly the price";
    }
}

TEST(EndedMatchesTest, LostMatchesEndStreaks) {
    const auto make = [](const char* id, bool isWon, std::string_view status = MatchStatus_Complete) {
        Match match{.UniqueId = id, .Status = std::string(status), .Difficulty = "Medium"};
        match.Players = {1, 2};
        match.MyPlayerId = 1;
        match.TurnCount = 8;
        match.LastMoveOn = 1'700'000'000;
        match.WinningPlayers = {isWon ? 1 : 2};
        return match;
    };
    std::map<std::string, Match> matches{{"a", make("a", true)},
                                         {"b", make("b", true)},
                                         {"c", make("c", false)},
                                         {"easy", make("easy", true)},
                                         {"open", make("open", false, MatchStatus_InProgress)}};
    matches["easy"].Difficulty = "Easy";
    EXPECT_EQ(FindUnseenMatches(matches, {"a"}, 1'700'200'000).size(), 3u);
    EXPECT_TRUE(FindUnseenMatches(matches, {}, 1'700'100'000).empty())
        << "the player may still open these results without the summary";
    const auto summarize = [&](const std::set<std::string>& seen) {
        return SummarizeEndedMatches(
            FindUnseenMatches(matches, seen, 1'700'200'000),
            [](const std::string& size) { return size == "Medium" ? 3 : 9; }, [](int streak) { return streak * 10; });
    };
    EXPECT_EQ(summarize({"c"}).TotalCost(), 0) << "the remaining matches were won";
    const EndedMatches ended = summarize({});
    EXPECT_EQ(ended.TotalCost(), 50);
    EXPECT_EQ(ended.NewStreaks(true), (std::map<std::string, int>{{"Easy", 10}, {"Medium", 5}}));
    EXPECT_EQ(ended.NewStreaks(false), (std::map<std::string, int>{{"Easy", 10}, {"Medium", 0}}));
}

} // namespace client
