#include "services/social/chat/ChatRecords.h"

#include "app/net/ServiceClient.h"
#include "app/util/Guid.h"
#include "platform/core/Log.h"
#include "ui/Loc.h"

namespace client {

namespace {

const platform::Log chatLog("client.ChatClient");

constexpr std::string_view roomTypes[] = {"Public", "GameRoom", "Team", "Private"};
constexpr std::string_view messageTypes[] = {
    "UserMessage",   "DataUpdate",     "PresenceUpdate",           "TeamUpdate",
    "RequestUpdate", "GamePlayUpdate", "UserLocalizedTypedMessage"};
constexpr std::string_view subTypes[] = {"TeamsAchievementsLevelUp", "TeamsBeatDuelsJourneyBoss", "TeamsWinStreak",
                                         "Emoji"};

template <class Type, size_t Count>
std::optional<Type> FindName(const std::string_view (&names)[Count], std::string_view name) {
    const auto found = std::ranges::find(names, name);
    return found == std::end(names) ? std::nullopt : std::optional(Type(found - std::begin(names)));
}

std::nullopt_t FailParsing(const std::string& why) {
    chatLog.Error("{}", why);
    return std::nullopt;
}

template <class Read> void ForEachObject(const json::object& members, std::string_view key, Read read) {
    const json::array* list = SafeGetList(members, key);
    for (const json::value& entry : list ? *list : json::array())
        if (entry.is_object()) read(entry.get_object());
}

// Each of these functions reads the payload of one type of message.

std::optional<ChatRoomJoinResultMessage> ReadJoinResult(const json::object& payload) {
    const std::string type = SafeGetString(payload, "RoomType");
    const auto roomType = FindName<ChatRoomType>(roomTypes, type);
    if (!roomType) return FailParsing(type.empty() ? "Room type was not present" : "Unknown room message type " + type);
    ChatRoomJoinResultMessage result{.RoomId = SafeGetString(payload, "RoomId"),
                                     .Successful = SafeGetBool(payload, "Successful"),
                                     .ErrorCode = SafeGetInt(payload, "ErrorCode"),
                                     .RoomType = *roomType};
    ForEachObject(payload, "OtherPlayers", [&](const json::object& other) {
        OnlineUser user{SafeGetLong(other, "PlayerId"), SafeGetString(other, "GameMeta")};
        if (user.PlayerId < 0)
            chatLog.Error("Failed to parse online user - was missing player id");
        else
            result.OtherPlayers.push_back(std::move(user));
    });
    ForEachObject(payload, "History", [&](const json::object& message) {
        if (auto parsed = ChatMessage::Parse(message)) result.History.push_back(std::move(*parsed));
    });
    if (result.Successful) chatLog.Info("Room joined successfully {}", result.RoomId);
    return result;
}

template <class Message> std::optional<Message> ReadRoomLeft(const json::object& payload) {
    Message message{SafeGetString(payload, "RoomId")};
    constexpr bool wasKicked = std::is_same_v<Message, KickedFromRoomMessage>;
    if constexpr (wasKicked) chatLog.Error("GOT KICKED!");
    if (!message.RoomId.empty()) return message;
    return FailParsing(fmt::format("Failed to parse {} - no message id was present",
                                   wasKicked ? "kicked from room" : "leave room result"));
}

std::optional<PongChatMessage> ReadPong(const json::object& payload) {
    return PongChatMessage{SafeGetInt(payload, "CCU")};
}

std::optional<PresenceResponseChatMessage> ReadPresence(const json::object& payload) {
    PresenceResponseChatMessage response;
    for (const bool isOnline : {true, false}) {
        const char* key = isOnline ? "OnlineUsers" : "OfflineUsers";
        if (!SafeGetList(payload, key))
            return FailParsing(fmt::format("Failed to parse {} players", isOnline ? "online" : "offline"));
        for (const std::int64_t player : SafeGetPidList(payload, key)) response.PresenceMap[player] = isOnline;
    }
    return response;
}

std::optional<PresenceUpdateMessage> ReadPresenceUpdate(const json::object& payload) {
    PresenceUpdateMessage update{SafeGetString(payload, "RoomId"), SafeGetString(payload, "GameMeta"),
                                 SafeGetLong(payload, "PlayerId"), SafeGetBool(payload, "Joined")};
    if (update.PlayerId < 0) return FailParsing("Failed to parse presence update - no player id");
    return update;
}

template <auto read> ChatSocketMessage Read(const json::object& payload) {
    auto message = read(payload);
    return message ? ChatSocketMessage(std::move(*message)) : ChatSocketMessage();
}
constexpr std::pair<std::string_view, ChatSocketMessage (*)(const json::object&)> readers[] = {
    {"RoomJoinResult", &Read<&ReadJoinResult>},
    {"LeaveRoomResult", &Read<&ReadRoomLeft<LeaveRoomResultMessage>>},
    {"KickedFromRoom", &Read<&ReadRoomLeft<KickedFromRoomMessage>>},
    {"NewMessage", &Read<&ChatMessage::Parse>},
    {"Pong", &Read<&ReadPong>},
    {"PresenceResponse", &Read<&ReadPresence>},
    {"PresenceUpdate", &Read<&ReadPresenceUpdate>}};

/// Replaces the text of a chat message with its translation. `text` is JSON with the key of the translation and the
/// values to insert. If this JSON is invalid, the message keeps its plain text.
void ReadLocBlob(const std::string& text, ChatMessage& message) {
    game::LocalizationBlob blob;
    if (!google::protobuf::util::JsonStringToMessage(text, &blob).ok()) {
        chatLog.Error("failed to parse locBlob in message, ignoring a blob of {} characters", text.size());
        return;
    }
    if (std::string localisedText = Loc::alize(blob); !localisedText.empty()) message.Text = std::move(localisedText);
    message.LocBlob = std::move(blob);
}

} // namespace

std::string NameOf(ChatRoomType type) { return std::string(roomTypes[size_t(type)]); }
std::string NameOf(ChatMessageSubType type) { return std::string(subTypes[size_t(type)]); }

std::optional<ChatRoomMembership> ChatRoomMembership::Parse(const json::object& members) {
    ChatRoomMembership room{.RoomId = SafeGetString(members, "RoomId"),
                            .Signature = SafeGetString(members, "Signature"),
                            .Language = SafeGetString(members, "Language"),
                            .RoomName = SafeGetString(members, "RoomName"),
                            .RoomSubject = SafeGetString(members, "RoomSubject"),
                            .GameMetaData = SafeGetString(members, "GameMetaData"),
                            .MaxHistory = SafeGetInt(members, "MaxHistory", -1),
                            .CreatedOn = SafeGetLong(members, "CreatedOn"),
                            .Censored = SafeGetBool(members, "Censored")};
    const std::string type = SafeGetString(members, "RoomType");
    const auto roomType = FindName<ChatRoomType>(roomTypes, type);
    if (room.RoomId.empty()) return FailParsing("Failed to parse chat room membership - no room id was present ");
    if (room.MaxHistory < 0) return FailParsing("Failed to parse chat room membership, max history was missing");
    if (room.Signature.empty()) return FailParsing("Failed parse chat room membership - signature was missing");
    if (type.empty()) return FailParsing("Failed parse chat room membership - room type was missing");
    if (!roomType) return FailParsing("Unknown chat room type " + type);
    if (room.Language.empty()) return FailParsing("Failed to parse chat room membership - language was missing");
    if (room.CreatedOn < 0) chatLog.Error("Failed to parse chat room membership, created on date was missing");
    room.RoomType = *roomType;
    return room;
}

std::optional<ChatMessage> ChatMessage::Parse(const json::object& members) {
    ChatMessage message{.SentBy = SafeGetLong(members, "SentBy"),
                        .SentOn = SafeGetLong(members, "SentOn"),
                        .GameMetaData = SafeGetString(members, "GameMetaData"),
                        .Text = SafeGetString(members, "Text"),
                        .UniqueId = SafeGetString(members, "UniqueId"),
                        .RoomId = SafeGetString(members, "RoomId"),
                        .Subject = SafeGetString(members, "Subject"),
                        .Language = SafeGetString(members, "Language"),
                        .Format = SafeGetString(members, "Format")};
    if (message.UniqueId.empty()) return FailParsing("Message had no unique id");
    const std::string type = SafeGetString(members, "MessageType");
    const auto messageType = FindName<ChatMessageType>(messageTypes, type);
    if (!messageType)
        return FailParsing(type.empty() ? "Chat message was missing message type"
                                        : "Unknown chat message type " + type);
    message.MessageType = *messageType;
    if (const std::string name = SafeGetString(members, "MessageSubType"); !name.empty()) {
        const auto subType = FindName<ChatMessageSubType>(subTypes, name);
        if (!subType) return FailParsing("Unknown chat message sub type " + name);
        message.MessageSubType = *subType;
    } else if (*messageType == ChatMessageType::UserLocalizedTypedMessage) {
        chatLog.Error("Missing chat message sub type for LocalizedTypedUserMessage");
    }
    if (message.IsUserMessage()) {
        if (message.SentBy <= 0) return FailParsing("Chat message was missing sent by");
        if (message.RoomId.empty()) return FailParsing("Received a user message, but the room id was not set");
        if (*messageType == ChatMessageType::UserMessage && message.Language.empty())
            return FailParsing("Received a user message, but the language was not set");
    }
    if (message.SentOn <= 0) return FailParsing("Chat message was missing sent on");
    if (const std::string blob = SafeGetString(members, "LocBlob"); !blob.empty()) ReadLocBlob(blob, message);
    return message;
}

std::expected<ServerChatEnvelope, std::string> ServerChatEnvelope::Parse(std::string_view frame) {
    const auto members = ParseJsonObject(frame);
    if (!members) return std::unexpected(members.error());
    return ServerChatEnvelope{SafeGetString(*members, "RequestId"), SafeGetString(*members, "MessageType"),
                              SafeGetString(*members, "Payload")};
}

ChatSocketMessage ServerChatEnvelope::Open() const {
    const auto reader = std::ranges::find(readers, MessageType, [](const auto& entry) { return entry.first; });
    if (reader == std::end(readers)) {
        chatLog.Error("Unknown message type received {}", MessageType);
        return {};
    }
    const auto payload = ParseJsonObject(RawPayload);
    ChatSocketMessage message = payload ? reader->second(*payload) : ChatSocketMessage();
    if (!message.index()) chatLog.Error("Failed parsing payload for message type {}", MessageType);
    return message;
}

std::string ChatCommand::Serialize(std::int64_t sentOn) const {
    return json::serialize(json::object{{"RequestId", RequestId},
                                        {"Scope", Scope},
                                        {"Target", Target},
                                        {"CommandType", CommandType},
                                        {"Payload", json::serialize(Payload)},
                                        {"SentOn", sentOn}});
}

ChatCommand JoinChatRoomCommand(const ChatRoomMembership& room) {
    return {.CommandType = "JoinRoom",
            .Payload = {{"RoomId", room.RoomId},
                        {"MaxHistory", room.MaxHistory},
                        {"Signature", room.Signature},
                        {"RoomType", NameOf(room.RoomType)},
                        {"Language", room.Language},
                        {"RoomName", room.RoomName},
                        {"GameMeta", room.GameMetaData},
                        {"CreatedOn", room.CreatedOn},
                        {"RoomSubject", room.RoomSubject},
                        {"Censored", room.Censored}},
            .Scope = "Region",
            .RequestId = NewGuid()};
}

ChatCommand LeaveChatRoomCommand(const std::string& roomId) {
    return {.CommandType = "LeaveRoom", .Payload = {{"RoomId", roomId}}, .Scope = "Region", .RequestId = NewGuid()};
}

ChatCommand PingChatCommand() { return {.CommandType = "Ping", .RequestId = NewGuid()}; }

ChatCommand SubscribeForPresenceCommand(const std::vector<std::int64_t>& players) {
    return {.CommandType = "RegisterForPresence",
            .Payload = {{"PersonsOfInterest", json::array(players.begin(), players.end())}},
            .RequestId = NewGuid()};
}

ChatCommand PostUserChatMessageCommand(const OutgoingMessage& message, const std::string& roomId,
                                       const std::string& uniqueId, const std::string& language) {
    json::object payload{{"UniqueId", uniqueId},
                         {"Text", message.Text},
                         {"Room", roomId},
                         {"Language", language},
                         {"UserMetaData", nullptr},
                         {"Subject", nullptr},
                         {"Format", TextOrNull(message.Format)},
                         {"Persist", message.Persist},
                         {"ShouldCensor", message.ShouldCensor}};
    const bool isLocalized = !message.LocBlob.empty();
    if (isLocalized) payload["LocBlob"] = message.LocBlob;
    payload["MessageSubType"] = message.MessageSubType;
    return {.CommandType = isLocalized ? "PostUserLocalizedTypedMessage" : "PostUserMessage",
            .Payload = std::move(payload),
            .Scope = "Room",
            .Target = roomId,
            .RequestId = NewGuid()};
}

} // namespace client
