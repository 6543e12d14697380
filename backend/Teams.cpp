// Teams, their members and roles.
#include "backend/Teams.h"

#include "backend/Bots.h"
#include "backend/ChatHub.h"
#include "backend/HelpRequests.h"
#include "backend/Names.h"
#include "backend/Profiles.h"
#include "backend/Standings.h"

namespace backend {

namespace {

enum Policy : Int { Open = 0, Approval = 1, Closed = 2 };
enum Role : Int { Member = 0, Officer = 1, Leader = 2 };
constexpr Int renameCooldown = day;
constexpr Int maxTeamsShown = 100, maxJoinRequestsShown = 100;

const json::object* TeamRules(const ServiceContext& context) {
    const json::value* rules = context.settings.community.if_contains("TeamConfiguration");
    return rules && rules->is_object() ? &rules->get_object() : nullptr;
}

Int Capacity(const ServiceContext& context) {
    const json::object* rules = TeamRules(context);
    return rules ? std::max(Int(1), NumberOf(*rules, "MaxGuildSizeDefault")) : 1;
}

Int CountMembers(const Call& call, Id team) {
    return call.Data().Find<Int>("SELECT COUNT(*) FROM team_member WHERE team = ?", team).value();
}

Int RoleOf(const Call& call, Id player) {
    return call.Data().Find<Int>("SELECT role FROM team_member WHERE player = ?", player).value_or(-1);
}

ChangeResult AddMember(const Call& call, Id team, Id player, Role role) {
    if (TeamOf(call.Data(), player)) return Refuse(Refusal::AlreadyInTeam);
    if (CountMembers(call, team) >= Capacity(call.context)) return Refuse(Refusal::TeamIsFull);
    call.Data().Run("INSERT INTO team_member (player, team, role, joined) VALUES (?, ?, ?, ?)", player, team, Int(role),
                    call.Now());
    call.Data().Run("DELETE FROM team_waiting WHERE player = ?", player);
    // The player's help requests move to the new team. They still count towards the player's limit of help requests.
    call.Data().Run("UPDATE help_request SET team = ? WHERE player = ?", team, player);
    NotifyTeam(call, team, "Team", "");
    NotifyContacts(call, player); // friends and opponents see the team's emblem beside the player's name
    return team;
}

void RemoveMember(const Call& call, Id team, Id player) {
    NotifyContacts(call, player);
    call.Data().Run("DELETE FROM team_member WHERE player = ?", player);
    call.Data().Run("UPDATE help_request SET team = 0 WHERE player = ?", player);
    call.context.notifications.push_back(
        {.to = player, .message = {{"Subject", "Team"}}, .roomToLeave = TeamRoom(team)});
    if (CountMembers(call, team) > 0) return NotifyTeam(call, team, "Team", "");
    call.Data().Run("DELETE FROM team_waiting WHERE team = ?", team);
    call.Data().Run("DELETE FROM room_message WHERE room = ?", TeamRoom(team));
    call.Data().Run("DELETE FROM team WHERE id = ?", team);
}

std::optional<Refusal> CheckTeamForm(const Call& call) {
    const std::string name = CleanName(call.Text("TeamName"));
    const int length = Utf16Length(name);
    if (length < Limits::MinTeamNameLength) return Refusal::TeamNameTooShort;
    if (length > Limits::MaxTeamNameLength || name.find('#') != std::string::npos) return Refusal::TeamNameTooLong;
    if (IsRude(name, call.context.settings.community)) return Refusal::TeamNameIsRude;
    const json::value* emblems = call.context.settings.community.if_contains("TeamEmblemOptions");
    const bool isKnownEmblem =
        emblems && emblems->is_array() &&
        std::ranges::find(emblems->get_array(), json::value(call.Text("Emblem"))) != emblems->get_array().end();
    return isKnownEmblem ? std::nullopt : std::optional(Refusal::BadEmblem);
}

ChangeResult CreateTeam(const Call& call) {
    if (!TeamRules(call.context)) return Refuse(Refusal::Unknown);
    if (const auto refusal = CheckTeamForm(call)) return Refuse(*refusal);
    if (TeamOf(call.Data(), call.caller.player)) return Refuse(Refusal::AlreadyInTeam);
    const auto language = call.Data().Find<std::string>("SELECT language FROM player WHERE id = ?", call.caller.player);
    call.Data().Run(
        "INSERT INTO team (app, name, emblem, policy, min_level, language, created) VALUES (?, ?, ?, ?, ?, ?, ?)",
        call.app, CleanName(call.Text("TeamName")), call.Text("Emblem"),
        std::clamp(call.Number("JoinPolicy"), Int(Open), Int(Closed)), call.Amount("MinLevel", maxLevel),
        language->empty() ? "en-US" : *language, call.Now());
    return AddMember(call, call.Data().LastId(), call.caller.player, Leader);
}

ChangeResult EditTeam(const Call& call) {
    const Id team = TeamOf(call.Data(), call.caller.player);
    if (RoleOf(call, call.caller.player) < Leader) return Refuse(Refusal::NotAllowed);
    if (const auto refusal = CheckTeamForm(call)) return Refuse(*refusal);
    const auto [name, renamed] =
        call.Data().Find<std::string, Int>("SELECT name, renamed FROM team WHERE id = ?", team).value();
    const std::string newName = CleanName(call.Text("TeamName"));
    const bool isRenamed = name != newName;
    if (isRenamed && renamed + renameCooldown > call.Now()) return Refuse(Refusal::TeamRenamedTooOften);
    call.Data().Run("UPDATE team SET name = ?, emblem = ?, policy = ?, min_level = ?, renamed = ? WHERE id = ?",
                    newName, call.Text("Emblem"), std::clamp(call.Number("JoinPolicy"), Int(Open), Int(Closed)),
                    call.Amount("MinLevel", maxLevel), isRenamed ? call.Now() : renamed, team);
    NotifyTeam(call, team, "Team", "");
    return team;
}

ChangeResult JoinTeam(const Call& call) {
    const Id team = call.Number("TeamId");
    const auto found = call.Data().Find<Int, Int>("SELECT policy, min_level FROM team WHERE id = ?", team);
    if (!found) return Refuse(Refusal::NotInTeam);
    const auto& [policy, level] = *found;
    if (TeamOf(call.Data(), call.caller.player)) return Refuse(Refusal::AlreadyInTeam);
    if (policy == Closed) return Refuse(Refusal::NotAllowed);
    if (call.Number("Level") < level) return Refuse(Refusal::LevelTooLow);
    if (policy == Open) return AddMember(call, team, call.caller.player, Member);
    // If the player asks again, the members are not notified again, because each notified client sends a request.
    if (call.Data().Run("INSERT OR IGNORE INTO team_waiting (team, player, at) VALUES (?, ?, ?)", team,
                        call.caller.player, call.Now()))
        NotifyTeam(call, team, "Team", "");
    return 0;
}

/// Removes the player from the team. Refuses if the player leads a team with other members.
ChangeResult LeaveTeam(const Call& call) {
    const Id team = TeamOf(call.Data(), call.caller.player);
    if (!team) return Refuse(Refusal::NotInTeam);
    if (RoleOf(call, call.caller.player) == Leader && CountMembers(call, team) > 1)
        return Refuse(Refusal::LeaderCannotLeave);
    RemoveMember(call, team, call.caller.player);
    return 0;
}

ChangeResult KickMember(const Call& call) {
    const Id team = TeamOf(call.Data(), call.caller.player), player = call.Number("PlayerId");
    if (!team || TeamOf(call.Data(), player) != team) return Refuse(Refusal::NotInTeam);
    if (RoleOf(call, call.caller.player) < Officer || RoleOf(call, player) >= RoleOf(call, call.caller.player))
        return Refuse(Refusal::NotAllowed);
    RemoveMember(call, team, player);
    return team;
}

ChangeResult Abdicate(const Call& call) {
    const Id team = TeamOf(call.Data(), call.caller.player), player = call.Number("PlayerId");
    if (!team || player == call.caller.player || TeamOf(call.Data(), player) != team) return Refuse(Refusal::NotInTeam);
    if (RoleOf(call, call.caller.player) < Leader) return Refuse(Refusal::NotAllowed);
    const bool hasOtherPeople =
        call.Data()
            .Find<Int>("SELECT 1 FROM team_member m JOIN player p ON p.id = m.player WHERE m.team = ? "
                       "AND m.player <> ? AND p.country <> 'BOT' LIMIT 1",
                       team, call.caller.player)
            .has_value();
    if (IsBot(player) && hasOtherPeople)
        return Refuse(Refusal::NotAllowed); // a bot could not hand the leadership back to a person
    // Makes the same player leader only once in each period of two minutes. A player who does not want to lead can use
    // this time to hand the leadership back and leave the team.
    constexpr Int timeToLeave = 2 * minute;
    if (!RecordOnce(call, fmt::format("lead {} {} {}", team, player, call.Now() / timeToLeave), 0))
        return Refuse(Refusal::NotAllowed);
    call.Data().Run("UPDATE team_member SET role = ? WHERE player = ?", Int(Leader), player);
    call.Data().Run("UPDATE team_member SET role = ? WHERE player = ?", Int(Member), call.caller.player);
    NotifyTeam(call, team, "Team", "");
    return team;
}

ChangeResult ApproveJoinRequest(const Call& call) {
    const Id team = TeamOf(call.Data(), call.caller.player), player = call.Number("PlayerId");
    if (RoleOf(call, call.caller.player) < Officer) return Refuse(Refusal::NotAllowed);
    if (!call.Data().Run("DELETE FROM team_waiting WHERE team = ? AND player = ?", team, player))
        return Refuse(Refusal::NotInTeam);
    return AddMember(call, team, player, Member);
}

ChangeResult RejectJoinRequests(const Call& call) {
    const Id team = TeamOf(call.Data(), call.caller.player);
    if (RoleOf(call, call.caller.player) < Officer) return Refuse(Refusal::NotAllowed);
    for (const Id player : call.Numbers("PlayerIds"))
        call.Data().Run("DELETE FROM team_waiting WHERE team = ? AND player = ?", team, player);
    return team;
}

json::object DescribeTeam(const Call& call, Id team) {
    const auto [app, name, emblem, policy, level, language] =
        call.Data()
            .Find<Id, std::string, std::string, Int, Int, std::string>(
                "SELECT app, name, emblem, policy, min_level, language FROM team WHERE id = ?", team)
            .value();
    json::array roster, joinRequests;
    Int progression = 0, helps = 0;
    for (const auto& [player, role, joined, score] :
         call.Data().All<Id, Int, Int, Int>("SELECT m.player, m.role, m.joined, p.progression FROM team_member m "
                                            "JOIN player p ON p.id = m.player WHERE m.team = ? "
                                            "ORDER BY m.joined, m.player",
                                            team)) {
        const Int recentHelps = CountRecentHelps(call, player);
        roster.push_back({{"PlayerId", player},
                          {"Role", role},
                          {"JoinedOn", joined},
                          {"GameSpecificData", ""},
                          {"WeeklyRequestVolume", recentHelps},
                          {"OutstandingRequests", DescribeRequests(call, player)}});
        progression += score;
        helps += recentHelps;
    }
    const bool isOfficer =
        TeamOf(call.Data(), call.caller.player) == team && RoleOf(call, call.caller.player) >= Officer;
    if (isOfficer)
        for (const Id player :
             call.Data().All<Id>("SELECT player FROM team_waiting WHERE team = ? ORDER BY at, player LIMIT ?", team,
                                 maxJoinRequestsShown))
            joinRequests.push_back({{"PlayerId", player}});
    return {{"TeamId", team},
            {"AppId", std::max(Int(1), app)},
            {"Language", language},
            {"Country", ""},
            {"TeamName", fmt::format("{}#{}", name, team)},
            {"Emblem", emblem},
            {"MinLevel", level},
            {"MaxCapacity", Capacity(call.context)},
            {"NewbieGuild", false},
            {"JoinPolicy", policy},
            {"PendingRequests", std::move(joinRequests)},
            {"TotalProgressionScore", progression},
            {"WeeklyRequestVolume", helps},
            {"Roster", std::move(roster)}};
}

json::object DescribeTeamRoom(const Call& call, Id team) {
    return DescribeRoom(call.context, {.id = TeamRoom(team), .type = "Team", .language = "en-US"}, call.caller.player);
}

/// Describes the caller's team. If the caller has no team, lists the help requests that are left from the caller's last
/// team.
Answer AnswerTeam(const Call& call, Id) {
    json::object answer{{"TeamMemberState", DescribeHelpState(call)}};
    const Id team = TeamOf(call.Data(), call.caller.player);
    if (team) {
        answer["NewTeam"] = DescribeTeam(call, team);
        answer["ChatRoom"] = DescribeTeamRoom(call, team);
    } else {
        answer["OutstandingRequests"] = DescribeRequests(call, call.caller.player);
    }
    return answer;
}

Answer AnswerRefresh(const Call& call, Id) {
    if (!TeamRules(call.context))
        // The settings contain no rules for teams. A response without a team would make the client believe that the
        // player has left the team.
        return Refuse(Refusal::Unknown);
    return AnswerTeam(call, 0);
}

json::array DescribeSummaries(const Call& call, const std::vector<Id>& teams) {
    json::array summaries;
    for (const Id team : teams) {
        const auto found = call.Data().Find<std::string, std::string, Int, Int, std::string, Int, Int, bool, Int>(
            "SELECT t.name, t.emblem, t.policy, t.min_level, t.language, (SELECT COUNT(*) FROM team_member "
            "WHERE team = t.id), (SELECT COALESCE(SUM(p.progression), 0) FROM team_member m "
            "JOIN player p ON p.id = m.player WHERE m.team = t.id), EXISTS (SELECT 1 FROM team_waiting "
            "WHERE team = t.id AND player = ?), (SELECT COUNT(*) FROM help_click c "
            "JOIN team_member m ON m.player = c.player WHERE m.team = t.id AND c.at >= ?) FROM team t WHERE t.id = ?",
            call.caller.player, call.Now() - week, team);
        if (!found) continue;
        const auto& [name, emblem, policy, level, language, members, progression, isAwaiting, helps] = *found;
        summaries.push_back({{"TeamId", team},
                             {"TeamName", fmt::format("{}#{}", name, team)},
                             {"MemberCount", members},
                             {"MemberCapacity", Capacity(call.context)},
                             {"TeamLanguage", language},
                             {"TeamCountry", ""},
                             {"TeamJoinPolicy", policy},
                             {"TotalProgressionScore", progression},
                             {"TeamEmblem", emblem},
                             {"IsNewbie", false},
                             {"WeeklyRequestVolume", helps},
                             {"MinLevel", level},
                             {"IsAwaiting", isAwaiting}});
    }
    return summaries;
}

Answer SearchTeams(const Call& call, Id) {
    const Int requestedCount = call.Number("Count"),
              count = requestedCount > 0 ? std::min(requestedCount, maxTeamsShown) : maxTeamsShown;
    const auto found =
        call.Data().All<Id>("SELECT id FROM team WHERE instr(fold(name), fold(?)) > 0 ORDER BY id LIMIT ? OFFSET ?",
                            call.Text("SearchTerm"), count, std::max(Int(0), call.Number("Offset")));
    return json::object{{"Results", DescribeSummaries(call, found)}};
}

/// Recommends teams with free places that the player can join or ask to join. Teams that anybody may join come first,
/// and among them the fullest.
Answer RecommendTeams(const Call& call, Id) {
    const Int requestedCount = call.Number("Count"),
              count = requestedCount > 0 ? std::min(requestedCount, maxTeamsShown) : maxTeamsShown;
    const auto found = call.Data().All<Id>(
        "SELECT t.id FROM team t JOIN team_member m ON m.team = t.id WHERE t.policy < ? AND t.min_level <= ? "
        "GROUP BY t.id HAVING COUNT(*) < ? ORDER BY t.policy, COUNT(*) DESC, t.id LIMIT ? OFFSET ?",
        Int(Closed), call.Number("Level"), Capacity(call.context), count, std::max(Int(0), call.Number("Offset")));
    return json::object{{"Results", DescribeSummaries(call, found)}};
}

Answer GetSummaries(const Call& call, Id) {
    const auto teams = call.Numbers("TeamIds");
    if (Int(teams.size()) > maxTeamsShown) return Refuse(Refusal::Unknown);
    return json::object{{"TeamSummaries", DescribeSummaries(call, teams)}};
}

} // namespace

Id TeamOf(Database& data, Id player) {
    return data.Find<Id>("SELECT team FROM team_member WHERE player = ?", player).value_or(0);
}

std::string TeamRoom(Id team) { return fmt::format("team-{}", team); }

void LeaveTeamForGood(const Call& call) {
    const Id player = call.caller.player, team = TeamOf(call.Data(), player);
    if (!team) return;
    const bool wasLeader = RoleOf(call, player) == Leader;
    RemoveMember(call, team, player);
    call.Data().Run("DELETE FROM help_click WHERE request IN (SELECT id FROM help_request WHERE player = ?)", player);
    call.Data().Run("DELETE FROM help_request WHERE player = ?", player);
    if (wasLeader)
        call.Data().Run("UPDATE team_member SET role = ? WHERE player = (SELECT m.player FROM team_member m "
                        "JOIN player p ON p.id = m.player WHERE m.team = ? "
                        "ORDER BY p.country = 'BOT', m.role DESC, m.joined, m.player LIMIT 1)",
                        Int(Leader), team); // prefers people, since a computer player never hands over the leadership
}

void NotifyTeam(const Call& call, Id team, std::string_view subject, std::string data) {
    for (const Id player :
         call.Data().All<Id>("SELECT player FROM team_member WHERE team = ? AND player <> ?", team, call.caller.player))
        call.context.notifications.push_back(
            {player, {{"Subject", subject}, {"GameMetaData", data}, {"SentBy", call.caller.player}}});
}

void DescribeTeams(const Call& call, json::object& answer) {
    const json::object* rules = TeamRules(call.context);
    if (!rules) return;
    answer["TeamConfiguration"] = *rules;
    answer["TeamEmblemOptions"] = call.context.settings.community.at("TeamEmblemOptions");
    const Id team = TeamOf(call.Data(), call.caller.player);
    if (!team) return;
    answer["MyTeam"] = DescribeTeam(call, team);
    answer["ChatRoom"] = DescribeTeamRoom(call, team);
}

void AddTeamActions(Actions& actions) {
    actions["Social/Team/Register"] = actions["Social/Team/Refresh"] = {Needs::Player, {}, AnswerRefresh};
    actions["Social/Team/Create"] = {Needs::Player, CreateTeam, AnswerTeam};
    actions["Social/Team/Edit"] = {Needs::Player, EditTeam, AnswerTeam};
    actions["Social/Team/Join"] = {Needs::Player, JoinTeam, AnswerTeam};
    actions["Social/Team/Leave"] = {Needs::Player, LeaveTeam, AnswerTeam};
    actions["Social/Team/KickPlayer"] = {Needs::Player, KickMember, AnswerTeam};
    actions["Social/Team/Abdicate"] = {Needs::Player, Abdicate, AnswerTeam};
    actions["Social/Team/ApproveInvite"] = {Needs::Player, ApproveJoinRequest, AnswerTeam};
    actions["Social/Team/IgnoreInvites"] = {Needs::Player, RejectJoinRequests, AnswerTeam};
    actions["Social/Team/Search"] = {Needs::Player, {}, SearchTeams};
    actions["Social/Team/Recommend"] = {Needs::Player, {}, RecommendTeams};
    actions["Social/Team/GetSummaries"] = {Needs::Player, {}, GetSummaries};
    AddHelpActions(actions);
}

} // namespace backend
