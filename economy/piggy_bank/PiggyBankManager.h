#pragma once

#include "economy/piggy_bank/PiggyBank.h"
#include "platform/core/Task.h"

namespace client {

struct Features;

/// The player's piggy bank, for matches, the home screen and its own screens.
class PiggyBankManager : public platform::Object {
public:
    void Init();
    /// Returns the player's bank; none until the feature is unlocked.
    static std::optional<game::PiggyBankContents> Bank();
    /// Whether a running offer sells as many coins for less. The dialog then says so.
    static bool IsCheaperElsewhere();
    static bool IsUnlocked() { return Bank().has_value(); }

    /// Adds the coins of one turn. Returns whether that has filled the bank.
    platform::Task<bool> Fill();
    /// Buys the contents and celebrates that. Returns whether the player bought them.
    platform::DetachedTask<bool> Buy();
    /// Opens the dialog when the bank can be bought and a reminder is due.
    static platform::Task<bool> Remind();

private:
    void OnPurchased(const game::ConsumablePurchasedModelEvent& event);
};

void RegisterPiggyBank(Features& features);

} // namespace client
