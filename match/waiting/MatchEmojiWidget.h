#pragma once

#include "platform/scene/Canvas.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class CosmeticEmojiWidget;

/// A button that opens the player's selected emojis.
class MatchEmojiWidget : public platform::Component {
public:
    /// Called with the content id of the chosen emoji and with `source`. The id is 0 if the player wants to change the
    /// selected emojis.
    std::function<void(int etid, const std::string& source)> OnSelected;

    /// Shows or hides the button. `source` names the phase of the match, for analytics.
    void SetVisible(bool visible, std::string source = "gameplay");
    void ToggleList();
    /// Shows the emojis that the player has selected. Call this after the selection has changed.
    void UpdateList();
    /// Shows that the emoji was sent. No other emoji can be sent until the animation has ended.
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
    platform::Task<void> PlayMutedIndicator();
    void UpdateMuteSwitch();

    std::string source;
    platform::Ref<platform::OpacityGroup> emojiButton, sentEmojiContainer, sentLabelContainer, mutedIndicator;
    platform::Ref<platform::Node> emojiContainer;
    platform::Ref<CosmeticEmojiWidget> sentEmojiWidget;
    std::vector<platform::Ref<CosmeticEmojiWidget>> emojiWidgets;
    platform::Ref<StateSwitch> muteStateSwitch; // states: default, muted
};

} // namespace client
