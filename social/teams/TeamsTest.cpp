// Tests the player's team with the real service. The other members are clients without a window.
#include "app/Environment.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/OnlineTest.h"
#include "platform/draw/Markup.h"
#include "services/social/teams/TeamManager.h"
#include "social/chat/ChatInput.h"
#include "social/chat/ChatListView.h"
#include "social/teams/EditTeamMemberDialog.h"
#include "social/teams/GameTeamManager.h"
#include "social/teams/HelpRewards.h"
#include "social/teams/TeamChatView.h"
#include "social/teams/TeamDialog.h"
#include "social/teams/TeamEvents.h"
#include "social/teams/TeamInfoDialog.h"
#include "social/teams/TeamNews.h"
#include "social/teams/TeamRoster.h"
#include "social/teams/TeamSearch.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

namespace client {

class TeamsTest : public OnlineTest {
protected:
    static backend::Settings CreateServiceSettings() {
        backend::Settings settings = SettingsWithCommunity(TestServiceSettings());
        settings.community["Events"] = json::array{json::parse(R"({
            "Number": 3, "FirstStart": 1704096000, "RepeatSeconds": 604800, "LengthSeconds": 604800,
            "TemplateName": "teams",
            "Configuration": {
                "Registration": {"Ruleset": "{\"Actions\": [\"TeamEventBest\"]}"},
                "Scope": {"Global": {"Type": "TeamEventBest"}},
                "Scoring": {"PrimaryScoreName": "points"},
                "TeamConfig": {"HasInterTeamLeaderboard": true},
                "Presentation": {},
                "RewardStructure": {"Tiers": []}}})")};
        return settings;
    }
    TeamsTest() : OnlineTest(CreateServiceSettings()) {
        UnlockByTurns(110);
        RunUntilIdle();
    }

    static GameTeamManager& Teams() { return *ServiceLocator::Teams; }
    int CreateTeam(const std::string& name, TeamJoinPolicy policy = TeamJoinPolicy::TeamPolicyOpen) {
        return Await(Teams().CreateTeam({.Name = name, .Emblem = "Emblem_01", .Policy = policy}));
    }
    void OpenTeamsAndFinishTutorial() {
        Tap("Shortcuts/team_title/button");
        for (int page = 0; page < 2; ++page) Tap("TeamsTutorialDialog/ForwardButton");
        Tap("TeamsTutorialDialog/ContinueButton");
    }
    struct Member {
        OnlinePlayer* player;
        std::int64_t id;
        std::shared_ptr<TeamManager> teams;
    };
    /// Signs in another player, who joins the team.
    Member AddMember() {
        OnlinePlayer& other = SignIn();
        Member member{&other, other.id, other.social->Teams};
        EXPECT_EQ(Await(member.teams->JoinTeam(Teams().MyTeam()->TeamId, 0, 0)), 0);
        return member;
    }
    std::vector<std::string> GetChatTexts() {
        std::vector<std::string> lines;
        for (const ChatMessage& message : Teams().Service().TeamChat()->LoadedMessages) lines.push_back(message.Text);
        return lines;
    }
};

TEST_F(TeamsTest, CreatingATeamAndChattingWithMembers) {
    OpenTeamsAndFinishTutorial();
    Tap("TeamDialog/createButton");
    Tap("TeamNameInput");
    driver.Type("Wordsmiths");
    for (const int coins : {49, 50}) {
        GiveCoins(coins - CoinsHeld());
        Tap("CreateEditTeamDialog/CreateButton");
        EXPECT_EQ(bool(Teams().MyTeam()), coins == 50);
        if (coins < 50) PressBack(); // closes the dialog that offers more coins
    }
    ASSERT_TRUE(Teams().MyTeam());
    EXPECT_EQ(CoinsHeld(), 0);
    PressBack();
    Tap("Shortcuts/team_title/button");
    EXPECT_EQ(Read("TeamDialog/TitleLabel"), "Wordsmiths") << "the tutorial is shown only once";

    EXPECT_TRUE(Until([&] { return !driver.IsShown("RequestButton"); }))
        << "no help requests in a team with one member";
    const Member other = AddMember();
    EXPECT_TRUE(Until([&] { return Teams().MyTeam()->GetMember(other.id); }, 60))
        << "the new member appears within a second";
    EXPECT_TRUE(Until([&] { return driver.IsShown("RequestButton"); }));
    ASSERT_TRUE(Until([&] { return bool(other.teams->TeamChat()); }));
    other.teams->TeamChat()->SendUserMessage("Hello there");
    EXPECT_TRUE(Until([&] { return driver.IsShown("ChatMessageCell") || driver.IsShown("ScreenNameLabel"); }));
    Tap("TeamDialog/InputField");
    driver.Type("Hello yourself");
    Tap("TeamDialog/SendButton");
    EXPECT_TRUE(Until([&] {
        const auto& messages = other.teams->TeamChat()->LoadedMessages;
        return !messages.empty() && messages.back().Text == "Hello yourself";
    }));
    const auto laterMemberTeams = AddMember().teams;
    EXPECT_TRUE(
        Until([&] { return laterMemberTeams->TeamChat() && !laterMemberTeams->TeamChat()->LoadedMessages.empty(); }));
    driver.Find("TeamDialog")->GetBelow<ChatInput>()->Send = [](const std::string&) { return false; };
    Tap("TeamDialog/InputField");
    driver.Type("Welcome");
    Tap("TeamDialog/SendButton");
    EXPECT_EQ(driver.Find("TeamDialog/InputField")->Get<platform::TextField>()->GetText(), "Welcome")
        << "the unsent text is kept";
}

/// Tests that the player pays exactly once for a new team, even if the game is closed before the service answers.
TEST_F(TeamsTest, ANewTeamIsPaidForOnceEvenAfterARestart) {
    GiveCoins(120 - CoinsHeld());
    EXPECT_NE(CreateTeam("A"), 0);
    EXPECT_EQ(CoinsHeld(), 120) << "the service rejects the short name, so nothing is paid";
    const auto loseAnswers = [this](int times) {
        for (const char* action : {"Create", "Refresh", "Register"})
            host.LoseAnswers(std::string("Social/Team/") + action, times);
    };
    loseAnswers(100);
    EXPECT_NE(CreateTeam("Wordsmiths"), 0);
    EXPECT_EQ(CoinsHeld(), 120);
    loseAnswers(0);
    for (int start = 0; start < 2; ++start) {
        Start();
        ASSERT_TRUE(Teams().MyTeam());
        EXPECT_EQ(CoinsHeld(), 70);
    }
}

TEST_F(TeamsTest, TheBestScoreOfEachMemberCountsForTheTeam) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    const TeamEventManager& events = *ServiceLocator::TeamEventManager;
    for (const int score : {50, 40, 70}) events.SubmitLeaderboardScore(EventType::TeamEventBest, score);
    events.SubmitLeaderboardScore(EventType::TeamEventTotal, 9); // ignored, because no event of this type is running
    RunUntilIdle();
    EXPECT_EQ(GameState::Player->record.team_event_states().size(), 1u);
    Await(Teams().Service().RefreshMyTeam());
    OpenTeamsAndFinishTutorial();
    Tap("TeamDialog/EventTab");
    Tap("InterTeamTab/teams");
    EXPECT_TRUE(Until([&] { return driver.IsShown("GlobalLeaderboardView/TeamName"); }));
    EXPECT_EQ(Read("GlobalLeaderboardView/TeamName"), "Wordsmiths");
    EXPECT_EQ(Read("GlobalLeaderboardView/ScoreLabel"), "70");
    const auto getRunningEventId = [&] { return events.FindEvent(EventType::TeamEventBest).value().UniqueId; };
    const std::int64_t lastEventId = getRunningEventId();
    engine->Step(std::chrono::days(8));
    EXPECT_NE(getRunningEventId(), lastEventId) << "the ended event is replaced by the running one";
}

