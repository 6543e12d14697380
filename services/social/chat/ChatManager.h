#pragma once

#include "services/social/chat/ChatClient.h"

namespace client {

class ChatManager;
class ChatOutbox;

/// Tells that a player has joined or left a room.
struct TeamPresenceUpdate {
    std::string RoomId;
    std::int64_t Player = 0;
    bool Joined = false;
};

/// A chat room that the player has joined, with up to 1,000 of its latest messages.
class ChatRoom : public platform::Object {
public:
    ChatRoom(ChatManager& manager, ChatRoomJoinResultMessage joined, std::vector<ChatMessage> orphanedMessages);

    const std::string RoomId;
    const ChatRoomType RoomType;
    std::map<std::int64_t, OnlineUser> PlayersCurrentlyHere; ///< does not contain the current player
    std::vector<ChatMessage> LoadedMessages;                 ///< in the order in which they arrived
    platform::Signal<const ChatMessage&> OnNewMessageReceived;
    platform::Signal<const TeamPresenceUpdate&> OnPresenceChanged;

    bool IsPlayerOnline(std::int64_t playerId) const { return PlayersCurrentlyHere.contains(playerId); }
    /// Returns the player's latest emoji message; null if the player has sent none.
    const ChatMessage* GetLastEmojiMessage(std::int64_t playerId) const;
    void SendUserMessage(const std::string& text);
    void SendUserMessageWithSubType(const std::string& text, ChatMessageSubType subType);
    /// Sends a message as a text key, so that each client shows it in its own language.
    void SendLocalizedTypedUserMessage(const game::LocalizationBlob& text, ChatMessageSubType subType);
    void LeaveChatRoom();

    /// Adds a message. Ignores it if it is already in the list.
    void ReceiveMessage(const ChatMessage& message);
    void ReceivePresenceUpdate(const PresenceUpdateMessage& update);

private:
    platform::Ref<ChatManager> manager;
    std::set<std::string> uniqueMessages; ///< ids of the received messages
};

/// Manages chat rooms, the presence of other players, and notifications about changed data.
class ChatManager : public platform::Object {
public:
    /// Connects to the chat service. Returns false if there is no chat service.
    bool Init(const json::object& initResponse, const std::string& sessionToken, std::string language);

    /// Stores unacknowledged messages in this file. Also loads the messages that are left from the last run, and sends
    /// them.
    void PersistMessages(std::filesystem::path file);

    bool Enabled() const { return bool(client); }
    bool IsConnected() const { return client && client->IsConnected(); }
    std::string SocketStatus() const { return client ? client->SocketStatus() : "Disconnected"; }
    int LastCCUCount = 0; ///< number of connected players, as of the last ping
    std::optional<platform::Seconds> LastLatencyReading;

    // --- Rooms. All of them are joined again after the connection was lost.
    /// Joins a room and returns it. If the player has already joined it, returns the existing room. Returns null if
    /// joining fails.
    platform::Task<std::shared_ptr<ChatRoom>> BeginJoinRoomIfRequired(ChatRoomMembership membership);
    /// Adds a room after the service has confirmed that the player has joined it.
    std::shared_ptr<ChatRoom> EnterRoom(ChatRoomJoinResultMessage joined);
    void LeaveChatRoom(const std::string& roomId);
    std::shared_ptr<ChatRoom> FindRoom(const std::string& roomId) const;
    /// Whether the player has joined the room or is joining it. Stays true while the connection is lost.
    bool IsMember(const std::string& roomId) const { return desiredChatRooms.contains(roomId); }
    platform::Signal<const std::shared_ptr<ChatRoom>&> OnChatRoomLoaded, OnChatRoomLeft;

    /// Sends a message and returns its unique id; empty if there is no chat service. The room shows the message only
    /// when the service sends it back.
    std::string SendUserMessage(const OutgoingMessage& message, const std::string& roomId);
    /// Whether the service's rate limit, which applies to all rooms together, allows another message.
    bool CanSendMessage() const;
    /// Whether a message has been waiting for more than two seconds to be acknowledged.
    bool HasDelayedMessage() const;

    // --- Presence: whether other players are online
    platform::Task<std::map<std::int64_t, bool>> DoPresenceSubscribe(std::vector<std::int64_t> players);
    bool IsPlayerOnline(std::int64_t playerId) const;
    /// Whether the presence of this player has been requested. Always true if there is no chat service.
    bool IsPresenceRequested(std::int64_t playerId) const { return !client || presencePlayers.contains(playerId); }
    platform::Signal<std::int64_t, bool> OnPresenceChanged;
    platform::Signal<> OnPresenceSubscriptionChanged; ///< emitted when requested presence has been loaded

    /// Emitted when the service reports changed data. The message's subject names the data. It is "Missed" if
    /// notifications may have been lost.
    platform::Signal<const ChatMessage&> dataUpdated;

    /// Updates the chat client. Only needed in programs that run without the engine, because the engine does this
    /// automatically.
    void Update() { client->Update(); }

private:
    platform::Task<void> JoinAllRooms();
    platform::Task<std::shared_ptr<ChatRoom>> JoinRoom(ChatRoomMembership membership);
    static void CheckForOtherDevices();
    void OnMessageReceived(const ChatSocketMessage& message);
    void ReceiveNewMessage(const ChatMessage& message);
    void ReceivePresence(const PresenceResponseChatMessage& response);
    void ReceivePresence(const PresenceUpdateMessage& update);
    void RemoveRoom(const std::string& roomId);
    void SendLeaveCommand(const std::string& roomId);
    void OnRoomLeft(const std::string& roomId);

    std::shared_ptr<ChatClient> client;
    std::shared_ptr<ChatOutbox> outbox;
    std::string language;
    std::map<std::string, ChatRoomMembership> desiredChatRooms;
    std::map<std::string, std::shared_ptr<ChatRoom>> loadedChatRooms;
    std::deque<ChatMessage> orphanedMessages; ///< messages for rooms that the player has not joined yet
    bool wasDisconnected = false;             ///< the connection was lost and has not been restored yet
    /// Presence updates that arrive while a room is being joined; key: room id.
    std::map<std::string, std::vector<PresenceUpdateMessage>> updatesDuringJoin;
    std::map<std::int64_t, bool> presencePlayers;
    /// Number of requests to leave a room that the service has not confirmed yet; key: room id.
    std::map<std::string, int> pendingLeaves;
};

} // namespace client
