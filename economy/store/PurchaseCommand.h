#pragma once

#include "state/Commands.h"

namespace game {

// A purchase grants what the player was shown when paying. That also holds if it is completed late, in another saved
// game of the same player, or after the content of the product has changed.

/// Returns what a purchase of the product would grant now.
SoldProduct DescribeSale(const LivePlayer& player, int productEtid, Time now);
/// Returns the contents of a product that depend on the player, such as the coins in the piggy bank. The content record
/// of such a product lists no grants.
inline std::optional<Grant> (*FindPlayerFilledContents)(const LivePlayer& player, int productEtid, Time now) = nullptr;

/// Grants a purchase. A transaction id that was granted before grants nothing. The result lists the grants.
PlayerCommand CreateApplyTrustedPurchaseCommand(SoldProduct sold, std::string transactionId);
/// Grants a purchase of which only the product is known, because an older version of the game has recorded it. So it
/// grants what the product contains now.
PlayerCommand CreateApplyTrustedPurchaseCommand(int etid, std::string transactionId);
void AddPurchaseCommands(CommandTable& commands);

} // namespace game
