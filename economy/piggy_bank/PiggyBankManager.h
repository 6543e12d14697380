#pragma once

#include "economy/piggy_bank/PiggyBank.h"
#include "platform/core/Task.h"

namespace client {

struct Features;

/// The player's piggy bank, as matches, home and its own screens see it.
class PiggyBankManager : public platform::Object {
public:
    void Init();
    /// None for whoever has not come that far.
    static std::optional<game::PiggyBankContents> Bank();
    /// An offer has as many coins for less: he should know that before he buys these.
    static bool IsCheaperElsewhere();
    static bool IsUnlocked() { return Bank().has_value(); }

    /// What a turn brings. Whether that has filled it.
    platform::Task<bool> Fill();
    /// Buys what it holds, and shows that. Whether it was bought.
    platform::Errand<bool> Buy();
    /// Leads to it once it is worth buying, now and then.
    static platform::Task<bool> Remind();

private:
    void OnPurchased(const game::ConsumablePurchasedModelEvent& event);
};

void RegisterPiggyBank(Features& features);

} // namespace client
