#pragma once

#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingGridView.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A slot for one emoji.
class CosmeticEmojiWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void SetEmoji(int etid);
    void SetEmpty();
    int Emoji() const { return etid; } // 0 for none
    /// Called when the emoji is tapped.
    std::function<void(int etid)> OnSelected;

private:
    void OnClicked();

    platform::Ref<StateSwitch> stateSwitch; // "emoji" or "empty"
    platform::Ref<platform::Node> iconContainer;
    int etid = 0;
};

/// Shows the three emojis that the player can use in a match, and below them the others to choose from.
class CosmeticEmojiEquiptWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void UpdateEmojis();

private:
    void ShowEquippedEmojis();
    /// Updates the list a moment after an emoji was chosen, so that a double tap does not buy the next one.
    platform::Task<void> RefreshAfterChoice();
    platform::Task<void> Remove(int etid);

    platform::Ref<ScrollingGridView> emojiGridView;
    std::vector<platform::Ref<CosmeticEmojiWidget>> usingEmojiItems;
};

/// Lets the player choose emojis during a match.
class CosmeticEmojiEquiptDialog : public AnswerDialog<bool> {
public:
    /// Returns once the dialog is closed.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<CosmeticEmojiEquiptWidget> emojiEquiptWidget;
};

} // namespace client
