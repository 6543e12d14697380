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

/// Error codes of the service for team actions.
namespace TeamError {
using game::Refusal;
constexpr int AlreadyInTeam = int(Refusal::AlreadyInTeam), TeamIsFull = int(Refusal::TeamIsFull),
              NotInTeam = int(Refusal::NotInTeam), LeaderCannotLeave = int(Refusal::LeaderCannotLeave),
              LevelTooLow = int(Refusal::LevelTooLow), NameTooShort = int(Refusal::TeamNameTooShort),
              NameTooLong = int(Refusal::TeamNameTooLong), NameProfane = int(Refusal::TeamNameIsRude),
              NotAllowed = int(Refusal::NotAllowed), NameChangedTooRecently = int(Refusal::TeamRenamedTooOften);
} // namespace TeamError

/// The settings of a team, which are sent when it is created or changed.
struct TeamForm {
    std::string Name, Emblem;
    TeamJoinPolicy Policy = TeamJoinPolicy::TeamPolicyOpen;
    int MinLevel = 0; ///< minimum level of new members; the lowest level is 0 here, but 1 on the screen
};

/// The player's team, and all requests about teams. Functions that change a team return 0, or the error code.
class TeamManager : public platform::Object {
public:
    explicit TeamManager(SocialManager& social) : social(social) {}
    /// Reads the team data from the service's response to signing in. Returns false if teams are not available.
    bool Init(const json::object& initResponse);
    bool Enabled() const { return configuration && !emblemOptions.empty(); }

    /// Returns the player's team; null if the player has none.
    Team* MyTeam() { return myTeam ? &*myTeam : nullptr; }
    const Team* MyTeam() const { return myTeam ? &*myTeam : nullptr; }
    const std::vector<std::string>& EmblemOptions() const { return emblemOptions; }
    /// Returns the settings for a type of help request; null if the type is unknown.
    const TeamRequestConfiguration* GetRequestConfiguration(const std::string& type) const;
    /// Returns the times at which the player asked for help, and those at which the player helped others. Returns none
    /// until the player is registered for teams.
    const std::optional<TeamMemberState>& MyState() const;
    /// Returns the help requests that the player made in a previous team. Members of that team may have answered them.
    const std::vector<TeamMemberRequest>& FormerTeamRequests() const { return formerTeamRequests; }
    /// Returns the team's chat room; null until the player has joined the room.
    std::shared_ptr<ChatRoom> TeamChat() const;
    /// Emitted when the team, a member or a help request has changed, and when the player has left the team.
    platform::Signal<> changed;

    /// Registers the player for teams at the service, and loads the player's team.
    platform::Task<bool> DoRegistration(int progressionScore);
    platform::Task<bool> RefreshMyTeam();

    platform::Task<int> CreateTeam(TeamForm form, int progressionScore, int myLevel);
    platform::Task<int> EditTeam(TeamForm form, int myLevel);
    /// Joins a team, or asks to join it if the team has to approve new members. Returns 0 in both cases, otherwise an
    /// error code. A player who has asked to join has no team until the request is approved.
    platform::Task<int> JoinTeam(std::int64_t teamId, int level, int progressionScore);
    platform::Task<int> LeaveTeam(int progressionScore);
    platform::Task<int> KickPlayer(std::int64_t playerId);
    platform::Task<int> AbdicateLeadershipTo(std::int64_t playerId);
    platform::Task<int> ApproveJoinRequest(std::int64_t playerId);
    platform::Task<int> IgnoreJoinRequests(std::vector<std::int64_t> playerIds);

    /// Summaries of teams. None if the request fails.
    using Summaries = std::optional<std::vector<TeamSummary>>;
    platform::Task<Summaries> GetTeamSummaries(std::vector<std::int64_t> teamIds);
    platform::Task<Summaries> DoSearch(std::string searchTerm);
    platform::Task<Summaries> DoRecommend(int level);

    /// Asks the other members for help. Returns 0 or the error code.
    platform::Task<int> CreateRequest(std::string type);
    /// Handles a chat notification that another member has asked for help or has helped.
    void ProcessTeamRequestUpdate(const ChatMessage& update);

private:
    platform::Task<ServiceResponse> Post(const char* action, json::object members);
    /// Sends a change of the team to the service, and returns 0 or the error code. If the request fails, loads the team
    /// again, since perhaps only the response was lost. `hasHappened` then returns whether the team contains the
    /// change.
    platform::Task<int> PostChange(const char* action, json::object members, std::function<bool()> hasHappened);
    platform::Task<Summaries> FetchSummaries(const char* action, json::object members, const char* list);
    platform::Task<bool> Refresh();
    platform::Task<void> RefreshAfterChanges();
    void ReadTeam(const json::object& response, const char* source);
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
    std::optional<platform::Task<bool>> refreshing; // the latest request that loads the team
    bool isOutdated = false; // the team has changed since the latest request was sent, so it must be loaded again
    bool hasChanged = false, isFetching = false;
};

} // namespace client
