#pragma once

#include "ui/BaseDialog.h"
#include "ui/Features.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// Greets a player who returns after a week or a month, and gives them a free pack.
class WelcomeBackPackDialog : public AnswerDialog<bool> {
public:
    /// Opens the dialog if a pack is due, and returns true after the player has closed it. Returns false if no pack is
    /// due.
    static platform::Task<bool> TryDisplay();
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    std::vector<platform::Ref<ShopBundleSingleItem>> items;
};

void RegisterWelcomeBackPack(Features& features);

} // namespace client