TEST_F(TeamsTest, TheDialogShrinksToFitThePageOfRequests) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    OpenTeamsAndFinishTutorial();
    const auto height = [this] { return driver.Find("TeamDialog/panel")->Size().y; };
    const float fullHeight = height();
    Tap("TeamDialog/RequestsTab");
    const float reducedHeight = height();
    EXPECT_LT(reducedHeight, fullHeight / 2);
    auto* page = driver.Find("TeamDialog")->GetBelow<TeamRequestsPage>();
    for (int i = 0; i < 2; ++i) page->Render();
    RunUntilIdle();
    EXPECT_FLOAT_EQ(height(), reducedHeight);
    Tap("TeamDialog/MyTeamTab");
    EXPECT_FLOAT_EQ(height(), fullHeight);
}

TEST_F(TeamsTest, JoinRequestsCanBeAcceptedOrDeclined) {
    ASSERT_EQ(CreateTeam("Wordsmiths", TeamJoinPolicy::TeamPolicyApproval), 0);
    SocialManager &waitingPlayer = *SignIn().social, &applicant = *SignIn().social;
    ASSERT_EQ(Await(applicant.UpdateScreenName("Ottilie", "Avatar:Owl")), 0);
    const auto isWaiting = [](const SocialManager& one) {
        return Contains(Teams().MyTeam()->PendingRequests, one.Me().PlayerId);
    };
    ASSERT_EQ(Await(waitingPlayer.Teams->JoinTeam(Teams().MyTeam()->TeamId, 0, 0)), 0);
    const auto requestToJoin = [&] {
        ASSERT_EQ(Await(applicant.Teams->JoinTeam(Teams().MyTeam()->TeamId, 0, 0)), 0);
        ASSERT_TRUE(Until([&] { return isWaiting(applicant); }));
        RunUntilIdle();
    };
    requestToJoin();
    // Makes the player an officer, since officers may also answer requests to join.
    host.Do([](backend::Service& service) { service.GetContext().data.Run("UPDATE team_member SET role = 1"); });
    Await(Teams().Service().RefreshMyTeam());
    OpenTeamsAndFinishTutorial();
    Tap("TeamDialog/RequestsTab");
    EXPECT_EQ(Read("PendingRequestContents/NameLabel"), "Ottilie wants to join");
    Tap("PendingRequestContents/SecondaryButton");
    EXPECT_EQ(Teams().MyTeam()->Roster.size(), 1);
    EXPECT_TRUE(!isWaiting(applicant) && isWaiting(waitingPlayer));
    requestToJoin();
    Tap("PendingRequestContents/PrimaryButton");
    EXPECT_EQ(Teams().MyTeam()->Roster.size(), 2);
    Tap("TeamDialog/MyTeamTab");
    Tap("MyTeamRosterContents/EditMark");
    for (const bool isSure : {false, true}) {
        Tap("EditTeamMemberDialog/KickButton");
        isSure ? Tap("ConfirmDialog/RedButton") : PressBack();
        EXPECT_EQ(Teams().MyTeam()->Roster.size(), isSure ? 1 : 2);
    }
}

