#include "backend/MatchSteps.h"

namespace backend {

namespace {

constexpr std::size_t maxChatLines = 200,
                      maxChatBytes = 64 << 10; // limits for the whole chat of one match; older lines are dropped

/// Whether the opponent has blocked the caller. The match goes on, but without push notifications.
bool IsBlockedByOpponent(const Call& call, const MatchRecord& match) {
    return HasBlocked(call.Data(), match.Opponent(call.caller.player), call.caller.player);
}

} // namespace

void CopyTexts(const Call& call, MatchRecord& match, TextNames names) {
    for (const auto& [nameInRequest, nameInMatch] : names)
        match.clientMembers[nameInMatch] = call.Text(nameInRequest, maxChatText);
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
    if (match.isBotMatch || match.seats.size() < 2) return; // these matches never expire, so they need no reminders
    if (!messages || !messages->is_array() || messages->get_array().size() > 20) return;
    if (IsBlockedByOpponent(call, match)) return;
    // Stores only the members that the service uses.
    json::array reminders;
    Int firstDelay = 0;
    for (const json::value& message : messages->get_array()) {
        const Int delay = message.is_object() ? DelayOf(message.get_object(), "Delay") : 0;
        if (delay == 0) continue;
        if (!match.CanExpire() && FlagOf(message.get_object(), "Final")) continue; // says that the match has expired
        if (!firstDelay || delay < firstDelay) firstDelay = delay;
        reminders.push_back({{"Delay", delay},
                             {"Title", TextOf(message.get_object(), "Title", maxPushText)},
                             {"Copy", TextOf(message.get_object(), "Copy", maxPushText)}});
    }
    std::string text = json::serialize(reminders);
    if (firstDelay == 0 || text.size() > maxText) return;
    match.reminders = std::move(text);
    match.remindAt = match.lastMove + firstDelay;
}

void SetExpiry(MatchRecord& match) {
    const Format* format = FindFormat(match.format);
    match.expires = format && format->expirySeconds > 0 ? match.lastMove + format->expirySeconds : 0;
}

bool IsExpired(const MatchRecord& match, Int now) {
    return match.CanExpire() && match.expires < now && !match.IsComplete();
}

/// Returns the time to store with a chat line. Uses the time of the same message in the chat room if possible, since
/// the line would otherwise show up as unread.
static Int TimeOfLine(const Call& call, const MatchRecord& match, Id sender) {
    const auto sentInRoom =
        call.Data().Find<Int>("SELECT MAX(json_extract(message, '$.SentOn')) FROM room_message WHERE room = ? "
                              "AND json_extract(message, '$.SentBy') = ?",
                              "match-" + match.key, sender);
    return sentInRoom && std::abs(call.Now() - *sentInRoom) < minute ? *sentInRoom : call.Now();
}

void AddChatLine(const Call& call, MatchRecord& match, Id sender, std::string text) {
    if (text.empty()) return;
    json::value& lines = match.clientMembers["ChatMessages"];
    if (!lines.is_array()) lines.emplace_array();
    json::array& messages = lines.get_array();
    messages.push_back({{"Body", std::move(text)}, {"SentOn", TimeOfLine(call, match, sender)}, {"SentBy", sender}});
    std::size_t kept = 0;
    for (std::size_t bytes = 0; kept < std::min(messages.size(), maxChatLines); ++kept)
        if ((bytes += TextOf(messages[messages.size() - 1 - kept].as_object(), "Body").size()) > maxChatBytes) break;
    messages.erase(messages.begin(), messages.end() - std::ptrdiff_t(kept));
    match.clientMembers["MessageCount"] = NumberOf(match.clientMembers, "MessageCount") + 1;
}

void ClearBotMove(MatchRecord& match) {
    for (const char* name : {"BotNextMoveRaw", "BotNewMoveDescription", "BotNextMovePNTitle", "BotNextMovePNBody",
                             "BotMatchCompletedText"})
        match.clientMembers[name] = "";
    match.clientMembers["BotNextMoveCompleted"] = false;
    match.clientMembers["BotActsOn"] = 0;
}

void FinishMatch(const Call& call, MatchRecord& match, std::optional<Id> winner) {
    match.status = "Complete";
    match.finished = call.Now();
    match.remindAt = 0;
    match.reminders.clear();
    // Saves space, since the planned move contains a whole board.
    if (match.isBotMatch) ClearBotMove(match);
    match.clientMembers["WinningPlayers"] = winner ? json::array{*winner} : json::array();
    if (winner) SettleRatings(call.Data(), match, *winner);
}

void CancelMatch(const Call& call, MatchRecord& match) {
    match.clientMembers["Conceded"] = match.clientMembers["CalledOff"] = true;
    match.clientMembers["ConcededBy"] = call.caller.player;
    match.UpdateLastMove(call.Now());
    FinishMatch(call, match, std::nullopt);
}

void Concede(const Call& call, MatchRecord& match, Id loser, bool isTimedOut) {
    const bool isCancelled = match.turnCount < 2;
    match.clientMembers["Conceded"] = true;
    match.clientMembers["ConcededBy"] = loser;
    match.clientMembers["TimedOut"] = isTimedOut;
    match.UpdateLastMove(call.Now());
    const Id winner = match.Opponent(loser);
    FinishMatch(call, match, winner && !isCancelled ? std::optional(winner) : std::nullopt);
}

Answer AnswerMatch(const Call& call, Id matchId) {
    const auto match = LoadMatch(call.Data(), matchId);
    if (!match) return Refuse(Refusal::UnknownMatch);
    return json::object{{"NewMatch", DescribeMatch(call.context, *match, call.caller.player)}};
}

Answer AnswerEnd(const Call& call, Id matchId) {
    Answer answer = AnswerMatch(call, matchId);
    if (answer) answer->emplace("MyState", DescribeParticipant(call, call.caller.player));
    return answer;
}

Answer AnswerNewMatch(const Call& call, Id matchId) {
    Answer answer = AnswerEnd(call, matchId);
    if (!answer) return answer; // the match was deleted meanwhile
    const Id opponent = LoadMatch(call.Data(), matchId)->Opponent(call.caller.player);
    if (opponent) answer->emplace("Opponent", DescribeParticipant(call, opponent));
    return answer;
}

} // namespace backend
