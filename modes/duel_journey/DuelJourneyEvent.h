#pragma once

#include "modes/events/JourneyDocument.h"
#include "state/Requirements.h"

namespace client {

struct EventInstance;

/// A journey's bosses, the rules for generating its levels, and the prices of revives.
struct DuelJourneyConfiguration {
    /// The levels from `first` to `last`, counted from 1. If `last` is 0, the range has no end.
    struct LevelRange {
        int first = 0, last = 0;
        bool Covers(int level) const { return level >= first && (last < 1 || level <= last); }
    };
    struct BotDifficulty {
        LevelRange range;
        int botDifficultyEtid = 0;
    };
    /// One possible plan for a journey: its number of levels, and the difficulty of its bots. `pickChance` is the
    /// chance of this plan, in percent.
    struct LevelPlan {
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
    /// The price of a revive. It applies if the number of levels left to play is in the range `left`.
    struct ReviveCost {
        LevelRange left;
        int coinCost = 0;
    };
    /// The rules from which the levels of a journey are generated: the possible plans, and the difficulties of the
    /// boards.
    struct LevelRules {
        std::vector<LevelPlan> levels;
        std::vector<Board> boards;
    };
    /// Replaces the default level rules for players who meet the requirements. An override without requirements is
    /// never used.
    struct Override {
        std::optional<game::RequirementList> requirements;
        LevelRules levelRules;
    };

    std::optional<JourneyRotation> bosses;
    LevelRules levelRules;
    std::vector<ReviveCost> reviveCosts;
    std::vector<Override> overrides;

    static std::optional<DuelJourneyConfiguration> Parse(const json::object& generation);
    /// Returns the level rules of the override at `index`. If there is no such override, or if it has no levels,
    /// returns the default rules.
    const LevelRules& LevelRulesAt(int index) const;
};

/// A duel journey with its start, its end, its rules and its prize.
struct DuelJourneyEvent {
    std::int64_t uniqueId = 0;
    platform::Time startsOn, endsOn;
    DuelJourneyConfiguration config;
    std::vector<game::Grant> rewards;

    /// Returns the low 32 bits of the id, since the player's flags and random seeds hold only 32 bits.
    std::int32_t Id32() const { return std::int32_t(uniqueId); }
    bool IsRunning(platform::Time now) const { return startsOn <= now && now < endsOn; }

    /// Parses a journey from an event. Returns nullopt for other types of events, and for an invalid configuration.
    static std::optional<DuelJourneyEvent> Parse(const EventInstance& event);
    /// Creates the first journey, a tutorial that the game's content defines. All other journeys come from the
    /// service's events.
    static std::optional<DuelJourneyEvent> CreateFirst(const game::DuelJourneyLocalComponent& tuning,
                                                       platform::Time startsOn);
};

} // namespace client
