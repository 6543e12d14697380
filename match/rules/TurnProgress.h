#pragma once

#include "match/rules/MatchNews.h"

namespace client {

/// Something beside the match that the player's turn has moved on, such as a mission.
struct TurnProgress {
    std::string Icon; ///< "Art/Icons/Star"
    std::string Text;
    int Before = 0, Now = 0, Goal = 1;
};

/// What features tell of a turn once they have counted it: a bar each, on the board and while the player waits for the
/// answer. Each fills its place when it registers, and says nothing while it is locked or over, or was not moved:
///
///     TurnProgressBars::Add(TurnProgressBars::Missions, &DescribeMissionOf);
struct TurnProgressBars {
    enum Place { SoloEvent, DailyGoal, DailyTurns, SeasonalAchievement, CollectionEvent, RewardPass, Missions, End };
    using Answer = std::function<std::optional<TurnProgress>(const TurnNews& turn)>;
    static void Add(Place place, Answer answer);
    /// In their order. One that fails is left out, and the log says so.
    static std::vector<TurnProgress> Of(const TurnNews& turn);
};

} // namespace client
