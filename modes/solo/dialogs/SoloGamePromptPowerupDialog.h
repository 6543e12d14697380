#pragma once

#include "modes/solo/board/SoloPowerups.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

enum class SoloGamePromptPowerupType { SeeWrong, FreeLettersW2E, FreeLettersCoin };

/// Offers one help at the moment in which it is of use. What it shows as the price is what is taken.
class SoloGamePromptPowerupDialog : public AnswerDialog<bool> {
public:
    /// True when the player has taken it; it shows on the board then.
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
    platform::Ref<StateSwitch> PromptTypeSwitch; // "seeWrong", "letters"
    platform::Ref<StateSwitch> PaymentSwitch;    // "buy", "owns", "ad"
    bool isAccepting = false;
};

} // namespace client
