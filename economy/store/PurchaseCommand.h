#pragma once

#include "state/Commands.h"

namespace game {

// A purchase grants what the player was shown when paying, even if the product has changed since.

/// Returns what a purchase of the product would grant now.
SoldProduct DescribeSale(const LivePlayer& player, int productEtid, Time now);
/// Returns the contents of a product that depend on the player, such as the coins in the piggy bank.
inline std::optional<Grant> (*FindPlayerFilledContents)(const LivePlayer& player, int productEtid, Time now) = nullptr;

/// Creates a command that grants a purchase, unless a purchase with this transaction id was already granted. The
/// command's result lists the grants.
PlayerCommand CreateApplyTrustedPurchaseCommand(SoldProduct sold, std::string transactionId);
/// Like the function above, but grants what the product contains when the command runs.
PlayerCommand CreateApplyTrustedPurchaseCommand(int etid, std::string transactionId);
void AddPurchaseCommands(CommandTable& commands);

} // namespace game
