#include "backend/TeamBots.h"

#include "backend/BotScores.h"
#include "backend/Teams.h"

namespace backend {

namespace {

constexpr const char* teamNames[] = {"Word Weavers", "The Inkwells",   "Quiet Letters",  "Night Owls",
                                     "Comma Club",   "Paper Boats",    "Lucky Vowels",   "Margin Notes",
                                     "Seven Across", "Pencil Pushers", "Riddle Kitchen", "Sunday Solvers"};
constexpr Int minTeamSize = 8, maxTeamSize = 20, maxBotsInNewTeam = 10;

/// Returns how many bots should have joined a new team at this age: the first after 2 minutes, the second after 20
/// minutes, and then one more each hour.
Int BotsAtTeamAge(Int age) { return (age >= 2 * minute) + (age >= 20 * minute) + std::max(Int(0), age / hour); }

} // namespace

bool TeamBots::Perform(Id bot, std::string_view action, const json::object& body) {
    return actions.find(action)->second.change(Call{context, body, {0, bot}, 1}).has_value();
}

void TeamBots::PerformInTransaction(Id bot, std::string_view action, const json::object& body) {
    try {
        Database::Transaction transaction(context.data);
        if (Perform(bot, action, body)) transaction.Commit();
    } catch (const std::exception& error) { // the bots' other actions must not fail because of this one
        spdlog::error("{} by a bot failed: {}", action, error.what());
    }
}

std::vector<Id> TeamBots::FindBotsWithoutTeam(Int count) {
    return context.data.All<Id>(
        "SELECT id FROM player WHERE country = 'BOT' AND id NOT IN (SELECT player FROM team_member) "
        "ORDER BY id * 7919 % 1009 LIMIT ?",
        count);
}

void TeamBots::CreateInitialTeams() {
    const json::value* emblems = context.settings.community.if_contains("TeamEmblemOptions");
    if (!emblems || context.data.Find<Int>("SELECT 1 FROM setting WHERE name = 'teams founded'")) return;
    Database::Transaction transaction(
        context.data); // one transaction: if the service is interrupted, the next start repeats everything
    for (Int number = 0; const char* name : teamNames) {
        if (context.data.Find<Int>("SELECT 1 FROM team WHERE name = ?", name)) continue;
        const json::array& emblemOptions = emblems->as_array();
        const auto members = FindBotsWithoutTeam(minTeamSize + number * 5 % (maxTeamSize - minTeamSize + 1));
        if (members.empty()) break;
        const bool isOpen = number % 2 == 0;
        Perform(members.front(), "Social/Team/Create",
                {{"TeamName", name},
                 {"Emblem", emblemOptions[std::size_t(number++) % emblemOptions.size()]},
                 {"JoinPolicy", 0},
                 {"MinLevel", 0}});
        const Id team = TeamOf(context.data, members.front());
        for (const Id member : members | std::views::drop(1)) Perform(member, "Social/Team/Join", {{"TeamId", team}});
        if (!isOpen) context.data.Run("UPDATE team SET policy = 1, min_level = ? WHERE id = ?", number, team);
    }
    context.EnsureSetting("teams founded", [] { return "yes"; });
    transaction.Commit();
    context.DropNotifications();
}

/// Lets the bots act as team members: they join teams, appoint officers, approve join requests, and ask for and give
/// help. The queries below use CROSS JOIN, because SQLite then reads the tables in the given order.
void TeamBots::ActInTeams() {
    if (!context.settings.community.contains("TeamConfiguration")) return;
    AppointOfficers();
    JoinNewTeams();
    AnswerJoinRequests();
    AskForHelp();
    AnswerHelpRequests();
}

void TeamBots::AppointOfficers() {
    for (const Id team :
         context.data.All<Id>("SELECT m.team FROM team_member m JOIN player p ON p.id = m.player "
                              "WHERE m.role = 2 AND p.country = 'BOT' AND "
                              "NOT EXISTS (SELECT 1 FROM team_member WHERE team = m.team AND role = 1)"))
        context.data.Run("UPDATE team_member SET role = 1 WHERE player IN (SELECT m.player FROM team_member m "
                         "JOIN player p ON p.id = m.player WHERE m.team = ? AND m.role = 0 AND p.country = 'BOT' "
                         "ORDER BY m.joined, m.player LIMIT 2)",
                         team);
}

void TeamBots::JoinNewTeams() {
    Int remainingJoins = 50; // maximum per minute, since other requests have to wait while the bots join
    const Int oneWeekAgo = context.Now() - week;
    if (FindBotsWithoutTeam(1).empty()) LeaveDesertedTeams(oneWeekAgo);
    if (FindBotsWithoutTeam(1).empty()) return;
    // Only checks the newest teams, since there may be a hundred thousand teams.
    for (const auto& [team, created, botCount, peopleCount, level] : context.data.All<Id, Int, Int, Int, Int>(
             "SELECT t.id, t.created, (SELECT COUNT(*) FROM team_waiting w "
             "JOIN player p ON p.id = w.player WHERE w.team = t.id "
             "AND p.country = 'BOT') + SUM(p.country = 'BOT'), SUM(p.country <> 'BOT'), "
             "t.min_level FROM (SELECT * FROM team WHERE policy < 2 ORDER BY id DESC LIMIT 5000) t "
             "CROSS JOIN team_member m ON m.team = t.id JOIN player p ON p.id = m.player "
             "WHERE (SELECT COUNT(*) FROM team_member WHERE team = t.id) < ? GROUP BY t.id "
             "HAVING SUM(m.role = 2 AND p.country <> 'BOT') > 0 AND MAX((p.country <> 'BOT') * p.seen) > ? "
             "ORDER BY t.id DESC",
             maxBotsInNewTeam, oneWeekAgo)) {
        const Int targetCount = std::min(BotsAtTeamAge(context.Now() - created), maxBotsInNewTeam - peopleCount);
        if (targetCount <= botCount) continue;
        for (const Id bot : FindBotsWithoutTeam(std::min(remainingJoins, targetCount - botCount))) {
            PerformInTransaction(bot, "Social/Team/Join", {{"TeamId", team}, {"Level", level}});
            --remainingJoins;
        }
        if (remainingJoins <= 0) return;
    }
}

/// Removes bots from teams that are led by a person but in which no person has played recently. These bots can then
/// join new teams.
void TeamBots::LeaveDesertedTeams(Int activeSince) {
    for (const Id bot : context.data.All<Id>(
             "SELECT m.player FROM player p CROSS JOIN team_member m ON m.player = p.id WHERE p.country = 'BOT' "
             "AND EXISTS (SELECT 1 FROM team_member o JOIN player q ON q.id = o.player WHERE o.team = m.team "
             "AND o.role = 2 AND q.country <> 'BOT') AND NOT EXISTS (SELECT 1 FROM team_member o "
             "JOIN player q ON q.id = o.player WHERE o.team = m.team AND q.country <> 'BOT' AND q.seen > ?) LIMIT 50",
             activeSince))
        PerformInTransaction(bot, "Social/Team/Leave", {});
}

void TeamBots::AnswerJoinRequests() {
    constexpr Int maxApprovals = 50; // maximum per team and minute; thousands may have asked to join
    for (const auto& [leader, team] :
         context.data.All<Id, Id>("SELECT m.player, m.team FROM player p CROSS JOIN team_member m ON m.player = p.id "
                                  "WHERE p.country = 'BOT' AND m.role = 2"))
        for (const Id player :
             context.data.All<Id>("SELECT player FROM team_waiting WHERE team = ? AND at <= ? ORDER BY at LIMIT ?",
                                  team, context.Now() - 10 * minute, maxApprovals))
            PerformInTransaction(leader, "Social/Team/ApproveInvite", {{"PlayerId", player}});
}

void TeamBots::AskForHelp() {
    const Int today = context.Now() / day;
    constexpr double askingShare = .25; // share of the bots that ask for help on one day
    constexpr Int maxOpenRequests = 2;  // maximum open requests of bots per team; a member can help only twice a day
    std::map<Id, Int> openRequests;
    for (const auto& [team, requests] :
         context.data.All<Id, Int>("SELECT r.team, COUNT(*) FROM player p CROSS JOIN help_request r ON r.player = p.id "
                                   "WHERE p.country = 'BOT' AND r.expires > ? GROUP BY r.team",
                                   context.Now()))
        openRequests[team] = requests;
    for (const auto& [bot, team] : context.data.All<Id, Id>(
             "SELECT m.player, m.team FROM player p CROSS JOIN team_member m ON m.player = p.id "
             "WHERE p.country = 'BOT' AND EXISTS (SELECT 1 FROM team_member o JOIN player q ON q.id = o.player "
             "WHERE o.team = m.team AND q.country <> 'BOT') "
             "AND NOT EXISTS (SELECT 1 FROM help_request WHERE player = m.player AND posted > ?)",
             context.Now() - day)) {
        const double chance = PseudoRandom(fmt::format("ask {} {}", bot, today));
        const bool isTimeToAsk = chance < askingShare && today * day + Int(chance / askingShare * day) <= context.Now();
        if (isTimeToAsk && ++openRequests[team] <= maxOpenRequests)
            PerformInTransaction(bot, "Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}});
    }
}

void TeamBots::AnswerHelpRequests() {
    constexpr std::string_view settingName = "last help in teams";
    const Int now = context.Now();
    const Int lastHelpTime =
        std::min(now, Int(std::stoll(context.EnsureSetting(settingName, [&] { return std::to_string(now); }))));
    for (const auto& [key, posted, isFirst, helper] : context.data.All<std::string, Int, bool, Id>(
             "SELECT r.key, r.posted, NOT EXISTS (SELECT 1 FROM help_request o WHERE o.player = r.player "
             "AND o.id < r.id), m.player FROM player p CROSS JOIN team_member m ON m.player = p.id "
             "CROSS JOIN help_request r ON r.team = m.team AND r.expires > MAX(m.joined, ?) "
             "JOIN player q ON q.id = r.player WHERE p.country = 'BOT' AND q.country <> 'BOT' AND "
             "NOT EXISTS (SELECT 1 FROM help_click WHERE request = r.id AND player = m.player)",
             lastHelpTime)) {
        const Int maxDelay = isFirst ? hour : 4 * hour;
        if (posted + 5 * minute +
                Int(PseudoRandom(fmt::format("help {} {}", key, helper)) * double(maxDelay - 5 * minute)) <=
            now)
            PerformInTransaction(helper, "Social/Team/ClickRequest", {{"RequestId", key}});
    }
    context.data.Run("UPDATE setting SET value = ? WHERE name = ?", std::to_string(now), settingName);
}

} // namespace backend