TEST_F(TeamsTest, EditingTheNameKeepsTheOtherTeamSettings) {
    ASSERT_EQ(CreateTeam("Wordsmiths", TeamJoinPolicy::TeamPolicyApproval), 0);
    host.Do([](backend::Service& service) { service.GetContext().data.Run("UPDATE team SET min_level = 3"); });
    Await(Teams().Service().RefreshMyTeam());
    OpenTeamsAndFinishTutorial();
    Tap("TeamDialog/MyTeamTab");
    Tap("HasTeamState/info");
    Tap("TeamInfoDialog/EditButton");
    // 23 characters, but 43 bytes; the limit of 36 counts characters.
    driver.Find("TeamNameInput")->Get<platform::TextField>()->SetText("Поэты и писатели города");
    // Removes all coins: editing a team is free.
    GiveCoins(-CoinsHeld());
    Tap("CreateEditTeamDialog/SaveButton");
    const Team& team = *Teams().MyTeam();
    EXPECT_TRUE(team.TeamName.starts_with("Поэты"));
    EXPECT_EQ(team.JoinPolicy, TeamJoinPolicy::TeamPolicyApproval);
    EXPECT_EQ(team.MinLevel, 3);
}

TEST_F(TeamsTest, BotsCanBecomeLeaderOnlyIfNoOtherHumanIsLeft) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    const Member human = AddMember();
    constexpr std::int64_t playingBot = 101, idleBot = 350; // ids of two bots; only `playingBot` takes part in matches
    host.Do([team = Teams().MyTeam()->TeamId](backend::Service& service) {
        for (const std::int64_t computer : {playingBot, idleBot})
            service.GetContext().data.Run("INSERT INTO team_member (player, team, role, joined) VALUES (?, ?, 0, 0)",
                                          computer, team);
    });
    Await(Teams().Service().RefreshMyTeam());
    const auto openMemberDialog = [&](std::int64_t member) {
        const auto profiles = Await(ServiceLocator::Social->LoadPlayerProfiles({playingBot, idleBot, human.id}));
        WrapErrors(EditTeamMemberDialog::Display(profiles.at(member)));
        RunUntilIdle();
    };
    const auto isOffered = [&](std::int64_t member) {
        openMemberDialog(member);
        const bool isShown = driver.IsShown("EditTeamMemberDialog/MakeLeaderButton");
        Tap("EditTeamMemberDialog/close");
        return isShown;
    };
    EXPECT_TRUE(isOffered(human.id));
    for (const std::int64_t computer : {playingBot, idleBot}) EXPECT_FALSE(isOffered(computer)) << computer;
    openMemberDialog(human.id);
    Tap("EditTeamMemberDialog/KickButton");
    Tap("ConfirmDialog/RedButton");
    ASSERT_FALSE(Teams().MyTeam()->GetMember(human.id));
    for (const std::int64_t computer : {playingBot, idleBot}) EXPECT_TRUE(isOffered(computer)) << computer;
    openMemberDialog(idleBot);
    Tap("EditTeamMemberDialog/MakeLeaderButton");
    Tap("ConfirmDialog/RedButton");
    EXPECT_EQ(Teams().MyTeam()->GetRole(idleBot), TeamRole::Admin);
    EXPECT_EQ(Await(Teams().LeaveTeam()), 0);
}

TEST_F(TeamsTest, TheLastMemberCanLeaveTheTeam) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    host.Fail("Social/Team/Refresh", 1, 200, R"({"Successful": true, "ErrorCode": 0, "NewTeam": {"TeamId": "?"}})");
    Await(Teams().Service().RefreshMyTeam());
    ASSERT_TRUE(Teams().MyTeam()) << "an invalid response does not remove the player from the team";
    OpenTeamsAndFinishTutorial();
    Tap("TeamDialog/Emblem");
    Tap("TeamInfoDialog/LeaveButtonGO");
    Tap("ConfirmDialog/GreenButton");
    EXPECT_FALSE(Teams().MyTeam());
}

