#include "backend/ChatHub.h"

#include "backend/Names.h"
#include "backend/Teams.h"

namespace backend {

namespace {

constexpr Id historyLimit = 200;
constexpr std::size_t roomsLimit = 300, watchedLimit = 1000;
/// Maximum bytes of one message, and of the history that a joining client gets. Clients reject frames above a megabyte,
/// and escaping makes them longer.
constexpr std::size_t messageLimit = 12 << 10, historyBytes = 200 << 10;
constexpr std::pair<const char*, std::size_t> partsOfMessage[] = {
    {"UniqueId", 100},      {"Text", Limits::LongestChatText},
    {"Language", 16},       {"Subject", 100},
    {"Format", 100},        {"LocBlob", 4 << 10},
    {"MessageSubType", 100}};
constexpr Id justNow = Limits::ChatPeriod; ///< seconds, for all rate limits
constexpr std::size_t framesAtOnce = 100;  ///< maximum frames of any kind from one player
/// Maximum presence updates to one player. After a restart of the service, all friends reconnect at once.
constexpr std::size_t arrivalsAtOnce = 300;

std::size_t CountLately(std::deque<Id>& moments) {
    while (!moments.empty() && moments.front() + justNow <= World::DeviceNow()) moments.pop_front();
    return moments.size();
}

/// Counts one more. Returns false, and does not count it, if the rate limit is reached.
bool CountWithinLimit(std::deque<Id>& moments, std::size_t atOnce) {
    if (CountLately(moments) >= atOnce) return false;
    moments.push_back(World::DeviceNow());
    return true;
}

/// Whether the player belongs to the room's team or match. The room's signature is not enough, as it stays valid after
/// the player has left the team.
bool Belongs(Database& data, const std::string& room, Id player) {
    constexpr std::string_view match = "match-";
    if (!room.starts_with(match)) return room == TeamRoom(TeamOf(data, player));
    return data
        .Find<Id>("SELECT 1 FROM match m JOIN seat s ON s.match = m.id WHERE m.key = ? AND s.player = ?",
                  std::string_view(room).substr(match.size()), player)
        .has_value();
}

std::string RoomText(std::string_view room, Id player) { return fmt::format("room {} {}", player, room); }

std::shared_ptr<const std::string> Pack(std::string_view request, std::string_view type, const json::object& payload) {
    return std::make_shared<const std::string>(json::serialize(json::object{
        {"RequestId", request}, {"MessageType", type}, {"SentOn", World::DeviceNow()}, {"Payload", ToJson(payload)}}));
}

} // namespace

struct ChatHub::Frame {
    std::string request, command;
    json::object payload;
};

json::object DescribeRoom(const World& world, const Room& room, Id reader) {
    return {{"RoomId", room.id},         {"MaxHistory", 50},
            {"RoomType", room.type},     {"Signature", world.signer.Sign(RoomText(room.id, reader))},
            {"Language", room.language}, {"CreatedOn", room.created},
            {"RoomName", room.name}};
}

void KeepMessage(Database& data, const json::object& message) {
    const std::string room = TextOf(message, "RoomId");
    data.Run("INSERT INTO room_message (room, message) VALUES (?, ?)", room, json::serialize(message));
    data.Run("DELETE FROM room_message WHERE room = ?1 AND id <= (SELECT id FROM room_message WHERE room = ?1 "
             "ORDER BY id DESC LIMIT 1 OFFSET ?2)",
             room, historyLimit);
}

static bool IsKept(Database& data, const json::object& message) {
    return data
        .Find<Id>("SELECT id FROM room_message WHERE room = ? AND json_extract(message, '$.UniqueId') = ?",
                  TextOf(message, "RoomId"), TextOf(message, "UniqueId"))
        .has_value();
}

void ChatHub::Connect(ChatConnection& line) {
    constexpr std::size_t most = 30; // maximum connections per player; a bad network leaves many dead ones
    auto& own = lines[line.player];
    if (own.size() >= most)
        for (ChatConnection* former : own) former->Drop();
    own.insert(&line);
    if (own.size() == 1) TellPresence(line.player, true);
}

void ChatHub::Disconnect(ChatConnection& line) {
    while (!line.rooms.empty()) LeaveRoom(line, std::string(*line.rooms.begin()));
    for (const Id player : line.watched)
        if (const auto found = watchers.find(player); found != watchers.end()) {
            found->second.erase(&line);
            if (found->second.empty()) watchers.erase(found);
        }
    auto& own = lines[line.player];
    own.erase(&line);
    if (!own.empty()) return;
    lines.erase(line.player);
    const auto isOver = [](const std::deque<Id>& moments) {
        return moments.empty() || moments.back() + justNow < World::DeviceNow();
    };
    std::erase_if(recent, [&](const auto& entry) {
        return isOver(entry.second.frames) && isOver(entry.second.news) && isOver(entry.second.arrivals);
    });
    TellPresence(line.player, false);
}

bool ChatHub::CountFrame(ChatConnection& line) {
    if (CountWithinLimit(recent[line.player].frames, framesAtOnce)) return true;
    line.Drop();
    return false;
}

void ChatHub::Receive(ChatConnection& line, std::string_view text) {
    if (!CountFrame(line)) return;
    try {
        Handle(line, text);
    } catch (const std::exception& error) {
        spdlog::error("chat failed: {}", error.what());
    }
}

void ChatHub::Handle(ChatConnection& line, std::string_view text) {
    const auto parse = [](std::string_view json) {
        const json::value value = ParseSent(json);
        return value.is_object() ? value.get_object() : json::object();
    };
    const json::object told = parse(text);
    const Frame frame{TextOf(told, "RequestId"), TextOf(told, "CommandType"), parse(TextOf(told, "Payload"))};
    if (frame.command == "JoinRoom")
        JoinRoom(line, frame);
    else if (frame.command == "LeaveRoom") {
        const std::string room = TextOf(frame.payload, "RoomId");
        LeaveRoom(line, room);
        Answer(line, frame, "LeaveRoomResult", {{"RoomId", room}});
    } else if (frame.command == "Ping")
        Answer(line, frame, "Pong", {{"Payload", ""}, {"CCU", lines.size()}});
    else if (frame.command == "RegisterForPresence")
        RegisterForPresence(line, frame);
    else if (frame.command == "PostUserMessage")
        Post(line, frame, "UserMessage");
    else if (frame.command == "PostUserLocalizedTypedMessage")
        Post(line, frame, "UserLocalizedTypedMessage");
}

void ChatHub::Answer(ChatConnection& line, const Frame& frame, std::string_view type, const json::object& payload) {
    line.Send(Pack(frame.request, type, payload));
}

void ChatHub::JoinRoom(ChatConnection& line, const Frame& frame) {
    const std::string room = TextOf(frame.payload, "RoomId"), type = TextOf(frame.payload, "RoomType");
    json::object result{
        {"Successful", false}, {"ErrorCode", int(Refusal::BadToken)}, {"RoomId", room}, {"RoomType", type}};
    const bool isInvited = world.signer.IsSigned(RoomText(room, line.player), TextOf(frame.payload, "Signature")) &&
                           Belongs(world.data, room, line.player);
    if (!isInvited || line.rooms.size() >= roomsLimit) return Answer(line, frame, "RoomJoinResult", result);

    json::array others, history;
    std::set<Id> known{line.player};
    for (const ChatConnection* other : rooms[room])
        if (known.insert(other->player).second) others.push_back({{"PlayerId", other->player}, {"GameMeta", ""}});
    const Id count = std::clamp(NumberOf(frame.payload, "MaxHistory"), Id(0), historyLimit);
    for (std::size_t bytes = 0;
         const std::string& message : world.data.All<std::string>(
             "SELECT message FROM room_message WHERE room = ? ORDER BY id DESC LIMIT ?", room, count)) {
        if ((bytes += message.size()) > historyBytes) break;
        history.push_back(ParseKept(world.data, message));
    }
    std::ranges::reverse(history);
    const bool isNew = rooms[room].insert(&line).second;
    line.rooms.insert(room);
    result["Successful"] = true;
    result["ErrorCode"] = 0;
    result["OtherPlayers"] = std::move(others);
    result["History"] = std::move(history);
    Answer(line, frame, "RoomJoinResult", result);
    if (isNew) TellRoom(room, "PresenceUpdate", {{"PlayerId", line.player}, {"Joined", true}, {"RoomId", room}}, &line);
}

void ChatHub::LeaveRoom(ChatConnection& line, const std::string& room) {
    if (!line.rooms.erase(room)) return;
    const auto found = rooms.find(room);
    found->second.erase(&line);
    if (found->second.empty())
        rooms.erase(found);
    else
        TellRoom(room, "PresenceUpdate", {{"PlayerId", line.player}, {"Joined", false}, {"RoomId", room}}, &line);
}

void ChatHub::RegisterForPresence(ChatConnection& line, const Frame& frame) {
    json::array online, offline;
    const json::value* wanted = frame.payload.if_contains("PersonsOfInterest");
    if (wanted && wanted->is_array())
        for (const json::value& entry : wanted->get_array()) {
            if (!entry.is_int64()) continue;
            const Id player = entry.get_int64();
            (lines.contains(player) ? online : offline).push_back(player);
            if (line.watched.size() < watchedLimit && line.watched.insert(player).second)
                watchers[player].insert(&line);
        }
    Answer(line, frame, "PresenceResponse", {{"OnlineUsers", std::move(online)}, {"OfflineUsers", std::move(offline)}});
}

void ChatHub::Post(ChatConnection& line, const Frame& frame, std::string_view type) {
    const std::string room = TextOf(frame.payload, "Room");
    if (!line.rooms.contains(room)) return;
    json::object message{{"MessageType", type}, {"SentBy", line.player}, {"SentOn", world.Now()}, {"RoomId", room}};
    for (const auto& [name, limit] : partsOfMessage) {
        std::string text = TextOf(frame.payload, name);
        if (text.size() > limit) return;
        if (name == std::string_view("Text") && FlagOf(frame.payload, "ShouldCensor"))
            text = Censor(std::move(text), world.settings.community);
        if (!text.empty()) message[name] = std::move(text);
    }
    const std::size_t size = json::serialize(message).size();
    if (!message.contains("UniqueId") || size > messageLimit) return;
    if (!CountWithinLimit(recent[line.player].posts, Limits::ChatMessagesAtOnce)) return;
    if (FlagOf(frame.payload, "Persist")) {
        // Clients that disconnect before the acknowledgement resend.
        if (IsKept(world.data, message)) return Answer(line, frame, "NewMessage", message);
        if (!world.TakeStorageQuota(line.home, Id(size))) return;
        KeepMessage(world.data, message);
    }
    TellRoom(room, "NewMessage", message, nullptr);
}

void ChatHub::TellRoom(const std::string& room, std::string_view type, const json::object& payload,
                       const ChatConnection* except) {
    const auto found = rooms.find(room);
    if (found == rooms.end()) return;
    const auto frame = Pack("", type, payload);
    const bool isOfPresence = except != nullptr; // limited, as a player may join and leave all the time
    for (ChatConnection* line : found->second)
        if (line != except && (!isOfPresence || CountWithinLimit(recent[line->player].news, usualNews)))
            line->Send(frame);
}

void ChatHub::TellPresence(Id player, bool isThere) {
    world.playersThere = lines.size();
    const auto found = watchers.find(player);
    if (found == watchers.end()) return;
    const auto frame = Pack("", "PresenceUpdate", {{"PlayerId", player}, {"Joined", isThere}, {"RoomId", ""}});
    for (ChatConnection* line : found->second)
        if (CountWithinLimit(recent[line->player].arrivals, arrivalsAtOnce)) line->Send(frame);
}

void ChatHub::DropAll() {
    for (const auto& [player, own] : lines)
        for (ChatConnection* line : own) line->Drop();
}

std::size_t ChatHub::Deliver(const Notice& notice) {
    if (!notice.to) {
        TellRoom(TextOf(notice.message, "RoomId"), "NewMessage", notice.message, nullptr);
        return 0; // clients send no request in return
    }
    const auto found = lines.find(notice.to);
    if (found == lines.end()) return 0;
    if (notice.ends) {
        for (ChatConnection* line : found->second) line->Drop();
        return 0;
    }
    json::object message = notice.message;
    message.insert({{"MessageType", "DataUpdate"}, {"UniqueId", NewKey()}, {"SentOn", world.Now()}});
    const auto frame = Pack("", "NewMessage", message);
    for (ChatConnection* line : found->second) {
        line->Send(frame);
        if (!line->rooms.contains(notice.leaves)) continue;
        LeaveRoom(*line, notice.leaves);
        line->Send(Pack("", "KickedFromRoom", {{"RoomId", notice.leaves}}));
    }
    auto& news = recent[notice.to].news;
    news.push_back(World::DeviceNow());
    return CountLately(news);
}

} // namespace backend
