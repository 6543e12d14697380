#include "ui/Payment.h"
#include "platform/core/ReentrancyGuard.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "state/ISimulationManager.h"
#include "state/ResourceConversion.h"
#include "state/Resources.h"
#include "ui/DialogAnimations.h"
#include "ui/UIManager.h"

namespace client {

namespace {
bool isPaying = false, isShopOpen = false;
}

PaymentScope::PaymentScope() : ReentrancyGuard(isPaying) {
    if (*this) IgnoreTapsBriefly();
}
PaymentScope::~PaymentScope() {
    if (*this) IgnoreTapsBriefly();
}

void IgnoreTapsAfterSpending(game::LivePlayer& player) {
    // Spending stamps does not block taps, since players spend them by tapping one square after another.
    player.events.On<game::ResourceChangedModelEvent>(*ServiceLocator::UI, [](const auto& event) {
        const bool isStamp = event.resource_changed() == std::to_string(game::KnownETs::TravelWorldCurrency);
        if (event.amount_changed() < 0 && !isStamp) IgnoreTapsBriefly();
    });
}

bool CanPay(ResourcePrice price) {
    return GameState::Player && game::GetResourceValue(*GameState::Player, price.Etid, GameTime::Now()) >= price.Amount;
}

platform::Task<PaymentResult> Pay(PaidOffer offer) {
    std::optional<PaymentScope> payment(std::in_place);
    if (!*payment) co_return PaymentResult();
    const auto price = offer.Price();
    if (!price) co_return PaymentResult();
    if (!CanPay(*price)) {
        // Only one payment can run at a time. Ends this one, so that the player can buy something in the shop.
        payment.reset();
        const ReentrancyGuard guard(isShopOpen);
        if (guard) co_await offer.OpenShop();
        co_return PaymentResult();
    }
    PaymentResult result{.Answers = co_await EnqueueTogether(offer.Buy(*price))};
    result.IsPaid = std::ranges::all_of(result.Answers, &game::PlayerCommandResult::successful);
    co_return result;
}

PaidOffer OfferResource(int etid, int amount, std::string source, int currencyEtid) {
    return {.Price = [=]() -> std::optional<ResourcePrice> {
                if (!GameState::Player) return {};
                const auto offer =
                    game::GetResourceOffer(*GameState::Player, etid, amount, GameTime::Now(), currencyEtid);
                if (!offer || offer->CurrencyToPayAmount < 1) return {}; // the command would reject a price below 1
                return ResourcePrice{offer->CurrencyToPayAmount, offer->CurrencyToPayEtid};
            },
            .Buy =
                [=](ResourcePrice price) {
                    return std::vector{game::CreateResourceConversionCommand(etid, amount, source, price.Etid)};
                }};
}

PaidOffer OfferForCoins(std::function<std::optional<ResourcePrice>()> price, std::string source,
                        std::vector<game::PlayerCommand> recordCommands) {
    return {.Price = std::move(price),
            .Buy = [source = std::move(source), recordCommands = std::move(recordCommands)](ResourcePrice now) {
                std::vector commands{game::CreateGrantResourceCommand(now.Etid, -now.Amount, source)};
                commands.insert(commands.end(), recordCommands.begin(), recordCommands.end());
                return commands;
            }};
}

} // namespace client
