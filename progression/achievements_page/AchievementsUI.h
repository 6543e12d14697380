#pragma once

#include "progression/achievements/AchievementUI.h"
#include "progression/achievements/Goals.h"
#include "progression/daily_goals/AchievementUIDaily.h"
#include "progression/seasons/SeasonViews.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

/// The order of the goals that are not reached yet.
enum class AchievementSort { NearestToCompletion, Milestone, HighestXpReward };

/// Sorts goals with a reward to claim first, then those in progress, then complete ones.
void SortAchievements(game::OpenGoals& goals, AchievementSort sort);

/// The list of open goals: the season, the daily goal, then the achievements.
class AchievementsUI : public platform::Component {
public:
    void Setup();
    void SetSort(AchievementSort sort);
    AchievementSort Sort() const { return sort; }
    void ScrollToTop();
    /// Updates the rows; rebuilds the list only if its order has changed.
    void Refresh();
    /// Replaces the default celebration of a claim.
    ClaimButton::Celebration celebrate;

    static void Describe(platform::Description& d);

private:
    platform::Ref<ScrollingListMultiView> scroller;
    AchievementSort sort = AchievementSort::NearestToCompletion;
    std::vector<int> shown; // entity template ids of the rows, in order
};

/// An achievement in that list.
class AchievementCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void Refresh() override { row->Refresh(); }
    platform::Ref<AchievementUI> row;
};
class SeasonCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override { row->Setup(); }
    void Refresh() override { row->Setup(); }
    platform::Ref<SeasonalAchievementLobbyItem> row;
};
class DailyGoalCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void Refresh() override { row->Setup(); }
    platform::Ref<AchievementUIDaily> row;
};

} // namespace client
