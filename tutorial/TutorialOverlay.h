#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "tutorial/TutorialGesture.h"

namespace client {

/// A text box for the text of a lesson. The overlay contains several text boxes, and shows the one whose `Name` is the
/// lesson's overlay type.
class TutorialTextLayout : public platform::Component {
public:
    std::string Name;
    bool StandsBelowBoard = false; // if true and a board is open, the text box is placed below the board
    platform::Ref<platform::Text> Text;
    platform::Ref<platform::Node> ContinueButton;

    static void Describe(platform::Description& d);
};

/// Shows the text of a lesson and a pointing finger above the current screen. Invisible while a dialog is open, or
/// while the element that the finger points at is hidden.
class TutorialOverlay : public platform::Component {
public:
    /// Shows the text and the finger of a step. Replaces those of the previous step.
    static void Display(const game::UXScriptActionTutorialOverlay& action);
    static void Hide();
    static bool IsShown() { return Instance != nullptr; }
    static void Describe(platform::Description& d);

private:
    void OnFrame() override;
    void OnDestroyed() override;
    void Render();
    void LayoutGestures();
    /// Animates the finger in a loop, from the letter to the cell where the player has to place the letter.
    void ShowDragPath(platform::Node& finger) const;
    void OnSkipClicked();
    platform::Node* FindTarget() const;

    static inline platform::Ref<TutorialOverlay> Instance;

    std::vector<platform::Ref<TutorialTextLayout>> NarrativeLayouts;
    std::vector<platform::Ref<TutorialGesture>> Gestures;
    platform::Ref<platform::Node> SkipButton;
    /// The visible finger: a copy of the gesture inside the element that it points at.
    platform::Ref<platform::Node> GestureInstance;
    game::UXScriptActionTutorialOverlay action;
    /// If true, the next frame looks for the target again, because it is not on the screen yet.
    bool gestureLayoutRequired = false;
};

} // namespace client
