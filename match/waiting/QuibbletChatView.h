#pragma once

#include "services/social/matches/Match.h"
#include "social/chat/ChatListView.h"

namespace client {

class ChatInput;

/// The chat between the player and the opponent, which opens on top of the board.
class QuibbletChatView : public platform::Component {
public:
    /// Sends a message. Returns false if that is not possible. The owner of the chat sets this function.
    std::function<bool(const std::string&)> Send;
    platform::Signal<> closed;

    void Open(const Match& match);
    bool IsVisible() const { return node->IsActive(); }
    void OnBackClicked();
    void Render(std::vector<std::shared_ptr<ChatItem>> lines);
    /// Returns the list of messages, so that its lines can be found and reused when the chat is rendered again.
    const ChatListView& Lines() const { return *Messages; }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;

    platform::Ref<ChatListView> Messages;
    platform::Ref<PlayerProfilePic> TheirProfileImage;
    platform::Ref<platform::Node> TheirOnlineState, YourTurnButton;
    Match match;
    platform::Seconds lastTick{0};
    platform::Ref<platform::Text> NameLabel;
    platform::Ref<platform::Node> EmptyState;
    platform::Ref<ChatInput> Input;
};

} // namespace client
