#pragma once

#include "state/Commands.h"

namespace game {

/// Gives what the store has sold: once for each transaction, however often it is sent. The answer tells what was given.
PlayerCommand CreateApplyTrustedPurchaseCommand(int etid, std::string transactionId,
                                                const std::vector<Grant>& overrideGrants = {});
void AddPurchaseCommands(CommandTable& commands);

/// The player's flag: he is about to begin a subscription. What then comes without it is a renewal.
constexpr const char* SubscriptionBegins = "subscription_begins";

/// The player's note that a transaction was given. It stays as long as the store still calls it unfinished; then it is
/// set to 0, and the next purchase takes it away.
inline const std::string PurchaseFlagPrefix = "purchase_";

} // namespace game
