#pragma once

#include "content/KnownETs.h"
#include "platform/core/Task.h"
#include "state/FeatureHooks.h"

namespace client {

/// Keeps the buttons of a dialog dead while one of them works, however that ends:
///
///     const BusyScope busy(isBusy);
///     if (!busy) co_return;
class BusyScope {
public:
    explicit BusyScope(bool& mark) : mark(std::exchange(mark, true) ? nullptr : &mark) {}
    ~BusyScope() {
        if (mark) *mark = false;
    }
    BusyScope(const BusyScope&) = delete;
    /// False when something else works already.
    explicit operator bool() const { return mark; }

private:
    bool* mark;
};

/// Held by each way to pay while it works, with coins, money or the time for a video: one at a time in the whole game.
/// Fingers that are down when it begins or ends tap nothing more.
class PaymentScope : public BusyScope {
public:
    PaymentScope();
    ~PaymentScope();
};

/// What something costs in coins, gems or another resource.
struct ResourcePrice {
    int Amount = 0;
    int Etid = game::KnownETs::Coins;
};

/// Something that a screen offers for resources: more time, a hint, another try.
struct PaidOffer {
    /// Asked again at the moment of paying: what the player saw may have changed. None: it is no longer for sale.
    std::function<std::optional<ResourcePrice>()> Price;
    /// What pays and gives, run together and saved together.
    std::function<std::vector<game::PlayerCommand>(ResourcePrice price)> Buy;
    /// Where the player goes who has too little. The offer stays, and he may tap again.
    game::FeatureHooks::Shopping (*OpenShop)() = [] {
        return game::FeatureHooks::OpenShop(game::ShoppingContext::Coins);
    };
};

struct PaymentResult {
    bool IsPaid = false;
    std::vector<game::PlayerCommandResult> Answers; // to the commands
    explicit operator bool() const { return IsPaid; }
};

/// One payment at a time in the whole game: a second tap pays nothing. What was paid for happens after its success:
/// `if (co_await Pay(offer)) timer.AddTime(30s);`
platform::Task<PaymentResult> Pay(PaidOffer offer);

/// A power-up and its like at the price that the player has for it now.
PaidOffer OfferResource(int etid, int amount, std::string source, int currencyEtid = game::KnownETs::Coins);
/// An effect that the screen brings about itself, with the commands that note it.
PaidOffer OfferForCoins(std::function<std::optional<ResourcePrice>()> price, std::string source,
                        std::vector<game::PlayerCommand> marks = {});

bool CanPay(ResourcePrice price);

/// Whatever a command takes from the player, but for stamps, touches rest for a moment then: the second of a double tap
/// takes nothing.
void WatchSpending(game::LivePlayer& player);

} // namespace client
