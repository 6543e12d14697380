#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Everything countable that a player owns: coins, gems, power-ups, experience, event currencies.

int GetResourceValue(const LivePlayer& player, int etid, Time now, bool includeExpiring = true);
int GetCoins(const LivePlayer& player, Time now);
int GetGems(const LivePlayer& player, Time now);
int GetResourceMaxValue(const LivePlayer& player, int etid);
/// Returns the amount at which a regenerating resource is full.
int GetRegeneratingResourceMaxValue(const LivePlayer& player, int etid);

/// Adds `amount` units of a resource to the player, or removes units if `amount` is negative. Returns the new amount.
/// It is clamped to the limits of the resource, so check first whether the player can pay.
int GrantResource(LivePlayer& player, int etid, int amount, Time now, const GrantContext& context);
/// Sets the amount in the wallet, clamped to the limits of the resource.
int SetResourceValue(LivePlayer& player, int etid, int newValue, Time now, const GrantContext& context);

/// The number of units that expire. `first` and `last` are the times when the first and the last of them expire.
struct ExpiringUnits {
    int count = 0;
    Time first, last; // the current time if there are no such units
};
ExpiringUnits GetExpiringResourceValue(const LivePlayer& player, int etid, Time now);
/// Gives the player units that expire. Returns how many such units the player then has. The new units expire
/// `expirationSeconds` after the last unit that the player already has, or after `now` if there is none.
int GrantExpiringResource(LivePlayer& player, int etid, int amount, Time now, int expirationSeconds,
                          const GrantContext& context);

/// Gives the player the coin that was hidden under a letter. Throws if the letter hides anything else.
void RedeemCoin(LivePlayer& player, const CoinLetter& letter, Time now);

/// Adds each missing resource that has an initial amount to the player's wallet. For example, an update of the content
/// may have added one.
void AssertAllResourceInitialValues(LivePlayer& player, Time now);

// --- Discounts, in percent. Only the highest one applies; lower ones are paused meanwhile.
int GetResourceDiscount(const Player& player, int etid, Time now);
std::vector<DiscountedResource> GetResourceDiscounts(const Player& player, int etid, Time now);
void GrantResourceDiscount(LivePlayer& player, int etid, int percentage, Time now, int expirationSeconds,
                           const GrantContext& context);

int GetKeepStreakCoinCost(const LivePlayer& player, int streak);

/// Creates a command that gives a resource to the player, or takes it if the amount is negative.
PlayerCommand CreateGrantResourceCommand(int etid, int amount, std::string source, std::string exchangedEtName = {});
void AddResourceCommands(CommandTable& commands);

} // namespace game
