#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// How a player behaves in front of an ad.
struct AdViewing {
    bool Finishes = false, Clicks = false;
};

struct AdPlateParams : AnswerDialogParams<AdViewing> {
    bool isForReward = true;
};

/// What the game shows where no network has an ad for it. Closed early, it brings no reward.
class AdPlateDialog : public AnswerDialog<AdViewing> {
public:
    static platform::Task<AdViewing> Display(bool isForReward);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnFinishClicked() { CloseWith({.Finishes = true, .Clicks = answer.Clicks}); }
    void OnPictureClicked() { answer.Clicks = true; }

    platform::Ref<platform::Text> body, finishText;
};

} // namespace client
