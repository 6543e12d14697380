#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Everything countable that a player holds: coins, gems, power-ups, experience, event currencies. The amount of a
// resource is that in the wallet plus the units that have yet to expire.

int GetResourceValue(const LivePlayer& player, int etid, Time now, bool includeExpiring = true);
int GetCoins(const LivePlayer& player, Time now);
int GetGems(const LivePlayer& player, Time now);
int GetResourceMaxValue(const LivePlayer& player, int etid);
/// Returns the amount at which regeneration stops.
int GetRegeneratingResourceMaxValue(const LivePlayer& player, int etid);

/// Adds the amount, or deducts it if negative, beginning with the units that expire first. Clamps the wallet to the
/// limits of the resource: check first whether the player can pay. Returns the new amount.
int GrantResource(LivePlayer& player, int etid, int amount, Time now, const GrantContext& why);
/// Sets the amount in the wallet, clamped to the limits of the resource.
int SetResourceValue(LivePlayer& player, int etid, int newValue, Time now, const GrantContext& why);

/// The number of units that have yet to expire, and when the first and the last of them do.
struct ExpiringUnits {
    int count = 0;
    Time first, last; // the current time if there are none
};
ExpiringUnits GetExpiringResourceValue(const LivePlayer& player, int etid, Time now);
/// Adds units that expire after the last one held. Returns the new number of units.
int GrantExpiringResource(LivePlayer& player, int etid, int amount, Time now, int expirationSeconds,
                          const GrantContext& why);

/// Gives the coin that lay under a letter. Throws for letters that hide anything else.
void RedeemCoin(LivePlayer& player, const CoinLetter& letter, Time now);

/// Writes the initial value of every resource that the wallet does not know yet.
void AssertAllResourceInitialValues(LivePlayer& player, Time now);

// --- Discounts, in percent. The highest one applies; lower ones are paused meanwhile.
int GetResourceDiscount(const Player& player, int etid, Time now);
std::vector<DiscountedResource> GetResourceDiscounts(const Player& player, int etid, Time now);
void GrantResourceDiscount(LivePlayer& player, int etid, int percentage, Time now, int expirationSeconds,
                           const GrantContext& why);

int GetKeepStreakCoinCost(const LivePlayer& player, int streak);

/// Creates the command with which a screen takes a price (a negative amount) or gives a reward.
PlayerCommand CreateGrantResourceCommand(int etid, int amount, std::string source, std::string exchangedEtName = {});
void AddResourceCommands(CommandTable& commands);

} // namespace game
