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
#include "ui/places/HomeEntries.h"

namespace client {

class TeamsTest : public OnlineTest {
protected:
    static backend::Settings Rules() {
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
    TeamsTest() : OnlineTest(Rules()) {
        UnlockByTurns(110);
        RunUntilIdle();
    }

    static GameTeamManager& Mine() { return *ServiceLocator::Teams; }
    int Found(const std::string& name, TeamJoinPolicy policy = TeamJoinPolicy::TeamPolicyOpen) {
        return Await(Mine().CreateTeam({.Name = name, .Emblem = "Emblem_01", .Policy = policy}));
    }
    void OpenForTheFirstTime() {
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
    Member Join() {
        OnlinePlayer& other = SignIn();
        Member member{&other, other.id, other.social->Teams};
        EXPECT_EQ(Await(member.teams->JoinTeam(Mine().MyTeam()->TeamId, 0, 0)), 0);
        return member;
    }
    std::vector<std::string> Lines() {
        std::vector<std::string> lines;
        for (const ChatMessage& message : Mine().Service().TeamChat()->LoadedMessages) lines.push_back(message.Text);
        return lines;
    }
};

TEST_F(TeamsTest, ANewcomerFoundsATeamAndOthersCome) {
    OpenForTheFirstTime();
    Tap("TeamDialog/createButton");
    Tap("TeamNameInput");
    driver.Type("Wordsmiths");
    for (const int coins : {49, 50}) {
        GiveCoins(coins - CoinsHeld());
        Tap("CreateEditTeamDialog/CreateButton");
        EXPECT_EQ(bool(Mine().MyTeam()), coins == 50);
        if (coins < 50) PressBack(); // closes the dialog that offers more coins
    }
    ASSERT_TRUE(Mine().MyTeam());
    EXPECT_EQ(CoinsHeld(), 0);
    PressBack();
    Tap("Shortcuts/team_title/button");
    EXPECT_EQ(Read("TeamDialog/TitleLabel"), "Wordsmiths") << "the tutorial is shown only once";

    EXPECT_TRUE(Until([&] { return !driver.IsShown("RequestButton"); }))
        << "no help requests in a team with one member";
    const Member other = Join();
    EXPECT_TRUE(Until([&] { return Mine().MyTeam()->GetMember(other.id); }, 60))
        << "the new member appears within a second";
    EXPECT_TRUE(Until([&] { return driver.IsShown("RequestButton"); }));
    ASSERT_TRUE(Until([&] { return bool(other.teams->TeamChat()); }));
    other.teams->TeamChat()->SendUserMessage("Hello there");
    EXPECT_TRUE(Until([&] { return driver.IsShown("ChatMessageCell") || driver.IsShown("ScreenNameLabel"); }));
    Tap("TeamDialog/InputField");
    driver.Type("Hello yourself");
    Tap("TeamDialog/SendButton");
    EXPECT_TRUE(Until([&] {
        const auto& messages = other.teams->TeamChat()->LoadedMessages; // the member's own messages may be missing here
        return !messages.empty() && messages.back().Text == "Hello yourself";
    }));
    const auto later = Join().teams;
    EXPECT_TRUE(Until([&] { return later->TeamChat() && !later->TeamChat()->LoadedMessages.empty(); }));
    driver.Find("TeamDialog")->GetBelow<ChatInput>()->Send = [](const std::string&) { return false; };
    Tap("TeamDialog/InputField");
    driver.Type("Welcome");
    Tap("TeamDialog/SendButton");
    EXPECT_EQ(driver.Find("TeamDialog/InputField")->Get<platform::TextField>()->GetText(), "Welcome")
        << "the unsent text is kept";
}

/// Tests that the player pays for a team even if the game is closed before the service answers.
TEST_F(TeamsTest, ATeamIsPaidForOnceWhereverTheGameWasClosed) {
    GiveCoins(120 - CoinsHeld());
    EXPECT_NE(Found("A"), 0);
    EXPECT_EQ(CoinsHeld(), 120) << "the service rejects the short name, so nothing is paid";
    const auto loseAnswers = [this](int times) {
        for (const char* action : {"Create", "Refresh", "Register"})
            host.LoseAnswers(std::string("Social/Team/") + action, times);
    };
    loseAnswers(100);
    EXPECT_NE(Found("Wordsmiths"), 0);
    EXPECT_EQ(CoinsHeld(), 120);
    loseAnswers(0);
    for (int start = 0; start < 2; ++start) {
        Start();
        ASSERT_TRUE(Mine().MyTeam());
        EXPECT_EQ(CoinsHeld(), 70);
    }
}

TEST_F(TeamsTest, TheBestScoreOfEachCountsForHisTeam) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    const TeamEventManager& events = *ServiceLocator::TeamEventManager;
    for (const int score : {50, 40, 70}) events.SubmitLeaderboardScore(EventType::TeamEventBest, score);
    events.SubmitLeaderboardScore(EventType::TeamEventTotal, 9); // ignored, because no event of this type is running
    RunUntilIdle();
    EXPECT_EQ(GameState::Player->record.team_event_states().size(), 1u);
    Await(Mine().Service().RefreshMyTeam());
    OpenForTheFirstTime();
    Tap("TeamDialog/EventTab");
    Tap("InterTeamTab/teams");
    EXPECT_TRUE(Until([&] { return driver.IsShown("GlobalLeaderboardView/TeamName"); }));
    EXPECT_EQ(Read("GlobalLeaderboardView/TeamName"), "Wordsmiths");
    EXPECT_EQ(Read("GlobalLeaderboardView/ScoreLabel"), "70");
    const auto running = [&] { return events.FindEvent(EventType::TeamEventBest).value().UniqueId; };
    const std::int64_t lastWeeks = running();
    engine->Step(std::chrono::days(8));
    EXPECT_NE(running(), lastWeeks) << "the ended event is replaced by the running one";
}

TEST_F(TeamsTest, TheCardIsAsLongAsThePageOfRequestsHoweverOftenItIsDrawn) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    OpenForTheFirstTime();
    const auto height = [this] { return driver.Find("TeamDialog/panel")->Size().y; };
    const float whole = height();
    Tap("TeamDialog/RequestsTab");
    const float needed = height();
    EXPECT_LT(needed, whole / 2);
    auto* page = driver.Find("TeamDialog")->GetBelow<TeamRequestsPage>();
    for (int twiceInAFrame = 0; twiceInAFrame < 2; ++twiceInAFrame) page->Render();
    RunUntilIdle();
    EXPECT_FLOAT_EQ(height(), needed);
    Tap("TeamDialog/MyTeamTab");
    EXPECT_FLOAT_EQ(height(), whole);
}

TEST_F(TeamsTest, WhoeverWantsToJoinIsWelcomedOnThePageOfRequests) {
    ASSERT_EQ(Found("Wordsmiths", TeamJoinPolicy::TeamPolicyApproval), 0);
    SocialManager &patient = *SignIn().social, &other = *SignIn().social;
    ASSERT_EQ(Await(other.UpdateScreenName("Ottilie", "Avatar:Owl")), 0);
    const auto isWaiting = [](const SocialManager& one) {
        return Contains(Mine().MyTeam()->PendingRequests, one.Me().PlayerId);
    };
    ASSERT_EQ(Await(patient.Teams->JoinTeam(Mine().MyTeam()->TeamId, 0, 0)), 0);
    const auto ask = [&] {
        ASSERT_EQ(Await(other.Teams->JoinTeam(Mine().MyTeam()->TeamId, 0, 0)), 0);
        ASSERT_TRUE(Until([&] { return isWaiting(other); }));
        RunUntilIdle();
    };
    ask();
    host.Do([](backend::Service& service) { service.GetContext().data.Run("UPDATE team_member SET role = 1"); });
    Await(Mine().Service().RefreshMyTeam()); // officers may approve requests to join, too
    OpenForTheFirstTime();
    Tap("TeamDialog/RequestsTab");
    EXPECT_EQ(Read("PendingRequestContents/NameLabel"), "Ottilie wants to join");
    Tap("PendingRequestContents/SecondaryButton");
    EXPECT_EQ(Mine().MyTeam()->Roster.size(), 1);
    EXPECT_TRUE(!isWaiting(other) && isWaiting(patient));
    ask();
    Tap("PendingRequestContents/PrimaryButton");
    EXPECT_EQ(Mine().MyTeam()->Roster.size(), 2);
    Tap("TeamDialog/MyTeamTab");
    Tap("MyTeamRosterContents/EditMark");
    for (const bool isSure : {false, true}) {
        Tap("EditTeamMemberDialog/KickButton");
        isSure ? Tap("ConfirmDialog/RedButton") : PressBack();
        EXPECT_EQ(Mine().MyTeam()->Roster.size(), isSure ? 1 : 2);
    }
}

TEST_F(TeamsTest, WhatTheLeaderDoesNotChangeStaysAsItIs) {
    ASSERT_EQ(Found("Wordsmiths", TeamJoinPolicy::TeamPolicyApproval), 0);
    host.Do([](backend::Service& service) { service.GetContext().data.Run("UPDATE team SET min_level = 3"); });
    Await(Mine().Service().RefreshMyTeam());
    OpenForTheFirstTime();
    Tap("TeamDialog/MyTeamTab");
    Tap("HasTeamState/info");
    Tap("TeamInfoDialog/EditButton");
    // A name of 23 letters.
    driver.Find("TeamNameInput")->Get<platform::TextField>()->SetText("Поэты и писатели города");
    // Removes all coins: editing a team is free.
    GiveCoins(-CoinsHeld());
    Tap("CreateEditTeamDialog/SaveButton");
    const Team& team = *Mine().MyTeam();
    EXPECT_TRUE(team.TeamName.starts_with("Поэты"));
    EXPECT_EQ(team.JoinPolicy, TeamJoinPolicy::TeamPolicyApproval);
    EXPECT_EQ(team.MinLevel, 3);
}

TEST_F(TeamsTest, AComputerIsOfferedTheTeamOnlyWhereNoPersonIsLeft) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    const Member person = Join();
    constexpr std::int64_t opponent = 101, furtherOne = 350; // two bots; `furtherOne` does not start matches
    host.Do([team = Mine().MyTeam()->TeamId](backend::Service& service) {
        for (const std::int64_t computer : {opponent, furtherOne})
            service.GetContext().data.Run("INSERT INTO team_member (player, team, role, joined) VALUES (?, ?, 0, 0)",
                                          computer, team);
    });
    Await(Mine().Service().RefreshMyTeam());
    const auto open = [&](std::int64_t member) {
        const auto profiles = Await(ServiceLocator::Social->LoadPlayerProfiles({opponent, furtherOne, person.id}));
        WrapErrors(EditTeamMemberDialog::Display(profiles.at(member)));
        RunUntilIdle();
    };
    const auto isOffered = [&](std::int64_t member) {
        open(member);
        const bool isShown = driver.IsShown("EditTeamMemberDialog/MakeLeaderButton");
        Tap("EditTeamMemberDialog/close");
        return isShown;
    };
    EXPECT_TRUE(isOffered(person.id));
    for (const std::int64_t computer : {opponent, furtherOne}) EXPECT_FALSE(isOffered(computer)) << computer;
    open(person.id);
    Tap("EditTeamMemberDialog/KickButton");
    Tap("ConfirmDialog/RedButton");
    ASSERT_FALSE(Mine().MyTeam()->GetMember(person.id));
    for (const std::int64_t computer : {opponent, furtherOne}) EXPECT_TRUE(isOffered(computer)) << computer;
    open(furtherOne);
    Tap("EditTeamMemberDialog/MakeLeaderButton");
    Tap("ConfirmDialog/RedButton");
    EXPECT_EQ(Mine().MyTeam()->GetRole(furtherOne), TeamRole::Admin);
    EXPECT_EQ(Await(Mine().LeaveTeam()), 0);
}

