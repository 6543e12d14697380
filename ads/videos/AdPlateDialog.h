#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// What the player does with an ad.
struct AdViewing {
    bool Finishes = false, Clicks = false;
};

struct AdPlateParams : AnswerDialogParams<AdViewing> {
    bool isForReward = true;
};

/// The game's own ad, for platforms without an ad network. If the player closes it early, there is no reward.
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
