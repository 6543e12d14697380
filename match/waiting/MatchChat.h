#pragma once

#include "match/turn/BoardPart.h"
#include "match/waiting/QuibbletChatView.h"
#include "services/social/chat/ChatManager.h"

namespace client {

/// The two players' room while the board is open: what they say, and that one of them has begun to play.
class MatchChat : public BoardPart {
public:
    /// Opens it, where there is somebody to talk to.
    void ShowChat();
    /// Whoever has opened the match for its chat reads that first.
    platform::Task<void> AwaitClosed();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void Follow();
    platform::Task<void> Join(ChatRoomMembership membership);
    void Enter(const std::shared_ptr<ChatRoom>& joined);
    void Leave();
    void Receive(const ChatMessage& message);
    bool Send(const std::string& text);
    void OnChatClicked() { ShowChat(); }
    /// What both have said.
    std::vector<std::shared_ptr<ChatItem>> GatherLines() const;
    /// The list and the number of lines that he has not read.
    void Render();

    platform::Ref<platform::Node> ChatButton, ChatBadge;
    platform::Ref<platform::Text> ChatBadgeValue;
    platform::Ref<QuibbletChatView> ChatView;
    std::string roomId; // that the player is in, or on his way to
    std::shared_ptr<ChatRoom> room;
    int announcedTurn = -1;
};

} // namespace client
