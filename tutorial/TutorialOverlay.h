#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "tutorial/TutorialGesture.h"

namespace client {

/// A text box for the words of a lesson.
class TutorialTextLayout : public platform::Component {
public:
    std::string Name;
    bool StandsBelowBoard = false; // moves below the board, if one is open
    platform::Ref<platform::Text> Text;
    platform::Ref<platform::Node> ContinueButton;

    static void Describe(platform::Description& d);
};

/// The text and the pointing finger of a lesson, above everything else.
class TutorialOverlay : public platform::Component {
public:
    /// Shows the text of a step, in place of the previous one.
    static void Display(const game::UXScriptActionTutorialOverlay& action);
    static void Hide();
    static bool IsShown() { return Instance != nullptr; }
    static void Describe(platform::Description& d);

private:
    void OnFrame() override;
    void OnDestroyed() override;
    void Render();
    void LayoutGestures();
    /// Animates the finger from the letter to its target cell, in a loop.
    void ShowDragPath(platform::Node& finger) const;
    void OnSkipClicked();
    platform::Node* FindTarget() const;

    static inline platform::Ref<TutorialOverlay> Instance;

    std::vector<platform::Ref<TutorialTextLayout>> NarrativeLayouts;
    std::vector<platform::Ref<TutorialGesture>> Gestures;
    platform::Ref<platform::Node> SkipButton;
    platform::Ref<platform::Node> GestureInstance; // copy of the gesture, as a child of its target
    game::UXScriptActionTutorialOverlay action;
    bool gestureLayoutRequired = false; // retries, as the target is not on screen yet
};

} // namespace client
