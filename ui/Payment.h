#pragma once

#include "content/KnownETs.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/core/Task.h"
#include "state/FeatureHooks.h"

namespace client {

/// Exists during each payment in coins or money and during each rewarded video. Prevents a second payment or video at
/// the same time. Taps are ignored for a moment when it is created and destroyed.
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
    /// Called if the player cannot afford the price. The offer stays open, so the player can try again after visiting
    /// the shop.
    game::FeatureHooks::Shopping (*OpenShop)() = [] {
        return game::FeatureHooks::OpenShop(game::ShoppingContext::Coins);
    };
};

struct PaymentResult {
    bool IsPaid = false;
    std::vector<game::PlayerCommandResult> Answers; // the results of the commands
    explicit operator bool() const { return IsPaid; }
};

/// Pays for an offer. Does nothing while another payment is running. Apply the effect only after success: `if (co_await
/// Pay(offer)) timer.AddTime(30s);`
platform::Task<PaymentResult> Pay(PaidOffer offer);

/// Offers a resource, such as a power-up, at the player's current price.
PaidOffer OfferResource(int etid, int amount, std::string source, int currencyEtid = game::KnownETs::Coins);
/// Offers an effect for coins. The screen applies the effect itself after the payment. `recordCommands` are commands
/// that run with the payment, for example to save that the effect was bought.
PaidOffer OfferForCoins(std::function<std::optional<ResourcePrice>()> price, std::string source,
                        std::vector<game::PlayerCommand> recordCommands = {});

bool CanPay(ResourcePrice price);

/// Ignores taps for a moment after each command that takes a resource from the player, so that a double tap does not
/// pay twice. Payments in stamps are exempt, since players make several in quick succession.
void IgnoreTapsAfterSpending(game::LivePlayer& player);

} // namespace client
