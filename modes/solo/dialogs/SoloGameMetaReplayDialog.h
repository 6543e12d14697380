#pragma once

#include "modes/solo/SoloModeManager.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Offers a past day of the month, or one more try, for coins or a video.
class SoloGameMetaReplayDialog : public AnswerDialog<bool> {
public:
    /// Whether there is anything to say: a day with all its stars needs no other try.
    static bool CanOffer(int dayIndex);
    /// True when the board has begun.
    static platform::Task<bool> Display(int dayIndex);
    static void Describe(platform::Description& d);

private:
    struct Parameters : AnswerDialogParams<bool> {
        int DayIndex;
    };
    void Show() override;
    void OnAcceptW2EClicked() { WrapErrors(Accept(SoloEntry::Video)); }
    void OnAcceptCoins() { WrapErrors(Accept(SoloEntry::Coins)); }
    platform::Task<void> Accept(SoloEntry entry);

    platform::Ref<StateSwitch> TextSwitch;        // "limit", "replay", "0stars"
    platform::Ref<StateSwitch> ReplayStateSwitch; // "limit", "play"
    std::vector<platform::Ref<platform::Node>> Stars;
    platform::Ref<platform::Text> DayLabel, CoinCostLabel;
    platform::Ref<platform::Node> VideoButton;
    bool isAccepting = false;
};

} // namespace client
