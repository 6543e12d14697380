#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Shows a reward that a player gets only once, and gives it when the dialog closes.
class SingleTimeGrantDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(int rewardEtid);
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    int EntityTemplateId() const;

    platform::Ref<platform::Text> HeaderText, BodyText, QuantityLabel, BalanceLabel;
    platform::Ref<platform::Node> Icon;
};

} // namespace client
