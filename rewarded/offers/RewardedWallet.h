#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"

namespace client {

/// The player's balance in dollars. A badge shows that it can be paid out.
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
    bool isManual = false; // the owner sets the value
};

} // namespace client
