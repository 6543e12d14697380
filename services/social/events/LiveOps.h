#pragma once

#include "app/util/Json.h"

namespace client {

/// A campaign that the service runs on certain days, such as a message or a bonus. It needs no new version of the game.
struct LiveOpsInstance {
    static constexpr const char *Message = "MOTD", *LeaguePoints = "LeaguePointsModifier"; // types of effects

    std::int64_t UniqueId = 0;
    platform::Time StartsOn, EndsOn;
    std::string TemplateName;
    /// The campaign's effects as JSON. Each feature reads the effects of its own type.
    std::vector<json::object> Effects;

    std::vector<json::object> EffectsOf(std::string_view kind) const;
    /// Reads the campaigns from the service's response to signing in. Skips invalid ones.
    static std::vector<LiveOpsInstance> ParseAll(const json::object& initResponse);
};

} // namespace client
