#pragma once

#include "modes/events/JourneyDocument.h"
#include "state/LivePlayer.h"

namespace client {

/// How the levels of a journey are drawn: the first configuration whose requirements the player meets.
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

/// One journey of puzzles, open to everybody during the same days.
struct SoloJourneyEvent {
    std::int64_t uniqueId = 0;
    platform::Time startsOn, endsOn;
    SoloJourneyConfiguration config;
    std::vector<game::Grant> rewards;

    /// Flags and dice hold no more.
    std::int32_t Id32() const { return std::int32_t(uniqueId); }

    /// Reads what the service says of an event; nothing for other kinds, and, logged, for one that cannot be played.
    static std::optional<SoloJourneyEvent> Parse(std::int64_t uniqueId, platform::Time startsOn, platform::Time endsOn,
                                                 const json::object& configuration);
};

} // namespace client
