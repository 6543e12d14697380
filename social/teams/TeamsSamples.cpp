#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/core/Dates.h"
#include "services/social/SocialManager.h"
#include "social/teams/CreateEditTeamDialog.h"
#include "social/teams/EditTeamMemberDialog.h"
#include "social/teams/GameTeamManager.h"
#include "social/teams/TeamEvents.h"
#include "social/teams/TeamInfoDialog.h"
#include "social/teams/TeamSearch.h"
#include "social/teams/TeamsTutorialDialog.h"
#include "state/Flags.h"
#include "state/PlayerNames.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;

constexpr int memberCount = 24;
constexpr const char* names[] = {"Marigold", "Maximilian Fürchtegott", "Otto#12", "Оксана", "Jo", "Clementine Waters"};
constexpr const char* avatars[] = {"Owl", "Bear", "Cat", "Frog", "Panda", "Rabbit"};

json::object CreateHelpRequest(int number, std::int64_t owner, std::int64_t now, int helpers) {
    const json::object coins{{"Grants",
                              {{{"grantType", "ResourceGrant"},
                                {"grantSubjectId", "e_resource_coin"},
                                {"grantAmount", helpers > 2 ? 3 : 1}}}}};
    json::array clickers;
    for (int i = 0; i < helpers; ++i) clickers.push_back({{"PlayerId", 101 + i}, {"ClickedOn", now - 60}});
    return {{"UniqueId", std::to_string(number)},
            {"PlayerId", owner},
            {"PostedOn", now - 900 * number},
            {"ExpiresOn", now + 9000},
            {"Type", "CoinRequest"},
            {"ClickerPayload", json::serialize(coins)},
            {"ReceiverPayload", json::serialize(coins)},
            {"ClickerMax", 3},
            {"Clickers", std::move(clickers)}};
}

ChatMessage CreateChatMessage(std::int64_t sentBy, std::int64_t sentOn, std::string text) {
    static int number = 0;
    return {.SentBy = sentBy, .SentOn = sentOn, .Text = std::move(text), .UniqueId = fmt::format("line-{}", ++number)};
}

/// Loads sample data in which the player is the leader of a team or, if `isMember` is false, has no team.
void SetUpTeam(bool isMember = true) {
    SocialManager& social = *ServiceLocator::Social;
    const std::int64_t me = GameState::Player->record.id(), now = std::int64_t(platform::ToUnixTime(GameTime::Now()));
    json::array roster;
    for (int i = 0; i < memberCount; ++i) {
        const std::int64_t id = i ? 100 + i : me;
        social.CacheProfile(json::object{{"PlayerId", id},
                                         {"AppId", 1},
                                         {"ScreenName", i ? names[i % 6] : "Me"},
                                         {"Level", 3 + i * 7 % 40},
                                         {"ProgressionScore", 3 + i * 7 % 40},
                                         {"AvatarUrl", fmt::format("Avatar:{}", avatars[i % 6])}});
        json::array requests;
        if (i == 0) requests.push_back(CreateHelpRequest(1, id, now, 3));
        if (i == 3 || i == 4) requests.push_back(CreateHelpRequest(i, id, now, i - 3));
        roster.push_back({{"PlayerId", id},
                          {"Role", i == 0 ? 2 : i < 3},
                          {"WeeklyRequestVolume", i * 5 % 8},
                          {"OutstandingRequests", std::move(requests)}});
    }
    const json::object limits{
        {"ReceiverLimitCount", 1}, {"ReceiverLimitFreq", 86400}, {"ClickerLimitCount", 2}, {"ClickerLimitFreq", 86400}};
    json::array emblems;
    for (int i = 1; i <= 12; ++i) emblems.push_back(json::value(fmt::format("Emblem_{:02}", i)));
    json::object initAnswer{{"TeamConfiguration", {{"TeamRequestConfiguration", {{"CoinRequest", limits}}}}},
                            {"TeamEmblemOptions", std::move(emblems)}};
    if (isMember) {
        initAnswer["MyTeam"] = {{"TeamId", 1},
                                {"AppId", 1},
                                {"Language", "en-US"},
                                {"TeamName", "The Sunday Solvers#1"},
                                {"Emblem", "Emblem_09"},
                                {"MaxCapacity", 25},
                                {"TotalProgressionScore", 1234},
                                {"PendingRequests", {{{"PlayerId", 101}}, {{"PlayerId", 102}}, {{"PlayerId", 103}}}},
                                {"Roster", std::move(roster)}};
        initAnswer["ChatRoom"] = {{"RoomId", "team-1"}, {"RoomType", "Team"}, {"Signature", "-"}, {"Language", "en-US"},
                                  {"RoomName", "-"},    {"MaxHistory", 50},   {"CreatedOn", 1}};
        ChatRoomJoinResultMessage room{.RoomId = "team-1", .Successful = true, .RoomType = ChatRoomType::Team};
        room.OtherPlayers = {{101, ""}, {104, ""}};
        room.History = {
            CreateChatMessage(101, now - 90000, "Hello everybody!"),
            CreateChatMessage(me, now - 80000, "Hi! Who is up for a match tonight?"),
            CreateChatMessage(104, now - 7000,
                              "I am. But be warned: I have learned seven new words with Q today, and I am going to use "
                              "every single one of them."),
            CreateChatMessage(102, now - 3000, "Ха, попробуйте!"), CreateChatMessage(me, now - 2000, "Deal :)")};
        ChatMessage news{.MessageType = ChatMessageType::UserLocalizedTypedMessage, .SentBy = 103, .SentOn = now - 100};
        news.UniqueId = "news";
        news.LocBlob.emplace();
        (*news.LocBlob->mutable_substitutions())["levelNum"].set_literal("12");
        room.History.push_back(news);
        social.Chat->EnterRoom(std::move(room));
    }
    ServiceLocator::Teams->Service().Init(initAnswer);
}

