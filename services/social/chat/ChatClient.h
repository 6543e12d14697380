#pragma once

#include "app/UpdateManager.h"
#include "platform/net/WebSocket.h"
#include "services/social/chat/ChatRecords.h"

namespace client {

/// Keeps a line to the chat service open: connects again when it was cut, and asks now and then how fast it is. What is
/// said meanwhile waits.
class ChatClient : public IUpdateable {
public:
    /// The address holds the player's token, so it stays out of every log.
    explicit ChatClient(std::string url) : url(std::move(url)) {}
    /// From then on it works by itself.
    void Start();

    void PostCommand(ChatCommand command);
    /// The server's answer; none after ten seconds without one.
    platform::Task<ChatSocketMessage> PostRequest(ChatCommand command);
    bool IsConnected() const { return socket && socket->GetState() == platform::WebSocket::State::Open; }
    /// "Open", "Connecting", "Closing", "Closed" or "Disconnected".
    std::string SocketStatus() const;

    platform::Signal<> connected;
    platform::Signal<> cut; ///< not when it could not connect at all
    platform::Signal<const ChatSocketMessage&> received;
    platform::Signal<const PongChatMessage&, platform::Seconds> ponged;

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
