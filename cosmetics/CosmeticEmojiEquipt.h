#pragma once

#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingGridView.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A place for one emoji.
class CosmeticEmojiWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void SetEmoji(int etid);
    void SetEmpty();
    int Emoji() const { return etid; } // 0 for none
    /// It was tapped.
    std::function<void(int etid)> OnSelected;

private:
    void OnClicked();

    platform::Ref<StateSwitch> stateSwitch; // "emoji" or "empty"
    platform::Ref<platform::Node> iconContainer;
    int etid = 0;
};

/// The three emojis that the player has at hand in a match, and below them those that he could take instead.
class CosmeticEmojiEquiptWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void UpdateEmojis();

private:
    void ShowUsed();
    /// After one was taken: a moment later, else a second tap would buy the next.
    platform::Task<void> CloseGap();
    platform::Task<void> Remove(int etid);

    platform::Ref<ScrollingGridView> emojiGridView;
    std::vector<platform::Ref<CosmeticEmojiWidget>> usingEmojiItems;
};

/// Chooses the emojis that the player has at hand, during a match.
class CosmeticEmojiEquiptDialog : public AnswerDialog<bool> {
public:
    /// Ends when it is closed.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<CosmeticEmojiEquiptWidget> emojiEquiptWidget;
};

} // namespace client