TEST_F(TeamsTest, WhoIsAloneInHisTeamMayLeaveIt) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    host.Fail("Social/Team/Refresh", 1, 200, R"({"Successful": true, "ErrorCode": 0, "NewTeam": {"TeamId": "?"}})");
    Await(Mine().Service().RefreshMyTeam());
    ASSERT_TRUE(Mine().MyTeam()) << "an invalid response does not remove the player from the team";
    OpenForTheFirstTime();
    Tap("TeamDialog/Emblem");
    Tap("TeamInfoDialog/LeaveButtonGO");
    Tap("ConfirmDialog/GreenButton");
    EXPECT_FALSE(Mine().MyTeam());
}

TEST_F(TeamsTest, EachIsOfferedWhatTheServiceAllows) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    const Member one = Join(), two = Join();
    const TeamManager& teams = *one.teams;
    EXPECT_EQ(teams.MyTeam()->GetRole(Mine().MyTeam()->Roster.front().PlayerId), TeamRole::Admin);
    EXPECT_EQ(Await(Mine().LeaveTeam()), TeamError::LeaderCannotLeave);
    EXPECT_EQ(Await(one.teams->KickPlayer(two.id)), TeamError::NotAllowed);
    // A removed member's client detects the removal with its next request.
    const auto room = two.teams->TeamChat();
    EXPECT_EQ(Await(Mine().Service().KickPlayer(two.id)), 0);
    EXPECT_NE(Await(two.teams->CreateRequest("CoinRequest")), 0);
    EXPECT_FALSE(two.teams->MyTeam());
    EXPECT_FALSE(two.teams->TeamChat()) << "a removed member leaves the chat";
    room->SendUserMessage("I am still here");
    EXPECT_EQ(Await(Mine().Service().AbdicateLeadershipTo(one.id)), 0);
    EXPECT_EQ(Mine().MyRole(), TeamRole::Member);
    EXPECT_EQ(Await(Mine().LeaveTeam()), 0);
    EXPECT_EQ(Found("The Others"), 0);
    ASSERT_TRUE(Until([&] { return bool(Mine().Service().TeamChat()); }));
    const auto match =
        Await(ServiceLocator::Social->Matches->CreateCustomMatch(one.id, {.Difficulty = "Easy"})).NewMatch;
    const auto board = Await(ServiceLocator::Social->Chat->BeginJoinRoomIfRequired(match.value().ChatRoom.value()));
    board->SendUserMessage("Your turn");
    Mine().Service().TeamChat()->SendUserMessage("Hello, bitch");
    ASSERT_TRUE(Until([&] { return Lines().size() + board->LoadedMessages.size() == 2; }));
    EXPECT_EQ(Lines(), std::vector<std::string>{"Hello, *****"})
        << "messages to an opponent do not appear in the team chat";
    EXPECT_TRUE(one.teams->TeamChat()->LoadedMessages.empty()) << "former members cannot write to the team";
}

