// Players in matches: ratings, block lists and invitations.
#include "backend/Participants.h"

#include "backend/Bots.h"
#include "backend/Matches.h"
#include "backend/MatchSteps.h"
#include "backend/Standings.h"

namespace backend {

namespace {

constexpr Int maxInvitationsPerRequest = 25,
              maxInvitationsPerDay = 100; // for each sender
constexpr Int invitationLifetime = threeDays;
constexpr Int maxRecentPlayers = 20;
constexpr Int defaultMatchLimit = 50;

void ConcedeMatches(const Call& call, const std::vector<Id>& matches) {
    for (const Id id : matches) {
        MatchRecord match = LoadMatch(call.Data(), id).value();
        Concede(call, match, call.caller.player, false);
        SaveMatch(call.Data(), match);
        NotifyOpponent(call, match);
    }
}

void DeclineChallenges(const Call& call, Id challenger) {
    ConcedeMatches(call, call.Data().All<Id>("SELECT m.id FROM match m JOIN seat s ON s.match = m.id AND s.player = ? "
                                             "WHERE m.creator = ? AND m.turns < 2 AND m.status = 'InProgress' "
                                             "AND NOT json_extract(m.more, '$.IsActiveMatch')",
                                             call.caller.player, challenger));
}

ChangeResult UpdateBlockList(const Call& call) {
    const Id other = call.Number("TargetPlayer"), player = call.caller.player;
    constexpr Int maxBlocked = 1000; // limited, because each response with matches contains the whole list
    if (call.Flag("IsAdd")) {
        if (call.Data().Find<Int>("SELECT COUNT(*) FROM block WHERE player = ?", player) >= maxBlocked)
            return Refuse(Refusal::Unknown);
        call.Data().Run("INSERT OR IGNORE INTO block (player, blocked) VALUES (?, ?)", player, other);
        DeclineChallenges(call, other);
    } else {
        call.Data().Run("DELETE FROM block WHERE player = ? AND blocked = ?", player, other);
    }
    return 0;
}

ChangeResult SetMatchLimit(const Call& call) {
    if (!call.context.settings.isTrial) return Refuse(Refusal::Unknown);
    call.Data().Run("UPDATE player SET match_limit = ? WHERE id = ?",
                    std::clamp(call.Number("NewMatchLimit"), Int(0), Int(1000)), call.caller.player);
    return 0;
}

ChangeResult ClearRecentMatches(const Call& call) {
    const json::object& keptMatches = call.Object("Keep");
    for (const auto& [id, key] : call.Data().All<Id, std::string>(
             "SELECT m.id, m.key FROM seat s JOIN match m ON m.id = s.match WHERE s.player = ? AND s.hidden = 0 "
             "AND m.status = 'Complete'",
             call.caller.player))
        if (!keptMatches.contains(key)) HideMatch(call.Data(), id, call.caller.player);
    return 0;
}

/// Returns the bot that the player has last played against, for another match. Returns none after every third match
/// against this bot, so that another bot is chosen.
std::optional<Id> LastBotOpponent(const Call& call) {
    const auto lastOpponent = call.Data().Find<Id, Int>(
        "SELECT o.player, COUNT(*) FROM seat s JOIN match m ON m.id = s.match JOIN seat o ON o.match = m.id "
        "AND o.player <> s.player JOIN player p ON p.id = o.player WHERE s.player = ?1 AND p.country = 'BOT' "
        "AND o.player NOT IN (SELECT bot FROM bot_plan WHERE player = ?1) GROUP BY o.player "
        "HAVING SUM(m.status <> 'Complete') = 0 AND MAX(m.turns) > 1 ORDER BY MAX(m.last_move) DESC LIMIT 1",
        call.caller.player);
    const bool playsAgain = lastOpponent && std::get<1>(*lastOpponent) % 3 != 0;
    return playsAgain && !AreBlocked(call.Data(), call.caller.player, std::get<0>(*lastOpponent))
               ? std::optional(std::get<0>(*lastOpponent))
               : std::nullopt;
}

ChangeResult ScheduleBotMatch(const Call& call) {
    const Id requestedBot = call.Number("RequiredBotPlayerId");
    const Id bot = requestedBot > 0 ? requestedBot : LastBotOpponent(call).value_or(NextBot(call));
    const auto planned = call.Data().Find<Int>("SELECT COUNT(*) FROM bot_plan WHERE player = ?", call.caller.player);
    if (!IsBot(bot) || planned >= defaultMatchLimit) return Refuse(Refusal::Unknown);
    call.Data().Run("INSERT INTO bot_plan (id, player, bot, fires) VALUES (?, ?, ?, ?)", NewKey(), call.caller.player,
                    bot, call.Now() + DelayOf(call.body, "SecondDelay"));
    return 0;
}

ChangeResult RegisterForInvitations(const Call& call) {
    call.Data().Run("UPDATE player SET invited_from = ? WHERE id = ?", call.Now() + DelayOf(call.body, "DelaySeconds"),
                    call.caller.player);
    return 0;
}

/// Sends invitations to the players who have waited longest for one. These players get no further invitation until they
/// register again.
ChangeResult SendInvitations(const Call& call) {
    const Id sender = call.caller.player;
    const Int now = call.Now();
    const Int today = call.Data()
                          .Find<Int>("SELECT COUNT(*) FROM invitation WHERE sender = ? AND sent > ?", sender, now - day)
                          .value();
    const Int count =
        std::clamp(std::min(call.Number("BatchSize"), maxInvitationsPerDay - today), Int(0), maxInvitationsPerRequest);
    const auto receivers = call.Data().All<Id>(
        "SELECT p.id FROM player p JOIN account a ON a.id = p.account WHERE p.invited_from BETWEEN 1 AND ?1 "
        "AND a.deleted = 0 AND p.id <> ?2 AND NOT EXISTS (SELECT 1 FROM block WHERE (player = p.id AND blocked = ?2) "
        "OR (player = ?2 AND blocked = p.id)) ORDER BY p.invited_from LIMIT ?3",
        now, sender, count);
    call.Data().Run("DELETE FROM invitation WHERE sender = ? AND sent < ?", sender, now - settledKeepTime);
    for (const Id receiver : receivers) {
        call.Data().Run("INSERT INTO invitation (id, sender, receiver, sent) VALUES (?, ?, ?, ?)", NewKey(), sender,
                        receiver, now);
        call.Data().Run("UPDATE player SET invited_from = 0 WHERE id = ?", receiver);
        call.context.AddToOutbox({{"Kind", "Push"},
                                  {"To", receiver},
                                  {"Title", call.Text("PushNotifTitle", maxPushText)},
                                  {"Text", call.Text("PushNotifText", maxPushText)}});
    }
    return now;
}

Answer AnswerInvitations(const Call& call, Int sentOn) {
    json::array invitations;
    for (const auto& [id, receiver] : call.Data().All<std::string, Id>(
             "SELECT id, receiver FROM invitation WHERE sender = ? AND sent = ?", call.caller.player, sentOn))
        invitations.push_back({{"UniqueId", id}, {"ToPlayer", receiver}});
    return json::object{{"MyState", DescribeParticipant(call, call.caller.player)},
                        {"SentInvitations", std::move(invitations)}};
}

ChangeResult SetRating(const Call& call) {
    if (!call.context.settings.isTrial) return Refuse(Refusal::Unknown);
    call.Data().Run("UPDATE player SET rating = ? WHERE id = ?", call.Number("NewELOAmount"), call.caller.player);
    return 0;
}

ChangeResult SimulateInvitation(const Call& call) {
    if (!call.context.settings.isTrial) return Refuse(Refusal::Unknown);
    call.Data().Run("INSERT INTO invitation (id, sender, receiver, sent) VALUES (?, ?, ?, ?)", NewKey(), NextBot(call),
                    call.caller.player, call.Now());
    return 0;
}

/// Adds two members to `described`: the time of the player's last invitation, and the number of expired invitations
/// that were sent after the last accepted one. Invitations that were sent at the same time count as one.
void DescribeInvitations(const Call& call, std::string_view playerColumn, const char* lastSentMember,
                         const char* strikesMember, json::object& described) {
    const Id player = call.caller.player;
    const std::string lastSentQuery =
        fmt::format("SELECT COALESCE(MAX(sent), 0) FROM invitation WHERE {} = ?1", playerColumn);
    const std::string strikesQuery =
        fmt::format("SELECT COUNT(DISTINCT sent) FROM invitation WHERE {} = ?1 AND sent <= ?2 "
                    "AND sent > ({} AND accepted = 1)",
                    playerColumn, lastSentQuery);
    described[lastSentMember] = call.Data().Find<Int>(lastSentQuery, player).value_or(0);
    described[strikesMember] = call.Data().Find<Int>(strikesQuery, player, call.Now() - invitationLifetime).value_or(0);
}

} // namespace

Int MatchLimit(Database& data, Id player) {
    const Int customLimit = data.Find<Int>("SELECT match_limit FROM player WHERE id = ?", player).value_or(0);
    return customLimit > 0 ? customLimit : defaultMatchLimit;
}

json::object DescribeParticipant(const Call& call, Id player) {
    Database& data = call.Data();
    const auto [rating, levels, invitedFrom] =
        data.Find<Int, std::string, Int>("SELECT rating, recent_levels, invited_from FROM player WHERE id = ?", player)
            .value();
    json::object described{{"PlayerId", player},
                           {"RecentLevels", ParseStoredJson(data, levels)},
                           {"Scores", {{"DefaultMatchmaking", rating}}},
                           {"MatchLimit", MatchLimit(data, player)},
                           {"LastQueuedForInvites", invitedFrom}};
    json::array active, plans, invitations;
    json::object blocked;
    // The following lists are filled only for the player's own client.
    if (player == call.caller.player) {
        for (const std::string& key : data.All<std::string>(
                 "SELECT m.key FROM seat s JOIN match m ON m.id = s.match WHERE s.player = ? AND s.hidden = 0 "
                 "AND m.status <> 'Complete'",
                 player))
            active.push_back(json::value(key));
        for (const Id other : data.All<Id>("SELECT blocked FROM block WHERE player = ?", player))
            blocked[std::to_string(other)] = true;
        for (const auto& [id, bot, fires] :
             data.All<std::string, Id, Int>("SELECT id, bot, fires FROM bot_plan WHERE player = ?", player))
            plans.push_back({{"UniqueId", id}, {"FiresOn", fires}, {"Opponent", bot}});
        for (const auto& [id, sender, sent] :
             data.All<std::string, Id, Int>("SELECT id, sender, sent FROM invitation WHERE receiver = ? "
                                            "AND accepted = 0 AND sent > ?",
                                            player, call.Now() - invitationLifetime))
            invitations.push_back({{"UniqueId", id}, {"SentOn", sent}, {"FromPlayer", sender}});
        DescribeInvitations(call, "sender", "LastInviteSent", "InviteAcceptStrikes", described);
        DescribeInvitations(call, "receiver", "LastInviteReceived", "InviteStrikes", described);
        const auto met = data.All<Id>(
            "SELECT other FROM (SELECT other, at FROM met WHERE player = ?1 UNION ALL SELECT o.player, m.last_move "
            "FROM seat s JOIN match m ON m.id = s.match JOIN seat o ON o.match = m.id AND o.player <> s.player "
            "JOIN player p ON p.id = o.player WHERE s.player = ?1 AND s.hidden = 0 AND m.turns > 0 "
            "AND p.country <> 'BOT') GROUP BY other ORDER BY MAX(at) DESC LIMIT ?2",
            player, maxRecentPlayers);
        described["RecentPlayerActivity"] = json::array(met.begin(), met.end());
    }
    described["ActiveMatches"] = std::move(active);
    described["BlockList"] = std::move(blocked);
    described["ScheduledBotMatches"] = std::move(plans);
    described["PendingInvitations"] = std::move(invitations);
    return described;
}

Answer OwnParticipant(const Call& call, Id) {
    return json::object{{"MyState", DescribeParticipant(call, call.caller.player)}};
}

void DeclineOldChallenges(const Call& call) {
    ConcedeMatches(call, call.Data().All<Id>("SELECT m.id FROM match m JOIN seat s ON s.match = m.id AND s.player = ?1 "
                                             "AND s.hidden = 0 WHERE m.creator <> ?1 AND m.turns < 2 "
                                             "AND m.status <> 'Complete' AND MAX(m.last_move + ?2, m.expires) < ?3 "
                                             "LIMIT 300", // the next start handles the rest
                                             call.caller.player, Limits::AbandonAfterSeconds, call.Now()));
}

void ConcedeAllMatches(const Call& call) {
    ConcedeMatches(call, call.Data().All<Id>("SELECT m.id FROM match m JOIN seat s ON s.match = m.id "
                                             "WHERE s.player = ? AND m.status <> 'Complete'",
                                             call.caller.player));
}

bool HasBlocked(Database& data, Id player, Id other) {
    return data.Find<Int>("SELECT 1 FROM block WHERE player = ? AND blocked = ?", player, other).has_value();
}

bool AreBlocked(Database& data, Id one, Id other) {
    return HasBlocked(data, one, other) || HasBlocked(data, other, one);
}

/// Whether both players have the same picture. New players could confuse such an opponent with themselves.
static bool HaveSamePicture(Database& data, Id one, Id other) {
    return data
        .Find<Int>("SELECT 1 FROM player a JOIN player b ON b.avatar = a.avatar WHERE a.id = ? AND b.id = ?", one,
                   other)
        .has_value();
}

Id NextBot(const Call& call) {
    const auto bots = CompetingBots();
    // For each bot: whether it has an open match with the player, and the id of their latest match.
    std::map<Id, std::pair<bool, Id>> lastMatches;
    for (const auto& [bot, isOpen, match] : call.Data().All<Id, Int, Id>(
             "SELECT o.player, MAX(m.status <> 'Complete'), MAX(m.id) FROM seat s JOIN match m ON m.id = s.match "
             "JOIN seat o ON o.match = m.id AND o.player <> s.player WHERE s.player = ? GROUP BY o.player",
             call.caller.player))
        lastMatches[bot] = {isOpen != 0, match};
    for (const Id bot : call.Data().All<Id>("SELECT bot FROM bot_plan WHERE player = ?", call.caller.player))
        lastMatches[bot] = {true, std::numeric_limits<Id>::max()};
    // Examines the bots in steps of `stride`. Otherwise new players would meet opponents with consecutive ids, and
    // could tell that they are bots.
    constexpr Int stride = 17; // has no common divisor with the number of bots, so that all are examined
    Id chosenBot = 0;
    for (std::size_t i = 0; i < bots.size(); ++i) {
        const Id bot = bots[std::size_t(stride * (call.caller.player + Int(i))) % bots.size()];
        const bool isLongerAgo = !chosenBot || lastMatches[bot] < lastMatches[chosenBot];
        if (isLongerAgo && !AreBlocked(call.Data(), call.caller.player, bot) &&
            !HaveSamePicture(call.Data(), call.caller.player, bot))
            chosenBot = bot;
    }
    return chosenBot ? chosenBot : bots.front();
}

static Int RatingOf(Database& data, Id player) {
    return data.Find<Int>("SELECT rating FROM player WHERE id = ?", player).value_or(1200);
}

json::object DescribeRatingStakes(Database& data, const MatchRecord& match) {
    constexpr double maxRatingChange = 32;
    json::object outcomes;
    if (match.seats.size() != 2) return outcomes;
    const Id players[] = {match.seats[0].player, match.seats[1].player};
    const Int ratings[] = {RatingOf(data, players[0]), RatingOf(data, players[1])};
    const double expected = 1 / (1 + std::pow(10, double(ratings[1] - ratings[0]) / 400));
    for (const auto& [winner, score] :
         {std::pair(players[0], 1.0), std::pair(players[1], 0.0), std::pair(Id(0), 0.5)}) {
        const Int delta = std::lround(maxRatingChange * (score - expected));
        const json::object other{{"BaseScore", ratings[1]}, {"Delta", -delta}};
        json::object results{{std::to_string(players[0]), {{"BaseScore", ratings[0]}, {"Delta", delta}}},
                             {std::to_string(players[1]), other}};
        if (match.isBotMatch) results["-1"] = other; // clients write -1 for a bot
        outcomes[std::to_string(winner)] = {{"Results", std::move(results)}};
    }
    return outcomes;
}

void SettleRatings(Database& data, MatchRecord& match, Id winner) {
    json::value* outcomes = match.clientMembers.if_contains("MatchStakes");
    json::value* outcome = outcomes ? outcomes->as_object().if_contains(std::to_string(winner)) : nullptr;
    if (!outcome) return;
    for (const MatchRecord::Seat& seat : match.seats) {
        json::object& result = outcome->at("Results").at(std::to_string(seat.player)).as_object();
        // Clients show `BaseScore` plus `Delta` as the new rating.
        result["BaseScore"] = RatingOf(data, seat.player);
        data.Run("UPDATE player SET rating = MAX(0, rating + ?) WHERE id = ? AND country <> 'BOT'",
                 result.at("Delta").to_number<Int>(), seat.player);
    }
}

void AddParticipantActions(Actions& actions) {
    actions["Social/Match/UpdateBlockList"] = {Needs::Player, UpdateBlockList, OwnParticipant};
    actions["Social/Match/SetMatchLimit"] = {Needs::Player, SetMatchLimit, OwnParticipant};
    actions["Social/Match/ClearRecentMatches"] = {Needs::Player, ClearRecentMatches, OwnParticipant};
    actions["Social/Match/ScheduleBotMatch"] = {Needs::Player, ScheduleBotMatch, OwnParticipant};
    actions["Social/Match/RegisterForInvitations"] = {Needs::Player, RegisterForInvitations, OwnParticipant};
    actions["Social/Match/SendInvitations"] = {Needs::Player, SendInvitations, AnswerInvitations};
    actions["Social/Match/SimulateInvitation"] = {Needs::Player, SimulateInvitation, OwnParticipant};
    actions["Social/Match/AdminSetELO"] = {Needs::Player, SetRating, OwnParticipant};
}

} // namespace backend
