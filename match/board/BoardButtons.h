#pragma once

#include "app/util/Holds.h"
#include "match/turn/BoardPart.h"
#include "platform/motion/Tween.h"

namespace client {

/// The submit button and the back button of the board, and an invisible pane that blocks touches during animations.
class BoardButtons : public BoardPart {
public:
    /// Sent when the player taps the pane that blocks touches, to speed up the running animations.
    platform::Signal<> speedUpRequested;
    void RequestSpeedUp() { speedUpRequested(); }

    bool AcceptsTouches() const;
    /// Blocks touches until the returned object is destroyed.
    Holds::Hold BlockTouches() const { return holds.Acquire(); }

    // --- Tutorials hide or disable buttons until they are needed.
    void SetSubmissionAllowed(bool allowed);
    void ShowBackButton(bool shown) { BackButton->SetActive(shown); }
    platform::Node& GetSubmitButton() const { return *SubmitButton; }
    bool IsBackButtonShown() const { return BackButton->IsActive(); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    void UpdateFromMatch();

    platform::Ref<platform::Node> ClickCatch, SubmitButton, SubmitButtonGlow, BackButton;
    platform::Tween submitPulse;
    Holds holds;
    bool isSubmissionAllowed = true;
};

} // namespace client
