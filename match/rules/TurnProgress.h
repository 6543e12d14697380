#pragma once

#include "match/rules/MatchHooks.h"

namespace client {

/// Progress that a turn made outside the match, e.g. in a mission.
struct TurnProgress {
    std::string Icon; ///< path of a picture, e.g. "Art/Icons/Star"
    std::string Text;
    int Before = 0, Now = 0, Goal = 1;
    /// Which words or cells count for the goal: words of these lengths, or bonus cells. The bar on the board grows as
    /// soon as such a word or cell is scored. If neither field is set, it grows at the end of the turn.
    std::set<int> WordLengths = {};
    bool IsByBonusCells = false;
    /// The first reward for reaching the goal. There may be others.
    std::optional<game::Grant> Reward = {};
    /// Opens the feature when the bar is tapped.
    std::function<void()> Open = {};
};

/// Progress bars that features show after a turn. While the player waits for the opponent, each feature shows its own
/// bar. The board itself has room for only one bar. A feature registers a callback for its bar. The callback returns
/// none while the feature is locked or over, or if the turn made no progress:
///
///     TurnProgressBars::Add(TurnProgressBars::Missions, &DescribeMissionOf);
struct TurnProgressBars {
    enum Kind {
        SoloEvent,
        DailyGoal,
        DailyTurns,
        SeasonalAchievement,
        CollectionEvent,
        TravelWorld,
        RewardPass,
        Race,
        Missions,
        PointsChest,
        PiggyBank,
        End
    };
    using DescribeProgress = std::function<std::optional<TurnProgress>(const TurnSummary& turn)>;
    static void Add(Kind kind, DescribeProgress describe);
    /// Registers a callback for a feature in which one turn can advance several goals. Each goal gets a bar of its own.
    static void AddSeveral(Kind kind, std::function<std::vector<TurnProgress>(const TurnSummary& turn)> describe);
    /// Returns the first progress that the turn made in this feature; nullopt if there is none.
    static std::optional<TurnProgress> Of(Kind kind, const TurnSummary& turn);
    /// Returns the progress that the turn made in all features, in the order of Kind.
    static std::vector<TurnProgress> Of(const TurnSummary& turn);
};

} // namespace client