TEST_F(TeamsTest, HelpIsPaidOnceOnEitherSide) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    const Member helpers[] = {Join(), Join(), Join()};
    for (int i = 0; i < 500; ++i) GameState::Player->record.add_recent_requests_clicked("long ago");
    const int before = CoinsHeld();
    OpenForTheFirstTime();
    Tap("TeamDialog/RequestButton");
    EXPECT_NE(Await(Mine().PostTeamRequest()), 0) << "one request per day";
    EXPECT_GT(Mine().NextRequestTime(), 0) << "the button shows the time of the next request";
    const auto myRequest = [&] { return Mine().MyTeam()->GetMember(Me())->OutstandingRequests.at(0); };
    for (const Member& helper : helpers) {
        EXPECT_EQ(Mine().FindClickerToClaim(myRequest()), 0) << "the request is not complete yet";
        const json::object request{{"RequestId", myRequest().UniqueId}};
        EXPECT_TRUE(
            Await(helper.player->social->PostCommand("Team", request, "TeamAction", "ClickRequest")).Successful);
    }
    ASSERT_TRUE(Until([&] { return Mine().FindClickerToClaim(myRequest()); }));
    for (const Member& helper : helpers) EXPECT_EQ(Mine().MyTeam()->GetMember(helper.id)->WeeklyHelps, 1);
    EXPECT_EQ(Mine().CountPendingActions(), 1) << "the badge counts the coins to claim";
    host.SetClockOffset(25 * 3600);
    engine->Step(std::chrono::hours(25)); // the player claims the coins more than a day after the request
    RunUntilIdle();
    Tap("TeamDialog/claim");
    EXPECT_EQ(CoinsHeld(), before + 3);
    EXPECT_EQ(Mine().FindClickerToClaim(myRequest()), 0);
    EXPECT_EQ(Mine().CountPendingActions(), 0);

    ASSERT_EQ(Await(helpers[0].teams->CreateRequest("CoinRequest")), 0);
    const auto theirs = [&]() -> const TeamMemberRequest* {
        const TeamMember* member = Mine().MyTeam()->GetMember(helpers[0].id);
        return member->OutstandingRequests.empty() ? nullptr : &member->OutstandingRequests.front();
    };
    ASSERT_TRUE(Until(theirs, 20'000));
    EXPECT_EQ(Mine().CountPendingActions(), 1);
    const TeamMemberRequest request = *theirs();
    EXPECT_EQ(Mine().HelpsLeft("CoinRequest"), 2) << "the player's own request does not use up the daily helps";
    RunUntilIdle();
    driver.Tap("ChatContents/help");
    Await(Mine().ClickRequest(request));
    WrapErrors(Enqueue(game::CreateRecordRequestClickedCommand("invented", request.ClickerPayload, helpers[0].id,
                                                               "signed by himself")));
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), before + 4);
    EXPECT_EQ(Mine().CountPendingActions(), 0);
    EXPECT_EQ(Mine().HelpsLeft("CoinRequest"), 1);
    engine->Step(std::chrono::hours(25));
    EXPECT_EQ(Mine().HelpsLeft("CoinRequest"), 2) << "the limit resets every day";
    EXPECT_LT(Mine().NextRequestTime(), UnixNow()) << "a new request is allowed";
}

