#pragma once

#include "economy/store/PriceLabel.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Shows how full the piggy bank is, and offers to buy its contents or to play another match.
class PiggyBankDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player bought the contents. `source` is for analytics.
    static platform::Task<bool> Display(std::string source);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::DetachedTask<void> Buy();
    void OnPurchaseClicked() { WrapErrors(Buy()); }
    void OnPlayClicked();
    void OnHelpClicked();

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Text> bodyText, readyText, coinAmountText, purchaseCoinAmountText;
    platform::Ref<ProgressBar> progressBar;
    /// Mark on the progress bar at the minimum amount that can be bought.
    platform::Ref<platform::Node> purchaseAmountContainer;
    platform::Ref<PriceLabel> iapPriceText;
    bool isBusy = false;
};

} // namespace client
