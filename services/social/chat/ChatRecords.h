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

/// The service's signed permission for one player to join one room.
struct ChatRoomMembership {
    std::string RoomId, Signature, Language, RoomName, RoomSubject, GameMetaData;
    int MaxHistory = 0; ///< maximum earlier messages that the client gets when joining
    ChatRoomType RoomType = ChatRoomType::Public;
    std::int64_t CreatedOn = 0;
    bool Censored = false;

    static std::optional<ChatRoomMembership> Parse(const json::object& members);
};

/// A player's message, or a notification about changed data.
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

// --- From the server.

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
    int CCU = 0; ///< how many players are connected
};
struct PresenceResponseChatMessage {
    std::map<std::int64_t, bool> PresenceMap;
};
struct PresenceUpdateMessage {
    std::string RoomId, PresenceMeta; ///< without a room, the player has come online or gone offline
    std::int64_t PlayerId = 0;
    bool Joined = false;
};
/// Empty if a request was not answered.
using ChatSocketMessage =
    std::variant<std::monostate, ChatRoomJoinResultMessage, LeaveRoomResultMessage, KickedFromRoomMessage, ChatMessage,
                 PongChatMessage, PresenceResponseChatMessage, PresenceUpdateMessage>;

struct ServerChatEnvelope {
    std::string RequestId, MessageType, RawPayload;

    static std::expected<ServerChatEnvelope, std::string> Parse(std::string_view frame);
    /// Empty for an unknown type or a malformed payload, which are logged.
    ChatSocketMessage Open() const;
};

// --- From the client.

struct ChatCommand {
    std::string CommandType;
    json::object Payload;
    std::string Scope = "Self", Target;
    std::string RequestId;

    /// `sentOn` is the time at which it is sent, in Unix seconds.
    std::string Serialize(std::int64_t sentOn) const;
};

ChatCommand JoinChatRoomCommand(const ChatRoomMembership& room);
ChatCommand LeaveChatRoomCommand(const std::string& roomId);
ChatCommand PingChatCommand();
ChatCommand SubscribeForPresenceCommand(const std::vector<std::int64_t>& players);

struct OutgoingMessage {
    std::string Text, Format, MessageSubType;
    bool Persist = true; ///< players who join later see it as well
    bool ShouldCensor = true;
    std::string LocBlob; ///< a text that each client shows in its own language
};
ChatCommand PostUserChatMessageCommand(const OutgoingMessage& message, const std::string& roomId,
                                       const std::string& uniqueId, const std::string& language);

} // namespace client
