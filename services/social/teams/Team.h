#pragma once

#include "app/util/Json.h"

namespace client {

enum class TeamJoinPolicy { TeamPolicyOpen, TeamPolicyApproval, TeamPolicyClosed };
enum class TeamRole { NotAMember = -1, Member, Officer, Admin, SecretAdmin };

/// A member's request for help. Those who help are rewarded, and so is the member.
struct TeamMemberRequest {
    static constexpr const char* Coins = "CoinRequest";
    struct Clicker {
        std::int64_t PlayerId = 0, ClickedOn = 0;
        bool Claimed = false; ///< the member who asked has got the reward for it
    };

    std::string UniqueId, Type;
    std::int64_t PlayerId = 0, PostedOn = 0, ExpiresOn = 0; ///< Unix seconds, as all times here
    std::string ClickerPayload, ReceiverPayload;            ///< lists of grants
    int ClickersMax = 0;
    std::map<std::int64_t, Clicker> Clickers; ///< those who have helped

    bool IsFull() const { return int(Clickers.size()) >= ClickersMax; }
    static std::optional<TeamMemberRequest> Parse(const json::object& members);
};

/// Reads the requests of a member, or of a player who has left the team.
std::vector<TeamMemberRequest> ReadOutstandingRequests(const json::object& members);

struct TeamMember {
    std::int64_t PlayerId = 0, JoinedOn = 0;
    TeamRole Role = TeamRole::Member;
    int WeeklyHelps = 0;
    std::vector<TeamMemberRequest> OutstandingRequests;

    TeamMemberRequest* FindRequest(std::string_view uniqueId);
};

/// A team as others see it.
struct TeamSummary {
    std::int64_t TeamId = 0;
    std::string TeamName, TeamLanguage, TeamCountry, TeamEmblem;
    int TeamMemberCount = 0, TeamMemberCapacity = 0;
    TeamJoinPolicy JoinPolicy = TeamJoinPolicy::TeamPolicyOpen;
    int TotalProgressionScore = 0, WeeklyHelps = 0, MinLevel = 0; ///< levels count from 0
    bool IsNewbieGuild = false;
    bool IsAwaiting = false; ///< the player has asked to join

    static std::optional<TeamSummary> Parse(const json::object& members);
};

/// The player's own team, or the details of another one.
struct Team {
    std::int64_t TeamId = 0;
    std::string TeamName; ///< ends in "#" and a number
    std::string Country, Language, Emblem;
    int MinLevel = 0, MaxCapacity = 0, TotalProgressionScore = 0, RecentHelps = 0;
    TeamJoinPolicy JoinPolicy = TeamJoinPolicy::TeamPolicyOpen;
    bool IsNewbieGuild = false;
    std::vector<TeamMember> Roster;
    std::vector<std::int64_t> PendingRequests; ///< players who would like to join

    TeamMember* GetMember(std::int64_t playerId);
    const TeamMember* GetMember(std::int64_t playerId) const { return const_cast<Team*>(this)->GetMember(playerId); }
    TeamRole GetRole(std::int64_t playerId) const;
    TeamSummary ToSummary() const;

    static std::optional<Team> Parse(const json::object& members);
};

/// Returns "Alpha" for "Alpha#12".
std::string TeamNameWithoutSuffix(const std::string& name);
/// The value of "team_policy" in analytics.
std::string NameOf(TeamJoinPolicy policy);

/// How often a member may ask for one type of help, and how often a member may give it. The periods (`Freq`) are in
/// seconds.
struct TeamRequestConfiguration {
    int ReceiverLimitCount = 0, ReceiverLimitFreq = 0, ClickerLimitCount = 0, ClickerLimitFreq = 0;
};

struct TeamConfiguration {
    std::map<std::string, TeamRequestConfiguration> Requests; ///< by type
    bool AllowNewbieTeams = false;
    int MaxTeamSizeDefault = 0, NewbieTeamSize = 0;

    static TeamConfiguration Parse(const json::object& members);
};

} // namespace client
