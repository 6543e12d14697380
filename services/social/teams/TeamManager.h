#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/Task.h"
#include "platform/scene/Signal.h"
#include "protocol/Refusal.h"
#include "services/social/chat/ChatManager.h"
#include "services/social/TeamMemberState.h"
#include "services/social/teams/Team.h"

namespace client {

class SocialManager;

/// Why the service refuses something about teams.
namespace TeamError {
using game::Refusal;
constexpr int AlreadyInTeam = int(Refusal::AlreadyInTeam), TeamIsFull = int(Refusal::TeamIsFull),
              NotInTeam = int(Refusal::NotInTeam), LeaderCannotLeave = int(Refusal::LeaderCannotLeave),
              LevelTooLow = int(Refusal::LevelTooLow), NameTooShort = int(Refusal::TeamNameTooShort),
              NameTooLong = int(Refusal::TeamNameTooLong), NameProfane = int(Refusal::TeamNameIsRude),
              NotAllowed = int(Refusal::NotAllowed), NameChangedTooRecently = int(Refusal::RenamedTooOften);
} // namespace TeamError

/// A team's settings.
struct TeamForm {
    std::string Name, Emblem;
    TeamJoinPolicy Policy = TeamJoinPolicy::TeamPolicyOpen;
    int MinLevel = 0; ///< counts from 0
};

/// The player's team, and all requests about teams. Those that change something return 0 or the error.
class TeamManager : public platform::Object {
public:
    explicit TeamManager(SocialManager& social) : social(social) {}
    /// Reads the service's answer from the beginning of the session. Returns whether there are teams.
    bool Init(const json::object& initResponse);
    bool Enabled() const { return configuration && !emblemOptions.empty(); }

    /// Null without a team.
    Team* MyTeam() { return myTeam ? &*myTeam : nullptr; }
    const Team* MyTeam() const { return myTeam ? &*myTeam : nullptr; }
    const std::vector<std::string>& EmblemOptions() const { return emblemOptions; }
    /// Null for an unknown type of request.
    const TeamRequestConfiguration* GetRequestConfiguration(const std::string& type) const;
    /// When the player asked for help and gave it; none until the player is registered.
    const std::optional<TeamMemberState>& MyState() const;
    /// Help requests that the player made in a former team. They may have been answered.
    const std::vector<TeamMemberRequest>& FormerTeamRequests() const { return formerTeamRequests; }
    /// The team's chat room; null until the player has joined it.
    std::shared_ptr<ChatRoom> TeamChat() const;
    /// The team, a member or a request has changed, or the player has no team any more.
    platform::Signal<> changed;

    /// Registers the player for teams, and loads the player's team.
    platform::Task<bool> DoRegistration(int progressionScore);
    platform::Task<bool> RefreshMyTeam();

    platform::Task<int> CreateTeam(TeamForm form, int progressionScore, int myLevel);
    platform::Task<int> EditTeam(TeamForm form, int myLevel);
    /// Also returns 0 if the team has to approve the request. The player has no team until then.
    platform::Task<int> JoinTeam(std::int64_t teamId, int level, int progressionScore);
    platform::Task<int> LeaveTeam(int progressionScore);
    platform::Task<int> KickPlayer(std::int64_t playerId);
    platform::Task<int> AbdicateLeadershipTo(std::int64_t playerId);
    platform::Task<int> ApproveJoinRequest(std::int64_t playerId);
    platform::Task<int> IgnoreJoinRequests(std::vector<std::int64_t> playerIds);

    /// None without an answer.
    using Summaries = std::optional<std::vector<TeamSummary>>;
    platform::Task<Summaries> GetTeamSummaries(std::vector<std::int64_t> teamIds);
    platform::Task<Summaries> DoSearch(std::string searchTerm);
    platform::Task<Summaries> DoRecommend(int level);

    /// Asks the other members for help.
    platform::Task<int> CreateRequest(std::string type);
    /// Handles a notification that another member has asked for help, or has helped.
    void ProcessTeamRequestUpdate(const ChatMessage& update);

private:
    platform::Task<ServiceResponse> Post(const char* action, json::object members);
    /// Sends a change, and updates the team from the answer. After a failure it loads the team again. If only the
    /// answer was lost, `hasHappened` then returns true.
    platform::Task<int> PostChange(const char* action, json::object members, std::function<bool()> hasHappened);
    platform::Task<Summaries> FetchSummaries(const char* action, json::object members, const char* list);
    platform::Task<bool> Refresh();
    platform::Task<void> RefreshAfterChanges();
    void ReadTeam(const json::object& answer, const char* source);
    void UpdateMyTeam(std::optional<Team> team, const char* source);
    void EnterRoom(std::optional<ChatRoomMembership> room);
    void AddOrUpdateRequest(TeamMemberRequest request, std::int64_t sentBy);

    SocialManager& social;
    std::optional<TeamConfiguration> configuration;
    std::vector<std::string> emblemOptions;
    std::optional<Team> myTeam;
    std::vector<TeamMemberRequest> formerTeamRequests;
    std::string roomId;
    LatestResponse latestTeamResponse;
    std::optional<platform::Task<bool>> refreshing; // the last request for the team
    bool isOutdated = false; // the team has changed since that request was sent, so another one has to follow
    bool hasChanged = false, isFetching = false;
};

} // namespace client