TEST_F(TeamsTest, AHelpWhoseAnswerFindsTheGameEndingIsPaidAtTheNextStart) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    const Member other = Join();
    ASSERT_EQ(Await(other.teams->CreateRequest("CoinRequest")), 0);
    ASSERT_TRUE(Until([&] { return Mine().CountPendingActions() == 1; }));
    const TeamMemberRequest request = Mine().MyTeam()->GetMember(other.id)->OutstandingRequests.at(0);
    const int before = CoinsHeld();
    GameState::IsRestarting = true; // while restarting, the game accepts no commands, so it cannot give the reward
    EXPECT_FALSE(Await(Mine().ClickRequest(request)));
    Start();
    EXPECT_EQ(CoinsHeld(), before + 1);
}

TEST_F(TeamsTest, WhoJoinedUnheardIsSeenAsSoonAsHeAsksForHelp) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    RunUntilIdle();
    // Removes the listeners, as if the chat were not connected yet.
    const auto listeners = std::exchange(ServiceLocator::Social->Chat->dataUpdated, {});
    const Member newcomer = Join();
    RunUntilIdle();
    ServiceLocator::Social->Chat->dataUpdated = listeners;
    ASSERT_FALSE(Mine().MyTeam()->GetMember(newcomer.id));
    ASSERT_EQ(Await(newcomer.teams->CreateRequest("CoinRequest")), 0);
    EXPECT_TRUE(Until([&] { return Mine().CountPendingActions() == 1; }));

    CutLine();
    const Member next = Join();
    EXPECT_TRUE(Until([&] { return Mine().MyTeam()->GetMember(next.id); }))
        << "members appear after the connection is restored";
}

