#pragma once

#include "app/util/Holds.h"
#include "match/turn/BoardPart.h"
#include "platform/motion/Tween.h"

namespace client {

/// The buttons around the board follow the match, and so does the pane that keeps touches off it while it plays by
/// itself.
class BoardButtons : public BoardPart {
public:
    /// A tap on the pane: whatever moves by itself is to end soon.
    platform::Signal<> hurried;
    void Hurry() { hurried(); }

    bool TakesTouches() const;
    /// Nothing can be touched as long as somebody holds.
    Holds::Hold HoldTouches() const { return holds.Take(); }

    // --- A lesson may take a button away until it comes to it.
    void AllowSubmission(bool allowed);
    void ShowBackButton(bool shown) { BackButton->SetActive(shown); }
    platform::Node& Submit() const { return *SubmitButton; }
    bool IsBackButtonShown() const { return BackButton->IsActive(); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    void Follow();

    platform::Ref<platform::Node> ClickCatch, SubmitButton, SubmitButtonGlow, BackButton;
    platform::Tween submitPrompt;
    Holds holds;
    bool isSubmissionAllowed = true;
};

} // namespace client