TeamDialog* FindTeamDialog() { return ServiceLocator::UI->FindDialog<TeamDialog>(); }

Task<void> OpenTeam(const char* tab) {
    SetUpTeam();
    const auto dialogClosed = TeamDialog::Display();
    co_await platform::EndOfFrame();
    FindTeamDialog()->node->GetBelow<TabContainer>()->SetTabActive(tab);
    co_await dialogClosed;
}

Task<void> OpenSearch() {
    SetUpTeam(false);
    const auto dialogClosed = TeamDialog::Display();
    co_await platform::EndOfFrame();
    std::vector<TeamSummary> teams;
    for (int i = 0; i < 12; ++i)
        teams.push_back({.TeamId = i + 2,
                         .TeamName = i % 3 ? "Word Weavers#3" : "The Extraordinary Inkwell Society",
                         .TeamEmblem = fmt::format("Emblem_{:02}", i + 1),
                         .TeamMemberCount = i == 3 ? 25 : 8 + i,
                         .TeamMemberCapacity = 25,
                         .JoinPolicy = TeamJoinPolicy(i % 2),
                         .MinLevel = i == 4 ? 19 : 0,
                         .IsAwaiting = i == 5});
    FindTeamDialog()->node->GetBelow<TeamSearchPage>()->ShowResults(teams);
    co_await dialogClosed;
}