TEST_F(TeamsTest, WhoeverHasNoTeamAnyMoreGetsWhatTheOthersHaveGiven) {
    const std::int64_t me = Me();
    for (const bool isRemoved : {false, true}) {
        SCOPED_TRACE(isRemoved ? "removed while offline" : "left the team");
        ASSERT_EQ(Found(isRemoved ? "Wordsmiths" : "Poets"), 0);
        const Member helper = Join();
        Await(Mine().Service().RefreshMyTeam());
        const int before = CoinsHeld();
        ASSERT_EQ(Await(Mine().PostTeamRequest()), 0);
        const auto mine = [me] { return Mine().MyTeam()->GetMember(me)->OutstandingRequests.at(0); };
        const json::object request{{"RequestId", mine().UniqueId}};
        EXPECT_TRUE(
            Await(helper.player->social->PostCommand("Team", request, "TeamAction", "ClickRequest")).Successful);
        ASSERT_TRUE(Until([&] { return Mine().FindClickerToClaim(mine()); }));
        ASSERT_EQ(Await(Mine().Service().AbdicateLeadershipTo(helper.id)), 0);
        if (isRemoved) {
            host.Do([me](backend::Service& service) {
                service.GetContext().data.Run("DELETE FROM team_member WHERE player = ?", me);
            });
            Start();
        } else {
            EXPECT_EQ(Await(Mine().LeaveTeam()), 0);
            RunUntilIdle();
        }
        EXPECT_FALSE(Mine().MyTeam());
        EXPECT_EQ(CoinsHeld(), before + 3);
        host.SetClockOffset(2 * 24 * 3600); // two days later the player may ask for help again
    }
}

TEST_F(TeamsTest, HearsOnceOfSeveralLevelsThatCameTogether) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    ASSERT_TRUE(Until([&] { return bool(Mine().Service().TeamChat()); }));
    const auto some = game::CreateGrantResourceCommand(game::KnownETs::ResourceXp, 100, "test");
    WrapErrors(EnqueueTogether({some, some, some}));
    ASSERT_TRUE(Until([&] { return !Lines().empty(); }));
    for (int i = 0; i < 30; ++i) engine->Step();
    EXPECT_EQ(Lines().size(), 1u);
}

