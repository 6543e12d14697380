#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// A reward that a player gets only once, such as for the first lessons. It is granted when the dialog closes.
class SingleTimeGrantDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(int rewardEtid);
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    int EntityTemplateId() const;

    platform::Ref<platform::Text> HeaderText, BodyText, QuantityLabel, CoinLabel;
    platform::Ref<platform::Node> Icon;
};

} // namespace client
