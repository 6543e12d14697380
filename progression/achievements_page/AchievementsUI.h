#pragma once

#include "progression/achievements/AchievementUI.h"
#include "progression/achievements/Goals.h"
#include "progression/daily_goals/AchievementUIDaily.h"
#include "progression/seasons/SeasonViews.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

/// Which of the goals that are not reached yet come first.
enum class AchievementSort { NearestToCompletion, Milestone, HighestXpReward };

/// What waits comes first, then what the player works on, then what is done.
void SortAchievements(game::OpenGoals& goals, AchievementSort sort);

/// The list of all that is open: the season, the goal of the day, then the achievements.
class AchievementsUI : public platform::Component {
public:
    void Setup();
    void SetSort(AchievementSort sort);
    AchievementSort Sort() const { return sort; }
    void ScrollToTop();
    /// In a new order only if it has changed, and not while something flies out of a row.
    void Refresh();
    /// Shows what a claim has brought, instead of the usual way.
    ClaimButton::Celebration celebrate;

    static void Describe(platform::Description& d);

private:
    platform::Ref<ScrollingListMultiView> scroller;
    AchievementSort sort = AchievementSort::NearestToCompletion;
    std::vector<int> shown; // records, in their order
};

/// A row of that list.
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
