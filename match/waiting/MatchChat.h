#pragma once

#include "match/turn/BoardPart.h"
#include "match/waiting/QuibbletChatView.h"
#include "services/social/chat/ChatManager.h"

namespace client {

class MatchChat : public BoardPart {
public:
    /// Opens the chat with the opponent. Does nothing if the match has no chat or no opponent yet, or if the player has
    /// blocked the opponent.
    void ShowChat();
    /// Waits until the chat is closed, but at least until the end of the current frame.
    platform::Task<void> AwaitClosed();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void UpdateFromMatch();
    platform::Task<void> JoinRoom(ChatRoomMembership membership);
    void UseRoom(const std::shared_ptr<ChatRoom>& joined);
    void LeaveRoom();
    void OnMessageReceived(const ChatMessage& message);
    bool Send(const std::string& text);
    void OnChatClicked() { ShowChat(); }
    /// Returns the messages of both players.
    std::vector<std::shared_ptr<ChatItem>> CollectMessages() const;
    /// Updates the list and the number of unread messages.
    void Render();

    platform::Ref<platform::Node> ChatButton, ChatBadge;
    platform::Ref<platform::Text> ChatBadgeValue;
    platform::Ref<QuibbletChatView> ChatView;
    std::string roomId; // room that the player has joined, or is joining
    std::shared_ptr<ChatRoom> room;
    int announcedTurn = -1;
};

} // namespace client
