#include "backend/MatchSteps.h"

namespace backend {

namespace {

constexpr std::size_t maxLines = 200, maxBytes = 64 << 10; // for all chat lines of a match together

/// Whether the opponent has blocked the caller. The match goes on, but without push notifications.
bool IsBlockedByOpponent(const Call& call, const MatchRecord& match) {
    return HasBlocked(call.Data(), match.Opponent(call.caller.player), call.caller.player);
}

} // namespace

void CopyTexts(const Call& call, MatchRecord& match, TextNames names) {
    for (const auto& [sent, kept] : names) match.clientMembers[kept] = call.Text(sent, maxChatText);
}

void NotifyOpponent(const Call& call, const MatchRecord& match) {
    const Id opponent = match.Opponent(call.caller.player);
    if (!opponent || match.isBotMatch) return;
    call.context.notifications.push_back(
        {opponent, {{"Subject", "Match"}, {"GameMetaData", match.key}, {"SentBy", call.caller.player}}});
    if (const std::string text = call.Text("PushNotifText", maxPushText);
        !text.empty() && !IsBlockedByOpponent(call, match))
        call.context.AddToOutbox(
            {{"Kind", "Push"}, {"To", opponent}, {"Title", call.Text("PushNotifTitle", maxPushText)}, {"Text", text}});
}

bool AcceptChallenge(const Call& call, MatchRecord& match) {
    if (match.IsComplete() || FlagOf(match.clientMembers, "IsActiveMatch")) return false;
    match.clientMembers["IsActiveMatch"] = true;
    NotifyOpponent(call, match);
    return true;
}

void PlanReminders(const Call& call, MatchRecord& match) {
    const json::value* messages = call.body.if_contains("ExpiryMessages");
    match.remindAt = 0;
    if (match.isBotMatch || match.seats.size() < 2) return; // there is no deadline
    if (!messages || !messages->is_array() || messages->get_array().size() > 20) return;
    if (IsBlockedByOpponent(call, match)) return;
    json::array reminders; // contains only known members, as others may hold numbers too large to be parsed again
    Int first = 0;
    for (const json::value& message : messages->get_array()) {
        const Int delay = message.is_object() ? DelayOf(message.get_object(), "Delay") : 0;
        if (delay == 0) continue;
        if (!first || delay < first) first = delay;
        reminders.push_back({{"Delay", delay},
                             {"Title", TextOf(message.get_object(), "Title", maxPushText)},
                             {"Copy", TextOf(message.get_object(), "Copy", maxPushText)}});
    }
    std::string text = json::serialize(reminders);
    if (first == 0 || text.size() > maxText) return;
    match.reminders = std::move(text);
    match.remindAt = match.lastMove + first;
}

void SetExpiry(MatchRecord& match) {
    const Format* format = FindFormat(match.format);
    match.expires = format && format->expirySeconds > 0 ? match.lastMove + format->expirySeconds : 0;
}

bool IsExpired(const MatchRecord& match, Int now) {
    return match.expires > 0 && match.expires < now && !match.isBotMatch && match.seats.size() > 1 &&
           (match.turns > 0 || match.IsLive()) && !match.IsComplete();
}

/// Returns the time to store with a chat line. If the player has just sent the same line in the match's chat room,
/// returns that time, so that the line does not show up as unread again.
static Int TimeOfLine(const Call& call, const MatchRecord& match, Id sender) {
    const auto said =
        call.Data().Find<Int>("SELECT MAX(json_extract(message, '$.SentOn')) FROM room_message WHERE room = ? "
                              "AND json_extract(message, '$.SentBy') = ?",
                              "match-" + match.key, sender);
    return said && std::abs(call.Now() - *said) < minute ? *said : call.Now();
}

void AddChatLine(const Call& call, MatchRecord& match, Id sender, std::string text) {
    if (text.empty()) return;
    json::value& lines = match.clientMembers["ChatMessages"];
    if (!lines.is_array()) lines.emplace_array();
    json::array& all = lines.get_array();
    all.push_back({{"Body", std::move(text)}, {"SentOn", TimeOfLine(call, match, sender)}, {"SentBy", sender}});
    std::size_t kept = 0;
    for (std::size_t bytes = 0; kept < std::min(all.size(), maxLines); ++kept)
        if ((bytes += TextOf(all[all.size() - 1 - kept].as_object(), "Body").size()) > maxBytes) break;
    all.erase(all.begin(), all.end() - std::ptrdiff_t(kept));
    match.clientMembers["MessageCount"] = NumberOf(match.clientMembers, "MessageCount") + 1;
}

void ClearBotMove(MatchRecord& match) {
    for (const char* name : {"BotNextMoveRaw", "BotNewMoveDescription", "BotNextMovePNTitle", "BotNextMovePNBody",
                             "BotMatchCompletedText"})
        match.clientMembers[name] = "";
    match.clientMembers["BotNextMoveCompleted"] = false;
    match.clientMembers["BotActsOn"] = 0;
}

void Finish(const Call& call, MatchRecord& match, std::optional<Id> winner) {
    match.status = "Complete";
    match.finished = call.Now();
    match.remindAt = 0;
    match.reminders.clear();
    if (match.isBotMatch) ClearBotMove(match); // the planned move holds a whole board
    match.clientMembers["WinningPlayers"] = winner ? json::array{*winner} : json::array();
    if (winner) SettleRatings(call.Data(), match, *winner);
}

void CallOff(const Call& call, MatchRecord& match) {
    match.clientMembers["Conceded"] = match.clientMembers["CalledOff"] = true;
    match.clientMembers["ConcededBy"] = call.caller.player;
    match.Move(call.Now());
    Finish(call, match, std::nullopt);
}

void Concede(const Call& call, MatchRecord& match, Id loser, bool isTimedOut) {
    const bool isCancelled = match.turns < 2;
    match.clientMembers["Conceded"] = true;
    match.clientMembers["ConcededBy"] = loser;
    match.clientMembers["TimedOut"] = isTimedOut;
    match.Move(call.Now());
    const Id winner = match.Opponent(loser);
    Finish(call, match, winner && !isCancelled ? std::optional(winner) : std::nullopt);
}

Answer AnswerMatch(const Call& call, Id made) {
    const auto match = LoadMatch(call.Data(), made);
    if (!match) return Refuse(Refusal::UnknownMatch);
    return json::object{{"NewMatch", DescribeMatch(call.context, *match, call.caller.player)}};
}

Answer AnswerEnd(const Call& call, Id made) {
    Answer answer = AnswerMatch(call, made);
    if (answer) answer->emplace("MyState", DescribeParticipant(call, call.caller.player));
    return answer;
}

Answer AnswerNewMatch(const Call& call, Id made) {
    Answer answer = AnswerEnd(call, made);
    if (!answer) return answer; // the match was deleted meanwhile
    const Id opponent = LoadMatch(call.Data(), made)->Opponent(call.caller.player);
    if (opponent) answer->emplace("Opponent", DescribeParticipant(call, opponent));
    return answer;
}

} // namespace backend
