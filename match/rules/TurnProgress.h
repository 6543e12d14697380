#pragma once

#include "match/rules/MatchNews.h"

namespace client {

/// Something beside the match that the player's turn has moved on, such as a mission.
struct TurnProgress {
    std::string Icon; ///< "Art/Icons/Star"
    std::string Text;
    int Before = 0, Now = 0, Goal = 1;
    /// What of the turn has moved it, where the feature can tell: words of these lengths one each, and the bonus cells.
    /// The bar on the board grows as they are told, and at the end with the rest.
    std::set<int> WordLengths = {};
    bool IsByBonusCells = false;
    /// What reaching the goal pays; of several things the one that he looks forward to.
    std::optional<game::Grant> Reward = {};
    /// Leads there when the bar is tapped.
    std::function<void()> Open = {};
};

/// What features tell of a turn once they have counted it: a bar each while the player waits for the answer, and one on
/// the board (see EventBars). Each fills its place when it registers, and says nothing while it is locked or over, or
/// was not moved:
///
///     TurnProgressBars::Add(TurnProgressBars::Missions, &DescribeMissionOf);
struct TurnProgressBars {
    enum Place {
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
    using Answer = std::function<std::optional<TurnProgress>(const TurnNews& turn)>;
    static void Add(Place place, Answer answer);
    /// For a feature of which a turn may move several things.
    static void AddSeveral(Place place, std::function<std::vector<TurnProgress>(const TurnNews& turn)> answer);
    /// The first of that place; none where nothing was moved. One that fails says nothing, and the log why.
    static std::optional<TurnProgress> Of(Place place, const TurnNews& turn);
    /// All, in their order.
    static std::vector<TurnProgress> Of(const TurnNews& turn);
};

} // namespace client
