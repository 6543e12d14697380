#pragma once

#include "app/util/Json.h"

namespace client {

enum class ChatRoomType { Public, GameRoom, Team, Private };
enum class ChatMessageType {
    UserMessage,
    DataUpdate,
    PresenceUpdate,
    TeamUpdate,
    RequestUpdate,
    GamePlayUpdate,
    UserLocalizedTypedMessage
};
enum class ChatMessageSubType { TeamsAchievementsLevelUp, TeamsBeatDuelsJourneyBoss, TeamsWinStreak, Emoji };

std::string NameOf(ChatRoomType type);
std::string NameOf(ChatMessageSubType type);

/// A signed permission from the service for the player to join a room.
struct ChatRoomMembership {
    std::string RoomId, Signature, Language, RoomName, RoomSubject, GameMetaData;
    int MaxHistory = 0; ///< maximum number of earlier messages that the client receives when it joins
    ChatRoomType RoomType = ChatRoomType::Public;
    std::int64_t CreatedOn = 0;
    bool Censored = false;

    static std::optional<ChatRoomMembership> Parse(const json::object& members);
};

/// A message from a player, or a notification that data has changed.
struct ChatMessage {
    ChatMessageType MessageType = ChatMessageType::UserMessage;
    std::int64_t SentBy = 0, SentOn = 0;
    std::string GameMetaData, Text, UniqueId, RoomId, Subject, Language, Format;
    std::optional<game::LocalizationBlob> LocBlob;
    ChatMessageSubType MessageSubType = ChatMessageSubType::TeamsAchievementsLevelUp;

    static std::optional<ChatMessage> Parse(const json::object& members);
    bool IsUserMessage() const {
        return MessageType == ChatMessageType::UserMessage || MessageType == ChatMessageType::UserLocalizedTypedMessage;
    }
};

struct OnlineUser {
    std::int64_t PlayerId = 0;
    std::string GameMeta;
};

// --- Messages from the service

struct ChatRoomJoinResultMessage {
    std::string RoomId;
    bool Successful = false;
    int ErrorCode = 0;
    ChatRoomType RoomType = ChatRoomType::Public;
    std::vector<OnlineUser> OtherPlayers;
    std::vector<ChatMessage> History;
};
struct LeaveRoomResultMessage {
    std::string RoomId;
};
struct KickedFromRoomMessage {
    std::string RoomId;
};
struct PongChatMessage {
    int CCU = 0; ///< number of players who are connected
};
struct PresenceResponseChatMessage {
    std::map<std::int64_t, bool> PresenceMap;
};
struct PresenceUpdateMessage {
    std::string RoomId, PresenceMeta; ///< if RoomId is empty, the player has come online or gone offline
    std::int64_t PlayerId = 0;
    bool Joined = false;
};
/// Any message from the service; empty if it is missing or invalid.
using ChatSocketMessage =
    std::variant<std::monostate, ChatRoomJoinResultMessage, LeaveRoomResultMessage, KickedFromRoomMessage, ChatMessage,
                 PongChatMessage, PresenceResponseChatMessage, PresenceUpdateMessage>;

struct ServerChatEnvelope {
    std::string RequestId, MessageType, RawPayload;

    static std::expected<ServerChatEnvelope, std::string> Parse(std::string_view frame);
    /// Parses the payload. Returns an empty message if the payload is invalid or the message type is unknown.
    ChatSocketMessage Open() const;
};

// --- Messages from the client

struct ChatCommand {
    std::string CommandType;
    json::object Payload;
    std::string Scope = "Self", Target;
    std::string RequestId;

    /// Returns the command as JSON. `sentOn` is the current Unix time in seconds.
    std::string Serialize(std::int64_t sentOn) const;
};

ChatCommand JoinChatRoomCommand(const ChatRoomMembership& room);
ChatCommand LeaveChatRoomCommand(const std::string& roomId);
ChatCommand PingChatCommand();
ChatCommand SubscribeForPresenceCommand(const std::vector<std::int64_t>& players);

struct OutgoingMessage {
    std::string Text, Format, MessageSubType;
    bool Persist = true; ///< whether players who join the room later also receive the message
    bool ShouldCensor = true;
    std::string LocBlob; ///< text key with values, so that each client shows the text in its own language
};
ChatCommand PostUserChatMessageCommand(const OutgoingMessage& message, const std::string& roomId,
                                       const std::string& uniqueId, const std::string& language);

} // namespace client