/// Opens the page of a running team event. With `showsTeamRanking`, the page shows the ranking of the teams, in which
/// the player's team is second.
Task<void> OpenTeamEvent(bool showsTeamRanking) {
    const auto now = std::int64_t(platform::ToUnixTime(GameTime::Now()));
    json::array scores;
    for (int i = 0; i < 12; ++i)
        scores.push_back({{"PlayerId", i == 3 ? GameState::Player->record.id() : 101 + i}, {"Score", 420 - i * 17}});
    const json::object prize = json::parse(R"({"ThresholdType": 0, "StartThreshold": 0, "EndThreshold": 0, "Rewards":
        {"Grants": [{"grantType": "ResourceGrant", "grantSubjectId": "e_resource_coin", "grantAmount": 30}]}})")
                                   .as_object();
    const json::object event{
        {"UniqueId", 7},
        {"TemplateName", "teams"},
        {"StartsOn", now - 3600},
        {"EndsOn", now + 27 * 3600},
        {"Configuration",
         {{"Registration", {{"Ruleset", R"({"Actions": ["TeamEventBest"]})"}}},
          {"Scope", {{"Global", {{"Type", "TeamEventBest"}}}}},
          {"Scoring", {{"PrimaryScoreName", "points"}}},
          {"TeamConfig", {{"HasInterTeamLeaderboard", true}}},
          {"Presentation", {{"FullNameKey", "event_tourney"}, {"RulesShortKey", "event_tourney_rules"}}},
          {"RewardStructure", {{"Tiers", json::array{prize}}}}}}};
    ServiceLocator::Social->Events = std::make_shared<EventManager>();
    ServiceLocator::Social->Events->Init(
        {{"EventInit",
          {{"Catalog", {{"ActiveEvents", json::array{event}}}},
           {"MyEventState", json::object()},
           {"Leaderboards", json::array{json::object{{"EventId", 7}, {"Scores", std::move(scores)}}}}}}});
    const auto dialogClosed = OpenTeam(TeamDialog::TabNameEvent);
    co_await platform::EndOfFrame();
    co_await platform::EndOfFrame();
    if (showsTeamRanking) {
        const auto page = FindTeamDialog()->node->GetBelow<TeamEventView>();
        EventLeaderboard board;
        std::vector<TeamSummary> teams;
        for (int i = 0; i < 8; ++i) {
            board.Members.push_back({.PlayerId = i == 1 ? 1 : i + 2, .Rank = i, .Score = 9000 - i * 701});
            teams.push_back({.TeamId = board.Members.back().PlayerId,
                             .TeamName = i == 1  ? "The Sunday Solvers#1"
                                         : i % 3 ? "Word Weavers#3"
                                                 : "The Extraordinary Inkwell Society",
                             .TeamEmblem = fmt::format("Emblem_{:02}", i == 1 ? 9 : i + 1)});
        }
        page->ShowRanking("teams");
        page->ShowTeamRanking(board, teams);
    }
    co_await dialogClosed;
}

/// Unlocks teams and skips their tutorial.
void UnlockTeams(game::LivePlayer& player) {
    game::IncTurnsCompletedForFeatures(player, 110);
    player.record.mutable_flags()->insert({game::Flag_TeamsHasSeenTutorial, 1});
}

const Samples teamsSamples("social/teams",
                           {{"TeamChat", [] { return OpenTeam(TeamDialog::TabNameChat); }, &UnlockTeams},
                            {"TeamCreate",
                             [] {
                                 SetUpTeam(false);
                                 return CreateEditTeamDialog::Display({});
                             },
                             &UnlockTeams},
                            {"TeamEdit",
                             [] {
                                 SetUpTeam();
                                 Team team = *ServiceLocator::Teams->MyTeam();
                                 team.MinLevel = 9;
                                 return CreateEditTeamDialog::Display(team);
                             },
                             &UnlockTeams},
                            {"TeamEmblems",
                             [] {
                                 SetUpTeam(false);
                                 return TeamEmblemSelectionDialog::Display("Emblem_05");
                             },
                             &UnlockTeams},
                            {"TeamEvent", [] { return OpenTeamEvent(false); }, &UnlockTeams},
                            {"TeamEvent-teams", [] { return OpenTeamEvent(true); }, &UnlockTeams},
                            {"TeamInfo",
                             [] {
                                 SetUpTeam();
                                 return TeamInfoDialog::Display(ServiceLocator::Teams->MyTeam()->ToSummary());
                             },
                             &UnlockTeams},
                            {"TeamMember",
                             [] {
                                 SetUpTeam();
                                 return EditTeamMemberDialog::Display(*ServiceLocator::Social->GetCachedProfile(103));
                             },
                             &UnlockTeams},
                            {"TeamRequests", [] { return OpenTeam(TeamDialog::TabNameRequests); }, &UnlockTeams},
                            {"TeamRoster", [] { return OpenTeam(TeamDialog::TabNameMyTeam); }, &UnlockTeams},
                            {"TeamSearch", [] { return OpenSearch(); }, &UnlockTeams},
                            {"TeamsTutorial", [] { return TeamsTutorialDialog::Display(); }}});

} // namespace
} // namespace client
