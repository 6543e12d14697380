#pragma once

#include "services/social/chat/ChatClient.h"

namespace client {

class ChatManager;
class ChatOutbox;

/// A player has joined or left a room.
struct TeamPresenceUpdate {
    std::string RoomId;
    std::int64_t Player = 0;
    bool Joined = false;
};

/// A room that the player has joined, with all messages that are known.
class ChatRoom : public platform::Object {
public:
    ChatRoom(ChatManager& manager, ChatRoomJoinResultMessage joined, std::vector<ChatMessage> orphanedMessages);

    const std::string RoomId;
    const ChatRoomType RoomType;
    std::map<std::int64_t, OnlineUser> PlayersCurrentlyHere; ///< without the player
    std::vector<ChatMessage> LoadedMessages;                 ///< in order of arrival
    platform::Signal<const ChatMessage&> OnNewMessageReceived;
    platform::Signal<const TeamPresenceUpdate&> OnPresenceChanged;

    bool IsPlayerOnline(std::int64_t playerId) const { return PlayersCurrentlyHere.contains(playerId); }
    /// Null if the player has sent none.
    const ChatMessage* GetLastEmojiMessage(std::int64_t playerId) const;
    void SendUserMessage(const std::string& text);
    void SendUserMessageWithSubType(const std::string& text, ChatMessageSubType subType);
    /// Sends a message that each client shows in its own language.
    void SendLocalizedTypedUserMessage(const game::LocalizationBlob& text, ChatMessageSubType subType);
    void LeaveChatRoom();

    /// Ignores a message that is known already.
    void ReceiveMessage(const ChatMessage& message);
    void ReceivePresenceUpdate(const PresenceUpdateMessage& update);

private:
    platform::Ref<ChatManager> manager;
    std::set<std::string> uniqueMessages;
};

/// Chat rooms, players' presence, and notifications about data that others have changed.
class ChatManager : public platform::Object {
public:
    /// Returns false if there is no chat.
    bool Init(const json::object& initResponse, const std::string& sessionToken, std::string language);

    /// Stores unacknowledged messages in this file, and sends those from the last run.
    void PersistMessages(std::filesystem::path file);

    bool Enabled() const { return bool(client); }
    bool IsConnected() const { return client && client->IsConnected(); }
    std::string SocketStatus() const { return client ? client->SocketStatus() : "Disconnected"; }
    int LastCCUCount = 0;
    std::optional<platform::Seconds> LastLatencyReading;

    // --- Rooms. After a lost connection all of them are joined again.
    /// Returns the room, even if it was joined before; null if joining fails.
    platform::Task<std::shared_ptr<ChatRoom>> BeginJoinRoomIfRequired(ChatRoomMembership membership);
    /// Adds a room that the service has admitted the player to.
    std::shared_ptr<ChatRoom> EnterRoom(ChatRoomJoinResultMessage joined);
    void LeaveChatRoom(const std::string& roomId);
    std::shared_ptr<ChatRoom> FindRoom(const std::string& roomId) const;
    /// Also true while joining, and while the connection is lost.
    bool IsMember(const std::string& roomId) const { return desiredChatRooms.contains(roomId); }
    platform::Signal<const std::shared_ptr<ChatRoom>&> OnChatRoomLoaded, OnChatRoomLeft;

    /// Returns the message's unique id. The room shows the message once the service sends it back.
    std::string SendUserMessage(const OutgoingMessage& message, const std::string& roomId);
    /// Whether the service's rate limit allows another message. It applies to all rooms together, and to messages that
    /// the game sends by itself.
    bool CanSendMessage() const;
    /// Whether a message has been waiting for more than two seconds.
    bool HasDelayedMessage() const;

    // --- Presence
    platform::Task<std::map<std::int64_t, bool>> DoPresenceSubscribe(std::vector<std::int64_t> players);
    bool IsPlayerOnline(std::int64_t playerId) const;
    /// Whether the service reports this player's presence. Always true without a chat.
    bool IsPresenceKnown(std::int64_t playerId) const { return !client || presencePlayers.contains(playerId); }
    platform::Signal<std::int64_t, bool> OnPresenceChanged;
    platform::Signal<> OnPresenceSubscriptionChanged;

    /// Another player has changed data that this client has loaded. The subject says which, the message contains
    /// details.
    platform::Signal<const ChatMessage&> dataUpdated;

    void Update() { client->Update(); } ///< for programs without an engine

private:
    platform::Task<void> JoinAllRooms();
    platform::Task<std::shared_ptr<ChatRoom>> JoinRoom(ChatRoomMembership membership);
    static void CheckForOtherDevices();
    void OnMessageReceived(const ChatSocketMessage& message);
    void ReceiveNewMessage(const ChatMessage& message);
    void ReceivePresence(const PresenceResponseChatMessage& response);
    void ReceivePresence(const PresenceUpdateMessage& update);
    void ForgetRoom(const std::string& roomId);
    void Leave(const std::string& roomId);
    void OnRoomLeft(const std::string& roomId);

    std::shared_ptr<ChatClient> client;
    std::shared_ptr<ChatOutbox> outbox;
    std::string language;
    std::map<std::string, ChatRoomMembership> desiredChatRooms;
    std::map<std::string, std::shared_ptr<ChatRoom>> loadedChatRooms;
    std::deque<ChatMessage> orphanedMessages; ///< for rooms that are not joined yet
    bool wasDisconnected = false;             ///< connection lost, and not restored yet
    std::map<std::string, std::vector<PresenceUpdateMessage>> updatesDuringJoin; ///< updates during a join, by room
    std::map<std::int64_t, bool> presencePlayers;
    std::map<std::string, int> pendingLeaves; ///< rooms, until the service has confirmed that the player has left
};

} // namespace client
