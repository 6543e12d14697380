#include "economy/piggy_bank/PiggyBankDialog.h"

#include "analytics/Stats.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "economy/piggy_bank/PiggyBankManager.h"
#include "economy/store/StorePurchaseFlow.h"
#include "match/lifecycle/NewMatch.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/SafeSetExtensions.h"

namespace client {

platform::Task<bool> PiggyBankDialog::Display(std::string source) {
    return ShowForAnswer<bool>("UI/Dialogs/PiggyBankDialog", std::move(source));
}

void PiggyBankDialog::Describe(platform::Description& d) {
    using Dialog = PiggyBankDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::stateSwitch, &Dialog::bodyText, &Dialog::readyText, &Dialog::coinAmountText,
           &Dialog::purchaseCoinAmountText, &Dialog::progressBar, &Dialog::purchaseAmountContainer,
           &Dialog::iapPriceText, &Dialog::OnPurchaseClicked, &Dialog::OnPlayClicked>();
    d.Optional<&Dialog::OnHelpClicked>();
}

void PiggyBankDialog::Show() {
    Feature::MarkOpened(game::KnownETs::FeaturePiggyBank);
    const auto bank = PiggyBankManager::Bank();
    if (!bank) return Close();
    const int capacity = bank->Content->fill_amount(), purchaseAmount = bank->Content->purchase_amount();
    stateSwitch->SetState(bank->IsFull() ? "full" : bank->CanPurchase() ? "purchase" : "default");
    SafeSetText(bodyText, game::General, "piggybankdialog_bodytext", {{"amt", std::to_string(purchaseAmount)}});
    SafeSetText(readyText, game::General,
                PiggyBankManager::IsCheaperElsewhere() ? "piggy_bank_cheaper"
                : bank->IsFull()                       ? "piggy_bank_full"
                                                       : "piggy_bank_ready");
    progressBar->Setup(bank->ShownAmount(), capacity);
    SafeSetText(coinAmountText, std::to_string(bank->ShownAmount()));
    SafeSetText(purchaseCoinAmountText, std::to_string(purchaseAmount));
    const float share = std::clamp(float(purchaseAmount) / float(std::max(1, capacity)), 0.f, 1.f);
    purchaseAmountContainer->SetAnchors({share, purchaseAmountContainer->AnchorMin().y},
                                        {share, purchaseAmountContainer->AnchorMax().y});
    iapPriceText->Show(bank->Content->iap_etid());
    Stats::Count(StatsAction::piggy_view_ui, {{StatsProp::filled_by, float(bank->ShownAmount()) / float(capacity)},
                                              {StatsProp::trigger, GetSubject<std::string>()}});
    WrapErrors(Enqueue(game::CreateResetPiggyBankReminderCommand()));
    OnLatePurchase(*this, [this, bankEtid = bank->Content->iap_etid()](int productEtid) {
        if (productEtid == bankEtid) CloseWith(true);
    });
}

platform::DetachedTask<void> PiggyBankDialog::Buy() {
    const ReentrancyGuard guard(isBusy);
    // Without a purchase the dialog stays open for another try.
    if (!guard || !co_await ServiceLocator::PiggyBank->Buy()) co_return;
    if (node) CloseWith(true);
}

void PiggyBankDialog::OnPlayClicked() {
    if (isBusy) return;
    Close();
    WrapErrors(PlayMatchNow("piggy_bank", {}));
}

void PiggyBankDialog::OnHelpClicked() {
    WrapErrors(HowToPlayDialog::Display("UI/Dialogs/PiggyBankTutorialDialog"));
    WrapErrors(Enqueue(game::CreateSetFlagCommand("has_seen_piggy_tutorial", 1)));
}

} // namespace client
