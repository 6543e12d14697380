#pragma once

#include "app/util/Holds.h"
#include "match/turn/BoardPart.h"
#include "platform/motion/Tween.h"

namespace client {

/// The buttons around the board, and the pane that blocks touches during animations. Both follow the match.
class BoardButtons : public BoardPart {
public:
    /// Sent when the pane is tapped, to speed up the running animations.
    platform::Signal<> hurried;
    void Hurry() { hurried(); }

    bool TakesTouches() const;
    /// Blocks touches while the returned hold lives.
    Holds::Hold HoldTouches() const { return holds.Acquire(); }

    // --- Lessons hide or disable buttons until they are needed.
    void AllowSubmission(bool allowed);
    void ShowBackButton(bool shown) { BackButton->SetActive(shown); }
    platform::Node& Submit() const { return *SubmitButton; }
    bool IsBackButtonShown() const { return BackButton->IsActive(); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    void UpdateFromMatch();

    platform::Ref<platform::Node> ClickCatch, SubmitButton, SubmitButtonGlow, BackButton;
    platform::Tween submitPrompt;
    Holds holds;
    bool isSubmissionAllowed = true;
};

} // namespace client
