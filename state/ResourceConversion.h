#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// One way to pay for a resource. The player meets its requirements, but may not have enough to pay.
struct ResourceConversionCandidate {
    const ResourceConversionStrategy* Strategy = nullptr; // owned by the game's content
    int DerivedPrice = 0;                                 // the price after the discount
    int DiscountPercentage = 0;
    int DiscountSaved = 0;
};

/// The price for an amount of one resource, paid in another resource, at a given time.
struct ResourceConversionOffer {
    int CurrencyDesiredEtid = 0, CurrencyDesiredAmount = 0;
    int CurrencyToPayEtid = 0, CurrencyToPayAmount = 0;
    int DiscountPercentage = 0, DiscountSaved = 0;
    int NetExtra = 0; // the player's balance after paying; if negative, the amount that is missing
    std::vector<ResourceConversionCandidate> Candidates; // cheapest first; empty if the service sets the price

    bool Completeable() const { return NetExtra >= 0; }
};

/// Returns the price that the resource's content record defines. If the resource cannot be bought with this currency,
/// logs the reason and returns none.
std::optional<ResourceConversionOffer> GetResourcePrice(const LivePlayer& player, int desiredEtid, int amount,
                                                        int currencyToPayEtid, Time now);
/// Returns the price that the player has to pay. For some players, the service overrides the prices of power-ups in
/// coins.
std::optional<ResourceConversionOffer> GetResourceOffer(const LivePlayer& player, int desiredEtid, int amount, Time now,
                                                        int currencyToPayEtid);
/// Returns the price in coins; 0 if the resource is not sold for coins.
int GetPremiumPrice(const LivePlayer& player, int desiredEtid, int amount, Time now);

/// Deducts the price and adds the bought resource. Call it only after checking that the player can pay.
void ExecuteOffer(const ResourceConversionOffer& offer, LivePlayer& player, Time now, const std::string& source);

/// Creates a command that buys a resource at the price that applies when the command runs. `source` is the name of the
/// screen, for analytics.
PlayerCommand CreateResourceConversionCommand(int desiredEtid, int amount, std::string source, int currencyToUseEtid);
void AddResourceConversionCommands(CommandTable& commands);

} // namespace game
