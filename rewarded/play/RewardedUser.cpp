#include "rewarded/play/RewardedUser.h"

#include "app/util/Culture.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"

namespace client {

namespace {

template <class F> void ForEachObject(const json::object& members, std::string_view list, F use) {
    const auto* all = SafeGetList(members, list);
    if (!all) return;
    for (const json::value& each : *all)
        if (each.is_object())
            use(each.get_object());
        else
            logger.Error("{} contains an entry that is not an object", list);
}

int Sum(const json::object& members, std::string_view list, std::string_view amountKey, bool needsSource = false) {
    int sum = 0;
    ForEachObject(members, list, [&](const json::object& each) {
        const int amount = SafeGetInt(each, amountKey);
        if (amount >= 1 && (!needsSource || !SafeGetString(each, "GrantSource").empty()))
            sum += amount;
        else
            logger.Error("{} contains an invalid amount or source", list);
    });
    return sum;
}

/// Calls `use` for each entry of the object `name`, whose keys are the ids of offers or apps. Logs an error for invalid
/// entries.
template <class F> void ForEachId(const json::object& members, std::string_view name, F use) {
    const auto* all = SafeGetDict(members, name);
    if (!all) return;
    for (const auto& [key, value] : *all)
        if (const auto id = ParseNumber<std::int64_t>(key); id && value.is_object())
            use(*id, value.get_object());
        else
            logger.Error("Failed to parse {} - invalid id or state", name);
}

std::map<std::string, int, std::less<>> ParseVariants(const json::object& members, std::string_view name) {
    std::map<std::string, int, std::less<>> variants;
    if (const auto* all = SafeGetDict(members, name))
        for (const auto& [experiment, variant] : *all)
            if (variant.is_int64()) variants.emplace(experiment, int(variant.get_int64()));
    return variants;
}

} // namespace

RewardedUser RewardedUser::Parse(const json::object& members) {
    RewardedUser user{.UserId = SafeGetLong(members, "RewardedUserId"),
                      .PlayerId = SafeGetLong(members, "PlayerId"),
                      .Coins = Sum(members, "SoftCurrency", "GrantAmount", true),
                      .Pennies = Sum(members, "USDPennies", "GrantAmount", true),
                      .PaidOutPennies = Sum(members, "GiftcardHistory", "USDPenniesWithdrawn"),
                      .PendingPennies = Sum(members, "PendingOrders", "USDPenniesGrant"),
                      .ExperimentOverrides = ParseVariants(members, "ExperimentOverrides"),
                      .Variants = ParseVariants(members, "Variants")};
    ForEachId(members, "ProgressionState", [&](std::int64_t app, const json::object& state) {
        RewardedAppProgress& progress = user.ProgressionByApp[app];
        progress.IsInstalled = SafeGetBool(state, "Installed");
        ForEachId(state, "CompletedOffers", [&](std::int64_t offer, const auto&) { progress.Completed.insert(offer); });
        ForEachId(state, "ExtendedOffers", [&](std::int64_t offer, const json::object& extended) {
            progress.FirstSeen[offer] = SafeGetDateTime(extended, "OfferedOn");
        });
    });
    return user;
}

bool RewardedUser::HasCompleted(std::int64_t app, std::int64_t offer) const {
    const auto found = ProgressionByApp.find(app);
    return found != ProgressionByApp.end() && found->second.Completed.contains(offer);
}

std::optional<platform::Time> RewardedUser::FirstSeenOn(std::int64_t app, std::int64_t offer) const {
    const auto found = ProgressionByApp.find(app);
    if (found == ProgressionByApp.end()) return {};
    const auto firstSeen = found->second.FirstSeen.find(offer);
    return firstSeen == found->second.FirstSeen.end() ? std::nullopt : std::optional(firstSeen->second);
}

int RewardedUser::GetExperimentVariant(std::string_view experiment, int defaultValue) const {
    for (const auto* variants : {&ExperimentOverrides, &Variants})
        if (const auto found = variants->find(experiment); found != variants->end()) return found->second;
    return defaultValue;
}

std::string FormatPennies(std::int64_t pennies) {
    // A text such as "0.5" or "0,5", which contains the decimal separator of the player's region.
    const std::string half = FormatPlainNumber(.5);
    return fmt::format("${}{}{:02}", FormatNumber(pennies / 100), half.substr(1, half.size() - 2), pennies % 100);
}

} // namespace client
