#pragma once

#include "modes/events/JourneyDocument.h"
#include "state/LivePlayer.h"

namespace client {

/// The rules for generating a journey's levels.
struct SoloJourneyConfiguration {
    struct LevelCount {
        int pickChance = 0, count = 0;
    };
    struct BoardDifficulty {
        int pickChance = 0;
        std::string difficulty;
    };
    struct Config {
        google::protobuf::RepeatedPtrField<game::Requirement> requirements;
        std::vector<LevelCount> levelCounts;
        std::vector<BoardDifficulty> boardDifficulties;
    };
    std::optional<JourneyRotation> generalConfig;
    std::vector<Config> configs;
};

/// One scheduled journey, the same for all players.
struct SoloJourneyEvent {
    std::int64_t uniqueId = 0;
    platform::Time startsOn, endsOn;
    SoloJourneyConfiguration config;
    std::vector<game::Grant> rewards;

    /// Returns the low 32 bits of the id, since the player's flags and random seeds hold only 32 bits.
    std::int32_t Id32() const { return std::int32_t(uniqueId); }

    /// Parses an event from the service. Returns nullopt if the event is not a solo journey, or if it is invalid.
    static std::optional<SoloJourneyEvent> Parse(std::int64_t uniqueId, platform::Time startsOn, platform::Time endsOn,
                                                 const json::object& configuration);
};

} // namespace client
