#include "ui/widgets/CurrencyButton.h"

#include "app/util/Culture.h"
#include "platform/core/Log.h"
#include "platform/draw/Image.h"
#include "ui/Colors.h"
#include "ui/Icons.h"

namespace client {

void CurrencyButton::Describe(platform::Description& d) {
    d.Bind<&CurrencyButton::CurrencyLabel, &CurrencyButton::IconContainer>();
    d.Optional<&CurrencyButton::pill, &CurrencyButton::pillWhenUnaffordable>();
}

void CurrencyButton::SetCurrency(const game::Requirement& req) {
    if (req.requirement_type() != game::ResourceRequirement)
        return logger.Error("Unhandled requirement type {}", game::RequirementType_Name(req.requirement_type()));
    SetCurrency(req.check_subject_id(), req.check_amount());
}

void CurrencyButton::SetCurrency(int etid, int required) {
    currencyEtid = etid;
    amountRequired = required;
    if (CurrencyLabel) CurrencyLabel->SetText(FormatNumber(required));
    SetIcon(IconContainer, etid);
}

void CurrencyButton::ShowAsUnaffordable(bool isUnaffordable) {
    if (auto* image = node->Get<platform::Image>()) image->SetColour(isUnaffordable ? pillWhenUnaffordable : pill);
    if (CurrencyLabel)
        CurrencyLabel->SetColour(isUnaffordable ? Colors::SpendTextButtonColorInvalid : Colors::SpendTextButtonColor);
}

} // namespace client
