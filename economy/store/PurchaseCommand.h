#pragma once

#include "state/Commands.h"

namespace game {

// A purchase grants what was shown when the player paid, even if it arrives later, in another game of the same player,
// or after the product has changed.

/// Returns what a purchase would grant now.
SoldProduct DescribeSale(const LivePlayer& player, int productEtid, Time now);
/// Returns the contents of a product that the player fills, such as the piggy bank: its content lists no grants.
inline std::optional<Grant> (*FindPlayerFilledContents)(const LivePlayer& player, int productEtid, Time now) = nullptr;

/// Grants a purchase, once for each transaction id. The result lists the grants.
PlayerCommand CreateApplyTrustedPurchaseCommand(SoldProduct sold, std::string transactionId);
/// Grants the product's current contents, for purchases without a record of what was shown.
PlayerCommand CreateApplyTrustedPurchaseCommand(int etid, std::string transactionId);
void AddPurchaseCommands(CommandTable& commands);

} // namespace game
