#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// One way to pay for a resource that is open to the player now.
struct ResourceConversionCandidate {
    const ResourceConversionStrategy* Strategy = nullptr; // of the content
    int DerivedPrice = 0;                                 // after the discount
    int DiscountPercentage = 0;
    int DiscountSaved = 0;
};

/// What an amount of a resource costs in another one at a certain moment.
struct ResourceConversionOffer {
    int CurrencyDesiredEtid = 0, CurrencyDesiredAmount = 0;
    int CurrencyToPayEtid = 0, CurrencyToPayAmount = 0;
    int DiscountPercentage = 0, DiscountSaved = 0;
    int NetExtra = 0;                                    // what is left after paying; negative: what is missing
    std::vector<ResourceConversionCandidate> Candidates; // the cheapest first: that one is offered

    bool Completeable() const { return NetExtra >= 0; }
};

/// The price by the content of the resource; none, and a line in the log, when it cannot be bought like this.
std::optional<ResourceConversionOffer> GetResourcePrice(const LivePlayer& player, int desiredEtid, int amount,
                                                        int currencyToPayEtid, Time now);
/// The price to ask, for everybody who sells: for some players the backend sets the coin prices of power-ups.
std::optional<ResourceConversionOffer> GetResourceOffer(const LivePlayer& player, int desiredEtid, int amount, Time now,
                                                        int currencyToPayEtid);
/// In coins; 0 when it cannot be bought.
int GetPremiumPrice(const LivePlayer& player, int desiredEtid, int amount, Time now);

/// Gives and takes what was offered. Who calls this has seen that the player can pay.
void ExecuteOffer(const ResourceConversionOffer& offer, LivePlayer& player, Time now, const std::string& source);

/// Buys at the price of the moment in which the command runs. The source tells analytics which screen asked.
PlayerCommand CreateResourceConversionCommand(int desiredEtid, int amount, std::string source, int currencyToUseEtid);
void AddResourceConversionCommands(CommandTable& commands);

} // namespace game
