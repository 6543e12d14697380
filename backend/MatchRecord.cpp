#include "backend/MatchRecord.h"

#include "backend/Blobs.h"
#include "backend/ChatHub.h"

namespace backend {

namespace {

constexpr Format formats[] = {{"Challenges", false, false, threeDays},
                              {"Default", true, false, threeDays},
                              {"Duel", false, false, 150, true}, // a computer player joins if no person does
                              {"Fast", true, false, 0},
                              {"FastBots", true, true, 0},
                              {"WackyBonus", true, false, 0, false, true},
                              {"WackyFast", true, false, 0, false, true},
                              {"WackyWords", true, false, 0, false, true}};
constexpr Int reminderDelays[] = {43'200, 86'400, 172'800, 237'600};

json::object DescribeBoardUrl(ServiceContext& context, std::string_view method, const MatchRecord& match, Id reader) {
    // A URL for writing contains the player's id, because the service checks the player's session.
    const std::string id = method == "PUT" ? std::to_string(reader) : "board";
    const auto signedUrl = SignBlobUrl(context, method, {match.id, "MatchState", id}).value();
    return {{"Action", method == "PUT" ? "Post" : "Get"},
            {"FullUrl", signedUrl.url},
            {"BlobName", "MatchState"},
            {"BlobId", match.key},
            {"ExpiresOn", signedUrl.expires}};
}

} // namespace

const Format* FindFormat(std::string_view name) {
    const auto found = std::ranges::find_if(formats, [&](const Format& format) { return name == format.name; });
    return found == std::end(formats) ? nullptr : found;
}

json::array DescribeReminders() { return json::array(std::begin(reminderDelays), std::end(reminderDelays)); }

json::object DescribeFormats() {
    json::object described;
    for (const Format& format : formats) {
        const bool expires = format.expirySeconds > 0;
        const bool reminds = expires && !format.isLive;
        described[format.name] = {{"FormatName", format.name},
                                  {"BotsEnabled", format.areBotsEnabled},
                                  {"BotsDefaulted", format.areBotsDefaulted},
                                  {"EnableExpiry", reminds},
                                  {"ExpirySeconds", expires ? format.expirySeconds : threeDays},
                                  {"ExpiryNotifications", reminds ? DescribeReminders() : json::array()}};
    }
    return described;
}

bool MatchRecord::IsLive() const {
    const Format* known = FindFormat(format);
    return known && known->isLive;
}

bool MatchRecord::CanExpire() const {
    return expires > 0 && !isBotMatch && seats.size() > 1 && (turnCount > 0 || IsLive());
}

bool MatchRecord::HasPlayer(Id player) const { return std::ranges::find(seats, player, &Seat::player) != seats.end(); }

Id MatchRecord::Opponent(Id player) const {
    const auto found = std::ranges::find_if(seats, [&](const Seat& seat) { return seat.player != player; });
    return found == seats.end() ? 0 : found->player;
}

std::optional<MatchRecord> LoadMatch(Database& data, Id id) {
    // Older matches have their board in the table `match` itself.
    auto found = data.Find<std::string, Id, std::string, Id, Int, Int, Int, Int, Int, std::string, std::string,
                           std::string, std::string, Int, bool, Int, Int, std::string, std::string, std::string>(
        "SELECT key, creator, status, active, turns, created, last_move, finished, expires, format, difficulty, "
        "locale, queue, stakes, is_bot, history, remind_at, reminders, "
        "ifnull((SELECT text FROM board WHERE match = id), board), more FROM match WHERE id = ?",
        id);
    if (!found) return {};
    MatchRecord match;
    std::string clientMembersText;
    match.id = id;
    std::tie(match.key, match.creator, match.status, match.activePlayer, match.turnCount, match.created, match.lastMove,
             match.finished, match.expires, match.format, match.difficulty, match.locale, match.queue, match.stakes,
             match.isBotMatch, match.boardTurns, match.remindAt, match.reminders, match.board, clientMembersText) =
        std::move(*found);
    match.size = match.board.size() + clientMembersText.size();
    match.clientMembers = ParseStoredJson(data, clientMembersText).as_object();
    for (const auto& [player, deposit, isHidden] :
         data.All<Id, Int, bool>("SELECT player, deposit, hidden FROM seat WHERE match = ? ORDER BY place", id))
        match.seats.push_back({player, deposit, isHidden});
    return match;
}

std::optional<MatchRecord> FindMatchOf(const Call& call, std::string_view key) {
    const auto id =
        call.Data().Find<Id>("SELECT m.id FROM match m JOIN seat s ON s.match = m.id WHERE m.key = ? AND s.player = ?",
                             key, call.caller.player);
    return id ? LoadMatch(call.Data(), *id) : std::nullopt;
}

void SaveMatch(Database& data, MatchRecord& match) {
    const bool isWaiting = match.seats.size() == 1 && !match.IsComplete() && (match.turnCount > 0 || match.IsLive());
    const std::string clientMembersText = json::serialize(match.clientMembers);
    if (match.key.empty()) match.key = NewKey();
    if (!match.id) {
        data.Run(
            "INSERT INTO match (key, creator, status, active, turns, created, last_move, finished, expires, format, "
            "difficulty, locale, queue, stakes, is_bot, is_waiting, history, remind_at, reminders, board, more) "
            "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, '', ?)",
            match.key, match.creator, match.status, match.activePlayer, match.turnCount, match.created, match.lastMove,
            match.finished, match.expires, match.format, match.difficulty, match.locale, match.queue, match.stakes,
            match.isBotMatch, isWaiting, match.boardTurns, match.remindAt, match.reminders, clientMembersText);
        match.id = data.LastId();
    } else {
        data.Run("UPDATE match SET status = ?, active = ?, turns = ?, last_move = ?, finished = ?, expires = ?, "
                 "difficulty = ?, locale = ?, is_bot = ?, is_waiting = ?, history = ?, remind_at = ?, reminders = ?, "
                 "board = '', more = ? WHERE id = ?",
                 match.status, match.activePlayer, match.turnCount, match.lastMove, match.finished, match.expires,
                 match.difficulty, match.locale, match.isBotMatch, isWaiting, match.boardTurns, match.remindAt,
                 match.reminders, clientMembersText, match.id);
    }
    if (!match.board.empty()) // boards have a table of their own, since most queries do not need them
        data.Run("INSERT INTO board (match, text) VALUES (?, ?) ON CONFLICT DO UPDATE SET text = excluded.text "
                 "WHERE text <> excluded.text",
                 match.id, match.board);
    for (Int place = 0; const MatchRecord::Seat& seat : match.seats)
        data.Run("INSERT INTO seat (match, player, place, deposit, hidden) VALUES (?, ?, ?, ?, ?) "
                 "ON CONFLICT DO UPDATE SET deposit = excluded.deposit, hidden = excluded.hidden "
                 "WHERE deposit <> excluded.deposit OR hidden <> excluded.hidden",
                 match.id, seat.player, place++, seat.deposit, seat.isHidden);
}

void ExtendDeadlines(Database& data, Int now, Int downTime) {
    // Deadlines before this time are not moved, since they had already passed when the service stopped. `downTime` is
    // negative if the clock was ahead.
    const Int downSince = std::max(Int(0), now - std::abs(downTime));
    if (std::abs(downTime) >= minute)
        data.Run("UPDATE match SET expires = MAX(1, expires + ?1), "
                 "remind_at = MAX(0, remind_at + ?1 * (remind_at > 0)) WHERE status <> 'Complete' AND expires > ?2",
                 downTime, downSince);
    for (const Format& format : formats)
        if (format.isLive)
            data.Run("UPDATE match SET expires = ?1 WHERE format = ?2 AND status <> 'Complete' "
                     "AND expires BETWEEN 1 AND ?1 - 1",
                     now + format.expirySeconds, format.name);
}

json::object DescribeMatch(ServiceContext& context, const MatchRecord& match, Id reader) {
    json::array players;
    json::object deposits;
    for (const MatchRecord::Seat& seat : match.seats) {
        players.push_back(seat.player);
        if (seat.deposit > 0) deposits[std::to_string(seat.player)] = seat.deposit;
    }
    json::object described{
        {"UniqueId", match.key},
        {"Players", std::move(players)},
        {"Status", match.status},
        {"ActivePlayer", match.activePlayer},
        {"CreatedBy", match.creator},
        {"CreatedOn", match.created},
        {"LastMoveOn", match.lastMove},
        {"ExpiresOn", match.expires},
        {"FinishedOn", match.finished},
        {"TurnCount", match.turnCount},
        {"FormatName", match.format},
        {"Difficulty", match.difficulty},
        {"Locale", match.locale},
        {"QueueName", match.queue},
        {"Stakes", match.stakes},
        {"IsBotMatch", match.isBotMatch},
        {"CanBeExpired", match.CanExpire()},
        {"DepositedStakes", std::move(deposits)},
        {"StoreGameStateOnMatch", match.boardTurns >= 0},
        {"SerializedGameState", match.board},
        {"ReadStorageURL", DescribeBoardUrl(context, "GET", match, reader)},
        {"WriteStorageURL", DescribeBoardUrl(context, "PUT", match, reader)},
        {"ChatRoomConfiguration", DescribeRoom(context,
                                               {.id = "match-" + match.key,
                                                .type = "GameRoom",
                                                .created = match.created,
                                                .language = match.locale.empty() ? "en-US" : match.locale},
                                               reader)}};
    described.insert(match.clientMembers.begin(), match.clientMembers.end());
    return described;
}

/// Counts the members of a JSON object, including those with a repeated name.
static std::size_t CountMembers(std::string_view object) {
    std::size_t members = 0;
    int depth = 0;
    for (std::size_t at = 0; at < object.size(); ++at) {
        const char c = object[at];
        if (c == '"')
            while (++at < object.size() && object[at] != '"') at += object[at] == '\\';
        depth += (c == '{' || c == '[') - (c == '}' || c == ']');
        members += c == ':' && depth == 1;
    }
    return members;
}

std::optional<Int> CountTurns(std::string_view board) {
    if (board.empty()) return -1;
    json::monotonic_resource memory;
    const json::value outer = ParseUntrustedJson(board, &memory);
    if (!outer.is_string()) return {};
    const json::value state = ParseUntrustedJson(outer.get_string(), &memory);
    if (!state.is_object() || CountMembers(outer.get_string()) != state.get_object().size()) return {};
    const json::value* history = state.get_object().if_contains("history");
    if (!history) return 0;
    // Accepts only objects as entries, since the service and the clients would count other entries differently.
    const bool isList = history->is_array() && std::ranges::all_of(history->get_array(), [](const json::value& turn) {
                            return turn.is_object();
                        });
    return isList ? std::optional(Int(history->get_array().size())) : std::nullopt;
}

} // namespace backend
