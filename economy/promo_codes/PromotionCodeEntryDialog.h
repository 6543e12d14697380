#pragma once

#include "economy/promo_codes/PromotionCodes.h"
#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"
#include "ui/BaseDialog.h"

namespace client {

/// Lets the player enter a promotion code, and returns the result of applying it.
class PromotionCodeEntryDialog : public AnswerDialog<PromotionOffer> {
public:
    static platform::Task<PromotionOffer> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override {
        ErrorLabel->SetText("");
        InputField->Focus();
    }
    void OnSubmitClicked() { WrapErrors(SubmitPromoCode()); }
    platform::DetachedTask<void> SubmitPromoCode();

    platform::Ref<platform::Text> ErrorLabel;
    platform::Ref<platform::TextField> InputField;
    bool isBusy = false;
};

} // namespace client
