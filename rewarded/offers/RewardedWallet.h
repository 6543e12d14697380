#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"

namespace client {

/// What the player has earned and not had paid out yet, in dollars. A badge says that he could.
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
    platform::Tween counting;
    int currentRenderedAmount = 0;
    bool isManual = false; // its owner says what it shows
};

} // namespace client
