#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Whether the player watches an ad to the end, and whether the player taps it.
struct AdInteraction {
    bool Finishes = false, Clicks = false;
};

struct AdPlateParams : AnswerDialogParams<AdInteraction> {
    bool isForReward = true;
};

/// Shown in place of an ad, on platforms without an ad network. If the player closes the dialog instead of pressing its
/// large button, there is no reward.
class AdPlateDialog : public AnswerDialog<AdInteraction> {
public:
    static platform::Task<AdInteraction> Display(bool isForReward);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnFinishClicked() { CloseWith({.Finishes = true, .Clicks = answer.Clicks}); }
    void OnPictureClicked() { answer.Clicks = true; }

    platform::Ref<platform::Text> body, finishText;
};

} // namespace client
