#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/AnimationPlayer.h"
#include "ui/BaseDialog.h"

namespace client {

/// Celebrates a reward that the player has just received.
class SingleRewardCelebrationDialog : public AnswerDialog<bool> {
public:
    /// Completes when the dialog is closed. The result is always true.
    static platform::Task<bool> Display(game::Grant grant, std::string messageText = {}, bool isSystemDialog = false);
    static platform::Task<bool> Display(int resourceEtid, int resourceAmt, std::string messageText = {},
                                        bool isSystemDialog = false);
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Text> messageText, amountText;
    platform::Ref<platform::Node> rewardIcon;
    platform::Ref<platform::AnimationPlayer> anim;
};

} // namespace client
