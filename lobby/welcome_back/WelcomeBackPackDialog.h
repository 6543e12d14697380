#pragma once

#include "ui/BaseDialog.h"
#include "ui/Features.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// Greets a player who returns after at least a week, and gives them a free pack. After 30 days, it is a different
/// pack.
class WelcomeBackPackDialog : public AnswerDialog<bool> {
public:
    /// If a pack is due, gives it to the player, shows it, and returns true after the player has closed the dialog.
    /// Returns false if no pack is due.
    static platform::Task<bool> TryDisplay();
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    std::vector<platform::Ref<ShopBundleSingleItem>> items;
};

void RegisterWelcomeBackPack(Features& features);

} // namespace client
