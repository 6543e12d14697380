#pragma once

#include "progression/achievements/AchievementUI.h"
#include "progression/achievements/Goals.h"
#include "progression/daily_goals/AchievementUIDaily.h"
#include "progression/seasons/SeasonViews.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

/// How to sort the achievements that are not reached yet.
enum class AchievementSort { NearestToCompletion, Milestone, HighestXpReward };

/// Sorts goals with a reward to claim first, then unfinished ones, then completed ones.
void SortAchievements(game::OpenGoals& goals, AchievementSort sort);

/// A list with a row for the season, one for the daily goal, and one for each achievement.
class AchievementsUI : public platform::Component {
public:
    void Setup();
    void SetSort(AchievementSort sort);
    AchievementSort Sort() const { return sort; }
    void ScrollToTop();
    /// Updates the rows. Rebuilds the list only if rows were added, removed or moved.
    void Refresh();
    /// Called to show the rewards of a claim, in place of the default banner.
    ClaimButton::Celebration celebrate;

    static void Describe(platform::Description& d);

private:
    platform::Ref<ScrollingListMultiView> scroller;
    AchievementSort sort = AchievementSort::NearestToCompletion;
    std::vector<int> shownRows; // the rows in order: achievement ids, or constants for other rows
};

/// A list cell that shows an achievement.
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
