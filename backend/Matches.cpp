// Lists a player's matches, ends expired ones, deletes old ones and sends reminders.
#include "backend/Matches.h"

#include "backend/MatchSteps.h"
#include "backend/Pairing.h"
#include "backend/Participants.h"
#include "backend/Profiles.h"

namespace backend {

namespace {

// The column `told` of a player's seat shows whether the player's client has counted the result of the match.
// `resultSeen` means that it has. All other values mean that it has not. `told` is 0 at first. Once the result is older
// than `firstSentDelay`, the client's next request stores its time in `told`. From then on, the result stays listed for
// `firstSentListTime`.

constexpr Int finishedListTime = 7 * 24 * 60 * 60;   // minimum time for which a finished match stays listed
constexpr Int firstSentDelay = 2 * 24 * 60 * 60;     // age of a result from which a request stores its time in `told`
constexpr Int firstSentListTime = 60 * 24 * 60 * 60; // how long a result stays listed after the time in `told`
constexpr Int finishedKeepTime = 60 * 24 * 60 * 60;  // minimum time for which a finished match stays stored
constexpr Int resultSeen = 1;                        // value of `told` once the client has counted the result
/// Maximum size in bytes of a challenge's board. Challenges with larger boards are not listed.
constexpr std::size_t maxChallengeBoard = 32 << 10;

/// Marks the results that the client has already counted.
ChangeResult MarkResultsSeen(const Call& call) {
    const json::value* seenMatches = call.body.if_contains("SeenEnds");
    if (!seenMatches || !seenMatches->is_array()) return 0;
    for (const json::value& match : seenMatches->get_array() | std::views::take(maxList))
        if (match.is_string())
            call.Data().Run("UPDATE seat SET told = ?1 WHERE player = ?2 AND told <> ?1 AND match = (SELECT id "
                            "FROM match WHERE key = ?3 AND status = 'Complete')",
                            resultSeen, call.caller.player, std::string_view(match.get_string()));
    return 0;
}

ChangeResult Refresh(const Call& call) {
    ExpireMatches(call);
    FillWaitingMatches(call);
    call.Data().Run("UPDATE player SET seen = ?1 WHERE id = ?2 AND seen < ?1 - 60", call.Now(), call.caller.player);
    return 0;
}

} // namespace

void ExpireMatches(const Call& call) {
    // Ends at most 300 matches per request, because the requests of all other players wait meanwhile.
    for (const Id id : call.Data().All<Id>("SELECT m.id FROM seat s JOIN match m ON m.id = s.match WHERE s.player = ? "
                                           "AND s.hidden = 0 AND m.status <> 'Complete' AND m.expires BETWEEN 1 AND ? "
                                           "ORDER BY m.expires LIMIT 300",
                                           call.caller.player, call.Now())) {
        auto match = LoadMatch(call.Data(), id);
        if (!match || !IsExpired(*match, call.Now())) continue;
        Concede(call, *match, match->activePlayer, true);
        SaveMatch(call.Data(), *match);
        NotifyOpponent(call, *match);
    }
    // Stores in `told` when the client first requested a result that was at least `firstSentDelay` old. From then on,
    // the result stays listed for `firstSentListTime`.
    call.Data().Run("UPDATE seat SET told = ? WHERE player = ? AND hidden = 0 AND told = 0 AND EXISTS (SELECT 1 "
                    "FROM match m WHERE m.id = seat.match AND m.status = 'Complete' AND m.finished <= ?)",
                    call.Now(), call.caller.player, call.Now() - firstSentDelay);
}

json::object DescribeMatches(const Call& call) {
    json::object matches;
    std::set<Id> opponents;
    // Maximum size of the answer in bytes. Challenges have a lower limit, so that they cannot crowd out other matches.
    std::size_t remainingBytes = 8 << 20, remainingChallengeBytes = 2 << 20;
    for (const auto& [id, isChallenge] : call.Data().All<Id, bool>(
             "SELECT m.id, m.turns < 2 AND m.creator <> ?1 AND m.queue = '' AND m.creator NOT IN (SELECT followed "
             "FROM follow WHERE follower = ?1) AS is_challenge FROM seat s JOIN match m ON m.id = s.match "
             "WHERE s.player = ?1 AND s.hidden = 0 AND (m.status <> 'Complete' OR m.finished > ?2 OR s.told > ?3) "
             "ORDER BY is_challenge, m.status = 'Complete', m.last_move DESC LIMIT 1000",
             call.caller.player, call.Now() - finishedListTime, call.Now() - firstSentListTime)) {
        std::size_t& budget = isChallenge ? remainingChallengeBytes : remainingBytes;
        if (budget == 0) continue;
        const MatchRecord match = LoadMatch(call.Data(), id).value();
        if (isChallenge && match.board.size() > maxChallengeBoard) continue;
        budget -= std::min(match.size, budget);
        if (budget == 0) continue;
        matches[match.key] = DescribeMatch(call.context, match, call.caller.player);
        if (const Id opponent = match.Opponent(call.caller.player)) opponents.insert(opponent);
    }
    return {{"Formats", DescribeFormats()},
            {"MatchParticipant", DescribeParticipant(call, call.caller.player)},
            {"MatchData", std::move(matches)},
            {"PlayerProfiles", DescribePlayers(call.context, {opponents.begin(), opponents.end()}, call.caller.player)},
            {"ExpiryEnabled", true},
            {"ExpirySeconds", threeDays},
            {"ExpiryReminders", DescribeReminders()}};
}

void HideMatch(Database& data, Id match, Id player) {
    data.Run("INSERT INTO met (player, other, at) SELECT ?2, o.player, m.last_move FROM match m JOIN seat o "
             "ON o.match = m.id AND o.player <> ?2 JOIN player p ON p.id = o.player WHERE m.id = ?1 AND m.turns > 0 "
             "AND p.country <> 'BOT' ON CONFLICT DO UPDATE SET at = MAX(at, excluded.at)",
             match, player);
    data.Run("UPDATE seat SET hidden = 1 WHERE match = ? AND player = ?", match, player);
}

Id ClearOldMatches(ServiceContext& context, Id afterId) {
    constexpr Int matchesPerCall = 10;
    Database& data = context.data;
    const Int now = context.Now();
    const auto lastId = data.Find<Id>("SELECT MAX(id) FROM (SELECT id FROM match WHERE id > ? ORDER BY id LIMIT ?)",
                                      afterId, matchesPerCall)
                            .value();
    Database::Transaction transaction(data);
    for (const auto& [match, player] : data.All<Id, Id>(
             "SELECT m.id, s.player FROM match m JOIN seat s ON s.match = m.id WHERE m.id > ? AND m.id <= ? "
             "AND m.status = 'Complete' AND m.finished <= ? AND s.hidden = 0 AND s.told BETWEEN 1 AND ?",
             afterId, lastId, now - finishedListTime, now - firstSentListTime))
        HideMatch(data, match, player);
    // Deletes finished matches that are in no player's list any more: first the board and the chat, and after
    // `finishedKeepTime` the rest. Waits at least a day, since clients may still repeat a request whose answer was
    // lost.
    for (const auto& [match, key, finished] : data.All<Id, std::string, Int>(
             "SELECT m.id, m.key, m.finished FROM match m WHERE m.id > ? AND m.id <= ? AND m.status = 'Complete' "
             "AND m.finished <= ? AND NOT EXISTS (SELECT 1 FROM seat s JOIN player p ON p.id = s.player "
             "JOIN account a ON a.id = p.account WHERE s.match = m.id AND s.hidden = 0 AND a.deleted = 0)",
             afterId, lastId, now - day)) {
        data.Run("DELETE FROM board WHERE match = ?", match);
        data.Run("DELETE FROM room_message WHERE room = ?", "match-" + key);
        data.Run("DELETE FROM blob WHERE owner = ? AND name = 'MatchState'", match);
        if (finished > now - finishedKeepTime) continue;
        data.Run("DELETE FROM seat WHERE match = ?", match);
        data.Run("DELETE FROM match WHERE id = ?", match);
    }
    transaction.Commit();
    return lastId;
}

std::optional<Blob> FindBoardBlob(ServiceContext& context, const Blob& signedBlob, bool isWriting) {
    if (isWriting) {
        const auto match = LoadMatch(context.data, signedBlob.owner);
        const Id writer = std::atoll(signedBlob.id.c_str());
        const bool isTheirTurn = match && (match->activePlayer == writer || match->isBotMatch);
        if (!isTheirTurn || match->IsComplete()) return {};
    }
    return Blob{signedBlob.owner, signedBlob.name, "board"};
}

/// Whether the player has blocked the opponent. Such a player gets no reminders of the match.
static bool HasBlockedOpponent(ServiceContext& context, Id match, Id player) {
    const auto opponent =
        context.data.Find<Id>("SELECT player FROM seat WHERE match = ? AND player <> ? LIMIT 1", match, player);
    return opponent && HasBlocked(context.data, player, *opponent);
}

bool SendReminders(ServiceContext& context) {
    const Int now = context.Now();
    const auto dueMatches = context.data.All<Id, Id, Int, Int, std::string, Int, std::string>(
        "SELECT id, active, last_move, expires, format, remind_at, reminders FROM match "
        "WHERE remind_at > 0 AND remind_at <= ? LIMIT 10",
        now);
    for (const auto& [id, active, lastMove, expires, formatName, remindAt, reminders] : dueMatches) {
        const Format* format = FindFormat(formatName);
        // Each reminder has a delay, counted from the start of the turn. The start is calculated from the deadline,
        // because the service extends deadlines after down time. So the reminders are postponed as well.
        const Int delaysStart = expires > 0 && format ? expires - format->expirySeconds : lastMove;
        Int nextReminder = 0;
        for (const json::value& entry : ParseStoredJson(context.data, reminders).as_array()) {
            const Int reminderTime = entry.is_object() ? delaysStart + DelayOf(entry.get_object(), "Delay") : 0;
            if (reminderTime >= remindAt && reminderTime <= now && !HasBlockedOpponent(context, id, active))
                context.AddToOutbox({{"Kind", "Push"},
                                     {"To", active},
                                     {"Title", TextOf(entry.get_object(), "Title", maxPushText)},
                                     {"Text", TextOf(entry.get_object(), "Copy", maxPushText)}});
            if (reminderTime > now && (!nextReminder || reminderTime < nextReminder)) nextReminder = reminderTime;
        }
        context.data.Run("UPDATE match SET remind_at = ? WHERE id = ?", nextReminder, id);
    }
    return !dueMatches.empty();
}

void AddMatchActions(Actions& actions) {
    actions["Social/Match/NoteSeenEnds"] = {Needs::Player, MarkResultsSeen, EmptyAnswer};
    actions["Social/Match/RefreshMatches"] = {
        Needs::Player, Refresh,
        [](const Call& call, Id) -> Answer { return json::object{{"MatchState", DescribeMatches(call)}}; }, true};
}

} // namespace backend
