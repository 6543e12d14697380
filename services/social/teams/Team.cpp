#include "services/social/teams/Team.h"

#include "platform/core/Log.h"

namespace client {

namespace {

/// Reads the members of a JSON object, and stores the name of the first one that is missing or invalid.
class MemberReader {
public:
    explicit MemberReader(const json::object& members) : members(members) {}

    std::int64_t Number(const char* name, std::int64_t min = std::numeric_limits<std::int64_t>::min()) {
        const std::int64_t value = SafeGetLong(members, name);
        if (value < min) MarkInvalid(name);
        return value;
    }
    int Int(const char* name, int min = std::numeric_limits<int>::min()) {
        const int value = SafeGetInt(members, name);
        if (value < min) MarkInvalid(name);
        return value;
    }
    std::string Text(const char* name) {
        std::string value = SafeGetString(members, name);
        if (value.empty()) MarkInvalid(name);
        return value;
    }
    TeamJoinPolicy Policy(const char* name) { return TeamJoinPolicy(Int(name, 0)); }
    void MarkInvalid(const char* name) {
        if (!invalidMember) invalidMember = name;
    }
    /// Returns the record. If a member was missing or invalid, logs that and returns none.
    template <class Record> std::optional<Record> ReturnIfValid(const char* what, Record record) const {
        if (!invalidMember) return record;
        logger.Error("Failed to parse {}: {} is missing or wrong", what, invalidMember);
        return std::nullopt;
    }

private:
    const json::object& members;
    const char* invalidMember = nullptr;
};

template <class Call> void ForEachObject(const json::array* list, Call call) {
    for (const json::value& entry : list ? *list : json::array())
        if (entry.is_object()) call(entry.get_object());
}

TeamMember ReadMember(const json::object& raw) {
    TeamMember member{.PlayerId = SafeGetLong(raw, "PlayerId"),
                      .JoinedOn = SafeGetLong(raw, "JoinedOn"),
                      .Role = TeamRole(std::max(0, SafeGetInt(raw, "Role"))),
                      .WeeklyHelps = SafeGetInt(raw, "WeeklyRequestVolume")};
    member.OutstandingRequests = ReadOutstandingRequests(raw);
    return member;
}

} // namespace

std::vector<TeamMemberRequest> ReadOutstandingRequests(const json::object& members) {
    std::vector<TeamMemberRequest> requests;
    ForEachObject(SafeGetList(members, "OutstandingRequests"), [&](const json::object& entry) {
        if (auto request = TeamMemberRequest::Parse(entry)) requests.push_back(std::move(*request));
    });
    return requests;
}

std::string TeamNameWithoutSuffix(const std::string& name) { return name.substr(0, name.rfind('#')); }

std::string NameOf(TeamJoinPolicy policy) {
    switch (policy) {
    case TeamJoinPolicy::TeamPolicyOpen: return "TeamPolicyOpen";
    case TeamJoinPolicy::TeamPolicyApproval: return "TeamPolicyApproval";
    default: return "TeamPolicyClosed";
    }
}

std::optional<TeamMemberRequest> TeamMemberRequest::Parse(const json::object& members) {
    MemberReader reader(members);
    TeamMemberRequest request{.UniqueId = reader.Text("UniqueId"),
                              .Type = reader.Text("Type"),
                              .PlayerId = reader.Number("PlayerId", 1),
                              .PostedOn = reader.Number("PostedOn", 0),
                              .ExpiresOn = reader.Number("ExpiresOn", 0),
                              .ClickerPayload = reader.Text("ClickerPayload"),
                              .ReceiverPayload = reader.Text("ReceiverPayload"),
                              .ClickersMax = reader.Int("ClickerMax", 1)};
    const json::array* clickers = SafeGetList(members, "Clickers");
    if (!clickers) reader.MarkInvalid("Clickers");
    ForEachObject(clickers, [&](const json::object& entry) {
        const Clicker clicker{SafeGetLong(entry, "PlayerId"), SafeGetLong(entry, "ClickedOn"),
                              SafeGetBool(entry, "Claimed")};
        request.Clickers.insert_or_assign(clicker.PlayerId, clicker);
    });
    return reader.ReturnIfValid("a request for help", std::move(request));
}

TeamMemberRequest* TeamMember::FindRequest(std::string_view uniqueId) {
    const auto found = std::ranges::find(OutstandingRequests, uniqueId, &TeamMemberRequest::UniqueId);
    return found == OutstandingRequests.end() ? nullptr : &*found;
}

std::optional<TeamSummary> TeamSummary::Parse(const json::object& members) {
    MemberReader reader(members);
    if (!members.contains("IsNewbie")) reader.MarkInvalid("IsNewbie");
    TeamSummary summary{.TeamId = reader.Number("TeamId", 0),
                        .TeamName = reader.Text("TeamName"),
                        .TeamLanguage = reader.Text("TeamLanguage"),
                        .TeamCountry = SafeGetString(members, "TeamCountry"),
                        .TeamEmblem = reader.Text("TeamEmblem"),
                        .TeamMemberCount = reader.Int("MemberCount", 0),
                        .TeamMemberCapacity = reader.Int("MemberCapacity", 0),
                        .JoinPolicy = reader.Policy("TeamJoinPolicy"),
                        .TotalProgressionScore = reader.Int("TotalProgressionScore", 0),
                        .WeeklyHelps = reader.Int("WeeklyRequestVolume"),
                        .MinLevel = reader.Int("MinLevel"),
                        .IsNewbieGuild = SafeGetBool(members, "IsNewbie"),
                        .IsAwaiting = SafeGetBool(members, "IsAwaiting")};
    // Players can join an open team without a request, so an earlier request no longer matters.
    if (summary.JoinPolicy == TeamJoinPolicy::TeamPolicyOpen) summary.IsAwaiting = false;
    return reader.ReturnIfValid("a team's summary", std::move(summary));
}

TeamMember* Team::GetMember(std::int64_t playerId) {
    const auto found = std::ranges::find(Roster, playerId, &TeamMember::PlayerId);
    return found == Roster.end() ? nullptr : &*found;
}

TeamRole Team::GetRole(std::int64_t playerId) const {
    const TeamMember* member = GetMember(playerId);
    return member ? member->Role : TeamRole::NotAMember;
}

TeamSummary Team::ToSummary() const {
    return {.TeamId = TeamId,
            .TeamName = TeamName,
            .TeamLanguage = Language,
            .TeamCountry = Country,
            .TeamEmblem = Emblem,
            .TeamMemberCount = int(Roster.size()),
            .TeamMemberCapacity = MaxCapacity,
            .JoinPolicy = JoinPolicy,
            .TotalProgressionScore = TotalProgressionScore,
            .WeeklyHelps = RecentHelps,
            .MinLevel = MinLevel,
            .IsNewbieGuild = IsNewbieGuild};
}

std::optional<Team> Team::Parse(const json::object& members) {
    MemberReader reader(members);
    reader.Number("AppId", 1);
    Team team{.TeamId = reader.Number("TeamId", 1),
              .TeamName = reader.Text("TeamName"),
              .Country = SafeGetString(members, "Country"),
              .Language = reader.Text("Language"),
              .Emblem = reader.Text("Emblem"),
              .MinLevel = reader.Int("MinLevel"),
              .MaxCapacity = reader.Int("MaxCapacity", 1),
              .TotalProgressionScore = reader.Int("TotalProgressionScore"),
              .RecentHelps = reader.Int("WeeklyRequestVolume"),
              .JoinPolicy = reader.Policy("JoinPolicy"),
              .IsNewbieGuild = SafeGetBool(members, "NewbieGuild")};
    const json::array* roster = SafeGetList(members, "Roster");
    if (!roster) reader.MarkInvalid("Roster");
    ForEachObject(roster, [&](const json::object& entry) { team.Roster.push_back(ReadMember(entry)); });
    ForEachObject(SafeGetList(members, "PendingRequests"), [&](const json::object& entry) {
        if (const std::int64_t player = SafeGetLong(entry, "PlayerId"); player > 0)
            team.PendingRequests.push_back(player);
    });
    return reader.ReturnIfValid("a team", std::move(team));
}

TeamConfiguration TeamConfiguration::Parse(const json::object& members) {
    TeamConfiguration rules{.AllowNewbieTeams = SafeGetBool(members, "AllowNewbieGuilds"),
                            .MaxTeamSizeDefault = SafeGetInt(members, "MaxGuildSizeDefault"),
                            .NewbieTeamSize = SafeGetInt(members, "NewbieGuildSize")};
    const json::object* requests = SafeGetDict(members, "TeamRequestConfiguration");
    for (const auto& [type, limits] : requests ? *requests : json::object())
        if (const json::object* raw = limits.if_object())
            rules.Requests[type] = {SafeGetInt(*raw, "ReceiverLimitCount"), SafeGetInt(*raw, "ReceiverLimitFreq"),
                                    SafeGetInt(*raw, "ClickerLimitCount"), SafeGetInt(*raw, "ClickerLimitFreq")};
        else
            logger.Error("Failed to parse request type {} was not an object", std::string_view(type));
    return rules;
}

} // namespace client
