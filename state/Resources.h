#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Everything countable that a player holds: coins, gems, power-ups, experience, event currencies. The amount of a
// resource is what the wallet holds plus the units that expire and have not yet.

int GetResourceValue(const LivePlayer& player, int etid, Time now, bool includeExpiring = true);
int GetCoins(const LivePlayer& player, Time now);
int GetGems(const LivePlayer& player, Time now);
int GetResourceMaxValue(const LivePlayer& player, int etid);
/// Where regeneration ends.
int GetRegeneratingResourceMaxValue(const LivePlayer& player, int etid);

/// Gives, or takes when the amount is negative: expiring units first, the earliest first of all. The wallet stays
/// within the limits of the resource; who must not overspend asks first. The new amount.
int GrantResource(LivePlayer& player, int etid, int amount, Time now, const GrantContext& why);
/// Sets what the wallet holds, within its limits.
int SetResourceValue(LivePlayer& player, int etid, int newValue, Time now, const GrantContext& why);

/// Units that are still good, and when the first and the last of them end.
struct ExpiringUnits {
    int count = 0;
    Time first, last; // the time of asking when there are none
};
ExpiringUnits GetExpiringResourceValue(const LivePlayer& player, int etid, Time now);
/// Adds units that queue behind those already held. How many are held afterwards.
int GrantExpiringResource(LivePlayer& player, int etid, int amount, Time now, int expirationSeconds,
                          const GrantContext& why);

/// Gives the coin that lay under a letter. Throws for letters that hide anything else.
void RedeemCoin(LivePlayer& player, const CoinLetter& letter, Time now);

/// Writes the initial value of every resource that the wallet does not know yet.
void AssertAllResourceInitialValues(LivePlayer& player, Time now);

// --- Discounts, in percent. The highest one runs; the others wait for it.
int GetResourceDiscount(const Player& player, int etid, Time now);
std::vector<DiscountedResource> GetResourceDiscounts(const Player& player, int etid, Time now);
void GrantResourceDiscount(LivePlayer& player, int etid, int percentage, Time now, int expirationSeconds,
                           const GrantContext& why);

int GetKeepStreakCoinCost(const LivePlayer& player, int streak);

/// A change made by a screen: a price (negative) or a reward.
PlayerCommand CreateGrantResourceCommand(int etid, int amount, std::string source, std::string exchangedEtName = {});
void AddResourceCommands(CommandTable& commands);

} // namespace game