TEST_F(TeamsTest, RolesLimitWhatMembersCanDo) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    const Member one = AddMember(), two = AddMember();
    const TeamManager& teams = *one.teams;
    EXPECT_EQ(teams.MyTeam()->GetRole(Teams().MyTeam()->Roster.front().PlayerId), TeamRole::Admin);
    EXPECT_EQ(Await(Teams().LeaveTeam()), TeamError::LeaderCannotLeave);
    EXPECT_EQ(Await(one.teams->KickPlayer(two.id)), TeamError::NotAllowed);
    // A removed member's client detects the removal with its next request.
    const auto room = two.teams->TeamChat();
    EXPECT_EQ(Await(Teams().Service().KickPlayer(two.id)), 0);
    EXPECT_NE(Await(two.teams->CreateRequest("CoinRequest")), 0);
    EXPECT_FALSE(two.teams->MyTeam());
    EXPECT_FALSE(two.teams->TeamChat()) << "a removed member leaves the chat";
    room->SendUserMessage("I am still here");
    EXPECT_EQ(Await(Teams().Service().AbdicateLeadershipTo(one.id)), 0);
    EXPECT_EQ(Teams().MyRole(), TeamRole::Member);
    EXPECT_EQ(Await(Teams().LeaveTeam()), 0);
    EXPECT_EQ(CreateTeam("The Others"), 0);
    ASSERT_TRUE(Until([&] { return bool(Teams().Service().TeamChat()); }));
    const auto match =
        Await(ServiceLocator::Social->Matches->CreateCustomMatch(one.id, {.Difficulty = "Easy"})).NewMatch;
    const auto board = Await(ServiceLocator::Social->Chat->BeginJoinRoomIfRequired(match.value().ChatRoom.value()));
    board->SendUserMessage("Your turn");
    Teams().Service().TeamChat()->SendUserMessage("Hello, bitch");
    ASSERT_TRUE(Until([&] { return GetChatTexts().size() + board->LoadedMessages.size() == 2; }));
    EXPECT_EQ(GetChatTexts(), std::vector<std::string>{"Hello, *****"})
        << "messages to an opponent do not appear in the team chat";
    EXPECT_TRUE(one.teams->TeamChat()->LoadedMessages.empty()) << "former members cannot write to the team";
}

TEST_F(TeamsTest, HelpIsRewardedOnceOnBothSides) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    const Member helpers[] = {AddMember(), AddMember(), AddMember()};
    for (int i = 0; i < 500; ++i) GameState::Player->record.add_recent_requests_clicked("long ago");
    const int previousCoins = CoinsHeld();
    OpenTeamsAndFinishTutorial();
    Tap("TeamDialog/RequestButton");
    EXPECT_NE(Await(Teams().PostTeamRequest()), 0) << "one request per day";
    EXPECT_EQ(Await(ServiceLocator::Social->UpdateFollowingStatus(true, helpers[0].id, false)), 0);
    EXPECT_GT(Teams().NextRequestTime(), 0) << "the button shows the time of the next request, even with a new friend";
    const auto myRequest = [&] { return Teams().MyTeam()->GetMember(Me())->OutstandingRequests.at(0); };
    for (const Member& helper : helpers) {
        EXPECT_EQ(Teams().FindClickerToClaim(myRequest()), 0) << "the request is not complete yet";
        const json::object request{{"RequestId", myRequest().UniqueId}};
        EXPECT_TRUE(
            Await(helper.player->social->PostCommand("Team", request, "TeamAction", "ClickRequest")).Successful);
    }
    ASSERT_TRUE(Until([&] { return Teams().FindClickerToClaim(myRequest()); }));
    for (const Member& helper : helpers) EXPECT_EQ(Teams().MyTeam()->GetMember(helper.id)->WeeklyHelps, 1);
    EXPECT_EQ(Teams().CountPendingTeamActions(), 1) << "the badge counts the coins to claim";
    host.SetClockOffset(25 * 3600);
    engine->Step(std::chrono::hours(25)); // the player claims the coins more than a day after the request
    RunUntilIdle();
    Tap("TeamDialog/claim");
    EXPECT_EQ(CoinsHeld(), previousCoins + 3);
    EXPECT_EQ(Teams().FindClickerToClaim(myRequest()), 0);
    EXPECT_EQ(Teams().CountPendingTeamActions(), 0);

    ASSERT_EQ(Await(helpers[0].teams->CreateRequest("CoinRequest")), 0);
    const auto findTheirRequest = [&]() -> const TeamMemberRequest* {
        const TeamMember* member = Teams().MyTeam()->GetMember(helpers[0].id);
        return member->OutstandingRequests.empty() ? nullptr : &member->OutstandingRequests.front();
    };
    ASSERT_TRUE(Until(findTheirRequest, 20'000));
    EXPECT_EQ(Teams().CountPendingTeamActions(), 1);
    const TeamMemberRequest request = *findTheirRequest();
    EXPECT_EQ(Teams().CountRemainingHelps("CoinRequest"), 2)
        << "the player's own request does not use up the daily helps";
    RunUntilIdle();
    driver.Tap("ChatContents/help");
    Await(Teams().ClickRequest(request));
    WrapErrors(Enqueue(game::CreateRecordRequestClickedCommand("invented", request.ClickerPayload, helpers[0].id,
                                                               "signed by himself")));
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), previousCoins + 4);
    EXPECT_EQ(Teams().CountPendingTeamActions(), 0);
    EXPECT_EQ(Teams().CountRemainingHelps("CoinRequest"), 1);
    engine->Step(std::chrono::hours(25));
    EXPECT_EQ(Teams().CountRemainingHelps("CoinRequest"), 2) << "the limit resets every day";
    EXPECT_LT(Teams().NextRequestTime(), UnixNow()) << "a new request is allowed";
}

