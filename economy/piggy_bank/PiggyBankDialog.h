#pragma once

#include "economy/store/PriceLabel.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// How full the piggy bank is: worth buying, or worth another match.
class PiggyBankDialog : public AnswerDialog<bool> {
public:
    /// The source says what led to it, for analytics. Whether its content was bought.
    static platform::Task<bool> Display(std::string source);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Errand<void> Buy();
    void OnPurchaseClicked() { WrapErrors(Buy()); }
    void OnPlayClicked();
    void OnHelpClicked();

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Text> bodyText, readyText, coinAmountText, purchaseCoinAmountText;
    platform::Ref<ProgressBar> progressBar;
    platform::Ref<platform::Node> purchaseAmountContainer; // stands on the bar where it can be opened
    platform::Ref<PriceLabel> iapPriceText;
    bool isBusy = false;
};

} // namespace client
