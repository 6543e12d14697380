#include "economy/piggy_bank/PiggyBankWidget.h"

#include "economy/piggy_bank/PiggyBankDialog.h"
#include "economy/piggy_bank/PiggyBankManager.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void PiggyBankWidget::Describe(platform::Description& d) {
    using Widget = PiggyBankWidget;
    d.Bind<&Widget::source, &Widget::OnClicked>();
    d.Optional<&Widget::progressBar, &Widget::coinAmountText, &Widget::stateSwitch>();
}

void PiggyBankWidget::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &PiggyBankWidget::Render);
    Render();
}

void PiggyBankWidget::Render() {
    const auto bank = PiggyBankManager::Bank();
    if (!bank) return;
    if (progressBar) progressBar->Setup(bank->ShownAmount(), bank->Content->fill_amount());
    SafeSetText(coinAmountText, std::to_string(bank->ShownAmount()));
    SafeSetState(stateSwitch, bank->IsFull() ? "full" : "default");
}

void PiggyBankWidget::OnClicked() { WrapErrors(PiggyBankDialog::Display(source)); }

} // namespace client