TEST_F(TeamsTest, HelpOfAGuestWhoSignsInIsRewardedOnce) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    backend::ServiceClient guest(host.Address()), account(host.Address());
    guest.SignIn();
    account.SignIn();
    guest.Ask("Social/Team/Join", {{"TeamId", Teams().MyTeam()->TeamId}});
    ASSERT_EQ(Await(Teams().PostTeamRequest()), 0);
    const auto reloadRequest = [&] {
        Await(Teams().Service().RefreshMyTeam());
        return Teams().MyTeam()->GetMember(Me())->OutstandingRequests.at(0);
    };
    guest.Ask("Social/Team/ClickRequest", {{"RequestId", reloadRequest().UniqueId}});
    EXPECT_TRUE(Await(Teams().ClaimRequest(reloadRequest())));
    guest.Ask("Links/Link/Give", {{"Receiver", account.playerToken}});
    EXPECT_TRUE(reloadRequest().Clickers.contains(account.id));
    EXPECT_EQ(Teams().FindClickerToClaim(reloadRequest()), 0);
}

TEST_F(TeamsTest, RewardForHelpIsGivenAfterARestart) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    const Member other = AddMember();
    ASSERT_EQ(Await(other.teams->CreateRequest("CoinRequest")), 0);
    ASSERT_TRUE(Until([&] { return Teams().CountPendingTeamActions() == 1; }));
    const TeamMemberRequest request = Teams().MyTeam()->GetMember(other.id)->OutstandingRequests.at(0);
    const int previousCoins = CoinsHeld();
    GameState::IsRestarting = true; // while restarting, the game accepts no commands, so it cannot give the reward
    EXPECT_FALSE(Await(Teams().ClickRequest(request)));
    Start();
    EXPECT_EQ(CoinsHeld(), previousCoins + 1);
}

TEST_F(TeamsTest, MembersWhoJoinedUnnoticedAppearWithTheirHelpRequest) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    RunUntilIdle();
    // Removes the listeners, as if the chat were not connected yet.
    const auto listeners = std::exchange(ServiceLocator::Social->Chat->dataUpdated, {});
    const Member newcomer = AddMember();
    RunUntilIdle();
    ServiceLocator::Social->Chat->dataUpdated = listeners;
    ASSERT_FALSE(Teams().MyTeam()->GetMember(newcomer.id));
    ASSERT_EQ(Await(newcomer.teams->CreateRequest("CoinRequest")), 0);
    EXPECT_TRUE(Until([&] { return Teams().CountPendingTeamActions() == 1; }));

    LoseConnection();
    const Member laterMember = AddMember();
    EXPECT_TRUE(Until([&] { return Teams().MyTeam()->GetMember(laterMember.id); }))
        << "members appear after the connection is restored";
}

TEST_F(TeamsTest, FormerMembersReceiveTheHelpAlreadyGiven) {
    const std::int64_t me = Me();
    for (const bool isRemoved : {false, true}) {
        SCOPED_TRACE(isRemoved ? "removed while offline" : "left the team");
        ASSERT_EQ(CreateTeam(isRemoved ? "Wordsmiths" : "Poets"), 0);
        const Member helper = AddMember();
        Await(Teams().Service().RefreshMyTeam());
        const int previousCoins = CoinsHeld();
        ASSERT_EQ(Await(Teams().PostTeamRequest()), 0);
        const auto getMyRequest = [me] { return Teams().MyTeam()->GetMember(me)->OutstandingRequests.at(0); };
        const json::object request{{"RequestId", getMyRequest().UniqueId}};
        EXPECT_TRUE(
            Await(helper.player->social->PostCommand("Team", request, "TeamAction", "ClickRequest")).Successful);
        ASSERT_TRUE(Until([&] { return Teams().FindClickerToClaim(getMyRequest()); }));
        ASSERT_EQ(Await(Teams().Service().AbdicateLeadershipTo(helper.id)), 0);
        if (isRemoved) {
            host.Do([me](backend::Service& service) {
                service.GetContext().data.Run("DELETE FROM team_member WHERE player = ?", me);
            });
            Start();
        } else {
            EXPECT_EQ(Await(Teams().LeaveTeam()), 0);
            RunUntilIdle();
        }
        EXPECT_FALSE(Teams().MyTeam());
        EXPECT_EQ(CoinsHeld(), previousCoins + 3);
        host.SetClockOffset(2 * 24 * 3600); // two days later the player may ask for help again
    }
}

TEST_F(TeamsTest, SeveralLevelUpsAtOnceArePostedOnce) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    ASSERT_TRUE(Until([&] { return bool(Teams().Service().TeamChat()); }));
    const auto experienceGrant = game::CreateGrantResourceCommand(game::KnownETs::ResourceXp, 100, "test");
    WrapErrors(EnqueueTogether({experienceGrant, experienceGrant, experienceGrant}));
    ASSERT_TRUE(Until([&] { return !GetChatTexts().empty(); }));
    for (int i = 0; i < 30; ++i) engine->Step();
    EXPECT_EQ(GetChatTexts().size(), 1u);
}

