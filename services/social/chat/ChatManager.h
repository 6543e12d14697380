#pragma once

#include "services/social/chat/ChatClient.h"

namespace client {

class ChatManager;
class SpokenLines;

/// Somebody has come into a room or left it.
struct TeamPresenceUpdate {
    std::string RoomId;
    std::int64_t Player = 0;
    bool Joined = false;
};

/// A room that the player is in, with everything that was said there as far as it is known.
class ChatRoom : public platform::Object {
public:
    ChatRoom(ChatManager& manager, ChatRoomJoinResultMessage joined, std::vector<ChatMessage> orphanedMessages);

    const std::string RoomId;
    const ChatRoomType RoomType;
    std::map<std::int64_t, OnlineUser> PlayersCurrentlyHere; ///< the others
    std::vector<ChatMessage> LoadedMessages;                 ///< as they became known
    platform::Signal<const ChatMessage&> OnNewMessageReceived;
    platform::Signal<const TeamPresenceUpdate&> OnPresenceChanged;

    bool IsPlayerOnline(std::int64_t playerId) const { return PlayersCurrentlyHere.contains(playerId); }
    /// Null when he has sent none.
    const ChatMessage* GetLastEmojiMessage(std::int64_t playerId) const;
    void SendUserMessage(const std::string& text);
    void SendUserMessageWithSubType(const std::string& text, ChatMessageSubType subType);
    /// Each reads it in his own language.
    void SendLocalizedTypedUserMessage(const game::LocalizationBlob& text, ChatMessageSubType subType);
    void LeaveChatRoom();

    /// One that is known already changes nothing.
    void ReceiveMessage(const ChatMessage& message);
    void ReceivePresenceUpdate(const PresenceUpdateMessage& update);

private:
    platform::Ref<ChatManager> manager;
    std::set<std::string> uniqueMessages;
};

/// What players say to each other, who is there at the moment, and news of what others have changed.
class ChatManager : public platform::Object {
public:
    /// Offline, or where the service has no chat, it stays silent.
    bool Init(const json::object& initAnswer, const std::string& sessionToken, std::string language);

    /// From now on a line that nobody has heard lies there, wherever the game ends. Those of the last run are said now.
    void KeepLines(std::filesystem::path file);

    bool Enabled() const { return bool(client); }
    bool IsConnected() const { return client && client->IsConnected(); }
    std::string SocketStatus() const { return client ? client->SocketStatus() : "Disconnected"; }
    int LastCCUCount = 0;
    std::optional<platform::Seconds> LastLatencyReading;

    // --- Rooms. One that was joined is joined again whenever the line was cut.
    /// The room, also when he is in it already; null when that fails.
    platform::Task<std::shared_ptr<ChatRoom>> BeginJoinRoomIfRequired(ChatRoomMembership membership);
    /// He is in, as the service tells.
    std::shared_ptr<ChatRoom> EnterRoom(ChatRoomJoinResultMessage joined);
    void LeaveChatRoom(const std::string& roomId);
    std::shared_ptr<ChatRoom> FindRoom(const std::string& roomId) const;
    /// Also while he is on his way in, or the line is cut.
    bool IsMember(const std::string& roomId) const { return desiredChatRooms.contains(roomId); }
    platform::Signal<const std::shared_ptr<ChatRoom>&> OnChatRoomLoaded, OnChatRoomLeft;

    /// Its unique id. The room shows it once the service sends it back.
    std::string SendUserMessage(const OutgoingMessage& message, const std::string& roomId);
    /// The service drops what a player says too fast, wherever he says it; what the game says for him counts as well.
    bool MaySpeak() const;
    /// Whether something that he said a while ago has not arrived.
    bool IsHeldUp() const;

    // --- Who is there
    platform::Task<std::map<std::int64_t, bool>> DoPresenceSubscribe(std::vector<std::int64_t> players);
    bool IsPlayerOnline(std::int64_t playerId) const;
    /// Whether the service was asked to tell about him.
    bool IsFollowing(std::int64_t playerId) const { return !client || presencePlayers.contains(playerId); }
    platform::Signal<std::int64_t, bool> OnPresenceChanged;
    platform::Signal<> OnPresenceSubscriptionChanged;

    /// Somebody has changed something that we keep as well: the subject says what, the message more.
    platform::Signal<const ChatMessage&> dataUpdated;

    void Update() { client->Update(); } ///< where no engine runs

private:
    platform::Task<void> JoinAllRooms();
    platform::Task<std::shared_ptr<ChatRoom>> JoinRoom(ChatRoomMembership membership);
    static void AskForOtherDevices();
    void OnMessageReceived(const ChatSocketMessage& message);
    void ReceiveNewMessage(const ChatMessage& message);
    void ReceivePresence(const PresenceResponseChatMessage& response);
    void ReceivePresence(const PresenceUpdateMessage& update);
    void ForgetRoom(const std::string& roomId);
    void Leave(const std::string& roomId);
    void HearOfLeaving(const std::string& roomId);

    std::shared_ptr<ChatClient> client;
    std::shared_ptr<SpokenLines> spoken;
    std::string language;
    std::map<std::string, ChatRoomMembership> desiredChatRooms;
    std::map<std::string, std::shared_ptr<ChatRoom>> loadedChatRooms;
    std::deque<ChatMessage> orphanedMessages;                                ///< for rooms that are not joined yet
    bool wasCut = false;                                                     ///< since it was connected last
    std::map<std::string, std::vector<PresenceUpdateMessage>> movesOnTheWay; ///< by room that is being joined
    std::map<std::int64_t, bool> presencePlayers;
    std::map<std::string, int> leaving; ///< rooms, until the service answers that he has left
};

} // namespace client
