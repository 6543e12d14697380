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

/// What can be chosen about a team.
struct TeamForm {
    std::string Name, Emblem;
    TeamJoinPolicy Policy = TeamJoinPolicy::TeamPolicyOpen;
    int MinLevel = 0; ///< counts from 0
};

/// The player's team as the service knows it, and everything that he can ask of that service. What changes something
/// answers 0, or why it was refused.
class TeamManager : public platform::Object {
public:
    explicit TeamManager(SocialManager& social) : social(social) {}
    /// From what the service told when the session began. Whether there are teams.
    bool Init(const json::object& initAnswer);
    bool Enabled() const { return configuration && !emblemOptions.empty(); }

    /// Null without one.
    Team* MyTeam() { return myTeam ? &*myTeam : nullptr; }
    const Team* MyTeam() const { return myTeam ? &*myTeam : nullptr; }
    const std::vector<std::string>& EmblemOptions() const { return emblemOptions; }
    /// Null for a kind of request that nobody can make.
    const TeamRequestConfiguration* GetRequestConfiguration(const std::string& type) const;
    /// When he asked for help and gave it; none until the service knows that he takes part.
    const std::optional<TeamMemberState>& MyState() const;
    /// What he asked for in a team that he has no more, and others may have given.
    const std::vector<TeamMemberRequest>& RequestsLeft() const { return requestsLeft; }
    /// Where the team talks; null until the player is there.
    std::shared_ptr<ChatRoom> TeamChat() const;
    /// The team, somebody in it or one of its requests; also when there is no team any more.
    platform::Signal<> changed;

    /// Tells the service that the player takes part. His score is what his team adds up.
    platform::Task<bool> DoRegistration(int progressionScore);
    platform::Task<bool> RefreshMyTeam();

    platform::Task<int> CreateTeam(TeamForm form, int progressionScore, int myLevel);
    platform::Task<int> EditTeam(TeamForm form, int myLevel);
    /// 0 as well when somebody has to let him in first: then he has no team yet.
    platform::Task<int> JoinTeam(std::int64_t teamId, int level, int progressionScore);
    platform::Task<int> LeaveTeam(int progressionScore);
    platform::Task<int> KickPlayer(std::int64_t playerId);
    platform::Task<int> AbdicateLeadershipTo(std::int64_t playerId);
    platform::Task<int> ApproveJoinRequest(std::int64_t playerId);
    platform::Task<int> IgnoreJoinRequests(std::vector<std::int64_t> playerIds);

    /// None when there was no answer.
    using Summaries = std::optional<std::vector<TeamSummary>>;
    platform::Task<Summaries> GetTeamSummaries(std::vector<std::int64_t> teamIds);
    platform::Task<Summaries> DoSearch(std::string searchTerm);
    platform::Task<Summaries> DoRecommend(int level);

    /// Asks the others for help.
    platform::Task<int> CreateRequest(std::string type);
    /// Another member has asked for something, or helped.
    void ProcessTeamRequestUpdate(const ChatMessage& news);

private:
    platform::Task<ServiceAnswer> Post(const char* action, json::object members);
    /// Takes over what the answer says of the team. Without an answer it asks what has become of it.
    platform::Task<int> Change(const char* action, json::object members, std::function<bool()> hasHappened);
    platform::Task<Summaries> List(const char* action, json::object members, const char* list);
    platform::Task<bool> Refresh();
    platform::Task<void> FetchNews();
    void ReadTeam(const json::object& answer, const char* source);
    void UpdateMyTeam(std::optional<Team> team, const char* source);
    void EnterRoom(std::optional<ChatRoomMembership> room);
    void AddOrUpdateRequest(TeamMemberRequest request, std::int64_t sentBy);

    SocialManager& social;
    std::optional<TeamConfiguration> configuration;
    std::vector<std::string> emblemOptions;
    std::optional<Team> myTeam;
    std::vector<TeamMemberRequest> requestsLeft;
    std::string roomId;
    LatestAnswer ofTeam;
    std::optional<platform::Task<bool>> refreshing; // the last one
    bool isOutdated = false;                        // it has to ask once more
    bool hasNews = false, isFetching = false;
};

} // namespace client
