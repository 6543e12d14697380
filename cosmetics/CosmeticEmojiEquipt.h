#pragma once

#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingGridView.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A slot that shows one of the player's equipped emojis, or is empty.
class CosmeticEmojiWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void SetEmoji(int etid);
    void SetEmpty();
    int Emoji() const { return etid; } // entity template id of the emoji; 0 if the slot is empty
    /// Called when the emoji is tapped.
    std::function<void(int etid)> OnSelected;

private:
    void OnClicked();

    platform::Ref<StateSwitch> stateSwitch; // states: "emoji", "empty"
    platform::Ref<platform::Node> iconContainer;
    int etid = 0;
};

/// Shows the three emojis that the player has equipped for matches. Below them are the others, to equip or to buy.
class CosmeticEmojiEquiptWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void UpdateEmojis();

private:
    void ShowEquippedEmojis();
    /// Shows the chosen emoji as equipped, and removes it from the list after 0.4 s. Without this delay, a double tap
    /// could buy the emoji that takes its place.
    platform::Task<void> RefreshAfterChoice();
    platform::Task<void> Remove(int etid);

    platform::Ref<ScrollingGridView> emojiGridView;
    std::vector<platform::Ref<CosmeticEmojiWidget>> usingEmojiItems;
};

/// Lets the player equip emojis without leaving the match.
class CosmeticEmojiEquiptDialog : public AnswerDialog<bool> {
public:
    /// Shows the dialog and completes when it is closed.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<CosmeticEmojiEquiptWidget> emojiEquiptWidget;
};

} // namespace client
