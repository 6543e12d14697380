#pragma once

#include "modes/leagues/LeagueBadgeView.h"
#include "modes/leagues/LeagueBoosterTier.h"
#include "platform/widgets/ScrollView.h"
#include "social/ranking/LeagueListView.h"
#include "ui/ScreenView.h"
#include "ui/widgets/ProgressBar.h"

namespace client {

/// The player's league: where he stands, how long the season lasts, and what leads further up. Fresh each time that it
/// comes into sight.
class LeagueView : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnFrame() override;

    platform::Task<void> Display();
    platform::Task<void> BeginLoad();
    void RenderStandings();
    void Render();
    void RenderSeason(platform::TimeSpan left);
    platform::Task<void> RenderTiers();
    void FitTierStrip();

    void OnDivisionsInfoClicked();
    void OnPointsInfoClicked();
    void OnLeaguesTutorialClicked();
    void OnPlayClicked();
    void OnRetryClicked();

    platform::Ref<platform::Node> Content, NoConnection; // one or the other
    platform::Ref<LeagueListView> LeaderboardContents;
    platform::Ref<platform::Text> RemainingTime, LeagueTitle;
    platform::Ref<LeagueBadgeView> Badge;
    platform::Ref<platform::ScrollView> TierStrip;
    std::vector<platform::Ref<LeagueTierListItem>> LeagueTiers; // the lowest one first
    platform::Ref<platform::Node> PointsBadge, ScorePointsMessage, Loading;
    platform::Ref<ProgressBar> SeasonProgress;
    platform::Ref<platform::Node> SeasonMarker; // on it, with the day
    platform::Ref<platform::Text> SeasonDay;
    platform::Ref<LeagueBoosterTier> BoosterTier;

    platform::Seconds lastUpdated{};
    std::string shownLeague;
    bool isListReady = false, isShowing = false;
};

/// The leagues as a page of their own, where the bar has no room for them.
class LeagueScreenView : public ScreenView {
public:
    static constexpr const char* ScreenId = "LeagueScreenView";
    static void Describe(platform::Description& d) { ScreenView::Describe(d); }
};

} // namespace client
