#include "services/social/teams/TeamManager.h"

#include "analytics/Stats.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"

namespace client {

using platform::Task;

namespace {

constexpr int maxTeams = 100;

void LogMembership(StatsAction action, const Team& team, const char* source) {
    Stats::Count(action, {{StatsProp::team_type, team.IsNewbieGuild ? "newbie" : "regular"},
                          {StatsProp::team_policy, NameOf(team.JoinPolicy)},
                          {StatsProp::source, source},
                          {StatsProp::team_player_count, int(team.Roster.size())}});
}

json::object ToJson(const TeamForm& form) {
    return {{"TeamName", form.Name},
            {"MinLevel", form.MinLevel},
            {"Emblem", form.Emblem},
            {"JoinPolicy", form.Policy == TeamJoinPolicy::TeamPolicyApproval ? 1 : 0}};
}

} // namespace

bool TeamManager::Init(const json::object& initResponse) {
    social.Chat->dataUpdated.Add(*this, [this](const ChatMessage& update) {
        if (update.Subject == "Team" || (update.Subject == "Missed" && MyState())) WrapErrors(RefreshAfterChanges());
        if (update.Subject == "TeamRequest") ProcessTeamRequestUpdate(update);
    });
    const json::object* rules = SafeGetDict(initResponse, "TeamConfiguration");
    if (!rules) return false;
    configuration = TeamConfiguration::Parse(*rules);
    emblemOptions =
        SafeGetStringList(initResponse, "TeamEmblemOptions", {}, false).value_or(std::vector<std::string>());
    std::erase(emblemOptions, "");
    if (!Enabled()) {
        logger.Error("No valid emblem options available, disabling teams");
        return false;
    }
    if (const json::object* ownTeam = SafeGetDict(initResponse, "MyTeam")) myTeam = Team::Parse(*ownTeam);
    if (const json::object* room = myTeam ? SafeGetDict(initResponse, "ChatRoom") : nullptr)
        EnterRoom(ChatRoomMembership::Parse(*room));
    return true;
}

const std::optional<TeamMemberState>& TeamManager::MyState() const { return social.Me().TeamState; }

const TeamRequestConfiguration* TeamManager::GetRequestConfiguration(const std::string& type) const {
    if (!configuration) return nullptr;
    const auto found = configuration->Requests.find(type);
    return found == configuration->Requests.end() ? nullptr : &found->second;
}

std::shared_ptr<ChatRoom> TeamManager::TeamChat() const {
    return roomId.empty() || !social.Chat ? nullptr : social.Chat->FindRoom(roomId);
}

// --- The team's state

void TeamManager::UpdateMyTeam(std::optional<Team> team, const char* source) {
    if (team && !myTeam) LogMembership(StatsAction::teams_join, *team, source);
    if (!team && myTeam) {
        logger.Info("Team was updated to null mid session - this usually indicates a player was kicked mid session");
        LogMembership(StatsAction::teams_leave, *myTeam, source);
    }
    myTeam = std::move(team);
    social.SetMyTeam(myTeam ? myTeam->TeamId : -1, myTeam ? myTeam->Emblem : "");
    if (myTeam) {
        std::vector<std::int64_t> members;
        for (const TeamMember& member : myTeam->Roster) members.push_back(member.PlayerId);
        social.UpdatePlayerProfilesFromTeam(myTeam->TeamId, myTeam->Emblem, members);
    }
    changed();
}

void TeamManager::EnterRoom(std::optional<ChatRoomMembership> room) {
    const std::string newRoomId = room ? room->RoomId : "";
    if (!roomId.empty() && roomId != newRoomId) social.Chat->LeaveChatRoom(roomId);
    roomId = newRoomId;
    if (room) WrapErrors(social.Chat->BeginJoinRoomIfRequired(std::move(*room)));
}

void TeamManager::ReadTeam(const json::object& response, const char* source) {
    if (const json::object* state = SafeGetDict(response, "TeamMemberState"))
        social.SetMyTeamState(TeamMemberState::Parse(*state));
    const json::object* raw = SafeGetDict(response, "NewTeam");
    auto team = raw ? Team::Parse(*raw) : std::nullopt;
    if (raw && !team) return; // keeps the team that is already loaded, since the new data is invalid
    formerTeamRequests = ReadOutstandingRequests(response);
    const json::object* room = team ? SafeGetDict(response, "ChatRoom") : nullptr;
    const bool isSameTeam = team && myTeam && team->TeamId == myTeam->TeamId;
    if (room || !isSameTeam) EnterRoom(room ? ChatRoomMembership::Parse(*room) : std::nullopt);
    UpdateMyTeam(std::move(team), source);
}

// --- Requests

Task<ServiceResponse> TeamManager::Post(const char* action, json::object members) {
    if (social.IsOffline()) co_return ServiceResponse();
    co_return co_await social.PostCommand("Team", std::move(members), "TeamAction", action);
}

Task<bool> TeamManager::DoRegistration(int progressionScore) {
    if (!Enabled()) co_return false;
    logger.Info("Beginning team registration");
    const ServiceResponse response = co_await Post("Register", {{"ProgressionScore", progressionScore}});
    if (response.Successful && latestTeamResponse.AcceptIfLatest(response.Members))
        ReadTeam(response.Members, "Register");
    co_return response.Successful;
}

Task<bool> TeamManager::RefreshMyTeam() {
    isOutdated = true;
    if (!refreshing || refreshing->IsReady()) refreshing = Refresh();
    return *refreshing;
}

Task<bool> TeamManager::Refresh() {
    bool wasLoaded = false;
    while (Enabled() && std::exchange(isOutdated, false)) {
        const ServiceResponse response = co_await Post("Refresh", {});
        wasLoaded = response.Successful;
        if (wasLoaded && latestTeamResponse.AcceptIfLatest(response.Members)) ReadTeam(response.Members, "Refresh");
    }
    co_return wasLoaded;
}

/// Loads the team again after other players have changed it. Sends at most one request per second.
Task<void> TeamManager::RefreshAfterChanges() {
    hasChanged = true;
    const ReentrancyGuard guard(isFetching);
    while (guard && std::exchange(hasChanged, false)) {
        co_await RefreshMyTeam();
        co_await platform::Wait(std::chrono::seconds(1));
    }
}

Task<int> TeamManager::PostChange(const char* action, json::object members, std::function<bool()> hasHappened) {
    const ServiceResponse response = co_await Post(action, std::move(members));
    if (response.Successful) {
        const bool containsTeam = response.Members.contains("NewTeam") || action == std::string_view("Leave");
        if (latestTeamResponse.AcceptIfLatest(response.Members) && containsTeam) ReadTeam(response.Members, action);
        co_return ServiceError::OK;
    }
    // Either the service has refused the change, or it has made the change and only the response was lost. Loads the
    // team to find out.
    co_await RefreshMyTeam();
    co_return response.Members.empty() && hasHappened() ? int(ServiceError::OK) : response.ErrorCode;
}

Task<int> TeamManager::CreateTeam(TeamForm form, int progressionScore, int myLevel) {
    logger.Info("Player requesting to create a team");
    json::object members = ToJson(form);
    members["ProgressionScore"] = progressionScore;
    members["MyLevel"] = myLevel;
    const bool hadTeam = bool(myTeam);
    return PostChange("Create", std::move(members), [this, hadTeam] { return !hadTeam && myTeam; });
}

Task<int> TeamManager::EditTeam(TeamForm form, int myLevel) {
    json::object members = ToJson(form);
    members["MyLevel"] = myLevel;
    return PostChange("Edit", std::move(members), [this, form] {
        return myTeam && TeamNameWithoutSuffix(myTeam->TeamName) == form.Name && myTeam->Emblem == form.Emblem &&
               myTeam->JoinPolicy == form.Policy && myTeam->MinLevel == form.MinLevel;
    });
}

Task<int> TeamManager::JoinTeam(std::int64_t teamId, int level, int progressionScore) {
    logger.Info("Player requesting to join team {}", teamId);
    return PostChange("Join", {{"TeamId", teamId}, {"Level", level}, {"ProgressionScore", progressionScore}},
                      [this, teamId] { return myTeam && myTeam->TeamId == teamId; });
}

Task<int> TeamManager::LeaveTeam(int progressionScore) {
    logger.Info("Leaving team");
    return PostChange("Leave", {{"ProgressionScore", progressionScore}}, [this] { return !myTeam; });
}

Task<int> TeamManager::KickPlayer(std::int64_t playerId) {
    return PostChange("KickPlayer", {{"PlayerId", playerId}},
                      [this, playerId] { return myTeam && !myTeam->GetMember(playerId); });
}

Task<int> TeamManager::AbdicateLeadershipTo(std::int64_t playerId) {
    return PostChange("Abdicate", {{"PlayerId", playerId}},
                      [this, playerId] { return myTeam && myTeam->GetRole(playerId) == TeamRole::Admin; });
}

Task<int> TeamManager::ApproveJoinRequest(std::int64_t playerId) {
    return PostChange("ApproveInvite", {{"PlayerId", playerId}},
                      [this, playerId] { return myTeam && myTeam->GetMember(playerId); });
}

Task<int> TeamManager::IgnoreJoinRequests(std::vector<std::int64_t> playerIds) {
    return PostChange("IgnoreInvites", {{"PlayerIds", json::value_from(playerIds)}}, [this, playerIds] {
        return myTeam && std::ranges::none_of(
                             playerIds, [this](std::int64_t id) { return Contains(myTeam->PendingRequests, id); });
    });
}

Task<TeamManager::Summaries> TeamManager::FetchSummaries(const char* action, json::object members, const char* name) {
    const ServiceResponse response = co_await Post(action, std::move(members));
    if (!response.Successful) co_return std::nullopt;
    std::vector<TeamSummary> teams;
    const json::array* list = SafeGetList(response.Members, name);
    for (const json::value& entry : list ? *list : json::array())
        if (entry.is_object())
            if (auto summary = TeamSummary::Parse(entry.get_object())) teams.push_back(std::move(*summary));
    co_return teams;
}

Task<TeamManager::Summaries> TeamManager::GetTeamSummaries(std::vector<std::int64_t> teamIds) {
    return FetchSummaries("GetSummaries", {{"TeamIds", json::value_from(teamIds)}}, "TeamSummaries");
}

Task<TeamManager::Summaries> TeamManager::DoSearch(std::string searchTerm) {
    return FetchSummaries("Search", {{"SearchTerm", searchTerm}, {"Count", maxTeams}, {"Offset", 0}}, "Results");
}

Task<TeamManager::Summaries> TeamManager::DoRecommend(int level) {
    return FetchSummaries("Recommend", {{"Level", level}, {"Count", maxTeams}, {"Offset", 0}}, "Results");
}

// --- Help requests

Task<int> TeamManager::CreateRequest(std::string type) {
    const auto lastTime = [this, type] {
        std::int64_t latest = 0;
        if (const auto& state = MyState())
            for (const auto& [requestType, history] : state->StateByType)
                for (const std::int64_t sent : history.RecentSends)
                    latest = requestType == type ? std::max(latest, sent) : latest;
        return latest;
    };
    const int error = co_await PostChange("CreateRequest", {{"RequestType", type}, {"GameSpecificData", nullptr}},
                                          [lastTime, before = lastTime()] { return lastTime() > before; });
    // Loads the team, since its data includes the player's earlier help requests. They determine when the player may
    // ask again.
    if (!error) co_await RefreshMyTeam();
    co_return error;
}

void TeamManager::ProcessTeamRequestUpdate(const ChatMessage& update) {
    // If the team's data is loading now, the response may not include this change. The data is then loaded again.
    isOutdated = true;
    const auto raw = ParseJsonObject(update.GameMetaData);
    auto request = raw ? TeamMemberRequest::Parse(*raw) : std::nullopt;
    if (!request)
        logger.Error("Failed to parse team request properly");
    else if (!myTeam)
        logger.Info("Received a team request update from outside of the team");
    else if (!myTeam->GetMember(update.SentBy))
        WrapErrors(RefreshAfterChanges()); // the sender is not in the loaded team yet, and may have joined just now
    else
        AddOrUpdateRequest(std::move(*request), update.SentBy);
}

/// Applies a message about a help request. A message from the member who asked for help may list all helpers. A message
/// from another member can add only that member as a helper.
void TeamManager::AddOrUpdateRequest(TeamMemberRequest request, std::int64_t sentBy) {
    TeamMember* owner = myTeam ? myTeam->GetMember(request.PlayerId) : nullptr;
    if (!owner) return;
    TeamMemberRequest* existingRequest = owner->FindRequest(request.UniqueId);
    if (!existingRequest && sentBy != owner->PlayerId) return WrapErrors(RefreshAfterChanges());
    if (!existingRequest) {
        owner->OutstandingRequests.push_back(std::move(request));
        return changed();
    }
    bool isNew = false;
    for (const auto& [player, clicker] : request.Clickers) {
        const bool isConfirmed = player == sentBy || sentBy == owner->PlayerId;
        if (!isConfirmed || !existingRequest->Clickers.emplace(player, clicker).second) continue;
        isNew = true;
        ++myTeam->RecentHelps;
        if (TeamMember* helper = myTeam->GetMember(player)) ++helper->WeeklyHelps;
    }
    if (isNew) changed();
}

} // namespace client
