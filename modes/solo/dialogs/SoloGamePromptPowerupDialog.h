#pragma once

#include "modes/solo/board/SoloPowerups.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

enum class SoloGamePromptPowerupType { SeeWrong, FreeLettersW2E, FreeLettersCoin };

/// Offers a power-up when it is useful, and charges exactly the price shown.
class SoloGamePromptPowerupDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player accepted. The board then shows the effect.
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
