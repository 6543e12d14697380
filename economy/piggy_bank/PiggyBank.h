#pragma once

#include "state/Commands.h"

namespace game {

/// A bank into which each turn of the player drops something. Once enough is in it he may buy what it holds; that
/// empties it, and the next one begins.
struct PiggyBankContents {
    const PiggyBankComponent* Content; // stays with the bank until it is emptied
    int Etid = 0;
    int Amount = 0; // counts on past its capacity
    std::optional<Time> NextReminder;

    int Shown() const { return std::min(Amount, Content->fill_amount()); }
    bool IsFull() const { return Amount >= Content->fill_amount(); }
    bool CanPurchase() const { return Amount >= Content->purchase_amount(); }
    /// Whether the player may be reminded of it by now.
    bool IsReminderDue(Time now) const;
    /// What its buyer gets. He was promised the least amount, even if it was emptied by another purchase meanwhile.
    Grant Worth() const;
};
/// The player's bank, or the one that his next turn would begin. None where the content has none for him.
std::optional<PiggyBankContents> GetPiggyBank(const LivePlayer& player, Time now);

PlayerCommand CreateFillPiggyBankCommand(int amount);
PlayerCommand CreateResetPiggyBankCommand();
/// He has seen it: the next reminder waits for its whole pause.
PlayerCommand CreateResetPiggyBankReminderCommand();
void AddPiggyBankCommands(CommandTable& commands);

} // namespace game
