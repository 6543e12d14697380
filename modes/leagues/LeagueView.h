#pragma once

#include "modes/leagues/LeagueBadgeView.h"
#include "modes/leagues/LeagueBoosterTier.h"
#include "platform/widgets/ScrollView.h"
#include "social/ranking/LeagueListView.h"
#include "ui/ScreenView.h"
#include "ui/widgets/ProgressBar.h"

namespace client {

/// Shows the player's league: the standings, the time left and the list of leagues. Refreshes whenever it appears.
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

    /// `Content` is visible while the leagues are open, `NoConnection` otherwise. The leagues are closed if the game
    /// has started without a connection.
    platform::Ref<platform::Node> Content, NoConnection;
    platform::Ref<LeagueListView> LeaderboardContents;
    platform::Ref<platform::Text> RemainingTime, LeagueTitle;
    platform::Ref<LeagueBadgeView> Badge;
    platform::Ref<platform::ScrollView> TierStrip;
    std::vector<platform::Ref<LeagueTierListItem>> LeagueTiers; // sorted, the lowest league first
    platform::Ref<platform::Node> PointsBadge, ScorePointsMessage, Loading;
    platform::Ref<ProgressBar> SeasonProgress;
    platform::Ref<platform::Node> SeasonMarker; // marks the current day on the season's progress bar
    platform::Ref<platform::Text> SeasonDay;
    platform::Ref<LeagueBoosterTier> BoosterTier;

    platform::Seconds lastUpdated{};
    std::string shownLeague;
    bool isListReady = false, isShowing = false;
};

/// Shows the league as a separate screen. Used if the tab bar has no room for a leagues tab.
class LeagueScreenView : public ScreenView {
public:
    static constexpr const char* ScreenId = "LeagueScreenView";
    static void Describe(platform::Description& d) { ScreenView::Describe(d); }
};

} // namespace client
