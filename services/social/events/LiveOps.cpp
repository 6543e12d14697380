#include "services/social/events/LiveOps.h"

#include "platform/core/Dates.h"
#include "platform/core/Log.h"

namespace client {

namespace {

std::unexpected<std::string> MakeError(std::string why) { return std::unexpected(std::move(why)); }

/// Returns the error in a bonus, or an empty text if the bonus is valid.
std::string FindBonusFault(const json::object* raw) {
    const std::string errorPrefix = "Failed to parse league points live ops effect, ";
    if (!raw) return errorPrefix + "raw config was not present";
    const float multiplier = SafeGetFloat(*raw, "Multiplier");
    if (!(multiplier > 1)) return errorPrefix + fmt::format("raw config had a bad multiplier {}", multiplier);
    const json::array* actions = SafeGetList(*raw, "Actions");
    if (!actions) return errorPrefix + "raw config had no actions list";
    if (actions->empty()) return errorPrefix + "raw config had an empty actions list";
    const bool areNames = std::ranges::all_of(
        *actions, [](const json::value& action) { return action.is_string() && !action.get_string().empty(); });
    return areNames ? "" : errorPrefix + "action wasn't a string";
}

/// Validates an effect. The service may send its type as a number, which is replaced with the type's name.
std::expected<json::object, std::string> ParseEffect(json::object effect) {
    const std::string type = SafeGetString(effect, "EffectType");
    if (type.empty()) return MakeError("Failed to parse life ops effect, no effect type was present");
    const bool isMessage = type == LiveOpsInstance::Message || type == "0";
    if (!isMessage && type != LiveOpsInstance::LeaguePoints && type != "1")
        return MakeError("Failed to parse life ops effect, unknown effect type");
    if (isMessage && !SafeGetDict(effect, "MOTD"))
        return MakeError("Failed to parse motd live ops effect, raw MOTD was not present");
    if (const std::string fault = isMessage ? "" : FindBonusFault(SafeGetDict(effect, "LeaguePointModifier"));
        !fault.empty())
        return MakeError(fault);
    effect["EffectType"] = isMessage ? LiveOpsInstance::Message : LiveOpsInstance::LeaguePoints;
    return effect;
}

std::expected<LiveOpsInstance, std::string> Parse(const json::object& raw) {
    const std::int64_t start = SafeGetLong(raw, "StartsOn", -1), end = SafeGetLong(raw, "EndsOn", -1);
    LiveOpsInstance campaign{.UniqueId = SafeGetLong(raw, "UniqueId", -1),
                             .StartsOn = platform::FromUnixTime(start),
                             .EndsOn = platform::FromUnixTime(end),
                             .TemplateName = SafeGetString(raw, "TemplateName")};
    if (campaign.UniqueId < 0) return MakeError("No unique id for event");
    if (start < 0) return MakeError("No start time for event");
    if (end < 0) return MakeError("No end time for event");
    if (campaign.TemplateName.empty())
        return MakeError(fmt::format("No template name for event id {}", campaign.UniqueId));
    const json::object* configuration = SafeGetDict(raw, "Configuration");
    if (!configuration)
        return MakeError(
            fmt::format("Couldn't find configuration for event {} {}", campaign.TemplateName, campaign.UniqueId));
    const json::array* effects = SafeGetList(*configuration, "Effects");
    if (!effects) return MakeError("Failed to parse live ops event, no effects");
    for (const json::value& effect : *effects) {
        if (!effect.is_object()) return MakeError("Failed to parse live ops event, effect wasn't a dictionary");
        auto parsed = ParseEffect(effect.get_object());
        if (!parsed) return MakeError(std::move(parsed.error())); // one invalid effect makes the whole campaign invalid
        campaign.Effects.push_back(std::move(*parsed));
    }
    return campaign;
}

} // namespace

std::vector<json::object> LiveOpsInstance::EffectsOf(std::string_view kind) const {
    std::vector<json::object> found;
    for (const json::object& effect : Effects)
        if (SafeGetString(effect, "EffectType") == kind) found.push_back(effect);
    return found;
}

std::vector<LiveOpsInstance> LiveOpsInstance::ParseAll(const json::object& initResponse) {
    const json::object* liveOps = SafeGetDict(initResponse, "LiveOpsInit");
    const json::object* catalog = liveOps ? SafeGetDict(*liveOps, "Catalog") : nullptr;
    const json::array* rawCampaigns = catalog ? SafeGetList(*catalog, "LiveOpsEvents") : nullptr;
    std::vector<LiveOpsInstance> campaigns;
    for (const json::value& raw : rawCampaigns ? *rawCampaigns : json::array()) {
        if (!raw.is_object()) continue;
        auto campaign = Parse(raw.get_object());
        if (!campaign) {
            logger.Error("{}", campaign.error());
            continue;
        }
        // If two campaigns have the same id, the later one replaces the first.
        const auto existing = std::ranges::find(campaigns, campaign->UniqueId, &LiveOpsInstance::UniqueId);
        if (existing != campaigns.end())
            *existing = std::move(*campaign);
        else
            campaigns.push_back(std::move(*campaign));
    }
    return campaigns;
}

} // namespace client
