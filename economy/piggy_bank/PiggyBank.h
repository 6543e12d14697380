#pragma once

#include "state/Commands.h"

namespace game {

/// The player's piggy bank. Each turn adds coins to it, except in matches of a wacky mode. Once it contains enough, the
/// player may buy its contents for real money, which empties it.
struct PiggyBankContents {
    const PiggyBankComponent* Content; // settings of this bank; once it is emptied, the player may get another bank
    int Etid = 0;
    int Amount = 0; // coins in the bank; may exceed the capacity
    std::optional<Time> NextReminder;

    int ShownAmount() const { return std::min(Amount, Content->fill_amount()); }
    bool IsFull() const { return Amount >= Content->fill_amount(); }
    bool CanPurchase() const { return Amount >= Content->purchase_amount(); }
    /// Whether the cooldown since the last reminder is over.
    bool IsReminderDue(Time now) const;
    /// Returns the coins that a purchase gives. It is at least the minimum amount, even if another purchase has just
    /// emptied the bank.
    Grant PurchasedGrant() const;
};
/// Returns the player's piggy bank. If the player has none yet, returns the bank that the next turn would create.
/// Returns nothing if the content has no bank for this player.
std::optional<PiggyBankContents> GetPiggyBank(const LivePlayer& player, Time now);

PlayerCommand CreateFillPiggyBankCommand(int amount);
PlayerCommand CreateResetPiggyBankCommand();
/// Starts the cooldown before the next reminder to buy the contents of the piggy bank.
PlayerCommand CreateResetPiggyBankReminderCommand();
void AddPiggyBankCommands(CommandTable& commands);

} // namespace game
