#include "backend/ChatHub.h"

#include "backend/Names.h"
#include "backend/Teams.h"

namespace backend {

namespace {

constexpr Int historyLimit = 200;
constexpr std::size_t roomsLimit = 300, watchedLimit = 1000;
/// Maximum sizes in bytes of a message, and of the history that a joining client receives. The limits are low, because
/// escaping makes a frame much larger than its content, and clients reject frames above a megabyte.
constexpr std::size_t messageLimit = 12 << 10, historyBytes = 200 << 10;
constexpr std::pair<const char*, std::size_t> messageFields[] = {
    {"UniqueId", 100},      {"Text", Limits::MaxChatTextBytes},
    {"Language", 16},       {"Subject", 100},
    {"Format", 100},        {"LocBlob", 4 << 10},
    {"MessageSubType", 100}};
constexpr Int rateWindow = Limits::ChatPeriodSeconds; ///< seconds, for all rate limits
constexpr std::size_t maxFrames = 100;                ///< maximum frames from one player within `rateWindow`
/// Maximum number of updates that one player receives within `rateWindow` when friends go online or offline. It is
/// high, because all friends reconnect at once after a restart of the service.
constexpr std::size_t maxPresenceUpdates = 300;

std::size_t CountRecent(std::deque<Int>& times) {
    while (!times.empty() && times.front() + rateWindow <= ServiceContext::DeviceNow()) times.pop_front();
    return times.size();
}

/// Counts another event. If the rate limit is reached, returns false and does not count it.
bool CountWithinLimit(std::deque<Int>& times, std::size_t limit) {
    if (CountRecent(times) >= limit) return false;
    times.push_back(ServiceContext::DeviceNow());
    return true;
}

/// Whether the player belongs to the room's team or match. The room's signature is not enough, as it stays valid after
/// the player has left the team.
bool IsMember(Database& data, const std::string& room, Id player) {
    constexpr std::string_view matchPrefix = "match-";
    if (!room.starts_with(matchPrefix)) return room == TeamRoom(TeamOf(data, player));
    return data
        .Find<Int>("SELECT 1 FROM match m JOIN seat s ON s.match = m.id WHERE m.key = ? AND s.player = ?",
                   std::string_view(room).substr(matchPrefix.size()), player)
        .has_value();
}

std::string RoomSignatureText(std::string_view room, Id player) { return fmt::format("room {} {}", player, room); }

std::shared_ptr<const std::string> BuildFrame(std::string_view request, std::string_view type,
                                              const json::object& payload) {
    return std::make_shared<const std::string>(json::serialize(json::object{{"RequestId", request},
                                                                            {"MessageType", type},
                                                                            {"SentOn", ServiceContext::DeviceNow()},
                                                                            {"Payload", ToJson(payload)}}));
}

} // namespace

struct ChatHub::Frame {
    std::string request, command;
    json::object payload;
};

json::object DescribeRoom(const ServiceContext& context, const Room& room, Id reader) {
    return {{"RoomId", room.id},         {"MaxHistory", 50},
            {"RoomType", room.type},     {"Signature", context.signer.Sign(RoomSignatureText(room.id, reader))},
            {"Language", room.language}, {"CreatedOn", room.created},
            {"RoomName", room.name}};
}

void StoreMessage(Database& data, const json::object& message) {
    const std::string room = TextOf(message, "RoomId");
    data.Run("INSERT INTO room_message (room, message) VALUES (?, ?)", room, json::serialize(message));
    data.Run("DELETE FROM room_message WHERE room = ?1 AND id <= (SELECT id FROM room_message WHERE room = ?1 "
             "ORDER BY id DESC LIMIT 1 OFFSET ?2)",
             room, historyLimit);
}

static bool IsStored(Database& data, const json::object& message) {
    return data
        .Find<Id>("SELECT id FROM room_message WHERE room = ? AND json_extract(message, '$.UniqueId') = ?",
                  TextOf(message, "RoomId"), TextOf(message, "UniqueId"))
        .has_value();
}

void ChatHub::Connect(ChatConnection& connection) {
    constexpr std::size_t maxConnections = 30; // per player; on a bad network, dead connections stay open for some time
    auto& playerConnections = connections[connection.player];
    if (playerConnections.size() >= maxConnections)
        for (ChatConnection* old : playerConnections) old->Drop();
    playerConnections.insert(&connection);
    if (playerConnections.size() == 1) SendPresence(connection.player, true);
}

void ChatHub::Disconnect(ChatConnection& connection) {
    while (!connection.rooms.empty()) LeaveRoom(connection, std::string(*connection.rooms.begin()));
    for (const Id player : connection.watchedPlayers)
        if (const auto found = watchers.find(player); found != watchers.end()) {
            found->second.erase(&connection);
            if (found->second.empty()) watchers.erase(found);
        }
    auto& playerConnections = connections[connection.player];
    playerConnections.erase(&connection);
    if (!playerConnections.empty()) return;
    connections.erase(connection.player);
    const auto isExpired = [](const std::deque<Int>& times) {
        return times.empty() || times.back() + rateWindow < ServiceContext::DeviceNow();
    };
    std::erase_if(recentTimes, [&](const auto& entry) {
        return isExpired(entry.second.frames) && isExpired(entry.second.notifications) &&
               isExpired(entry.second.presenceUpdates);
    });
    SendPresence(connection.player, false);
}

bool ChatHub::CountFrame(ChatConnection& connection) {
    if (CountWithinLimit(recentTimes[connection.player].frames, maxFrames)) return true;
    connection.Drop();
    return false;
}

void ChatHub::Receive(ChatConnection& connection, std::string_view text) {
    if (!CountFrame(connection)) return;
    try {
        Handle(connection, text);
    } catch (const std::exception& error) {
        spdlog::error("chat failed: {}", error.what());
    }
}

void ChatHub::Handle(ChatConnection& connection, std::string_view text) {
    const auto parse = [](std::string_view json) {
        const json::value value = ParseUntrustedJson(json);
        return value.is_object() ? value.get_object() : json::object();
    };
    const json::object envelope = parse(text);
    const Frame frame{TextOf(envelope, "RequestId"), TextOf(envelope, "CommandType"),
                      parse(TextOf(envelope, "Payload"))};
    if (frame.command == "JoinRoom")
        JoinRoom(connection, frame);
    else if (frame.command == "LeaveRoom") {
        const std::string room = TextOf(frame.payload, "RoomId");
        LeaveRoom(connection, room);
        Answer(connection, frame, "LeaveRoomResult", {{"RoomId", room}});
    } else if (frame.command == "Ping")
        Answer(connection, frame, "Pong", {{"Payload", ""}, {"CCU", connections.size()}});
    else if (frame.command == "RegisterForPresence")
        RegisterForPresence(connection, frame);
    else if (frame.command == "PostUserMessage")
        Post(connection, frame, "UserMessage");
    else if (frame.command == "PostUserLocalizedTypedMessage")
        Post(connection, frame, "UserLocalizedTypedMessage");
}

void ChatHub::Answer(ChatConnection& connection, const Frame& frame, std::string_view type,
                     const json::object& payload) {
    connection.Send(BuildFrame(frame.request, type, payload));
}

void ChatHub::JoinRoom(ChatConnection& connection, const Frame& frame) {
    const std::string room = TextOf(frame.payload, "RoomId"), type = TextOf(frame.payload, "RoomType");
    json::object result{
        {"Successful", false}, {"ErrorCode", int(Refusal::BadToken)}, {"RoomId", room}, {"RoomType", type}};
    const bool mayJoin =
        context.signer.IsSigned(RoomSignatureText(room, connection.player), TextOf(frame.payload, "Signature")) &&
        IsMember(context.data, room, connection.player);
    if (!mayJoin || connection.rooms.size() >= roomsLimit) return Answer(connection, frame, "RoomJoinResult", result);

    json::array otherPlayers, history;
    std::set<Id> listedPlayers{connection.player};
    for (const ChatConnection* other : rooms[room])
        if (listedPlayers.insert(other->player).second)
            otherPlayers.push_back({{"PlayerId", other->player}, {"GameMeta", ""}});
    const Int count = std::clamp(NumberOf(frame.payload, "MaxHistory"), Int(0), historyLimit);
    for (std::size_t bytes = 0;
         const std::string& message : context.data.All<std::string>(
             "SELECT message FROM room_message WHERE room = ? ORDER BY id DESC LIMIT ?", room, count)) {
        if ((bytes += message.size()) > historyBytes) break;
        history.push_back(ParseStoredJson(context.data, message));
    }
    std::ranges::reverse(history);
    const bool isNew = rooms[room].insert(&connection).second;
    connection.rooms.insert(room);
    result["Successful"] = true;
    result["ErrorCode"] = 0;
    result["OtherPlayers"] = std::move(otherPlayers);
    result["History"] = std::move(history);
    Answer(connection, frame, "RoomJoinResult", result);
    if (isNew)
        SendToRoom(room, "PresenceUpdate", {{"PlayerId", connection.player}, {"Joined", true}, {"RoomId", room}},
                   &connection);
}

void ChatHub::LeaveRoom(ChatConnection& connection, const std::string& room) {
    if (!connection.rooms.erase(room)) return;
    const auto found = rooms.find(room);
    found->second.erase(&connection);
    if (found->second.empty())
        rooms.erase(found);
    else
        SendToRoom(room, "PresenceUpdate", {{"PlayerId", connection.player}, {"Joined", false}, {"RoomId", room}},
                   &connection);
}

void ChatHub::RegisterForPresence(ChatConnection& connection, const Frame& frame) {
    json::array online, offline;
    const json::value* requestedPlayers = frame.payload.if_contains("PersonsOfInterest");
    if (requestedPlayers && requestedPlayers->is_array())
        for (const json::value& entry : requestedPlayers->get_array()) {
            if (!entry.is_int64()) continue;
            const Id player = entry.get_int64();
            (connections.contains(player) ? online : offline).push_back(player);
            if (connection.watchedPlayers.size() < watchedLimit && connection.watchedPlayers.insert(player).second)
                watchers[player].insert(&connection);
        }
    Answer(connection, frame, "PresenceResponse",
           {{"OnlineUsers", std::move(online)}, {"OfflineUsers", std::move(offline)}});
}

void ChatHub::Post(ChatConnection& connection, const Frame& frame, std::string_view type) {
    const std::string room = TextOf(frame.payload, "Room");
    if (!connection.rooms.contains(room)) return;
    json::object message{
        {"MessageType", type}, {"SentBy", connection.player}, {"SentOn", context.Now()}, {"RoomId", room}};
    for (const auto& [name, limit] : messageFields) {
        std::string text = TextOf(frame.payload, name);
        if (text.size() > limit) return;
        if (name == std::string_view("Text") && FlagOf(frame.payload, "ShouldCensor"))
            text = Censor(std::move(text), context.settings.community);
        if (!text.empty()) message[name] = std::move(text);
    }
    const std::size_t size = json::serialize(message).size();
    if (!message.contains("UniqueId") || size > messageLimit) return;
    if (!CountWithinLimit(recentTimes[connection.player].posts, Limits::MaxChatMessagesPerPeriod)) return;
    if (FlagOf(frame.payload, "Persist")) {
        // If the message is already stored, the client has resent it because it disconnected before the
        // acknowledgement.
        if (IsStored(context.data, message)) return Answer(connection, frame, "NewMessage", message);
        if (!context.TakeStorageQuota(connection.clientAddress, Int(size))) return;
        StoreMessage(context.data, message);
    }
    SendToRoom(room, "NewMessage", message, nullptr);
}

void ChatHub::SendToRoom(const std::string& room, std::string_view type, const json::object& payload,
                         const ChatConnection* except) {
    const auto found = rooms.find(room);
    if (found == rooms.end()) return;
    const auto frame = BuildFrame("", type, payload);
    // Only presence updates exclude a connection. Each recipient gets a limited number of them, since a player can join
    // and leave repeatedly.
    const bool isPresenceUpdate = except != nullptr;
    for (ChatConnection* connection : found->second)
        if (connection != except &&
            (!isPresenceUpdate ||
             CountWithinLimit(recentTimes[connection->player].notifications, maxNormalNotifications)))
            connection->Send(frame);
}

void ChatHub::SendPresence(Id player, bool isOnline) {
    context.connectedPlayers = connections.size();
    const auto found = watchers.find(player);
    if (found == watchers.end()) return;
    const auto frame = BuildFrame("", "PresenceUpdate", {{"PlayerId", player}, {"Joined", isOnline}, {"RoomId", ""}});
    for (ChatConnection* connection : found->second)
        if (CountWithinLimit(recentTimes[connection->player].presenceUpdates, maxPresenceUpdates))
            connection->Send(frame);
}

void ChatHub::DropAll() {
    for (const auto& [player, playerConnections] : connections)
        for (ChatConnection* connection : playerConnections) connection->Drop();
}

std::size_t ChatHub::Deliver(const Notification& notification) {
    if (!notification.to) {
        SendToRoom(TextOf(notification.message, "RoomId"), "NewMessage", notification.message, nullptr);
        // A chat message adds no cost for its sender, since it does not make other clients send requests.
        return 0;
    }
    const auto found = connections.find(notification.to);
    if (found == connections.end()) return 0;
    if (notification.endsSession) {
        for (ChatConnection* connection : found->second) connection->Drop();
        return 0;
    }
    json::object message = notification.message;
    message.insert({{"MessageType", "DataUpdate"}, {"UniqueId", NewKey()}, {"SentOn", context.Now()}});
    const auto frame = BuildFrame("", "NewMessage", message);
    for (ChatConnection* connection : found->second) {
        connection->Send(frame);
        if (!connection->rooms.contains(notification.roomToLeave)) continue;
        LeaveRoom(*connection, notification.roomToLeave);
        connection->Send(BuildFrame("", "KickedFromRoom", {{"RoomId", notification.roomToLeave}}));
    }
    auto& notifications = recentTimes[notification.to].notifications;
    notifications.push_back(ServiceContext::DeviceNow());
    return CountRecent(notifications);
}

} // namespace backend
