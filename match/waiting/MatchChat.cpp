#include "match/waiting/MatchChat.h"

#include "app/GameConstants.h"
#include "app/ServiceLocator.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/OpponentLanguage.h"
#include "match/presentation/MatchEmojiSequence.h"
#include "match/waiting/OnlineOpponent.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "services/social/chat/GameChatManager.h"
#include "services/social/SocialManager.h"
#include "ui/Loc.h"
#include "ui/UntrustedText.h"
#include "ui/widgets/BadgeNumber.h"

namespace client {

namespace {

const platform::Log chatLog("client.QuibbletsGameboard");

constexpr const char* turnStartedText = "**_TurnStarted_**";

platform::Preferences& SavedPreferences() { return platform::Devices::Get().store.preferences; }
std::string LastReadKeyOf(const std::string& roomId) { return roomId + "_lastMessage"; }

/// Whether there is an opponent whom the player has not blocked.
bool CanChat(const Match& match) {
    const auto& me = OnlineMatches()->Service().Me();
    return match.Players.size() > 1 && !(me && me->IsBlocked(match.OpponentId()));
}

bool IsPlayerMessage(const ChatMessage& message) {
    return message.IsUserMessage() && message.Format != GameChatManager::GamePlayUpdateFormat &&
           message.MessageSubType != ChatMessageSubType::Emoji;
}

} // namespace

void MatchChat::Describe(platform::Description& d) {
    d.Bind<&MatchChat::ChatButton, &MatchChat::ChatBadge, &MatchChat::ChatBadgeValue, &MatchChat::ChatView,
           &MatchChat::OnChatClicked>();
}

void MatchChat::OnCreated() {
    Model().changed.Add(*this, &MatchChat::UpdateFromMatch);
    ChatView->Send = [this](const std::string& text) { return Send(text); };
    ChatView->closed.Add(*this, &MatchChat::Render);
    if (ServiceLocator::Matches)
        ServiceLocator::Matches->OnMatchUpdated.Add(*this, [this](const Match& match) {
            if (!roomId.empty() && match.UniqueId == Model().Match().UniqueId) Render();
        });
    if (OnlineMatches()) // update the chat when the player blocks the opponent
        OnlineMatches()->Service().OnMyMatchDataUpdated.Add(*this, [this](const MatchParticipant&) {
            if (!roomId.empty()) UpdateFromMatch();
        });
    // After a reconnect, the chat service creates a new object for the room, which replaces the old one here.
    if (ServiceLocator::Chat)
        ServiceLocator::Chat->Service().OnChatRoomLoaded.Add(*this, [this](const std::shared_ptr<ChatRoom>& joined) {
            if (joined->RoomId == roomId) UseRoom(joined);
        });
}

void MatchChat::UpdateFromMatch() {
    const Match& match = Model().Match();
    const bool isOpen = Model().Phase() != MatchPhase::Idle && !match.IsPractice && match.ChatRoom && OnlineMatches();
    const std::string newRoomId = isOpen ? match.ChatRoom->RoomId : "";
    if (newRoomId != roomId) {
        LeaveRoom();
        roomId = newRoomId;
        if (isOpen) {
            WrapErrors(JoinRoom(*match.ChatRoom));
            Render();
        } else if (ChatView->IsVisible()) {
            ChatView->OnBackClicked();
        }
    }
    // During the player's turn, the chat would cover the board while the clock runs.
    ChatButton->SetActive(isOpen && CanChat(match) && Model().Phase() != MatchPhase::Playing);
    if (!isOpen || !room || Model().Phase() != MatchPhase::Playing || announcedTurn == match.TurnCount) return;
    announcedTurn = match.TurnCount;
    ServiceLocator::Chat->PostGameplayUpdate(turnStartedText, roomId);
}

platform::Task<void> MatchChat::JoinRoom(ChatRoomMembership membership) {
    const std::string joining = membership.RoomId;
    auto joined = co_await ServiceLocator::Social->Chat->BeginJoinRoomIfRequired(std::move(membership));
    if (!joined) chatLog.Error("Failed to join chat room {}", joining);
    if (node && joining == roomId && joined) UseRoom(joined);
}

void MatchChat::UseRoom(const std::shared_ptr<ChatRoom>& joined) {
    if (room == joined) return;
    room = joined;
    room->OnNewMessageReceived.Add(*this, &MatchChat::OnMessageReceived);
    room->OnPresenceChanged.Add(*this, [this](const TeamPresenceUpdate& update) {
        if (update.RoomId == roomId && !update.Joined && update.Player == Model().Match().OpponentId())
            Part<OnlineOpponent>().ShowLiveDisplay(false);
    });
    Render();
    // If the player's turn has already begun, tells the opponent now. This was not possible before the client had
    // joined the room.
    UpdateFromMatch();
}

void MatchChat::LeaveRoom() {
    announcedTurn = -1;
    room = nullptr;
    if (!roomId.empty() && ServiceLocator::Social) ServiceLocator::Social->Chat->LeaveChatRoom(roomId);
}

void MatchChat::OnMessageReceived(const ChatMessage& message) {
    if (message.RoomId != roomId) return; // the message belongs to an earlier match
    if (message.Format == GameChatManager::GamePlayUpdateFormat) {
        if (message.Text != turnStartedText)
            chatLog.Error("Unknown chat message update type {}", message.Text);
        else if (message.SentBy != Model().MyPlayerId())
            Part<OnlineOpponent>().ShowLiveDisplay(true);
        return;
    }
    if (message.MessageSubType == ChatMessageSubType::Emoji && message.SentBy != Model().MyPlayerId())
        Part<MatchEmojiSequence>().ShowReceivedEmoji();
    Render();
}

std::vector<std::shared_ptr<ChatItem>> MatchChat::CollectMessages() const {
    const Match* storedMatch = OnlineMatches()->Service().Find(Model().Match().UniqueId);
    const Match& match = storedMatch ? *storedMatch : Model().Match();
    const std::int64_t me = match.MyPlayerId;
    std::vector<std::shared_ptr<ChatItem>> lines;
    const auto addLine = [&](const std::string& id, std::int64_t sentBy, std::int64_t sentOn, const std::string& text) {
        auto line = ChatView->Lines().Find<ChatLine>(id);
        if (!line) {
            line = std::make_shared<ChatLine>();
            line->UniqueId = id;
            line->Text = EscapeUntrustedText(text, GameConstants::MaxChatMessageLen);
            line->SentOn = sentOn;
            line->IsMine = sentBy == me;
            if (const auto* author = ServiceLocator::Social->GetCachedProfile(sentBy)) line->SentBy = *author;
        }
        lines.push_back(line);
    };
    // Messages of people are also stored in the chat room, messages of bots only in the match.
    for (int number = 0; const MatchUserMessage& message : match.ChatMessages)
        if (++number; !room || (match.IsBotMatch && message.SentBy != me))
            addLine(fmt::format("match {}", number), message.SentBy, message.SentOn, message.Body);
    if (room)
        for (const ChatMessage& message : room->LoadedMessages)
            if (IsPlayerMessage(message)) addLine(message.UniqueId, message.SentBy, message.SentOn, message.Text);
    return lines;
}

void MatchChat::Render() {
    if (roomId.empty() || !OnlineMatches()) return;
    auto lines = CollectMessages();
    std::int64_t newest = 0;
    int unread = 0;
    const int lastReadTime = SavedPreferences().GetInt(LastReadKeyOf(roomId), 0);
    for (const auto& line : lines) {
        if (line->IsMine) continue;
        newest = std::max(newest, line->SentOn);
        unread += line->SentOn > lastReadTime;
    }
    if (ChatView->IsVisible()) {
        if (newest > lastReadTime) {
            SavedPreferences().SetInt(LastReadKeyOf(roomId), int(newest));
            SavedPreferences().Save();
        }
        unread = 0;
        ChatView->Render(std::move(lines));
    }
    ChatBadge->SetActive(unread > 0);
    ChatBadgeValue->SetText(BadgeNumber(unread));
}

platform::Task<void> MatchChat::AwaitClosed() {
    // Waits for the end of the frame, because the chat may open only later in this frame.
    co_await platform::EndOfFrame();
    while (ChatView->IsVisible()) co_await platform::Wait(std::chrono::milliseconds(100));
}

void MatchChat::ShowChat() {
    const Match& match = Model().Match();
    if (roomId.empty() || !CanChat(match)) return;
    ChatView->Open(match);
    Render();
}

bool MatchChat::Send(const std::string& text) {
    if (!ServiceLocator::Social->Chat->IsConnected()) return false;
    const Match& match = Model().Match();
    ServiceLocator::Social->Chat->SendUserMessage({.Text = text}, roomId); // works even before the room is joined
    const std::string me = ServiceLocator::Social->Me().ScreenNameWithoutSuffix();
    auto [title, body] = InOpponentsLanguage(match, [&] {
        return std::pair(Loc::alize("pn_chat_message_title", {{"screenName", me}}), Loc::alize("pn_chat_message_body"));
    });
    WrapErrors(OnlineMatches()->Service().PostUserChatMessage(match.UniqueId, text, std::move(title), std::move(body),
                                                              false, UnixNow()));
    return true;
}

} // namespace client
