#pragma once

#include "state/Commands.h"

namespace game {

// Whatever was bought is given as it was shown when the player paid, though it arrives later, in another game of his,
// or when the product means something else.

/// What the player gets who buys this now.
SoldProduct DescribeSale(const LivePlayer& player, int productEtid, Time now);
/// What is in a product that the player himself has filled: its record names no rewards.
inline std::optional<Grant> (*FilledByPlayer)(const LivePlayer& player, int productEtid, Time now) = nullptr;

/// Gives what the store has sold: once for each transaction, however often it is sent. The answer tells what was given.
PlayerCommand CreateApplyTrustedPurchaseCommand(SoldProduct sold, std::string transactionId);
/// A product of which nobody knows how it was shown: it gives what it names when it arrives.
PlayerCommand CreateApplyTrustedPurchaseCommand(int etid, std::string transactionId);
void AddPurchaseCommands(CommandTable& commands);

} // namespace game
