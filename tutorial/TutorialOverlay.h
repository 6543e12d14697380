#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "tutorial/TutorialGesture.h"

namespace client {

/// A place for what a lesson says.
class TutorialTextLayout : public platform::Component {
public:
    std::string Name;
    bool StandsBelowBoard = false; // while one is shown
    platform::Ref<platform::Text> Text;
    platform::Ref<platform::Node> ContinueButton;

    static void Describe(platform::Description& d);
};

/// What a lesson says and points at, above everything else.
class TutorialOverlay : public platform::Component {
public:
    /// Shows the words of a step; those of another one replace them.
    static void Display(const game::UXScriptActionTutorialOverlay& action);
    static void Hide();
    static bool IsShown() { return Instance != nullptr; }
    static void Describe(platform::Description& d);

private:
    void OnFrame() override;
    void OnDestroyed() override;
    void Render();
    void LayoutGestures();
    /// The finger takes its letter to the cell that is meant, again and again.
    void ShowWay(platform::Node& finger) const;
    void OnSkipClicked();
    platform::Node* FindTarget() const;

    static inline platform::Ref<TutorialOverlay> Instance;

    std::vector<platform::Ref<TutorialTextLayout>> NarrativeLayouts;
    std::vector<platform::Ref<TutorialGesture>> Gestures;
    platform::Ref<platform::Node> SkipButton;
    platform::Ref<platform::Node> GestureInstance; // a copy, where it points
    game::UXScriptActionTutorialOverlay action;
    bool gestureLayoutRequired = false; // its target is not on screen yet
};

} // namespace client
