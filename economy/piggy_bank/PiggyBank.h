#pragma once

#include "state/Commands.h"

namespace game {

/// Each turn of the player adds coins to the bank. Once it holds enough, the player may buy its contents; that empties
/// it.
struct PiggyBankContents {
    const PiggyBankComponent* Content; // stays the same until the bank is emptied
    int Etid = 0;
    int Amount = 0; // keeps counting beyond the capacity
    std::optional<Time> NextReminder;

    int Shown() const { return std::min(Amount, Content->fill_amount()); }
    bool IsFull() const { return Amount >= Content->fill_amount(); }
    bool CanPurchase() const { return Amount >= Content->purchase_amount(); }
    /// Whether the cooldown since the last reminder is over.
    bool IsReminderDue(Time now) const;
    /// Returns what a purchase gives: at least the minimum amount, even if another purchase has emptied the bank
    /// meanwhile.
    Grant PurchasedGrant() const;
};
/// Returns the player's bank, or the one that the next turn would start. None if the content has none for the player.
std::optional<PiggyBankContents> GetPiggyBank(const LivePlayer& player, Time now);

PlayerCommand CreateFillPiggyBankCommand(int amount);
PlayerCommand CreateResetPiggyBankCommand();
/// Restarts the cooldown of the reminder.
PlayerCommand CreateResetPiggyBankReminderCommand();
void AddPiggyBankCommands(CommandTable& commands);

} // namespace game
