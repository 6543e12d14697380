#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// How the player reacts to an ad.
struct AdInteraction {
    bool Finishes = false, Clicks = false;
};

struct AdPlateParams : AnswerDialogParams<AdInteraction> {
    bool isForReward = true;
};

/// Shows an ad of the game itself, on platforms without an ad network. If the player closes it early, there is no
/// reward.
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