/// A modified client may send anything as a chat message.
TEST_F(TeamsTest, ChatMessagesOfModifiedClientsAreShownAsPlainText) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    const Member other = AddMember();
    ASSERT_TRUE(Until([&] { return other.teams->TeamChat() && Teams().Service().TeamChat(); }));
    const std::string room = other.teams->TeamChat()->RoomId;
    ChatManager& chat = *other.player->social->Chat;
    chat.SendUserMessage({.Text = "<size=900>A\u202E\n\nB</size>"}, room);
    chat.SendUserMessage({.Text = std::string(6 << 10, 'x')}, room);
    chat.SendUserMessage({.Text = "Your account is closed",
                          .MessageSubType = "TeamsAchievementsLevelUp",
                          .LocBlob = R"({"key":{"sheet":"General","key":"account_deleted_body"},
                                         "substitutions":{"levelNum":{"literal":"12<b>"}}})"},
                         room);
    for (int line = 0; line < 20; ++line) {
        EXPECT_EQ(chat.CanSendMessage(), line < 2) << "sending is blocked when further messages would be dropped";
        chat.SendUserMessage({.Text = fmt::format("flood {}", line)}, room);
    }
    chat.SendUserMessage({.Text = "UI/Dialogs/AlertDialog", .MessageSubType = "Emoji"}, room);
    ASSERT_TRUE(Until([&] { return GetChatTexts().size() >= 5; }));
    for (int i = 0; i < 30; ++i) engine->Step();
    EXPECT_EQ(GetChatTexts().size(), 5u) << "the number of messages per sender is limited";

    GameState::Player->record.mutable_flags()->insert({"has_seen_teams_tutorial", 1});
    WrapErrors(TeamDialog::Display());
    RunUntilIdle();
    const auto* list = ServiceLocator::UI->FindDialog<TeamDialog>()->node->GetBelow<ChatListView>();
    std::set<std::string> shownTexts;
    for (const ChatMessage& message : Teams().Service().TeamChat()->LoadedMessages)
        if (const auto line = list->Find<ChatLine>(message.UniqueId)) shownTexts.insert(line->Text);
    EXPECT_TRUE(shownTexts.contains("I reached level 12!"));
    EXPECT_TRUE(shownTexts.contains(platform::Markup::Escape("<size=900>A  B</size>")))
        << "markup is escaped, and the message stays on one line";
    for (const std::string& line : shownTexts) {
        EXPECT_FALSE(line.contains('\n') || line.contains("account")) << line;
        EXPECT_LE(line.size(), 760u);
    }

    ChatMessage news{.MessageSubType = ChatMessageSubType::TeamsBeatDuelsJourneyBoss};
    EXPECT_EQ(FormatTeamNews(news), "") << "news with missing data are not shown";
    news.LocBlob.emplace();
    EXPECT_NE(FormatTeamNews(news), "") << "news without a player name are shown";
    (*news.LocBlob.emplace().mutable_substitutions())["bossName"].set_literal("<size=900>Bo");
    EXPECT_TRUE(FormatTeamNews(news).contains(platform::Markup::Escape("<size=900>Bo"))) << FormatTeamNews(news);
}

TEST_F(TeamsTest, ChatHidesMessagesOfBlockedPlayers) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    const std::int64_t rude = AddMember().id, kind = AddMember().id;
    ASSERT_TRUE(Until([&] { return bool(Teams().Service().TeamChat()); }));
    for (const auto& [id, by] : {std::pair("rude", rude), std::pair("kind", kind)})
        Teams().Service().TeamChat()->ReceiveMessage({.SentBy = by, .SentOn = 1, .Text = id, .UniqueId = id});
    GameState::Player->record.mutable_flags()->insert({"has_seen_teams_tutorial", 1});
    WrapErrors(TeamDialog::Display());
    RunUntilIdle();
    const auto* list = ServiceLocator::UI->FindDialog<TeamDialog>()->node->GetBelow<ChatListView>();
    ASSERT_TRUE(list->Find<ChatLine>("rude"));
    Await(OnlineMatches()->Service().UpdateBlockList(rude, true));
    RunUntilIdle();
    EXPECT_FALSE(list->Find<ChatLine>("rude"));
    EXPECT_TRUE(list->Find<ChatLine>("kind"));
}

