#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"

namespace client {

/// Shows the player's balance in dollars. A badge appears when the balance is high enough for a payout.
class RewardedAppWalletWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void SetToCurrentValue();
    void SetValueManual(int pennies);
    void TweenToCurrentValue(platform::Seconds duration);

private:
    void OnFirstFrame() override;
    void SetAmount(int pennies);

    platform::Ref<platform::Text> WalletLabel;
    platform::Ref<platform::Node> Badge;
    platform::Tween balanceTween;
    int currentRenderedAmount = 0;
    /// Whether an amount has already been set. If not, the first frame shows the player's balance.
    bool isAmountSet = false;
};

} // namespace client
