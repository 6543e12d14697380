#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// One way to pay for a resource, available to the player now.
struct ResourceConversionCandidate {
    const ResourceConversionStrategy* Strategy = nullptr; // points into the content
    int DerivedPrice = 0;                                 // after the discount
    int DiscountPercentage = 0;
    int DiscountSaved = 0;
};

/// The price of an amount of one resource in another one, at a given time.
struct ResourceConversionOffer {
    int CurrencyDesiredEtid = 0, CurrencyDesiredAmount = 0;
    int CurrencyToPayEtid = 0, CurrencyToPayAmount = 0;
    int DiscountPercentage = 0, DiscountSaved = 0;
    int NetExtra = 0;                                    // what is left after paying; negative: what is missing
    std::vector<ResourceConversionCandidate> Candidates; // the cheapest first, which is the one offered

    bool Completeable() const { return NetExtra >= 0; }
};

/// Returns the price by the resource's content. Logs the reason and returns none if the resource cannot be bought like
/// this.
std::optional<ResourceConversionOffer> GetResourcePrice(const LivePlayer& player, int desiredEtid, int amount,
                                                        int currencyToPayEtid, Time now);
/// Returns the price to charge. For some players the backend overrides the coin prices of power-ups.
std::optional<ResourceConversionOffer> GetResourceOffer(const LivePlayer& player, int desiredEtid, int amount, Time now,
                                                        int currencyToPayEtid);
/// Returns the price in coins; 0 if the resource cannot be bought.
int GetPremiumPrice(const LivePlayer& player, int desiredEtid, int amount, Time now);

/// Exchanges the two resources. The caller has checked that the player can pay.
void ExecuteOffer(const ResourceConversionOffer& offer, LivePlayer& player, Time now, const std::string& source);

/// Buys at the price that applies when the command runs. The source names the screen for analytics.
PlayerCommand CreateResourceConversionCommand(int desiredEtid, int amount, std::string source, int currencyToUseEtid);
void AddResourceConversionCommands(CommandTable& commands);

} // namespace game