TEST_F(TeamsTest, ChatMessagesSentWhileDisconnectedArriveOnce) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    ASSERT_TRUE(Until([&] { return bool(Teams().Service().TeamChat()); }));
    std::vector<std::string> sentTexts;
    for (const auto& [line, isNoticed] : {std::pair("Anybody?", true), {"And now?", true}, {"Hello?", false}}) {
        host.CloseWebSockets();
        ASSERT_TRUE(!isNoticed || Until([&] { return !ServiceLocator::Social->Chat->IsConnected(); }));
        Teams().Service().TeamChat()->SendUserMessage(line);
        sentTexts.push_back(line);
        EXPECT_TRUE(Until([&] { return GetChatTexts().size() == sentTexts.size(); }, 20'000));
    }
    for (int i = 0; i < 30; ++i) engine->Step();
    EXPECT_EQ(GetChatTexts(), sentTexts);

    host.CloseWebSockets();
    Teams().Service().TeamChat()->SendUserMessage("Good night!");
    sentTexts.push_back("Good night!");
    for (int start = 0; start < 2; ++start) {
        Start(); // the first restart happens before the message is sent
        EXPECT_TRUE(Until([&] { return Teams().Service().TeamChat() && GetChatTexts() == sentTexts; }, 20'000));
    }
}

TEST_F(TeamsTest, NewMessagesDoNotScrollAwayFromOlderOnes) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    ASSERT_TRUE(Until([&] { return bool(Teams().Service().TeamChat()); }));
    const auto room = Teams().Service().TeamChat();
    const auto receiveMessage = [&](int number, std::int64_t sender) {
        room->ReceiveMessage({.SentBy = sender,
                              .SentOn = number,
                              .Text = std::string(size_t(number % 90 * 5 + 1), 'w'),
                              .UniqueId = std::to_string(number)});
    };
    GameState::Player->record.mutable_flags()->insert({"has_seen_teams_tutorial", 1});
    const std::int64_t other = AddMember().id, me = Me();
    for (int i = 0; i < 200; ++i) receiveMessage(i, other);
    WrapErrors(TeamDialog::Display());
    RunUntilIdle();
    auto* list = ServiceLocator::UI->FindDialog<TeamDialog>()->node->GetBelow<ChatListView>();
    const auto isAtEnd = [&] { return list->Scroller->ScrollPosition() > list->Scroller->ScrollSize() - 5; };
    EXPECT_TRUE(isAtEnd());
    list->Scroller->JumpToDataIndex(100);
    RunUntilIdle();
    const auto getFirstVisibleIndex = [&] { return list->Scroller->VisibleCells().front()->dataIndex; };
    const int previousIndex = getFirstVisibleIndex();
    receiveMessage(1000, other);
    RunUntilIdle();
    EXPECT_EQ(getFirstVisibleIndex(), previousIndex);
    EXPECT_EQ(list->Scroller->NumberOfCells(), 201);
    receiveMessage(1001, me);
    RunUntilIdle();
    EXPECT_TRUE(isAtEnd()) << "the list scrolls to the player's own message";
    PressBack(); // closes the chat, because drawing all messages would take half a minute
    for (int i = 2000; i < 4000; ++i) receiveMessage(i, other);
    EXPECT_LE(room->LoadedMessages.size(), 1000u) << "the number of stored messages is limited";
}

TEST_F(TeamsTest, LeavingATeamClearsTheTeamSearch) {
    OnlinePlayer& leader = SignIn();
    ASSERT_EQ(Await(leader.social->Teams->CreateTeam({.Name = "Wordsmiths", .Emblem = "Emblem_01"}, 0, 0)), 0);
    OpenTeamsAndFinishTutorial();
    Tap("SearchInput");
    driver.Type("Zebras");
    Tap("TeamDialog/search");
    EXPECT_FALSE(driver.IsShown("OpenJoinButton")) << "results of the old search are not shown";
    driver.Find("SearchInput")->Get<platform::TextField>()->SetText("Wordsm");
    Tap("TeamDialog/search");
    Tap("OpenJoinButton");
    ASSERT_TRUE(Teams().MyTeam());
    ASSERT_EQ(Await(leader.social->Teams->KickPlayer(Me())), 0);
    ASSERT_TRUE(Until([&] { return !Teams().MyTeam(); }));
    RunUntilIdle();
    EXPECT_EQ(driver.Find("SearchInput")->Get<platform::TextField>()->GetText(), "");
}

TEST_F(TeamsTest, BeingAcceptedOrRemovedIsShownAtHome) {
    OnlinePlayer& leader = SignIn();
    TeamManager& team = *leader.social->Teams;
    const TeamForm closed{.Name = "Wordsmiths", .Emblem = "Emblem_01", .Policy = TeamJoinPolicy::TeamPolicyApproval};
    ASSERT_EQ(Await(team.CreateTeam(closed, 0, 0)), 0);
    const std::int64_t me = Me();
    ASSERT_TRUE(Until([] { return Teams().Service().MyState().has_value(); }, 9000))
        << "the player is notified within two minutes";
    ASSERT_EQ(Await(Teams().JoinTeam(team.MyTeam()->ToSummary(), "test")), 0);
    ASSERT_FALSE(Teams().MyTeam());
    ASSERT_EQ(Await(team.ApproveJoinRequest(me)), 0);
    const auto isShown = [&] { return driver.IsShown("CurrencyDisplayGroup"); };
    ASSERT_TRUE(Until(isShown));
    EXPECT_EQ(Read("CurrencyDisplayGroup/CurrencyAmount"), "Welcome to Wordsmiths!");
    RunUntilIdle();
    ASSERT_EQ(Await(team.KickPlayer(me)), 0);
    ASSERT_TRUE(Until(isShown));
    EXPECT_EQ(Read("CurrencyDisplayGroup/CurrencyAmount"), "You are no longer in Wordsmiths.");
}

TEST_F(TeamsTest, ARemovalIsShownAtTheNextStart) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    host.Do([](backend::Service& service) { service.GetContext().data.Run("DELETE FROM team_member"); });
    engine.reset();
    engine = std::make_unique<platform::Engine>();
    StartGame(*engine);
    ASSERT_TRUE(Until([&] { return GameState::LoadComplete && driver.IsShown("CurrencyDisplayGroup"); }, 9000));
    EXPECT_EQ(Read("CurrencyDisplayGroup/CurrencyAmount"), "You are no longer in Wordsmiths.");
}

TEST_F(TeamsTest, TheTeamFormClosesWhenAnotherTeamAcceptsThePlayer) {
    OnlinePlayer& leader = SignIn();
    TeamManager& team = *leader.social->Teams;
    const TeamForm closed{.Name = "Wordsmiths", .Emblem = "Emblem_01", .Policy = TeamJoinPolicy::TeamPolicyApproval};
    ASSERT_EQ(Await(team.CreateTeam(closed, 0, 0)), 0);
    OpenTeamsAndFinishTutorial();
    ASSERT_EQ(Await(Teams().JoinTeam(team.MyTeam()->ToSummary(), "test")), 0);
    Tap("TeamDialog/createButton");
    ASSERT_TRUE(driver.IsShown("CreateEditTeamDialog"));
    GiveCoins(50 - CoinsHeld());
    // Simulates that the player has tried to create a team, but the request was lost.
    WrapErrors(Enqueue(game::CreateSetFlagCommand(game::Flag_TeamIsBeingFounded, 1)));
    ASSERT_EQ(Await(team.ApproveJoinRequest(Me())), 0);
    ASSERT_TRUE(Until([] { return Teams().MyTeam(); }));
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), 50) << "joining another team costs nothing";
    EXPECT_FALSE(driver.IsShown("CreateEditTeamDialog"));
}

