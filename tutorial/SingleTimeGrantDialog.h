#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Something that a player gets once in his life, such as for having seen the first lessons. He has it when he closes
/// the dialog.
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
