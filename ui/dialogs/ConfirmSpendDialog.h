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

/// Asks the player to confirm a price. The player can also confirm a price that is too high, so the caller has to
/// handle that case.
class ConfirmSpendDialog : public AnswerDialog<ConfirmSpendResult> {
public:
    /// Asks the player to confirm a price. Shows the picture of the content record `recordId`, or a gift if `recordId`
    /// is 0.
    static platform::Task<ConfirmSpendResult> Display(std::string header, std::string body, int cost, bool canAfford,
                                                      std::string cancelText = {}, int recordId = 0,
                                                      std::string payText = {});
    /// Asks the player to confirm the purchase of a cosmetic. Returns true without asking if the cosmetic is free, or
    /// if the player cannot afford it.
    static platform::Task<bool> ConfirmCosmeticPurchase(ResourcePrice price, int cosmeticEtid);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnConfirmClicked();
    void OnCancelClicked() { Close(); }

    platform::Ref<platform::Text> HeaderText, BodyText, ConfirmButtonText, CancelButtonText;
    platform::Ref<CurrencyButton> price;
    platform::Ref<platform::Image> picture;
};

} // namespace client
