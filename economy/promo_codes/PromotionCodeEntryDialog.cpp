#include "economy/promo_codes/PromotionCodeEntryDialog.h"

#include "app/SoundManager.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "platform/core/ReentrancyGuard.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"

namespace client {

namespace {

std::string ErrorText(int code) {
    const std::string key = fmt::format("promo_code_error_{}", code);
    if (Loc::HasKey(game::General, key)) return Loc::alize(game::General, key);
    return Loc::alize(game::General, "promo_code_error_generic", {{"codeName", std::to_string(code)}});
}

} // namespace

void PromotionCodeEntryDialog::Describe(platform::Description& d) {
    using Dialog = PromotionCodeEntryDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::ErrorLabel, &Dialog::InputField, &Dialog::OnSubmitClicked>();
}

platform::Task<PromotionOffer> PromotionCodeEntryDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<PromotionOffer>>();
    parameters->AssetName = "UI/Dialogs/PromotionCodeEntryDialog";
    parameters->IsSystemDialog = true;
    return ShowForAnswer(std::move(parameters));
}

platform::DetachedTask<void> PromotionCodeEntryDialog::SubmitPromoCode() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    if (InputField->GetText().empty()) {
        ErrorLabel->SetText(Loc::alize("promo_code_empty"));
        InputField->Focus();
        co_return;
    }
    ErrorLabel->SetText("");
    const PromotionOffer offer =
        co_await WithLoadingScreen(ApplyPromotionCode(InputField->GetText()), Loc::alize("promo_code_checking"));
    if (offer.Successful) {
        PlayClip("CashRegister");
        if (node) CloseWith(offer);
        if (!offer.ResourceGrants.empty()) co_await IAPCelebrationDialog::Display(offer.ResourceGrants, true);
    } else if (node) {
        ErrorLabel->SetText(ErrorText(offer.ErrorCode));
    }
}

} // namespace client