/// A modified client may send anything as a chat message.
TEST_F(TeamsTest, FromOthersComesOnlyText) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    const Member other = Join();
    ASSERT_TRUE(Until([&] { return other.teams->TeamChat() && Mine().Service().TeamChat(); }));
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
    ASSERT_TRUE(Until([&] { return Lines().size() >= 5; }));
    for (int i = 0; i < 30; ++i) engine->Step();
    EXPECT_EQ(Lines().size(), 5u) << "the number of messages per sender is limited";

    GameState::Player->record.mutable_flags()->insert({"has_seen_teams_tutorial", 1});
    WrapErrors(TeamDialog::Display());
    RunUntilIdle();
    const auto* list = ServiceLocator::UI->FindDialog<TeamDialog>()->node->GetBelow<ChatListView>();
    std::set<std::string> shown;
    for (const ChatMessage& message : Mine().Service().TeamChat()->LoadedMessages)
        if (const auto line = list->Find<ChatLine>(message.UniqueId)) shown.insert(line->Text);
    EXPECT_TRUE(shown.contains("I reached level 12!"));
    EXPECT_TRUE(shown.contains(platform::Markup::Escape("<size=900>A  B</size>")))
        << "markup is escaped, and the message stays on one line";
    for (const std::string& line : shown) {
        EXPECT_FALSE(line.contains('\n') || line.contains("account")) << line;
        EXPECT_LE(line.size(), 760u);
    }

    ChatMessage news{.MessageSubType = ChatMessageSubType::TeamsBeatDuelsJourneyBoss};
    EXPECT_EQ(ReadTeamNews(news), "") << "news with missing data are not shown";
    news.LocBlob.emplace();
    EXPECT_NE(ReadTeamNews(news), "") << "news without a player name are shown";
    (*news.LocBlob.emplace().mutable_substitutions())["bossName"].set_literal("<size=900>Bo");
    EXPECT_TRUE(ReadTeamNews(news).contains(platform::Markup::Escape("<size=900>Bo"))) << ReadTeamNews(news);
}

TEST_F(TeamsTest, WhomThePlayerHasBlockedHeNoLongerReads) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    const std::int64_t rude = Join().id, kind = Join().id;
    ASSERT_TRUE(Until([&] { return bool(Mine().Service().TeamChat()); }));
    for (const auto& [id, by] : {std::pair("rude", rude), std::pair("kind", kind)})
        Mine().Service().TeamChat()->ReceiveMessage({.SentBy = by, .SentOn = 1, .Text = id, .UniqueId = id});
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

