#include "services/social/events/LiveOps.h"

#include "platform/core/Dates.h"
#include "platform/core/Log.h"

namespace client {

namespace {

const platform::Log logger("client.LiveOps");

std::optional<LiveOpsInstance> Parse(const json::object& raw) {
    LiveOpsInstance campaign{.UniqueId = SafeGetLong(raw, "UniqueId", -1),
                             .StartsOn = platform::FromUnixTime(SafeGetLong(raw, "StartsOn")),
                             .EndsOn = platform::FromUnixTime(SafeGetLong(raw, "EndsOn")),
                             .TemplateName = SafeGetString(raw, "TemplateName")};
    const json::object* configuration = SafeGetDict(raw, "Configuration");
    const json::array* effects = configuration ? SafeGetList(*configuration, "Effects") : nullptr;
    if (campaign.UniqueId < 0 || !raw.contains("StartsOn") || !raw.contains("EndsOn") || !effects) return {};
    for (const json::value& effect : *effects) {
        if (!effect.is_object()) return {};
        campaign.Effects.push_back(effect.get_object());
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

std::vector<LiveOpsInstance> LiveOpsInstance::ParseAll(const json::object& initAnswer) {
    const json::object* told = SafeGetDict(initAnswer, "LiveOpsInit");
    const json::object* catalog = told ? SafeGetDict(*told, "Catalog") : nullptr;
    const json::array* all = catalog ? SafeGetList(*catalog, "LiveOpsEvents") : nullptr;
    std::vector<LiveOpsInstance> campaigns;
    for (const json::value& raw : all ? *all : json::array()) {
        auto campaign = raw.is_object() ? Parse(raw.get_object()) : std::nullopt;
        if (campaign)
            campaigns.push_back(std::move(*campaign));
        else
            logger.Error("Skipped a campaign that cannot be read");
    }
    return campaigns;
}

} // namespace client
