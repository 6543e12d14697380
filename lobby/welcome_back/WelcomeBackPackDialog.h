#pragma once

#include "ui/BaseDialog.h"
#include "ui/Features.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// Greets a player who was away for a week or a month, with a free pack.
class WelcomeBackPackDialog : public AnswerDialog<bool> {
public:
    /// Returns whether there was a pack, once the dialog is closed.
    static platform::Task<bool> TryDisplay();
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    std::vector<platform::Ref<ShopBundleSingleItem>> items;
};

void RegisterWelcomeBackPack(Features& features);

} // namespace client