TEST_F(TeamsTest, WhatIsWrittenWhileTheLineIsCutComesOnce) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    ASSERT_TRUE(Until([&] { return bool(Mine().Service().TeamChat()); }));
    std::vector<std::string> written;
    for (const auto& [line, isNoticed] : {std::pair("Anybody?", true), {"And now?", true}, {"Hello?", false}}) {
        host.CloseWebSockets();
        ASSERT_TRUE(!isNoticed || Until([&] { return !ServiceLocator::Social->Chat->IsConnected(); }));
        Mine().Service().TeamChat()->SendUserMessage(line);
        written.push_back(line);
        EXPECT_TRUE(Until([&] { return Lines().size() == written.size(); }, 20'000));
    }
    for (int i = 0; i < 30; ++i) engine->Step();
    EXPECT_EQ(Lines(), written);

    host.CloseWebSockets();
    Mine().Service().TeamChat()->SendUserMessage("Good night!");
    written.push_back("Good night!");
    for (int start = 0; start < 2; ++start) {
        Start(); // restarts the game before the message was sent
        EXPECT_TRUE(Until([&] { return Mine().Service().TeamChat() && Lines() == written; }, 20'000));
    }
}

TEST_F(TeamsTest, WhoReadsFurtherUpStaysThere) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    ASSERT_TRUE(Until([&] { return bool(Mine().Service().TeamChat()); }));
    const auto room = Mine().Service().TeamChat();
    const auto receive = [&](int number, std::int64_t by) {
        room->ReceiveMessage({.SentBy = by,
                              .SentOn = number,
                              .Text = std::string(size_t(number % 90 * 5 + 1), 'w'),
                              .UniqueId = std::to_string(number)});
    };
    GameState::Player->record.mutable_flags()->insert({"has_seen_teams_tutorial", 1});
    const std::int64_t other = Join().id, me = Me();
    for (int i = 0; i < 200; ++i) receive(i, other);
    WrapErrors(TeamDialog::Display());
    RunUntilIdle();
    auto* list = ServiceLocator::UI->FindDialog<TeamDialog>()->node->GetBelow<ChatListView>();
    const auto isAtEnd = [&] { return list->Scroller->ScrollPosition() > list->Scroller->ScrollSize() - 5; };
    EXPECT_TRUE(isAtEnd());
    list->Scroller->JumpToDataIndex(100);
    RunUntilIdle();
    const auto first = [&] { return list->Scroller->VisibleCells().front()->dataIndex; };
    const int before = first();
    receive(1000, other);
    RunUntilIdle();
    EXPECT_EQ(first(), before);
    EXPECT_EQ(list->Scroller->NumberOfCells(), 201);
    receive(1001, me);
    RunUntilIdle();
    EXPECT_TRUE(isAtEnd()) << "the list scrolls to the player's own message";
    PressBack(); // closes the chat, because drawing all messages would take half a minute
    for (int i = 2000; i < 4000; ++i) receive(i, other);
    EXPECT_LE(room->LoadedMessages.size(), 1000u) << "the number of stored messages is limited";
}

TEST_F(TeamsTest, WhoIsRemovedSeesWhatWouldSuitHimAndNotHisOldSearch) {
    OnlinePlayer& leader = SignIn();
    ASSERT_EQ(Await(leader.social->Teams->CreateTeam({.Name = "Wordsmiths", .Emblem = "Emblem_01"}, 0, 0)), 0);
    OpenForTheFirstTime();
    Tap("SearchInput");
    driver.Type("Zebras");
    Tap("TeamDialog/search");
    EXPECT_FALSE(driver.IsShown("OpenJoinButton")) << "results of the old search are not shown";
    driver.Find("SearchInput")->Get<platform::TextField>()->SetText("Wordsm");
    Tap("TeamDialog/search");
    Tap("OpenJoinButton");
    ASSERT_TRUE(Mine().MyTeam());
    ASSERT_EQ(Await(leader.social->Teams->KickPlayer(Me())), 0);
    ASSERT_TRUE(Until([&] { return !Mine().MyTeam(); }));
    RunUntilIdle();
    EXPECT_EQ(driver.Find("SearchInput")->Get<platform::TextField>()->GetText(), "");
}

TEST_F(TeamsTest, WhoIsLetInOrRemovedHearsOfItAtHome) {
    OnlinePlayer& leader = SignIn();
    TeamManager& team = *leader.social->Teams;
    const TeamForm closed{.Name = "Wordsmiths", .Emblem = "Emblem_01", .Policy = TeamJoinPolicy::TeamPolicyApproval};
    ASSERT_EQ(Await(team.CreateTeam(closed, 0, 0)), 0);
    const std::int64_t me = Me();
    ASSERT_TRUE(Until([] { return Mine().Service().MyState().has_value(); }, 9000))
        << "the player is notified within two minutes";
    ASSERT_EQ(Await(Mine().JoinTeam(team.MyTeam()->ToSummary(), "test")), 0);
    ASSERT_FALSE(Mine().MyTeam());
    ASSERT_EQ(Await(team.ApproveJoinRequest(me)), 0);
    const auto isShown = [&] { return driver.IsShown("CurrencyDisplayGroup"); };
    ASSERT_TRUE(Until(isShown));
    EXPECT_EQ(Read("CurrencyDisplayGroup/CurrencyAmount"), "Welcome to Wordsmiths!");
    RunUntilIdle();
    ASSERT_EQ(Await(team.KickPlayer(me)), 0);
    ASSERT_TRUE(Until(isShown));
    EXPECT_EQ(Read("CurrencyDisplayGroup/CurrencyAmount"), "You are no longer in Wordsmiths.");
}

TEST_F(TeamsTest, WhoIsRemovedWhileHisGameIsClosedHearsOfItAtTheNextStart) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    host.Do([](backend::Service& service) { service.GetContext().data.Run("DELETE FROM team_member"); });
    engine.reset();
    engine = std::make_unique<platform::Engine>();
    StartGame(*engine);
    ASSERT_TRUE(Until([&] { return GameState::LoadComplete && driver.IsShown("CurrencyDisplayGroup"); }, 9000));
    EXPECT_EQ(Read("CurrencyDisplayGroup/CurrencyAmount"), "You are no longer in Wordsmiths.");
}

TEST_F(TeamsTest, WhoFillsInTheFormForATeamWhenAnotherLetsHimInNeedsItNoMore) {
    OnlinePlayer& leader = SignIn();
    TeamManager& team = *leader.social->Teams;
    const TeamForm closed{.Name = "Wordsmiths", .Emblem = "Emblem_01", .Policy = TeamJoinPolicy::TeamPolicyApproval};
    ASSERT_EQ(Await(team.CreateTeam(closed, 0, 0)), 0);
    OpenForTheFirstTime();
    ASSERT_EQ(Await(Mine().JoinTeam(team.MyTeam()->ToSummary(), "test")), 0);
    Tap("TeamDialog/createButton");
    ASSERT_TRUE(driver.IsShown("CreateEditTeamDialog"));
    GiveCoins(50 - CoinsHeld());
    // As if the player had tried to create a team, but the request was lost.
    WrapErrors(Enqueue(game::CreateSetFlagCommand(game::Flag_TeamIsBeingFounded, 1)));
    ASSERT_EQ(Await(team.ApproveJoinRequest(Me())), 0);
    ASSERT_TRUE(Until([] { return Mine().MyTeam(); }));
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), 50) << "joining another team costs nothing";
    EXPECT_FALSE(driver.IsShown("CreateEditTeamDialog"));
}

