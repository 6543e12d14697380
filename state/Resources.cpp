#include "state/Resources.h"

#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "state/Commands.h"
#include "state/Levels.h"
#include "state/Requirements.h"
#include "state/ResourceStats.h"
#include "state/Tuning.h"
#include "state/UniversalGameConfiguration.h"

namespace game {

using std::chrono::seconds;

namespace {

const ResourceComponent* FindResource(const LivePlayer& player, int etid) {
    const EntityTemplate* record = player.Templates().GetEntityTemplateById(etid);
    const auto* resource = FindComponent<ResourceComponent>(record);
    if (record && !resource) logger.Error("{} wasn't a resource", etid);
    return resource;
}

bool IsInWallet(const ResourceComponent& resource) {
    if (resource.storage() == WalletStorageLocation) return true;
    logger.Error("Unsupported resource location {}", ResourceStoragelocation_Name(resource.storage()));
    return false;
}

bool HasTag(const LivePlayer& player, int etid, EntityTag tag) {
    const EntityTemplate* record = player.Templates().GetEntityTemplateById(etid);
    return record && client::Contains(record->tags(), int(tag));
}

int GetInitialResourceValue(const LivePlayer& player, const ResourceComponent& resource, Time now) {
    for (const InitialValue& initial : resource.initial_values())
        if (CheckRequirements(initial.requirements(), player, now)) return initial.value();
    return 0;
}

/// Removes expired units of all resources, and sorts the remaining ones by expiry time.
void FlushAndSortExpiringWallet(LivePlayer& player, Time now) {
    for (auto& [etid, units] : *player.record.mutable_expiring_wallet()) {
        auto& expirations = *units.mutable_expirations();
        const int countBefore = expirations.size();
        expirations.erase(
            std::remove_if(expirations.begin(), expirations.end(), [&](const auto& end) { return ToTime(end) <= now; }),
            expirations.end());
        std::ranges::stable_sort(expirations, {}, [](const auto& end) { return ToTime(end); });
        LogResourceChanged(player, etid, expirations.size(), expirations.size() - countBefore,
                           GrantContextType::ExpiredResource, true);
    }
}

void RaiseChanged(LivePlayer& player, int etid, int change) {
    ResourceChangedModelEvent event;
    event.set_resource_changed(std::to_string(etid));
    event.set_amount_changed(change);
    player.Raise(std::move(event), std::to_string(etid));
}

bool IsRunning(const DiscountedResource& discount, Time now) { return ToTime(discount.expires_at()) > now; }

} // namespace

int GetResourceValue(const LivePlayer& player, int etid, Time now, bool includeExpiring) {
    const auto* resource = FindResource(player, etid);
    if (!resource || !IsInWallet(*resource)) return 0;
    const auto entry = player.record.wallet().find(etid);
    const int amount =
        entry != player.record.wallet().end() ? entry->second : GetInitialResourceValue(player, *resource, now);
    return amount + (includeExpiring ? GetExpiringResourceValue(player, etid, now).count : 0);
}

int GetCoins(const LivePlayer& player, Time now) { return GetResourceValue(player, KnownETs::Coins, now); }
int GetGems(const LivePlayer& player, Time now) { return GetResourceValue(player, KnownETs::ResourceGems, now); }

int GetResourceMaxValue(const LivePlayer& player, int etid) {
    const auto* resource = FindResource(player, etid);
    return resource ? resource->max_value() : 0;
}
int GetRegeneratingResourceMaxValue(const LivePlayer& player, int etid) {
    const auto* resource = FindResource(player, etid);
    if (!resource) return 0;
    const int regenerationLimit = resource->regenerate_resource_max_amount();
    return regenerationLimit > 0 ? regenerationLimit : resource->max_value();
}

int SetResourceValue(LivePlayer& player, int etid, int newValue, Time now, const GrantContext& context) {
    const auto* resource = FindResource(player, etid);
    if (!resource) return 0;
    newValue = std::max(std::min(newValue, resource->max_value()), resource->min_value());
    const int oldValue = GetResourceValue(player, etid, now, false), change = newValue - oldValue;
    if (change > 0) {
        if (HasTag(player, etid, Collectible))
            (*player.record.mutable_collectible_timestamps())[etid] = int(ToUnixTime(now));
        OnResourceAdded(player, etid, change, now);
    }
    // Regeneration starts when the player spends from a full amount. Later spending does not restart it.
    if (change < 0 && HasTag(player, etid, RegeneratingResource) &&
        oldValue >= GetRegeneratingResourceMaxValue(player, etid))
        (*player.record.mutable_regenerating_resource_state())[etid] =
            ToTimestamp(now + seconds(resource->regenerate_resource_seconds()));
    RaiseChanged(player, etid, change);
    if (!IsInWallet(*resource)) return 0;
    (*player.record.mutable_wallet())[etid] = newValue;
    LogResourceChanged(player, etid, newValue, change, context);
    return newValue;
}

int GrantResource(LivePlayer& player, int etid, int amount, Time now, const GrantContext& context) {
    if (!FindResource(player, etid)) return 0;
    logger.Info("Granting {} x{}", etid, amount);
    FlushAndSortExpiringWallet(player, now);

    int expiring = 0;
    if (const auto entry = player.record.mutable_expiring_wallet()->find(etid);
        entry != player.record.mutable_expiring_wallet()->end()) {
        auto& expirations = *entry->second.mutable_expirations();
        const int spentUnits = amount < 0 ? -std::max(amount, -expirations.size()) : 0;
        expirations.DeleteSubrange(0, spentUnits);
        amount += spentUnits;
        expiring = expirations.size();
        LogResourceChanged(player, etid, expiring, -spentUnits, context, true);
    }
    const std::int64_t newValue = std::int64_t(GetResourceValue(player, etid, now, false)) + amount;
    const int clamped =
        int(std::clamp<std::int64_t>(newValue, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
    return SetResourceValue(player, etid, clamped, now, context) + expiring;
}

ExpiringUnits GetExpiringResourceValue(const LivePlayer& player, int etid, Time now) {
    ExpiringUnits units{0, now, now};
    const auto entry = player.record.expiring_wallet().find(etid);
    if (entry == player.record.expiring_wallet().end()) return units;
    for (const auto& stamp : entry->second.expirations()) {
        const Time end = ToTime(stamp);
        if (end <= now) continue;
        units.first = units.count ? std::min(units.first, end) : end;
        units.last = std::max(units.last, end);
        ++units.count;
    }
    return units;
}

int GrantExpiringResource(LivePlayer& player, int etid, int amount, Time now, int expirationSeconds,
                          const GrantContext& context) {
    if (!FindResource(player, etid)) return 0;
    logger.Info("Granting expiring resource {} x{}", etid, amount);
    const Time end = GetExpiringResourceValue(player, etid, now).last + seconds(expirationSeconds);
    ExpiringResource& units = (*player.record.mutable_expiring_wallet())[etid];
    units.set_entity_template_id(etid);
    for (int i = 0; i < amount; ++i) *units.add_expirations() = ToTimestamp(end);
    FlushAndSortExpiringWallet(player, now);
    const int count = units.expirations_size();
    LogResourceChanged(player, etid, count, amount, context, true);
    RaiseChanged(player, etid, amount);
    return count;
}

void RedeemCoin(LivePlayer& player, const CoinLetter& letter, Time now) {
    if (letter.coin_type() != CoinLetterType_Default)
        throw std::logic_error("Unimplemented letter type " + CoinLetterType_Name(letter.coin_type()));
    GrantResource(player, KnownETs::Coins, 1, now, GrantContextType::RedeemCoin);
}

void AssertAllResourceInitialValues(LivePlayer& player, Time now) {
    for (const EntityTemplate* record : player.Templates().GetEntityTemplatesByTag(ResourceWithIV)) {
        const int etid = record->entity_template_id();
        const auto* resource = FindResource(player, etid);
        if (!resource || !IsInWallet(*resource) || player.record.wallet().contains(etid)) continue;
        const auto* backend = etid == KnownETs::Coins ? BackendTuning(player) : nullptr;
        (*player.record.mutable_wallet())[etid] =
            backend ? backend->HardCurrencyStartingValue() : GetInitialResourceValue(player, *resource, now);
    }
}

int GetResourceDiscount(const Player& player, int etid, Time now) {
    const auto activeDiscounts = GetResourceDiscounts(player, etid, now);
    return activeDiscounts.empty() ? 0 : activeDiscounts.front().discount_percentage();
}

std::vector<DiscountedResource> GetResourceDiscounts(const Player& player, int etid, Time now) {
    std::vector<DiscountedResource> activeDiscounts;
    for (const auto& discount : player.discounted_resources())
        if (discount.entity_template_id() == etid && IsRunning(discount, now)) activeDiscounts.push_back(discount);
    std::ranges::stable_sort(activeDiscounts, {}, [&](const DiscountedResource& discount) {
        return std::pair(-discount.discount_percentage(), ToTime(discount.expires_at()));
    });
    return activeDiscounts;
}

void GrantResourceDiscount(LivePlayer& player, int etid, int percentage, Time now, int expirationSeconds,
                           const GrantContext& context) {
    if (expirationSeconds < 1 || !FindResource(player, etid)) return;
    logger.Info("Granting a discount of {} percent on {}", percentage, etid);
    const seconds duration(expirationSeconds);
    auto& discounts = *player.record.mutable_discounted_resources();
    discounts.erase(std::remove_if(discounts.begin(), discounts.end(),
                                   [&](const auto& discount) { return !IsRunning(discount, now); }),
                    discounts.end());

    // Only the highest discount applies at any time, and lower ones are paused meanwhile.
    Time start = now;
    for (DiscountedResource& discount : discounts) {
        if (discount.entity_template_id() != etid) continue;
        const Time end = ToTime(discount.expires_at());
        if (discount.discount_percentage() < percentage)
            *discount.mutable_expires_at() = ToTimestamp(end + duration);
        else
            start = std::max(start, end);
    }
    DiscountedResource& added = *discounts.Add();
    added.set_entity_template_id(etid);
    added.set_discount_percentage(percentage);
    *added.mutable_expires_at() = ToTimestamp(start + duration);

    using client::StatsProp;
    client::StatsProps& properties = *context.additionalStatsProps;
    properties[StatsProp::source] = context.GetStatString();
    properties[StatsProp::entity_template_name] = player.Templates().GetEntityTemplateName(etid);
    properties[StatsProp::discount_percentage] = percentage;
    properties[StatsProp::duration_seconds] = expirationSeconds;
    client::Stats::Count(client::StatsAction::discount_granted, properties);
}

int GetKeepStreakCoinCost(const LivePlayer& player, int streak) {
    for (const KeepStreakCost& costRange : Tuning(player).keep_streak_tuning().costs())
        if (streak >= costRange.min_streak() && (costRange.max_streak() == 0 || streak <= costRange.max_streak()))
            return costRange.coin_cost();
    return 0;
}

PlayerCommand CreateGrantResourceCommand(int etid, int amount, std::string source, std::string exchangedEtName) {
    GrantResourceCommand payload;
    payload.set_resource_etid(etid);
    payload.set_amount(amount);
    payload.set_source(std::move(source));
    payload.set_exchanged_et_name(std::move(exchangedEtName));
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const GrantResourceCommand& command, CommandScope& scope) {
    logger.Info("Executing GrantResourceCommand command.");
    const int etid = command.resource_etid();
    if (!FindComponent<ResourceComponent>(scope.player, etid))
        return ErrorResult(fmt::format("{} is not a resource", etid));
    if (std::int64_t(GetResourceValue(scope.player, etid, scope.now)) + command.amount() < 0)
        return ErrorResult(fmt::format("Adjusting resource {} by {} will make it negative", etid, command.amount()));

    client::StatsProps properties{{client::StatsProp::additional_source, command.source()}};
    if (!command.exchanged_et_name().empty())
        properties[client::StatsProp::exchanged_entity_template_name] = command.exchanged_et_name();
    GrantResource(scope.player, etid, command.amount(), scope.now,
                  scope.CreateContext(GrantContextType::GrantResourceCommand, std::move(properties)));
    return OkResult();
}

void AddResourceCommands(CommandTable& commands) { commands.Add<GrantResourceCommand>(); }

} // namespace game
