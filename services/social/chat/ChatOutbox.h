#pragma once

#include "services/social/chat/ChatClient.h"

namespace client {

class ChatManager;

/// Keeps persistent messages until the service has acknowledged them. A message that the service refuses is sent once
/// more, unless the player has left its room.
class ChatOutbox : public platform::Object {
public:
    ChatOutbox(ChatManager& chatManager, std::shared_ptr<ChatClient> client);

    /// Sends the unacknowledged messages that this file contains, except those older than a day. From then on, stores
    /// unacknowledged messages in the file.
    void UseFile(std::filesystem::path file);
    /// Sends all unacknowledged messages again. Called each time the connection has been established.
    void ResendUnacknowledged();
    /// Sends a persistent message to `room`. It is delivered even if the player leaves the room before it has arrived.
    void Send(ChatCommand command, std::optional<ChatRoomMembership> room);
    /// Sends a message once, without waiting for an acknowledgement.
    void SendOnce(ChatCommand command);
    void OnAcknowledged(const std::string& messageId);

    bool CanSendMessage() const;
    bool HasDelayedMessage() const;

private:
    struct QueuedMessage {
        std::string id;
        ChatCommand command;
        std::optional<ChatRoomMembership> room;
        std::int64_t writtenAt = 0; ///< Unix time in seconds
        int timesSent = 0;          ///< how often the message was sent since the connection was established
    };

    platform::Task<void> SendAll();
    bool HasSentRecently(std::size_t messageCount) const;
    void Write() const;

    platform::Ref<ChatManager> chatManager;
    std::shared_ptr<ChatClient> client;
    std::deque<QueuedMessage> unacknowledged;
    std::deque<platform::Seconds> lastPosts;
    std::filesystem::path file;
    /// `sendingConnection` is the number of the connection on which SendAll is running; -1 if it is not running.
    int connectionNumber = 0, sendingConnection = -1;
};

} // namespace client