TEST_F(TeamsTest, WhoHasAskedNeedNoLongerWaitOnceTheTeamIsOpen) {
    TeamManager& team = *SignIn().social->Teams;
    TeamForm form{.Name = "Wordsmiths", .Emblem = "Emblem_01", .Policy = TeamJoinPolicy::TeamPolicyApproval};
    ASSERT_EQ(Await(team.CreateTeam(form, 0, 0)), 0);
    ASSERT_EQ(Await(Mine().JoinTeam(team.MyTeam()->ToSummary(), "test")), 0);
    const auto found = [&] { return Await(Mine().Service().GetTeamSummaries({team.MyTeam()->TeamId})).value().at(0); };
    EXPECT_FALSE(Mine().CanJoinTeam(found()));
    form.Policy = TeamJoinPolicy::TeamPolicyOpen;
    ASSERT_EQ(Await(team.EditTeam(form, 0)), 0);
    TeamSummary last = found();
    last.TeamMemberCount = last.TeamMemberCapacity - 1;
    EXPECT_TRUE(Mine().CanJoinTeam(last)) << "the player can take the last place";
    WrapErrors(TeamInfoDialog::Display(found()));
    RunUntilIdle();
    Tap("TeamInfoDialog/JoinButtonGO");
    EXPECT_TRUE(Mine().MyTeam());
}

TEST_F(TeamsTest, ARequestShowsWhomItIsFromAsHeLooksNow) {
    ASSERT_EQ(Found("Wordsmiths"), 0);
    const Member other = Join();
    OpenForTheFirstTime();
    const auto isSeenAs = [&](SocialManager& owner, const char* name, const char* picture) {
        EXPECT_EQ(Await(owner.UpdateScreenName(name, std::string("Avatar:") + picture)), 0);
        return Until([&] {
            const auto* text = driver.Find("RequestTypeLabel");
            const auto* cell = text ? text->GetUpwards<HelpCell>() : nullptr;
            const auto* image = cell ? cell->node->Find("Picture")->GetBelow<platform::Image>() : nullptr;
            return image && image->sprite == *platform::Sprite::Parse(std::string("Art/Avatars/") + picture) &&
                   cell->node->Find("ScreenNameLabel")->Get<platform::Text>()->GetText() == name;
        });
    };
    ASSERT_EQ(Await(other.teams->CreateRequest("CoinRequest")), 0);
    EXPECT_TRUE(isSeenAs(*other.player->social, "Wilhelmina", "Owl"));
    EXPECT_TRUE(isSeenAs(*other.player->social, "Theodora", "Bear"));
    ASSERT_EQ(Await(Mine().PostTeamRequest()), 0);
    ASSERT_EQ(Await(Mine().Service().KickPlayer(other.id)), 0);
    EXPECT_TRUE(isSeenAs(*ServiceLocator::Social, "Ottilie", "Owl"));
    EXPECT_TRUE(isSeenAs(*ServiceLocator::Social, "Mathilda", "Bear")) << "the player's own request shows the new name";
}

TEST_F(TeamsTest, WhoLooksAtATeamComesBackToItsPlaceInTheList) {
    host.Do([](backend::Service& service) { service.GetContext().data.Run("UPDATE team SET min_level = 0"); });
    GameState::Player->record.mutable_flags()->insert({"has_seen_teams_tutorial", 1});
    WrapErrors(TeamDialog::Display());
    RunUntilIdle();
    auto& list = *driver.Find("TeamDialog/SearchContents")->Get<ListViewBase>()->Scroller;
    list.JumpToDataIndex(3);
    RunUntilIdle();
    const float before = list.ScrollPosition();
    ASSERT_GT(before, 0);
    Tap("TeamDialog/SearchContents/TeamName");
    ASSERT_TRUE(driver.IsShown("TeamInfoDialog"));
    PressBack();
    EXPECT_EQ(list.ScrollPosition(), before);
}

} // namespace client
