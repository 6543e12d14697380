#include "services/social/chat/ChatManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Guid.h"
#include "app/util/Unicode.h"
#include "platform/core/Log.h"
#include "services/social/chat/ChatOutbox.h"
#include "services/storage/StorageManager.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"

namespace client {

using platform::Task;

namespace {

constexpr size_t maxOrphans = 200, maxMessages = 1000;

int Utf16Length(const std::string& text) { return int(ToUtf16(text).size()); }

void CountReceived(const ChatMessage& message, const ChatRoom& room) {
    if (!message.IsUserMessage() || !GameState::Player || message.SentBy == GameState::Player->record.id()) return;
    const bool isCanned = message.MessageType == ChatMessageType::UserLocalizedTypedMessage;
    StatsProps properties{{StatsProp::chat_room_id, room.RoomId},
                          {StatsProp::chat_room_type, NameOf(room.RoomType)},
                          {StatsProp::length, Utf16Length(message.Text)}};
    if (isCanned) properties[StatsProp::type] = NameOf(message.MessageSubType);
    Stats::Count(isCanned ? StatsAction::chat_receive_canned_message : StatsAction::chat_receive_message, properties);
}

} // namespace

// --- ChatRoom

ChatRoom::ChatRoom(ChatManager& manager, ChatRoomJoinResultMessage joined, std::vector<ChatMessage> orphaned)
    : RoomId(std::move(joined.RoomId)), RoomType(joined.RoomType), manager(manager) {
    for (OnlineUser& user : joined.OtherPlayers) PlayersCurrentlyHere[user.PlayerId] = std::move(user);
    for (const ChatMessage& message : joined.History) ReceiveMessage(message);
    for (const ChatMessage& message : orphaned) ReceiveMessage(message);
}

const ChatMessage* ChatRoom::GetLastEmojiMessage(std::int64_t playerId) const {
    for (const ChatMessage& message : LoadedMessages | std::views::reverse)
        if (message.MessageSubType == ChatMessageSubType::Emoji && message.SentBy == playerId) return &message;
    return nullptr;
}

void ChatRoom::SendUserMessage(const std::string& text) { manager->SendUserMessage({.Text = text}, RoomId); }

void ChatRoom::SendUserMessageWithSubType(const std::string& text, ChatMessageSubType subType) {
    manager->SendUserMessage({.Text = text, .MessageSubType = NameOf(subType)}, RoomId);
}

void ChatRoom::SendLocalizedTypedUserMessage(const game::LocalizationBlob& text, ChatMessageSubType subType) {
    std::string blob;
    if (!google::protobuf::util::MessageToJsonString(text, &blob).ok()) return;
    manager->SendUserMessage({.Text = Loc::alize(text), .MessageSubType = NameOf(subType), .LocBlob = blob}, RoomId);
}

void ChatRoom::LeaveChatRoom() { manager->LeaveChatRoom(RoomId); }

void ChatRoom::ReceiveMessage(const ChatMessage& message) {
    if (!uniqueMessages.insert(message.UniqueId).second) return;
    LoadedMessages.push_back(message);
    // Limits the number of messages, since screens search the whole list for each new message.
    if (LoadedMessages.size() > maxMessages) LoadedMessages.erase(LoadedMessages.begin());
    OnNewMessageReceived(message);
}

void ChatRoom::ReceivePresenceUpdate(const PresenceUpdateMessage& update) {
    const bool wasHere = IsPlayerOnline(update.PlayerId);
    if (update.Joined)
        PlayersCurrentlyHere[update.PlayerId] = {update.PlayerId, update.PresenceMeta};
    else
        PlayersCurrentlyHere.erase(update.PlayerId);
    if (wasHere != update.Joined) OnPresenceChanged({RoomId, update.PlayerId, update.Joined});
}

// --- ChatManager

bool ChatManager::Init(const json::object& initResponse, const std::string& sessionToken, std::string chosenLanguage) {
    language = std::move(chosenLanguage);
    const json::object* chat = SafeGetDict(initResponse, "Chat");
    if (!chat) return false;
    const std::string address = SafeGetString(*chat, "ChatUrl");
    if (address.empty()) logger.Error("Failed to initialize chat, no URL was provided");
    if (address.empty() || !SafeGetBool(*chat, "Enabled")) return false;
    const json::array* rooms = SafeGetList(*chat, "Rooms");
    for (const json::value& entry : rooms ? *rooms : json::array())
        if (auto room = entry.is_object() ? ChatRoomMembership::Parse(entry.get_object()) : std::nullopt)
            desiredChatRooms[room->RoomId] = *room;

    client = std::make_shared<ChatClient>(address + "ws?token=" + sessionToken);
    outbox = std::make_shared<ChatOutbox>(*this, client);
    client->connected.Add(*this, [this] {
        WrapErrors(JoinAllRooms());
        outbox->ResendUnacknowledged();
        if (!std::exchange(wasDisconnected, false)) return;
        CheckForOtherDevices();
        // Notifications may have been lost while there was no connection. The subject "Missed" makes all subscribers
        // load their data again.
        dataUpdated({.MessageType = ChatMessageType::DataUpdate, .Subject = "Missed"});
    });
    client->connectionLost.Add(*this, [this] {
        wasDisconnected = true;
        pendingLeaves.clear();
        CheckForOtherDevices();
    });
    client->received.Add(*this, [this](const ChatSocketMessage& message) { OnMessageReceived(message); });
    client->pongReceived.Add(*this, [this](const PongChatMessage& pong, platform::Seconds latency) {
        LastCCUCount = pong.CCU;
        LastLatencyReading = latency;
    });
    client->Start();
    return true;
}

void ChatManager::CheckForOtherDevices() {
    if (ServiceLocator::StorageManager) WrapErrors(ServiceLocator::StorageManager->ValidateSession());
}

Task<void> ChatManager::JoinAllRooms() {
    std::vector<Task<std::shared_ptr<ChatRoom>>> joining;
    for (const auto& [id, room] : desiredChatRooms) joining.push_back(JoinRoom(room));
    // Subscribes again, since the service forgets presence subscriptions when the connection is lost.
    std::vector<std::int64_t> players;
    for (const auto& [player, isOnline] : presencePlayers) players.push_back(player);
    co_await AllOf(std::move(joining));
    if (!players.empty()) co_await DoPresenceSubscribe(std::move(players));
}

Task<std::shared_ptr<ChatRoom>> ChatManager::JoinRoom(ChatRoomMembership membership) {
    desiredChatRooms.try_emplace(membership.RoomId, membership);
    // Null unless the player was in the room before the connection was lost.
    const auto previousRoom = FindRoom(membership.RoomId);
    const std::size_t knownMessages = previousRoom ? previousRoom->LoadedMessages.size() : 0;
    updatesDuringJoin[membership.RoomId].clear();
    const ChatSocketMessage answer = co_await client->PostRequest(JoinChatRoomCommand(membership));
    const auto presenceUpdates = std::exchange(updatesDuringJoin[membership.RoomId], {});
    updatesDuringJoin.erase(membership.RoomId);
    const auto* joined = std::get_if<ChatRoomJoinResultMessage>(&answer);
    if (!joined || !joined->Successful) {
        logger.Error("{}", joined ? "Process join result - result was not successful"
                                  : "Parse error or timeout happened when joining a chat room message");
        co_return nullptr;
    }
    if (!desiredChatRooms.contains(joined->RoomId)) { // the player has left the room before the response arrived
        SendLeaveCommand(joined->RoomId);
        co_return nullptr;
    }
    ChatRoomJoinResultMessage roomState = *joined;
    if (previousRoom) // adds messages that arrived while joining, since the history does not contain them
        roomState.History.insert(roomState.History.end(),
                                 previousRoom->LoadedMessages.begin() + std::ptrdiff_t(knownMessages),
                                 previousRoom->LoadedMessages.end());
    // The response does not contain changes that happened while the client was joining. Adds the players who came, and
    // removes those who left.
    for (const PresenceUpdateMessage& presenceUpdate : presenceUpdates) {
        std::erase_if(roomState.OtherPlayers,
                      [&](const OnlineUser& user) { return user.PlayerId == presenceUpdate.PlayerId; });
        if (presenceUpdate.Joined)
            roomState.OtherPlayers.push_back({presenceUpdate.PlayerId, presenceUpdate.PresenceMeta});
    }
    co_return EnterRoom(std::move(roomState));
}

std::shared_ptr<ChatRoom> ChatManager::EnterRoom(ChatRoomJoinResultMessage joined) {
    std::vector<ChatMessage> orphans;
    std::ranges::copy_if(orphanedMessages, std::back_inserter(orphans),
                         [&](const ChatMessage& message) { return message.RoomId == joined.RoomId; });
    std::erase_if(orphanedMessages, [&](const ChatMessage& message) { return message.RoomId == joined.RoomId; });
    const auto room = std::make_shared<ChatRoom>(*this, std::move(joined), std::move(orphans));
    loadedChatRooms[room->RoomId] = room;
    OnChatRoomLoaded(room);
    return room;
}

Task<std::shared_ptr<ChatRoom>> ChatManager::BeginJoinRoomIfRequired(ChatRoomMembership membership) {
    if (!client) co_return nullptr;
    if (auto room = FindRoom(membership.RoomId)) co_return room;
    co_return co_await JoinRoom(std::move(membership));
}

std::shared_ptr<ChatRoom> ChatManager::FindRoom(const std::string& roomId) const {
    const auto found = loadedChatRooms.find(roomId);
    return found == loadedChatRooms.end() ? nullptr : found->second;
}

void ChatManager::RemoveRoom(const std::string& roomId) {
    desiredChatRooms.erase(roomId);
    const auto room = FindRoom(roomId);
    loadedChatRooms.erase(roomId);
    if (room) OnChatRoomLeft(room);
}

void ChatManager::LeaveChatRoom(const std::string& roomId) {
    if (!client) return;
    SendLeaveCommand(roomId);
    RemoveRoom(roomId);
}

void ChatManager::SendLeaveCommand(const std::string& roomId) {
    ++pendingLeaves[roomId];
    client->PostCommand(LeaveChatRoomCommand(roomId));
}

void ChatManager::OnRoomLeft(const std::string& roomId) {
    const auto pendingLeave = pendingLeaves.find(roomId);
    if (pendingLeave == pendingLeaves.end()) return RemoveRoom(roomId);
    // This client asked to leave the room, and has already removed it. If the room exists now, the player has joined it
    // again.
    if (--pendingLeave->second == 0) pendingLeaves.erase(pendingLeave);
}

// --- Sending messages

void ChatManager::PersistMessages(std::filesystem::path file) {
    if (outbox) outbox->UseFile(std::move(file));
}

bool ChatManager::CanSendMessage() const { return !outbox || outbox->CanSendMessage(); }

bool ChatManager::HasDelayedMessage() const { return outbox && outbox->HasDelayedMessage(); }

std::string ChatManager::SendUserMessage(const OutgoingMessage& message, const std::string& roomId) {
    if (!client) return "";
    std::string id = NewGuid();
    ChatCommand command = PostUserChatMessageCommand(message, roomId, id, language);
    if (message.Persist) {
        const auto membership = desiredChatRooms.find(roomId);
        outbox->Send(std::move(command),
                     membership == desiredChatRooms.end() ? std::nullopt : std::optional(membership->second));
    } else {
        outbox->SendOnce(std::move(command));
    }
    const auto room = FindRoom(roomId);
    if (!room) {
        logger.Info("Sent a message to a chat room we don't appear to be in - may not make it to desired destination");
    } else if (message.MessageSubType != NameOf(ChatMessageSubType::Emoji)) {
        const bool isCanned = !message.LocBlob.empty();
        StatsProps properties{{StatsProp::chat_room_id, roomId},
                              {StatsProp::chat_room_type, NameOf(room->RoomType)},
                              {StatsProp::length, isCanned ? 0 : Utf16Length(message.Text)}};
        if (isCanned) properties[StatsProp::type] = message.MessageSubType;
        Stats::Count(isCanned ? StatsAction::chat_send_canned_message : StatsAction::chat_send_message, properties);
    }
    return id;
}

void ChatManager::OnMessageReceived(const ChatSocketMessage& message) {
    if (const auto* chatMessage = std::get_if<ChatMessage>(&message))
        ReceiveNewMessage(*chatMessage);
    else if (const auto* left = std::get_if<LeaveRoomResultMessage>(&message))
        OnRoomLeft(left->RoomId);
    else if (const auto* kicked = std::get_if<KickedFromRoomMessage>(&message))
        RemoveRoom(kicked->RoomId);
    else if (const auto* presence = std::get_if<PresenceUpdateMessage>(&message))
        ReceivePresence(*presence);
    else if (const auto* response = std::get_if<PresenceResponseChatMessage>(&message))
        ReceivePresence(*response);
}

void ChatManager::ReceiveNewMessage(const ChatMessage& message) {
    outbox->OnAcknowledged(message.UniqueId);
    if (message.MessageType == ChatMessageType::DataUpdate) return dataUpdated(message);
    if (const auto room = FindRoom(message.RoomId)) {
        CountReceived(message, *room);
        return room->ReceiveMessage(message);
    }
    if (!message.IsUserMessage()) return;
    orphanedMessages.push_back(message);
    if (orphanedMessages.size() > maxOrphans) orphanedMessages.pop_front();
}

// --- Presence

Task<std::map<std::int64_t, bool>> ChatManager::DoPresenceSubscribe(std::vector<std::int64_t> players) {
    if (!client) co_return std::map<std::int64_t, bool>();
    for (const std::int64_t player : players) presencePlayers.try_emplace(player, false);
    const ChatSocketMessage answer = co_await client->PostRequest(SubscribeForPresenceCommand(players));
    const auto* response = std::get_if<PresenceResponseChatMessage>(&answer);
    co_return response ? response->PresenceMap : std::map<std::int64_t, bool>();
}

bool ChatManager::IsPlayerOnline(std::int64_t playerId) const {
    const auto found = presencePlayers.find(playerId);
    return found != presencePlayers.end() && found->second;
}

/// Stores which players are online. Called as soon as the response arrives, since a later call could overwrite newer
/// updates.
void ChatManager::ReceivePresence(const PresenceResponseChatMessage& response) {
    for (const auto& [player, isOnline] : response.PresenceMap) presencePlayers[player] = isOnline;
    OnPresenceSubscriptionChanged();
}

void ChatManager::ReceivePresence(const PresenceUpdateMessage& update) {
    if (!update.RoomId.empty()) {
        if (const auto joining = updatesDuringJoin.find(update.RoomId); joining != updatesDuringJoin.end())
            joining->second.push_back(update);
        if (const auto room = FindRoom(update.RoomId)) room->ReceivePresenceUpdate(update);
        return;
    }
    const auto [player, isNew] = presencePlayers.try_emplace(update.PlayerId, update.Joined);
    if (!isNew && player->second == update.Joined) return;
    player->second = update.Joined;
    OnPresenceChanged(update.PlayerId, update.Joined);
}

} // namespace client
