#pragma once

#include "economy/piggy_bank/PiggyBank.h"
#include "platform/core/Task.h"

namespace client {

struct Features;

/// Gives matches and screens access to the player's piggy bank.
class PiggyBankManager : public platform::Object {
public:
    void Init();
    /// Returns the player's bank; none until the feature is unlocked.
    static std::optional<game::PiggyBankContents> Bank();
    /// Whether the player can get at least as many coins elsewhere without paying more: from a running offer, or from
    /// the bundle for new players. The piggy bank's dialog then says so.
    static bool IsCheaperElsewhere();
    static bool IsUnlocked() { return Bank().has_value(); }

    /// Adds the coins for one turn. Returns whether this has filled the bank.
    platform::Task<bool> Fill();
    /// Buys the contents and shows a celebration. Returns whether the player bought them.
    platform::DetachedTask<bool> Buy();
    /// Opens the dialog if the contents can be bought and a reminder is due.
    static platform::Task<bool> Remind();

private:
    void OnPurchased(const game::ConsumablePurchasedModelEvent& event);
};

void RegisterPiggyBank(Features& features);

} // namespace client
