#pragma once

#include "platform/scene/Canvas.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class CosmeticEmojiWidget;

/// A button that opens the emojis which the player has at hand.
class MatchEmojiWidget : public platform::Component {
public:
    /// The emoji's content record; 0 when he wants others. The second says where he was, for analytics.
    std::function<void(int etid, const std::string& source)> OnSelected;

    /// `source` says where the player is in his match, for analytics.
    void SetVisible(bool visible, std::string source = "gameplay");
    void ToggleList();
    /// He has others at hand now.
    void UpdateList();
    /// Shows that it is on its way; until then no other one can be sent.
    void SetSent(int etid);

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnGetMoreSelected() { Select(0); }
    void OnMuteToggled() { WrapErrors(ToggleMute()); }
    platform::Task<void> ToggleMute();
    void Select(int etid);
    platform::Task<void> PlaySent();
    platform::Task<void> PlayMuted();
    void ShowMuted();

    std::string source;
    platform::Ref<platform::OpacityGroup> emojiButton, sentEmojiContainer, sentLabelContainer, mutedIndicator;
    platform::Ref<platform::Node> emojiContainer;
    platform::Ref<CosmeticEmojiWidget> sentEmojiWidget;
    std::vector<platform::Ref<CosmeticEmojiWidget>> emojiWidgets;
    platform::Ref<StateSwitch> muteStateSwitch; // default, muted
};

} // namespace client
