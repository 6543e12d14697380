#pragma once

#include "modes/events/JourneyDocument.h"
#include "state/Requirements.h"

namespace client {

struct EventInstance;

/// How the levels of a journey of duels are drawn, and what a revive costs.
struct DuelJourneyConfiguration {
    /// Levels are counted from 1; a last one of 0 has no end.
    struct LevelRange {
        int first = 0, last = 0;
        bool Covers(int level) const { return level >= first && (last < 1 || level <= last); }
    };
    struct BotDifficulty {
        LevelRange range;
        int botDifficultyEtid = 0;
    };
    /// Of the journeys to choose from: how long it is, and who plays.
    struct Shape {
        int pickChance = 0, numLevels = 0;
        std::vector<BotDifficulty> botDifficulties;
    };
    struct BoardDifficulty {
        int pickChance = 0;
        std::string difficulty;
    };
    struct Board {
        LevelRange range;
        std::vector<BoardDifficulty> boardDifficulties;
    };
    /// By how many levels are left.
    struct ReviveCost {
        LevelRange left;
        int coinCost = 0;
    };
    struct Lists {
        std::vector<Shape> levels;
        std::vector<Board> boards;
    };
    /// For players who meet the requirements. One that says none is for nobody.
    struct Override {
        std::optional<game::RequirementList> requirements;
        Lists lists;
    };

    std::optional<JourneyRotation> bosses;
    Lists lists;
    std::vector<ReviveCost> reviveCosts;
    std::vector<Override> overrides;

    static std::optional<DuelJourneyConfiguration> Parse(const json::object& generation);
    /// By its place among the overrides; any other number gives those that are for everybody.
    const Lists& ListsOf(int index) const;
};

/// One run of the journey, the same for everybody.
struct DuelJourneyEvent {
    std::int64_t uniqueId = 0;
    platform::Time startsOn, endsOn;
    DuelJourneyConfiguration config;
    std::vector<game::Grant> rewards;

    /// Flags hold no more.
    std::int32_t Id32() const { return std::int32_t(uniqueId); }
    bool IsRunning(platform::Time now) const { return startsOn <= now && now < endsOn; }

    /// Nothing for other kinds of events and, logged, for one that cannot be played.
    static std::optional<DuelJourneyEvent> Parse(const EventInstance& event);
    /// The journey that explains journeys. It runs from the moment on in which the player has heard of it.
    static std::optional<DuelJourneyEvent> First(const game::DuelJourneyLocalComponent& tuning,
                                                 platform::Time startsOn);
};

} // namespace client
