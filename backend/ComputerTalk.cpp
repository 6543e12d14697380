#include "backend/ComputerTalk.h"

#include "backend/ChatHub.h"
#include "backend/ComputerScores.h"
#include "backend/Teams.h"

namespace backend {

namespace {

constexpr Int wakesAt = 8 * hour, awakeFor = 14 * hour;
constexpr double postingShare = .1; // share of computer players that post news on one day
constexpr std::size_t greeters = 2;
constexpr std::string_view difficulties[] = {"casual", "classic", "standard"};

/// The time since the last call; excludes `from`, includes `to`.
struct Span {
    Int from, to;
    bool Contains(Int moment) const { return from < moment && moment <= to; }
};

struct Member {
    Id player, team;
    Int joined;
    std::string name, language;
    Int level;
};

/// The service's UTC offset in seconds. People are assumed to live in its time zone.
Int UtcOffset(Int now) {
    const std::time_t moment = now;
    std::tm local{};
    localtime_r(&moment, &local);
    return local.tm_gmtoff;
}

/// Finds team members, the earliest first. In `condition`, "p" are the players and "m" their memberships.
template <class... Values>
std::vector<Member> FindMembers(ServiceContext& context, std::string_view condition, const Values&... values) {
    std::vector<Member> members;
    for (const auto& [player, team, joined, name, language, level] :
         context.data.All<Id, Id, Int, std::string, std::string, Int>(
             fmt::format("SELECT m.player, m.team, m.joined, p.name, p.language, p.level FROM team_member m "
                         "JOIN player p ON p.id = m.player WHERE {} ORDER BY m.joined, m.player",
                         condition),
             values...))
        members.push_back({player, team, joined, name, language, level});
    return members;
}

void PostMessage(ServiceContext& context, const Member& speaker, Int at, json::object message) {
    message.insert({{"SentBy", speaker.player},
                    {"SentOn", at},
                    {"RoomId", TeamRoom(speaker.team)},
                    {"UniqueId", fmt::format("{}-{}", speaker.player, at)}});
    StoreMessage(context.data, message);
    context.notifications.push_back({.message = std::move(message)}); // to everybody in the room
}

/// Builds a message that each client shows in its own language.
json::object LocalisedMessage(std::string_view key, std::string_view subType, json::object substitutions) {
    const json::object text{{"key", {{"sheet", "General"}, {"key", key}}}, {"substitutions", std::move(substitutions)}};
    return {
        {"MessageType", "UserLocalizedTypedMessage"}, {"MessageSubType", subType}, {"LocBlob", json::serialize(text)}};
}

void PostSuccess(ServiceContext& context, Member& member, Int at, const std::string& seed) {
    const auto literal = [](auto number) { return json::object{{"literal", std::to_string(number)}}; };
    const json::object player{{"literal", member.name}};
    if (Chance("level " + seed) < .5) {
        ++member.level;
        context.data.Run("UPDATE player SET level = ?, progression = progression + 1 WHERE id = ?", member.level,
                         member.player);
        return PostMessage(context, member, at,
                           LocalisedMessage("guild_message_level_up", "TeamsAchievementsLevelUp",
                                            {{"player", player}, {"levelNum", literal(member.level)}}));
    }
    const auto difficulty = difficulties[std::size_t(Chance("mood " + seed) * std::size(difficulties))];
    PostMessage(
        context, member, at,
        LocalisedMessage("guild_message_win_streak", "TeamsWinStreak",
                         {{"player", player},
                          {"wins", literal(11 + Int(Chance("wins " + seed) * 5))},
                          {"difficulty", {{"blob", {{"key", {{"sheet", "Embedded"}, {"key", difficulty}}}}}}}}));
}

/// Returns a greeting in that language, or else in English; none if the rules contain none.
std::optional<json::object> Greeting(const ServiceContext& context, std::string_view language, const char* kind,
                                     std::size_t number) {
    const json::value* all = context.settings.community.if_contains("Greetings");
    if (!all) return {};
    const json::value* own = all->as_object().if_contains(language.substr(0, 2));
    const json::array& texts = (own ? *own : all->at("en")).at(kind).as_array();
    return json::object{
        {"MessageType", "UserMessage"}, {"Language", own ? language : "en-US"}, {"Text", texts[number % texts.size()]}};
}

void PostSuccesses(ServiceContext& context, std::vector<Member>& computers, Span span) {
    const Int zone = UtcOffset(span.to);
    for (Member& member : computers)
        for (Int today = (span.from + zone) / day; today <= (span.to + zone) / day; ++today) {
            const std::string seed = fmt::format("{} {}", member.player, today);
            const Int at = today * day - zone + wakesAt + Int(Chance("hour " + seed) * awakeFor);
            if (span.Contains(at) && at > member.joined && Chance("tell " + seed) < postingShare)
                PostSuccess(context, member, at, seed);
        }
}

/// Two computer players welcome each newcomer within minutes. New computer players say hello themselves.
void Greet(ServiceContext& context, const std::vector<Member>& computers, Span span) {
    constexpr Int maxPause = 10 * minute;
    for (const Member& newcomer :
         FindMembers(context,
                     "p.country <> 'BOT' AND m.joined > ? AND m.team IN (SELECT c.team FROM player b "
                     "JOIN team_member c ON c.player = b.id WHERE b.country = 'BOT')",
                     span.from - minute - maxPause)) {
        std::vector<std::pair<double, const Member*>> hosts;
        for (const Member& host : computers)
            if (host.team == newcomer.team && host.joined <= newcomer.joined)
                hosts.emplace_back(Chance(fmt::format("greet {} {}", host.player, newcomer.player)), &host);
        std::ranges::sort(hosts);
        std::size_t number = std::size_t(newcomer.player); // different greeters use different words
        for (const auto& [chance, host] : hosts | std::views::take(greeters)) {
            ++number;
            const double pause = Chance(fmt::format("pause {} {}", host->player, newcomer.player));
            const Int at = newcomer.joined + minute + Int(pause * maxPause);
            if (!span.Contains(at)) continue;
            if (auto text = Greeting(context, newcomer.language, "Welcome", number))
                PostMessage(context, *host, at, std::move(*text));
        }
    }
    std::map<Id, std::size_t> helloes; // number of greetings by team, so that newcomers use different words
    for (const Member& newcomer : computers) {
        const std::size_t number = ++helloes[newcomer.team];
        const double chance = Chance(fmt::format("hello {} {}", newcomer.player, newcomer.team));
        const Int at = newcomer.joined + Int(chance * 5 * minute) + 20;
        if (chance > .7 || !span.Contains(at)) continue;
        const auto people = FindMembers(context, "p.country <> 'BOT' AND m.team = ?", newcomer.team);
        if (people.empty() || people[0].joined >= newcomer.joined)
            continue; // says hello only if a person was there first
        if (auto text = Greeting(context, people[0].language, "Hello", number))
            PostMessage(context, newcomer, at, std::move(*text));
    }
}

} // namespace

void TalkInTeams(ServiceContext& context) {
    const Int now = context.Now();
    const Int last = std::stoll(context.EnsureSetting("last talk in teams", [&] { return std::to_string(now); }));
    const Span span{std::max(last, now - 2 * day), now};
    if (span.from >= span.to) return;
    Database::Transaction change(context.data);
    auto computers = FindMembers(context, "p.country = 'BOT'");
    Greet(context, computers, span);
    PostSuccesses(context, computers, span);
    context.data.Run("UPDATE setting SET value = ? WHERE name = 'last talk in teams'", std::to_string(now));
    change.Commit();
}

} // namespace backend
