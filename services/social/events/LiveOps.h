#pragma once

#include "app/util/Json.h"

namespace client {

/// A campaign that the service runs on certain days, without a new version of the game.
struct LiveOpsInstance {
    static constexpr const char *Message = "MOTD", *LeaguePoints = "LeaguePointsModifier"; // kinds of effects

    std::int64_t UniqueId = 0;
    platform::Time StartsOn, EndsOn;
    std::string TemplateName;
    /// Its effects, as the service sends them. Each feature reads its own kind.
    std::vector<json::object> Effects;

    std::vector<json::object> EffectsOf(std::string_view kind) const;
    /// Reads the service's answer from the beginning of the session. Skips malformed campaigns.
    static std::vector<LiveOpsInstance> ParseAll(const json::object& initResponse);
};

} // namespace client