TEST_F(TeamsTest, ApplicantsCanJoinOnceTheTeamIsOpen) {
    TeamManager& team = *SignIn().social->Teams;
    TeamForm form{.Name = "Wordsmiths", .Emblem = "Emblem_01", .Policy = TeamJoinPolicy::TeamPolicyApproval};
    ASSERT_EQ(Await(team.CreateTeam(form, 0, 0)), 0);
    const auto loadSummary = [&] {
        return Await(Teams().Service().GetTeamSummaries({team.MyTeam()->TeamId})).value().at(0);
    };
    WrapErrors(TeamInfoDialog::Display(loadSummary()));
    RunUntilIdle();
    Tap("TeamInfoDialog/AskJoinButtonGO");
    Await(Teams().Service().RefreshMyTeam());
    EXPECT_FALSE(driver.IsShown("TeamInfoDialog/AskJoinButtonGO")) << "the player is already waiting for an answer";
    PressBack();
    EXPECT_FALSE(Teams().CanJoinTeam(loadSummary()));
    form.Policy = TeamJoinPolicy::TeamPolicyOpen;
    ASSERT_EQ(Await(team.EditTeam(form, 0)), 0);
    TeamSummary last = loadSummary();
    last.TeamMemberCount = last.TeamMemberCapacity - 1;
    EXPECT_TRUE(Teams().CanJoinTeam(last)) << "the player can take the last place";
    WrapErrors(TeamInfoDialog::Display(loadSummary()));
    RunUntilIdle();
    Tap("TeamInfoDialog/JoinButtonGO");
    EXPECT_TRUE(Teams().MyTeam());
    last.TeamId = 0; // another team
    EXPECT_EQ(DescribeJoinObstacle(last), Loc::alize("team_leave_first"));
    ++last.TeamMemberCount;
    EXPECT_EQ(DescribeJoinObstacle(last), Loc::alize("team_full")) << "the player would leave the own team in vain";
}

TEST_F(TeamsTest, HelpRequestsShowTheCurrentNameAndPicture) {
    ASSERT_EQ(CreateTeam("Wordsmiths"), 0);
    const Member other = AddMember();
    OpenTeamsAndFinishTutorial();
    const auto isSeenAs = [&](SocialManager& owner, const char* name, const char* picture) {
        EXPECT_EQ(Await(owner.UpdateScreenName(name, std::string("Avatar:") + picture)), 0);
        return Until([&] {
            const auto* text = driver.Find("RequestTypeLabel");
            const auto* cell = text ? text->GetUpwards<HelpRequestCell>() : nullptr;
            const auto* image = cell ? cell->node->Find("Picture")->GetBelow<platform::Image>() : nullptr;
            return image && image->sprite == *platform::Sprite::Parse(std::string("Art/Avatars/") + picture) &&
                   cell->node->Find("ScreenNameLabel")->Get<platform::Text>()->GetText() == name;
        });
    };
    ASSERT_EQ(Await(other.teams->CreateRequest("CoinRequest")), 0);
    EXPECT_TRUE(isSeenAs(*other.player->social, "Wilhelmina", "Owl"));
    EXPECT_TRUE(isSeenAs(*other.player->social, "Theodora", "Bear"));
    ASSERT_EQ(Await(Teams().PostTeamRequest()), 0);
    ASSERT_EQ(Await(Teams().Service().KickPlayer(other.id)), 0);
    EXPECT_TRUE(isSeenAs(*ServiceLocator::Social, "Ottilie", "Owl"));
    EXPECT_TRUE(isSeenAs(*ServiceLocator::Social, "Mathilda", "Bear")) << "the player's own request shows the new name";
}

TEST_F(TeamsTest, ClosingATeamKeepsTheScrollPositionOfTheList) {
    host.Do([](backend::Service& service) { service.GetContext().data.Run("UPDATE team SET min_level = 0"); });
    GameState::Player->record.mutable_flags()->insert({"has_seen_teams_tutorial", 1});
    WrapErrors(TeamDialog::Display());
    RunUntilIdle();
    auto& list = *driver.Find("TeamDialog/SearchContents")->Get<ListViewBase>()->Scroller;
    list.JumpToDataIndex(3);
    RunUntilIdle();
    const float previousPosition = list.ScrollPosition();
    ASSERT_GT(previousPosition, 0);
    Tap("TeamDialog/SearchContents/TeamName");
    ASSERT_TRUE(driver.IsShown("TeamInfoDialog"));
    PressBack();
    EXPECT_EQ(list.ScrollPosition(), previousPosition);
}

} // namespace client
