#include "services/social/chat/ChatOutbox.h"

#include "app/util/Guid.h"
#include "platform/core/Dates.h"
#include "platform/core/Files.h"
#include "protocol/Limits.h"
#include "services/social/chat/ChatManager.h"

namespace client {

namespace {

constexpr std::size_t maxPosts = game::Limits::MaxChatMessagesPerPeriod;
constexpr platform::Seconds ratePeriod{game::Limits::ChatPeriodSeconds};
constexpr std::chrono::seconds rateLimitDelay{game::Limits::ChatPeriodSeconds + 1};
/// Ages of an unacknowledged message in seconds: when it counts as delayed, and when the next start of the game drops
/// it.
constexpr std::int64_t delayThreshold = 2, maxAge = 24 * 3600;

std::int64_t Now() { return std::int64_t(platform::ToUnixTime(platform::UtcClock::now())); }

} // namespace

ChatOutbox::ChatOutbox(ChatManager& chatManager, std::shared_ptr<ChatClient> client)
    : chatManager(chatManager), client(std::move(client)) {}

void ChatOutbox::UseFile(std::filesystem::path path) {
    file = std::move(path);
    const auto raw = ParseJsonObject(platform::ReadFile(file).value_or("{}"));
    const json::array* storedMessages = raw ? SafeGetList(*raw, "Lines") : nullptr;
    for (const json::value& entry : storedMessages ? *storedMessages : json::array()) {
        const json::object* storedMessage = entry.if_object();
        const json::object* room = storedMessage ? SafeGetDict(*storedMessage, "Room") : nullptr;
        const json::object* payload = storedMessage ? SafeGetDict(*storedMessage, "Payload") : nullptr;
        const std::int64_t writtenAt = storedMessage ? SafeGetLong(*storedMessage, "WrittenAt") : 0;
        if (!room || !payload || Now() - writtenAt > maxAge) continue;
        unacknowledged.push_back({SafeGetString(*payload, "UniqueId"),
                                  {SafeGetString(*storedMessage, "CommandType"), *payload, "Room",
                                   SafeGetString(*payload, "Room"), NewGuid()},
                                  ChatRoomMembership::Parse(*room),
                                  writtenAt});
    }
    WrapErrors(SendAll());
}

void ChatOutbox::Write() const {
    if (file.empty()) return;
    json::array storedMessages;
    for (const QueuedMessage& message : unacknowledged)
        if (message.room)
            storedMessages.push_back({{"CommandType", message.command.CommandType},
                                      {"Payload", message.command.Payload},
                                      {"Room", JoinChatRoomCommand(*message.room).Payload},
                                      {"WrittenAt", message.writtenAt}});
    platform::ReplaceFileQuickly(file, json::serialize(json::object{{"Lines", std::move(storedMessages)}}));
}

void ChatOutbox::ResendUnacknowledged() {
    ++connectionNumber;
    for (QueuedMessage& message : unacknowledged) message.timesSent = 0;
    WrapErrors(SendAll());
}

void ChatOutbox::Send(ChatCommand command, std::optional<ChatRoomMembership> room) {
    std::string id = SafeGetString(command.Payload, "UniqueId");
    unacknowledged.push_back({std::move(id), std::move(command), std::move(room), Now()});
    Write();
    WrapErrors(SendAll());
}

void ChatOutbox::SendOnce(ChatCommand command) {
    lastPosts.push_back(platform::MainLoop::Get().RealTime());
    if (lastPosts.size() > maxPosts) lastPosts.pop_front();
    client->PostCommand(std::move(command));
}

void ChatOutbox::OnAcknowledged(const std::string& messageId) {
    if (std::erase_if(unacknowledged, [&](const QueuedMessage& message) { return message.id == messageId; })) Write();
}

bool ChatOutbox::HasSentRecently(std::size_t messageCount) const {
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    return std::size_t(std::ranges::count_if(lastPosts, [&](auto postTime) { return now - postTime <= ratePeriod; })) >=
           messageCount;
}

bool ChatOutbox::CanSendMessage() const {
    const auto waiting = std::size_t(std::ranges::count(unacknowledged, 0, &QueuedMessage::timesSent));
    return waiting < maxPosts && !HasSentRecently(maxPosts - waiting);
}

bool ChatOutbox::HasDelayedMessage() const {
    return !unacknowledged.empty() && Now() - unacknowledged.front().writtenAt > delayThreshold;
}

/// Sends the messages one after another, to keep their order and not to exceed the rate limit.
platform::Task<void> ChatOutbox::SendAll() {
    const int currentConnection = connectionNumber;
    if (std::exchange(sendingConnection, currentConnection) == currentConnection) co_return;
    while (chatManager && currentConnection == connectionNumber && client->IsConnected() && !unacknowledged.empty()) {
        if (HasSentRecently(maxPosts)) {
            co_await platform::Wait(std::chrono::milliseconds(200));
            continue;
        }
        ++unacknowledged.front().timesSent;
        const QueuedMessage message = unacknowledged.front();
        const bool hasNotJoined = message.room && !chatManager->FindRoom(message.room->RoomId);
        const bool hasLeft = hasNotJoined && !chatManager->IsMember(message.room->RoomId);
        if (hasNotJoined) client->PostCommand(JoinChatRoomCommand(*message.room));
        const platform::Seconds sentAt = platform::MainLoop::Get().RealTime();
        SendOnce(message.command);
        if (hasLeft) chatManager->LeaveChatRoom(message.room->RoomId);
        const ChatSocketMessage answer = co_await client->PostRequest(PingChatCommand());
        // Replaces the time at which the message was sent with the current time. The rate limit of the service counts
        // from the arrival of the message, which may be much later.
        for (platform::Seconds& postTime : lastPosts)
            if (postTime >= sentAt) postTime = platform::MainLoop::Get().RealTime();
        const bool isUnacknowledged = !unacknowledged.empty() && unacknowledged.front().id == message.id;
        if (currentConnection != connectionNumber || !answer.index() || !isUnacknowledged) continue;
        // The service has refused the message, perhaps because of its rate limit. Sends it once more after a pause,
        // unless the player has left the room.
        if (hasLeft || message.timesSent > 1) {
            unacknowledged.pop_front();
            Write();
        } else {
            co_await platform::Wait(rateLimitDelay);
        }
    }
    if (sendingConnection == currentConnection) sendingConnection = -1;
}

} // namespace client
