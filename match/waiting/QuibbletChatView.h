#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"
#include "services/social/matches/Match.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class PlayerProfilePic;

struct ChatLine : ListCellData {
    std::string Text;
    std::int64_t SentOn = 0;
    bool IsMine = false;
};

class ChatMessageCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;

    platform::Ref<StateSwitch> side; // mine, theirs
    std::vector<platform::Ref<platform::Text>> TextLabel;
    platform::Ref<platform::Text> SentOnLabel;
};

/// What the two players of a match say to each other, over the board.
class QuibbletChatView : public platform::Component {
public:
    platform::Signal<const std::string&> written;
    platform::Signal<> closed;

    void Open(const Match& match);
    bool IsVisible() const { return node->IsActive(); }
    void OnBackClicked();
    /// The oldest first. Whoever reads further up stays there, unless he has written himself.
    void Populate(ListItems lines);

    static void Describe(platform::Description& d);

private:
    void OnSendClicked();
    void OnFrame() override;

    platform::Ref<ScrollingListView> Messages;
    platform::Ref<PlayerProfilePic> TheirProfileImage;
    platform::Ref<platform::Node> TheirOnlineState;
    Match match;
    platform::Seconds lastTick{0};
    platform::Ref<platform::Text> NameLabel, measure;
    platform::Ref<platform::Node> EmptyState;
    platform::Ref<platform::TextField> InputField;
    bool isBound = false;
};

} // namespace client
