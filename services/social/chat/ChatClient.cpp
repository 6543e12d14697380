#include "services/social/chat/ChatClient.h"

#include "app/net/ServiceClient.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/net/HttpClient.h"
#include "protocol/Limits.h"

namespace client {

using namespace std::chrono_literals;
using platform::Seconds;
using platform::Task;
using platform::WebSocket;

namespace {

constexpr Seconds reconnectInterval(10), pingInterval(game::Limits::ChatPingSeconds), requestTimeout(10);

Seconds RealTime() { return platform::MainLoop::Get().RealTime(); }

} // namespace

void ChatClient::Start() {
    UpdateManager::Register(*this);
    Connect();
}

void ChatClient::Connect() {
    lastConnectionAttempt = RealTime();
    logger.Info("Attempting to connect to {}", url.substr(0, url.find('?')));
    // Passes the URL to AuthHeaders with "https://" instead of "wss://".
    socket = std::make_shared<WebSocket>(url, AuthHeaders("http" + url.substr(2)));
    socket->opened.Add(*this, [this] { OnOpened(); });
    socket->received.Add(*this, [this](const std::string& frame) { OnMessage(frame); });
    socket->failed.Add(*this, [](const std::string& error) { logger.Error("Received error {}", error); });
    socket->closed.Add(*this, [this](int code) { OnClosed(code); });
}

void ChatClient::Update() {
    const bool isAwaitingAnswer =
        !pendingRequests.empty() || (socket && socket->GetState() == WebSocket::State::Connecting);
    if (socket) socket->Update(isAwaitingAnswer ? platform::HttpClient::Get().FrameWait() : 0ms);
    for (auto& [id, request] : pendingRequests)
        if (RealTime() >= request.deadline) request.reply.Resolve();
    if (IsConnected()) {
        if (!isPingActive && (!lastPingSent || RealTime() - *lastPingSent >= pingInterval)) WrapErrors(Ping());
    } else if (!socket && RealTime() - *lastConnectionAttempt > reconnectInterval) {
        Connect();
    }
}

void ChatClient::OnOpened() {
    isOpen = true;
    connected(); // subscribers join the chat rooms, which has to happen before waiting commands are sent
    for (ChatCommand& command : std::exchange(queuedChatCommands, {})) PostCommand(std::move(command));
}

void ChatClient::OnClosed(int code) {
    socket = nullptr;
    if (code != WebSocket::Normal) logger.Error("Socket was closed unexpectedly {}", code);
    if (std::exchange(isOpen, false)) connectionLost();
}

void ChatClient::PostCommand(ChatCommand command) {
    if (IsConnected())
        socket->Send(command.Serialize(std::int64_t(platform::ToUnixTime(platform::UtcClock::now()))));
    else
        queuedChatCommands.push_back(std::move(command));
}

Task<ChatSocketMessage> ChatClient::PostRequest(ChatCommand command) {
    const std::string id = command.RequestId;
    const platform::Promise<ChatSocketMessage> reply;
    pendingRequests.insert_or_assign(id, PendingRequest{reply, RealTime() + requestTimeout});
    PostCommand(std::move(command));
    ChatSocketMessage answer = co_await reply;
    pendingRequests.erase(id);
    co_return answer;
}

void ChatClient::OnMessage(const std::string& frame) {
    const auto envelope = ServerChatEnvelope::Parse(frame);
    if (!envelope)
        return logger.Error("Failed to parse server chat env of {} bytes: {}", frame.size(), envelope.error());
    const ChatSocketMessage message = envelope->Open();
    if (!message.index()) return;
    if (const auto request = pendingRequests.find(envelope->RequestId); request != pendingRequests.end())
        request->second.reply.Resolve(message);
    received(message);
}

Task<void> ChatClient::Ping() {
    const Seconds sent = RealTime();
    lastPingSent = sent;
    isPingActive = true;
    const ChatSocketMessage answer = co_await PostRequest(PingChatCommand());
    isPingActive = false;
    const Seconds latency = RealTime() - sent;
    if (const auto* pong = std::get_if<PongChatMessage>(&answer)) {
        logger.Info("Ping returned after {} ms", int(latency.count() * 1000));
        pongReceived(*pong, latency);
    } else {
        logger.Error("Ping timed out after {} ms", latency.count() * 1000);
    }
}

std::string ChatClient::SocketStatus() const {
    static constexpr const char* names[] = {"Connecting", "Open", "Closing", "Closed"};
    return socket ? names[size_t(socket->GetState())] : "Disconnected";
}

} // namespace client
