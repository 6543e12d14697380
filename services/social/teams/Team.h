#pragma once

#include "app/util/Json.h"

namespace client {

enum class TeamJoinPolicy { TeamPolicyOpen, TeamPolicyApproval, TeamPolicyClosed };
enum class TeamRole { NotAMember = -1, Member, Officer, Admin, SecretAdmin };

/// A team member's request for help. The members who help receive a reward, and so does the member who asked.
struct TeamMemberRequest {
    static constexpr const char* Coins = "CoinRequest";
    struct Clicker {
        std::int64_t PlayerId = 0, ClickedOn = 0;
        bool Claimed = false; ///< whether the member who asked has claimed the reward for this help
    };

    std::string UniqueId, Type;
    /// Times are Unix times in seconds, like all times in this file.
    std::int64_t PlayerId = 0, PostedOn = 0, ExpiresOn = 0;
    /// The rewards for each member who helps, and for the member who asked. Each is a list of grants as JSON text.
    std::string ClickerPayload, ReceiverPayload;
    int ClickersMax = 0;
    std::map<std::int64_t, Clicker> Clickers; ///< members who have helped; key: player id

    bool IsFull() const { return int(Clickers.size()) >= ClickersMax; }
    static std::optional<TeamMemberRequest> Parse(const json::object& members);
};

/// Reads the list "OutstandingRequests", which contains requests for help. Skips invalid requests.
std::vector<TeamMemberRequest> ReadOutstandingRequests(const json::object& members);

struct TeamMember {
    std::int64_t PlayerId = 0, JoinedOn = 0;
    TeamRole Role = TeamRole::Member;
    int WeeklyHelps = 0;
    std::vector<TeamMemberRequest> OutstandingRequests;

    TeamMemberRequest* FindRequest(std::string_view uniqueId);
};

/// The public data of a team, which all players can see.
struct TeamSummary {
    std::int64_t TeamId = 0;
    std::string TeamName, TeamLanguage, TeamCountry, TeamEmblem;
    int TeamMemberCount = 0, TeamMemberCapacity = 0;
    TeamJoinPolicy JoinPolicy = TeamJoinPolicy::TeamPolicyOpen;
    int TotalProgressionScore = 0, WeeklyHelps = 0, MinLevel = 0; ///< MinLevel: for new members, counted from 0
    bool IsNewbieGuild = false;
    bool IsAwaiting = false; ///< whether the current player has asked to join and is waiting for an answer

    static std::optional<TeamSummary> Parse(const json::object& members);
};

/// All data of a team: the player's own team, or another one whose details are shown.
struct Team {
    std::int64_t TeamId = 0;
    std::string TeamName; ///< ends in "#" and a number
    std::string Country, Language, Emblem;
    int MinLevel = 0, MaxCapacity = 0, TotalProgressionScore = 0, RecentHelps = 0;
    TeamJoinPolicy JoinPolicy = TeamJoinPolicy::TeamPolicyOpen;
    bool IsNewbieGuild = false;
    std::vector<TeamMember> Roster;
    std::vector<std::int64_t> PendingRequests; ///< players who have asked to join

    TeamMember* GetMember(std::int64_t playerId);
    const TeamMember* GetMember(std::int64_t playerId) const { return const_cast<Team*>(this)->GetMember(playerId); }
    TeamRole GetRole(std::int64_t playerId) const;
    TeamSummary ToSummary() const;

    static std::optional<Team> Parse(const json::object& members);
};

/// Returns the name without the number at its end: "Alpha" for "Alpha#12".
std::string TeamNameWithoutSuffix(const std::string& name);
/// Returns the value of the property "team_policy" for analytics.
std::string NameOf(TeamJoinPolicy policy);

/// How often a member may ask for one type of help (`Receiver`), and how often a member may give it (`Clicker`). The
/// periods (`Freq`) are in seconds.
struct TeamRequestConfiguration {
    int ReceiverLimitCount = 0, ReceiverLimitFreq = 0, ClickerLimitCount = 0, ClickerLimitFreq = 0;
};

struct TeamConfiguration {
    std::map<std::string, TeamRequestConfiguration> Requests; ///< key: type of the help request
    bool AllowNewbieTeams = false;
    int MaxTeamSizeDefault = 0, NewbieTeamSize = 0;

    static TeamConfiguration Parse(const json::object& members);
};

} // namespace client
