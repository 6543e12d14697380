#pragma once

#include "app/util/Json.h"

namespace client {

/// A campaign that the service runs on certain days, without a new version of the game.
struct LiveOpsInstance {
    static constexpr const char *Message = "MOTD", *LeaguePoints = "LeaguePointsModifier"; // kinds of effects

    std::int64_t UniqueId = 0;
    platform::Time StartsOn, EndsOn;
    std::string TemplateName;
    /// What it does, as the service tells it: each feature reads the kind that is its own.
    std::vector<json::object> Effects;

    std::vector<json::object> EffectsOf(std::string_view kind) const;
    /// From what the service told when the session began. One that cannot be read is left out.
    static std::vector<LiveOpsInstance> ParseAll(const json::object& initAnswer);
};

} // namespace client
