#pragma once

#include "modes/solo/board/SoloPowerups.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// What the dialog offers. W2E ("watch to earn") means that the player pays with a video.
enum class SoloGamePromptPowerupType { SeeWrong, FreeLettersW2E, FreeLettersCoin };

/// Offers one power-up that would help the player now.
class SoloGamePromptPowerupDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player accepted. If so, the power-up has been paid for and used.
    static platform::Task<bool> Display(SoloGamePromptPowerupType type, int powerupEtid, SoloPowerups& powerups,
                                        std::string source);
    static void Describe(platform::Description& d);

private:
    struct Parameters : AnswerDialogParams<bool> {
        SoloGamePromptPowerupType Type;
        int PowerupEtid;
        platform::Ref<SoloPowerups> Powerups;
    };
    void Show() override;
    void OnAcceptClicked() { WrapErrors(Accept()); }
    platform::Task<void> Accept();

    platform::Ref<platform::Text> HeaderText, BodyText, PriceLabel;
    platform::Ref<StateSwitch> PromptTypeSwitch; // states: "seeWrong", "letters"
    platform::Ref<StateSwitch> PaymentSwitch;    // states: "buy", "owns", "ad"
    bool isAccepting = false;
};

} // namespace client
