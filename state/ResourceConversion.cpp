#include "state/ResourceConversion.h"

#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "state/Commands.h"
#include "state/FeatureHooks.h"
#include "state/Requirements.h"
#include "state/Resources.h"
#include "state/Tuning.h"
#include "state/UniversalGameConfiguration.h"

namespace game {

using client::StatsProp;

namespace {

int ToInt(double value) {
    using Limits = std::numeric_limits<int>;
    return int(std::clamp(value, double(Limits::min()), double(Limits::max())));
}

float UnitPrice(const ResourceConversionStrategy& strategy) {
    const float multiplier = strategy.conversion_multiplier();
    switch (strategy.conversion_type()) {
    case LinearResourceConversionStrategy: return multiplier;
    case DirectRevealResourceConversionStrategy:
        if (const auto price = FeatureHooks::GetDirectRevealCost(multiplier)) return *price;
        logger.Error("Gameboard was null when determining direct reveal pricing, returning a decent guess: {}",
                     multiplier);
        return multiplier;
    default:
        throw std::logic_error("Unsupported conversion type " +
                               ResourceConversionStrategyType_Name(strategy.conversion_type()));
    }
}

/// Returns the price for `amount` units of the resource, before any discount.
int GeneratePrice(const LivePlayer& player, const ResourceComponent& resource,
                  const ResourceConversionStrategy& strategy, int amount, Time now) {
    const int price = std::max(ToInt(std::floor(UnitPrice(strategy) * float(amount))), strategy.conversion_floor());
    for (const ResourceConversionCostIncrease& increase : resource.conversion_increases())
        if (increase.entity_template_id() == strategy.entity_template_id() &&
            CheckRequirements(increase.requirements(), player, now))
            return ToInt(double(price) + increase.amount()); // only the first price increase that applies is added
    return price;
}

ResourceConversionCandidate MakeCandidate(const LivePlayer& player, const ResourceComponent& resource,
                                          const ResourceConversionStrategy& strategy, int desiredEtid, int amount,
                                          Time now) {
    ResourceConversionCandidate candidate{&strategy, GeneratePrice(player, resource, strategy, amount, now)};
    if (!strategy.can_be_discounted()) return candidate;
    candidate.DiscountPercentage = GetResourceDiscount(player, desiredEtid, now);
    const float fraction = std::clamp(float(candidate.DiscountPercentage) / 100, 0.f, 1.f);
    candidate.DiscountSaved = ToInt(std::nearbyint(fraction * float(candidate.DerivedPrice)));
    candidate.DerivedPrice -= candidate.DiscountSaved;
    return candidate;
}

ResourceConversionOffer MakeOffer(const LivePlayer& player, int desiredEtid, int amount, int currencyEtid, int price,
                                  Time now) {
    ResourceConversionOffer offer{desiredEtid, amount, currencyEtid, price};
    offer.NetExtra = ToInt(double(GetResourceValue(player, currencyEtid, now)) - price);
    return offer;
}

/// Returns the price in coins for one power-up, if the service has set one for this player; otherwise 0.
int ConfiguredPrice(const LivePlayer& player, int etid) {
    const auto* backend = BackendTuning(player);
    if (!backend) return 0;
    switch (etid) {
    case KnownETs::PowerUpSwap: return backend->PowerupCost1();
    case KnownETs::PowerUpHint: return backend->PowerupCost2();
    case KnownETs::PowerUpTimeExtend: return backend->PowerupCost3();
    case KnownETs::PowerUpSuperSwap: return backend->PowerupCost4();
    default: return 0;
    }
}

template <class... Values> std::nullopt_t Refuse(fmt::format_string<Values...> reason, Values&&... values) {
    logger.Error("{}", fmt::format(reason, std::forward<Values>(values)...));
    return std::nullopt;
}

} // namespace

std::optional<ResourceConversionOffer> GetResourcePrice(const LivePlayer& player, int desiredEtid, int amount,
                                                        int currencyToPayEtid, Time now) {
    const auto& templates = player.Templates();
    if (amount < 0) return Refuse("Can't convert negative values {}", amount);
    if (!templates.GetEntityTemplateById(desiredEtid))
        return Refuse("Couldn't find entity template by id {}", desiredEtid);
    if (!templates.GetEntityTemplateById(currencyToPayEtid))
        return Refuse("Couldn't find a using entity template by id {}", currencyToPayEtid);
    const auto* resource = FindComponent<ResourceComponent>(player, desiredEtid);
    if (!resource) return Refuse("Desired etid was not a resource {}", desiredEtid);
    if (std::int64_t(GetResourceValue(player, desiredEtid, now)) + amount > resource->max_value())
        return Refuse("Purchasing this resource would cause the player to overflow {} {}", desiredEtid, amount);
    if (!FindComponent<ResourceComponent>(player, currencyToPayEtid))
        return Refuse("Source wasn't a resource {}", currencyToPayEtid);

    std::vector<ResourceConversionCandidate> candidates;
    for (const ResourceConversionStrategy& strategy : resource->conversion_options())
        if (strategy.entity_template_id() == currencyToPayEtid &&
            CheckRequirements(strategy.requirements(), player, now))
            candidates.push_back(MakeCandidate(player, *resource, strategy, desiredEtid, amount, now));
    if (candidates.empty()) return Refuse("{} could not be purchased with {}", desiredEtid, currencyToPayEtid);
    std::ranges::stable_sort(candidates, {}, &ResourceConversionCandidate::DerivedPrice);

    const ResourceConversionCandidate& cheapest = candidates.front();
    auto offer = MakeOffer(player, desiredEtid, amount, currencyToPayEtid, cheapest.DerivedPrice, now);
    offer.DiscountPercentage = cheapest.DiscountPercentage;
    offer.DiscountSaved = cheapest.DiscountSaved;
    offer.Candidates = std::move(candidates);
    return offer;
}

std::optional<ResourceConversionOffer> GetResourceOffer(const LivePlayer& player, int desiredEtid, int amount, Time now,
                                                        int currencyToPayEtid) {
    const int price = currencyToPayEtid == KnownETs::Coins ? ConfiguredPrice(player, desiredEtid) : 0;
    if (price < 1) return GetResourcePrice(player, desiredEtid, amount, currencyToPayEtid, now);
    return MakeOffer(player, desiredEtid, amount, currencyToPayEtid, ToInt(double(price) * amount), now);
}

int GetPremiumPrice(const LivePlayer& player, int desiredEtid, int amount, Time now) {
    const auto offer = GetResourceOffer(player, desiredEtid, amount, now, KnownETs::Coins);
    return offer ? offer->CurrencyToPayAmount : 0;
}

void ExecuteOffer(const ResourceConversionOffer& offer, LivePlayer& player, Time now, const std::string& source) {
    const auto exchange = [&](int etid, int amount, int otherEtid, int otherAmount) {
        GrantResource(
            player, etid, amount, now,
            GrantContext(GrantContextType::ResourceConversion, {{StatsProp::additional_source, source},
                                                                {StatsProp::exchanged_entity_template_name,
                                                                 player.Templates().GetEntityTemplateName(otherEtid)},
                                                                {StatsProp::exchanged_quantity, otherAmount}}));
    };
    exchange(offer.CurrencyDesiredEtid, offer.CurrencyDesiredAmount, offer.CurrencyToPayEtid,
             offer.CurrencyToPayAmount);
    exchange(offer.CurrencyToPayEtid, -offer.CurrencyToPayAmount, offer.CurrencyDesiredEtid,
             offer.CurrencyDesiredAmount);
}

PlayerCommand CreateResourceConversionCommand(int desiredEtid, int amount, std::string source, int currencyToUseEtid) {
    ResourceConversionCommand payload;
    payload.set_currency_desired_etid(desiredEtid);
    payload.set_currency_desired_amount(amount);
    payload.set_currency_to_use_etid(currencyToUseEtid);
    payload.set_source(std::move(source));
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ResourceConversionCommand& command, CommandScope& scope) {
    const int desired = command.currency_desired_etid(), amount = command.currency_desired_amount();
    const int currency = command.currency_to_use_etid();
    logger.Info("Executing resource conversion command buying {} x {} ", desired, currency);
    if (amount < 1) return ErrorResult("Can't convert to non positive number");
    const auto offer = GetResourceOffer(scope.player, desired, amount, scope.now, currency);
    if (!offer) return ErrorResult(fmt::format("Couldn't convert resource {} {}", desired, amount));
    if (!offer->Completeable()) return ErrorResult(fmt::format("Couldn't afford resource {} {}", desired, amount));
    const int price = offer->CurrencyToPayAmount;
    if (price < 1) return ErrorResult(fmt::format("Bad currency conversion amount returned {} x {}", price, currency));

    ExecuteOffer(*offer, scope.player, scope.now, command.source());
    ResourceConvertedModelEvent event;
    event.set_currency_desired_etid(std::to_string(desired));
    event.set_currency_desired_amount(amount);
    event.set_currency_to_use_etid(std::to_string(currency));
    event.set_currency_to_use_amount(price);
    scope.player.Raise(std::move(event), std::to_string(desired));
    return OkResult();
}

void AddResourceConversionCommands(CommandTable& commands) { commands.Add<ResourceConversionCommand>(); }

} // namespace game
