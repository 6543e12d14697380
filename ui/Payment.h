#pragma once

#include "content/KnownETs.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/core/Task.h"
#include "state/FeatureHooks.h"

namespace client {

/// Exists during each payment and each rewarded video. Prevents a second payment or video at the same time. Taps are
/// ignored for a moment when it is created and destroyed.
class PaymentScope : public ReentrancyGuard {
public:
    PaymentScope();
    ~PaymentScope();
};

/// A price in coins, gems or another resource.
struct ResourcePrice {
    int Amount = 0;
    int Etid = game::KnownETs::Coins;
};

/// Something that a screen sells for coins or another resource, such as more time or a hint.
struct PaidOffer {
    /// Returns the current price; none if the offer is no longer for sale. Called again when the player pays.
    std::function<std::optional<ResourcePrice>()> Price;
    /// Returns the commands that take the price and grant the goods. They are run and saved together.
    std::function<std::vector<game::PlayerCommand>(ResourcePrice price)> Buy;
    /// Called if the player cannot afford the price.
    game::FeatureHooks::Shopping (*OpenShop)() = [] {
        return game::FeatureHooks::OpenShop(game::ShoppingContext::Coins);
    };
};

struct PaymentResult {
    bool IsPaid = false;
    std::vector<game::PlayerCommandResult> Answers; // results of the commands from PaidOffer::Buy
    explicit operator bool() const { return IsPaid; }
};

/// Pays for an offer. If the player cannot afford it, opens the shop instead. Apply the effect only if `IsPaid` is
/// true.
platform::Task<PaymentResult> Pay(PaidOffer offer);

/// Returns an offer that sells a resource, such as a power-up, at its current price.
PaidOffer OfferResource(int etid, int amount, std::string source, int currencyEtid = game::KnownETs::Coins);
/// Returns an offer to pay coins for an effect. The caller applies the effect after the payment.
PaidOffer OfferForCoins(std::function<std::optional<ResourcePrice>()> price, std::string source,
                        std::vector<game::PlayerCommand> recordCommands = {});

bool CanPay(ResourcePrice price);

/// Registers a handler that ignores taps for a moment after each payment, so that a double tap does not pay twice.
/// Payments in stamps are an exception.
void IgnoreTapsAfterSpending(game::LivePlayer& player);

} // namespace client
