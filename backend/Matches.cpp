#include "backend/Matches.h"

namespace backend {

namespace {

struct Format {
    const char* name;
    bool areBotsEnabled, areBotsDefaulted;
    Id expirySeconds; ///< 0: its matches wait for ever
};

constexpr Id threeDays = 259'200;
constexpr Format formats[] = {{"Challenges", false, false, threeDays},
                              {"Default", true, false, threeDays},
                              {"Duel", true, true, 0},
                              {"Fast", true, false, 0},
                              {"FastBots", true, true, 0},
                              {"WackyBonus", true, false, 0},
                              {"WackyFast", true, false, 0},
                              {"WackyWords", true, false, 0}};
constexpr Id reminders[] = {43'200, 86'400, 172'800, 237'600};

json::object DescribeFormats() {
    json::object described;
    for (const Format& format : formats) {
        const bool expires = format.expirySeconds > 0;
        described[format.name] = {
            {"FormatName", format.name},
            {"BotsEnabled", format.areBotsEnabled},
            {"BotsDefaulted", format.areBotsDefaulted},
            {"EnableExpiry", expires},
            {"ExpirySeconds", expires ? format.expirySeconds : threeDays},
            {"ExpiryNotifications", expires ? json::array(std::begin(reminders), std::end(reminders)) : json::array()}};
    }
    return described;
}

json::object DescribeParticipant(const Call& call, Id player) {
    const auto [rating, limit] =
        call.Data().Find<Id, Id>("SELECT rating, match_limit FROM player WHERE id = ?", player).value();
    json::object blocked;
    for (const Id other : call.Data().All<Id>("SELECT blocked FROM block WHERE player = ?", player))
        blocked[std::to_string(other)] = true;
    return {{"PlayerId", player},
            {"ActiveMatches", json::array()},
            {"RecentLevels", json::array()},
            {"Scores", {{"DefaultMatchmaking", rating}}},
            {"BlockList", std::move(blocked)},
            {"ScheduledBotMatches", json::array()},
            {"PendingInvitations", json::array()},
            {"MatchLimit", limit}};
}

Answer RefreshMatches(const Call& call, Id) { return json::object{{"MatchState", DescribeMatches(call)}}; }

} // namespace

json::object DescribeMatches(const Call& call) {
    return {{"Formats", DescribeFormats()},
            {"MatchParticipant", DescribeParticipant(call, call.caller.player)},
            {"MatchData", json::object()},
            {"PlayerProfiles", json::object()},
            {"ExpiryEnabled", true},
            {"ExpirySeconds", threeDays},
            {"ExpiryReminders", json::array(std::begin(reminders), std::end(reminders))}};
}

void AddMatchActions(Actions& actions) {
    actions["Social/Match/RefreshMatches"] = {Needs::Player, {}, RefreshMatches};
    actions["Social/Match/Register"] = {Needs::Player, {}, Fine};
}

} // namespace backend
