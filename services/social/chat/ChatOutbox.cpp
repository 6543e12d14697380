#include "services/social/chat/ChatOutbox.h"

#include "app/util/Guid.h"
#include "platform/core/Dates.h"
#include "platform/core/Files.h"
#include "protocol/Limits.h"
#include "services/social/chat/ChatManager.h"

namespace client {

namespace {

constexpr std::size_t maxPosts = game::Limits::ChatMessagesAtOnce;
constexpr platform::Seconds ratePeriod{game::Limits::ChatPeriod};
constexpr std::chrono::seconds ratePause{game::Limits::ChatPeriod + 1};
/// In seconds: when a message counts as delayed, and the age at which it is no longer sent.
constexpr std::int64_t delayThreshold = 2, maxAge = 24 * 3600;

std::int64_t Now() { return std::int64_t(platform::ToUnixTime(platform::UtcClock::now())); }

} // namespace

ChatOutbox::ChatOutbox(ChatManager& chatManager, std::shared_ptr<ChatClient> client)
    : chatManager(chatManager), client(std::move(client)) {}

void ChatOutbox::PersistTo(std::filesystem::path path) {
    file = std::move(path);
    const auto raw = ParseJsonObject(platform::ReadFile(file).value_or("{}"));
    const json::array* lines = raw ? SafeGetList(*raw, "Lines") : nullptr;
    for (const json::value& entry : lines ? *lines : json::array()) {
        const json::object* line = entry.if_object();
        const json::object* room = line ? SafeGetDict(*line, "Room") : nullptr;
        const json::object* payload = line ? SafeGetDict(*line, "Payload") : nullptr;
        const std::int64_t writtenAt = line ? SafeGetLong(*line, "WrittenAt") : 0;
        if (!room || !payload || Now() - writtenAt > maxAge) continue;
        unacknowledged.push_back(
            {SafeGetString(*payload, "UniqueId"),
             {SafeGetString(*line, "CommandType"), *payload, "Room", SafeGetString(*payload, "Room"), NewGuid()},
             ChatRoomMembership::Parse(*room),
             writtenAt});
    }
    WrapErrors(SendAll());
}

void ChatOutbox::Write() const {
    if (file.empty()) return;
    json::array lines;
    for (const QueuedMessage& line : unacknowledged)
        if (line.room)
            lines.push_back({{"CommandType", line.command.CommandType},
                             {"Payload", line.command.Payload},
                             {"Room", JoinChatRoomCommand(*line.room).Payload},
                             {"WrittenAt", line.writtenAt}});
    platform::ReplaceFileQuickly(file, json::serialize(json::object{{"Lines", std::move(lines)}}));
}

void ChatOutbox::ResendUnacknowledged() {
    ++connectionNumber;
    for (QueuedMessage& line : unacknowledged) line.timesSent = 0;
    WrapErrors(SendAll());
}

void ChatOutbox::Send(ChatCommand line, std::optional<ChatRoomMembership> room) {
    std::string id = SafeGetString(line.Payload, "UniqueId");
    unacknowledged.push_back({std::move(id), std::move(line), std::move(room), Now()});
    Write();
    WrapErrors(SendAll());
}

void ChatOutbox::SendOnce(ChatCommand line) {
    lastPosts.push_back(platform::MainLoop::Get().RealTime());
    if (lastPosts.size() > maxPosts) lastPosts.pop_front();
    client->PostCommand(std::move(line));
}

void ChatOutbox::OnAcknowledged(const std::string& lineId) {
    if (std::erase_if(unacknowledged, [&](const QueuedMessage& line) { return line.id == lineId; })) Write();
}

bool ChatOutbox::HasSentRecently(std::size_t lines) const {
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    return std::size_t(std::ranges::count_if(lastPosts, [&](auto post) { return now - post <= ratePeriod; })) >= lines;
}

bool ChatOutbox::CanSendMessage() const {
    const auto waiting = std::size_t(std::ranges::count(unacknowledged, 0, &QueuedMessage::timesSent));
    return waiting < maxPosts && !HasSentRecently(maxPosts - waiting);
}

bool ChatOutbox::HasDelayedMessage() const {
    return !unacknowledged.empty() && Now() - unacknowledged.front().writtenAt > delayThreshold;
}

/// Sends the messages one after another, to keep their order and not to exceed the rate limit. The service ignores a
/// message whose id it already has.
platform::Task<void> ChatOutbox::SendAll() {
    const int now = connectionNumber;
    if (std::exchange(sendingConnection, now) == now) co_return;
    while (chatManager && now == connectionNumber && client->IsConnected() && !unacknowledged.empty()) {
        if (HasSentRecently(maxPosts)) {
            co_await platform::Wait(std::chrono::milliseconds(200));
            continue;
        }
        ++unacknowledged.front().timesSent;
        const QueuedMessage line = unacknowledged.front();
        const bool isOutside = line.room && !chatManager->FindRoom(line.room->RoomId);
        const bool hasLeft = isOutside && !chatManager->IsMember(line.room->RoomId);
        if (isOutside) client->PostCommand(JoinChatRoomCommand(*line.room));
        const platform::Seconds sentAt = platform::MainLoop::Get().RealTime();
        SendOnce(line.command);
        if (hasLeft) chatManager->LeaveChatRoom(line.room->RoomId);
        const ChatSocketMessage answer = co_await client->PostRequest(PingChatCommand());
        // The service applies the rate limit to the time at which a message arrives. On a slow connection, that may be
        // much later than the time at which it was sent, for example while a save is uploaded.
        for (platform::Seconds& post : lastPosts)
            if (post >= sentAt) post = platform::MainLoop::Get().RealTime();
        const bool isUnacknowledged = !unacknowledged.empty() && unacknowledged.front().id == line.id;
        if (now != connectionNumber || !answer.index() || !isUnacknowledged) continue;
        // The service answers in order, so the missing acknowledgement means that it has refused this message. If
        // several delayed messages arrived together, they may have exceeded the rate limit, so the message is sent once
        // more. Other errors are permanent.
        if (hasLeft || line.timesSent > 1) {
            unacknowledged.pop_front();
            Write();
        } else {
            co_await platform::Wait(ratePause);
        }
    }
    if (sendingConnection == now) sendingConnection = -1;
}

} // namespace client
