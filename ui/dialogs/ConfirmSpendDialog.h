#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/Payment.h"
#include "ui/widgets/CurrencyButton.h"

namespace client {

struct ConfirmSpendResult {
    int Cost = 0;
    bool CanAfford = false, UserConfirmed = false;
};

/// Asks whether to pay a price. One that is too high is shown in red and can be confirmed all the same: the caller
/// decides what to do then.
class ConfirmSpendDialog : public AnswerDialog<ConfirmSpendResult> {
public:
    /// Empty texts of the two buttons read "Cancel" and "Go on". The picture is that of the record `thing`; a gift
    /// stands for 0.
    static platform::Task<ConfirmSpendResult> Display(std::string header, std::string body, int cost, bool canAfford,
                                                      std::string cancelText = {}, int thing = 0,
                                                      std::string payText = {});
    /// Before something to wear is bought with one tap, with its name and picture. True also where he has too little,
    /// or where it costs nothing: what then follows is up to the payment.
    static platform::Task<bool> Ask(ResourcePrice price, int cosmeticEtid);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnConfirmClicked();
    void OnCancelClicked() { Close(); }

    platform::Ref<platform::Text> HeaderText, BodyText, verb, CancelButtonText;
    platform::Ref<CurrencyButton> price;
    platform::Ref<platform::Image> picture;
};

} // namespace client
