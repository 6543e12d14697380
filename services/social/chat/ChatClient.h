#pragma once

#include "app/UpdateManager.h"
#include "platform/net/WebSocket.h"
#include "services/social/chat/ChatRecords.h"

namespace client {

/// The connection to the chat service. Reconnects after a failure, and measures the latency. While it is disconnected,
/// commands wait.
class ChatClient : public IUpdateable {
public:
    /// `url` contains the player's token, so it must not be logged.
    explicit ChatClient(std::string url) : url(std::move(url)) {}
    /// Connects. From then on, reconnects whenever the connection is lost.
    void Start();

    void PostCommand(ChatCommand command);
    /// Sends a command and returns the service's response. Returns an empty message after a timeout of ten seconds.
    platform::Task<ChatSocketMessage> PostRequest(ChatCommand command);
    bool IsConnected() const { return socket && socket->GetState() == platform::WebSocket::State::Open; }
    /// Returns "Open", "Connecting", "Closing", "Closed" or "Disconnected".
    std::string SocketStatus() const;

    platform::Signal<> connected;
    platform::Signal<> connectionLost; ///< emitted when an open connection is lost, but not when connecting fails
    platform::Signal<const ChatSocketMessage&> received;
    platform::Signal<const PongChatMessage&, platform::Seconds> pongReceived;

    void Update() override;
    float UpdateFrequencySeconds() const override { return 0; }

private:
    void Connect();
    void OnOpened();
    void OnMessage(const std::string& frame);
    void OnClosed(int code);
    platform::Task<void> Ping();

    std::string url;
    std::shared_ptr<platform::WebSocket> socket;
    struct PendingRequest {
        platform::Promise<ChatSocketMessage> reply;
        platform::Seconds deadline;
    };
    std::map<std::string, PendingRequest> pendingRequests;
    std::vector<ChatCommand> queuedChatCommands;
    std::optional<platform::Seconds> lastPingSent, lastConnectionAttempt;
    bool isPingActive = false, isOpen = false;
};

} // namespace client
