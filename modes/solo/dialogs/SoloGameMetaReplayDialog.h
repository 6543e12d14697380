#pragma once

#include "modes/solo/SoloModeManager.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Offers to play a past day of the month, or to replay a completed board, for coins or a video.
class SoloGameMetaReplayDialog : public AnswerDialog<bool> {
public:
    /// Whether the dialog can be opened for this day. It offers a board, or explains that the limit of attempts is
    /// reached.
    static bool CanOffer(int dayIndex);
    /// Shows the dialog. Returns whether the player has started the board.
    static platform::Task<bool> Display(int dayIndex);
    static void Describe(platform::Description& d);

private:
    struct Parameters : AnswerDialogParams<bool> {
        int DayIndex;
    };
    void Show() override;
    void OnAcceptW2EClicked() { WrapErrors(Accept(SoloPayment::Video)); }
    void OnAcceptCoins() { WrapErrors(Accept(SoloPayment::Coins)); }
    platform::Task<void> Accept(SoloPayment payment);

    platform::Ref<StateSwitch> TextSwitch;        // states: "limit", "replay", "0stars"
    platform::Ref<StateSwitch> ReplayStateSwitch; // states: "limit", "play"
    std::vector<platform::Ref<platform::Node>> Stars;
    platform::Ref<platform::Text> DayLabel, CoinCostLabel;
    platform::Ref<platform::Node> VideoButton;
    bool isAccepting = false;
};

} // namespace client
