#include "backend/BotChat.h"

#include "backend/BotScores.h"
#include "backend/ChatHub.h"
#include "backend/Teams.h"

namespace backend {

namespace {

constexpr Int postingStart = 8 * hour, postingDuration = 14 * hour;
constexpr double postingShare = .1; // share of bots that post news on one day
constexpr std::size_t greetersPerNewcomer = 2;
constexpr std::string_view difficulties[] = {"casual", "classic", "standard"};

/// The period since the last call of PostBotMessages, but at most two days. Bots post the messages of this period.
struct TimeRange {
    Int from, to;
    bool Contains(Int time) const { return from < time && time <= to; }
};

struct Member {
    Id player, team;
    Int joined;
    std::string name, language;
    Int level;
};

/// Returns the service's UTC offset in seconds. Players are assumed to live in the service's time zone.
Int UtcOffset(Int now) {
    const std::time_t time = now;
    std::tm local{};
    localtime_r(&time, &local);
    return local.tm_gmtoff;
}

/// Finds team members, sorted by the time at which they joined the team. In `condition`, "p" is the player and "m" the
/// membership.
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

void PostMessage(ServiceContext& context, const Member& sender, Int sentAt, json::object message) {
    message.insert({{"SentBy", sender.player},
                    {"SentOn", sentAt},
                    {"RoomId", TeamRoom(sender.team)},
                    {"UniqueId", fmt::format("{}-{}", sender.player, sentAt)}});
    StoreMessage(context.data, message);
    context.notifications.push_back({.message = std::move(message)}); // without `to`, everybody in the room gets it
}

/// Builds a message that each client shows in its own language.
json::object LocalisedMessage(std::string_view key, std::string_view subType, json::object substitutions) {
    const json::object text{{"key", {{"sheet", "General"}, {"key", key}}}, {"substitutions", std::move(substitutions)}};
    return {
        {"MessageType", "UserLocalizedTypedMessage"}, {"MessageSubType", subType}, {"LocBlob", json::serialize(text)}};
}

void PostAchievement(ServiceContext& context, Member& member, Int sentAt, const std::string& seed) {
    const auto literal = [](auto number) { return json::object{{"literal", std::to_string(number)}}; };
    const json::object player{{"literal", member.name}};
    if (PseudoRandom("level " + seed) < .5) {
        ++member.level;
        context.data.Run("UPDATE player SET level = ?, progression = progression + 1 WHERE id = ?", member.level,
                         member.player);
        return PostMessage(context, member, sentAt,
                           LocalisedMessage("guild_message_level_up", "TeamsAchievementsLevelUp",
                                            {{"player", player}, {"levelNum", literal(member.level)}}));
    }
    const auto difficulty = difficulties[std::size_t(PseudoRandom("mood " + seed) * std::size(difficulties))];
    PostMessage(
        context, member, sentAt,
        LocalisedMessage("guild_message_win_streak", "TeamsWinStreak",
                         {{"player", player},
                          {"wins", literal(11 + Int(PseudoRandom("wins " + seed) * 5))},
                          {"difficulty", {{"blob", {{"key", {{"sheet", "Embedded"}, {"key", difficulty}}}}}}}}));
}

/// Returns a greeting in that language, or in English if there is none in that language. Returns none if the service
/// has no greetings.
std::optional<json::object> Greeting(const ServiceContext& context, std::string_view language, const char* kind,
                                     std::size_t number) {
    const json::value* greetingsByLanguage = context.settings.community.if_contains("Greetings");
    if (!greetingsByLanguage) return {};
    const json::value* ownLanguage = greetingsByLanguage->as_object().if_contains(language.substr(0, 2));
    const json::array& texts = (ownLanguage ? *ownLanguage : greetingsByLanguage->at("en")).at(kind).as_array();
    return json::object{{"MessageType", "UserMessage"},
                        {"Language", ownLanguage ? language : "en-US"},
                        {"Text", texts[number % texts.size()]}};
}

void PostAchievements(ServiceContext& context, std::vector<Member>& bots, TimeRange timeRange) {
    const Int utcOffset = UtcOffset(timeRange.to);
    for (Member& member : bots)
        for (Int today = (timeRange.from + utcOffset) / day; today <= (timeRange.to + utcOffset) / day; ++today) {
            const std::string seed = fmt::format("{} {}", member.player, today);
            const Int sentAt =
                today * day - utcOffset + postingStart + Int(PseudoRandom("hour " + seed) * postingDuration);
            if (timeRange.Contains(sentAt) && sentAt > member.joined && PseudoRandom("tell " + seed) < postingShare)
                PostAchievement(context, member, sentAt, seed);
        }
}

void PostGreetings(ServiceContext& context, const std::vector<Member>& bots, TimeRange timeRange) {
    constexpr Int maxDelay = 10 * minute;
    for (const Member& newcomer :
         FindMembers(context,
                     "p.country <> 'BOT' AND m.joined > ? AND m.team IN (SELECT c.team FROM player b "
                     "JOIN team_member c ON c.player = b.id WHERE b.country = 'BOT')",
                     timeRange.from - minute - maxDelay)) {
        std::vector<std::pair<double, const Member*>> greeters;
        for (const Member& greeter : bots)
            if (greeter.team == newcomer.team && greeter.joined <= newcomer.joined)
                greeters.emplace_back(PseudoRandom(fmt::format("greet {} {}", greeter.player, newcomer.player)),
                                      &greeter);
        std::ranges::sort(greeters);
        std::size_t number = std::size_t(newcomer.player); // selects the words, which differ for each greeter
        for (const auto& [chance, greeter] : greeters | std::views::take(greetersPerNewcomer)) {
            ++number;
            const double delayShare = PseudoRandom(fmt::format("pause {} {}", greeter->player, newcomer.player));
            const Int sentAt = newcomer.joined + minute + Int(delayShare * maxDelay);
            if (!timeRange.Contains(sentAt)) continue;
            if (auto text = Greeting(context, newcomer.language, "Welcome", number))
                PostMessage(context, *greeter, sentAt, std::move(*text));
        }
    }
    // Numbers the bots of each team. The number selects the words of a bot's greeting, so that the greetings differ.
    std::map<Id, std::size_t> helloCounts;
    for (const Member& newcomer : bots) {
        const std::size_t number = ++helloCounts[newcomer.team];
        const double chance = PseudoRandom(fmt::format("hello {} {}", newcomer.player, newcomer.team));
        const Int sentAt = newcomer.joined + Int(chance * 5 * minute) + 20;
        if (chance > .7 || !timeRange.Contains(sentAt)) continue;
        const auto people = FindMembers(context, "p.country <> 'BOT' AND m.team = ?", newcomer.team);
        if (people.empty() || people[0].joined >= newcomer.joined)
            continue; // a bot says hello only if a human player joined the team before it
        if (auto text = Greeting(context, people[0].language, "Hello", number))
            PostMessage(context, newcomer, sentAt, std::move(*text));
    }
}

} // namespace

void PostBotMessages(ServiceContext& context) {
    const Int now = context.Now();
    const Int lastRun = std::stoll(context.EnsureSetting("last talk in teams", [&] { return std::to_string(now); }));
    const TimeRange timeRange{std::max(lastRun, now - 2 * day), now};
    if (timeRange.from >= timeRange.to) return;
    Database::Transaction transaction(context.data);
    auto bots = FindMembers(context, "p.country = 'BOT'");
    PostGreetings(context, bots, timeRange);
    PostAchievements(context, bots, timeRange);
    context.data.Run("UPDATE setting SET value = ? WHERE name = 'last talk in teams'", std::to_string(now));
    transaction.Commit();
}

} // namespace backend
