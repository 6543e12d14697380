#pragma once

#include "backend/Api.h"

#include <set>
#include <unordered_map>

namespace backend {

/// A chat room of a team or a match. To join it, a player must belong to the team or match, and send the signature that
/// DescribeRoom returns.
struct Room {
    std::string id, type;
    Int created = 0;
    std::string language, name;
};
json::object DescribeRoom(const ServiceContext& context, const Room& room, Id reader);

/// Adds a message to its room's history, and deletes the oldest messages if there are too many.
void StoreMessage(Database& data, const json::object& message);

/// One connected device.
class ChatConnection {
public:
    virtual ~ChatConnection() = default;
    virtual void Send(std::shared_ptr<const std::string> frame) = 0;
    virtual void Drop() = 0;

    Id player = 0;
    std::string clientAddress; ///< empty if unknown
    std::set<std::string> rooms;
    std::set<Id> watchedPlayers; ///< players whose presence is reported to this device
};

/// Maximum number of notifications that one player normally gets within ten seconds. Beyond it, presence updates in
/// chat rooms are dropped, and other notifications cost the sender more CPU time.
constexpr std::size_t maxNormalNotifications = 50;

/// Tells clients which players are online, runs the chat rooms, and delivers the service's notifications.
class ChatHub {
public:
    explicit ChatHub(ServiceContext& context) : context(context) {}

    void Connect(ChatConnection& connection);
    void Disconnect(ChatConnection& connection);
    /// Counts a frame for the rate limit. If the player has sent too many, drops the connection and returns false.
    bool CountFrame(ChatConnection& connection);
    /// Counts and handles a frame from the client. Ignores malformed frames.
    void Receive(ChatConnection& connection, std::string_view frame);
    /// Sends a notification to a player's devices, or a chat message to its room. If the notification ends the player's
    /// session, disconnects the devices instead. Returns how many notifications the player has received within the last
    /// ten seconds; 0 if this call has sent none.
    std::size_t Deliver(const Notification& notification);
    void DropAll();

private:
    struct Frame;
    void Handle(ChatConnection& connection, std::string_view frame);
    void Answer(ChatConnection& connection, const Frame& frame, std::string_view type, const json::object& payload);
    void JoinRoom(ChatConnection& connection, const Frame& frame);
    void LeaveRoom(ChatConnection& connection, const std::string& room);
    void RegisterForPresence(ChatConnection& connection, const Frame& frame);
    void Post(ChatConnection& connection, const Frame& frame, std::string_view type);
    void SendToRoom(const std::string& room, std::string_view type, const json::object& payload,
                    const ChatConnection* except);
    void SendPresence(Id player, bool isOnline);

    ServiceContext& context;
    std::unordered_map<Id, std::set<ChatConnection*>> connections, watchers;
    std::unordered_map<std::string, std::set<ChatConnection*>> rooms;
    struct RecentTimes {
        std::deque<Int> posts, frames, notifications, presenceUpdates;
    };
    /// Times of each player's recent events, for the rate limits. All connections of a player count together.
    std::unordered_map<Id, RecentTimes> recentTimes;
};

} // namespace backend
