#include "modes/leagues/LeagueView.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TimeFormat.h"
#include "content/KnownETs.h"
#include "match/lifecycle/NewMatch.h"
#include "modes/leagues/GameLeagueManager.h"
#include "modes/leagues/LeagueActionsDialog.h"
#include "modes/leagues/LeagueDivisionsDialog.h"
#include "modes/leagues/LeagueRewardsDialog.h"
#include "modes/leagues/LeagueTutorialDialog.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using namespace std::chrono_literals;
using platform::Task;

namespace {

const std::string pointsInfoSeenFlag = "league_how_to_win_cups";

} // namespace

void LeagueView::Describe(platform::Description& d) {
    using View = LeagueView;
    d.Bind<&View::Content, &View::NoConnection, &View::OnRetryClicked, &View::LeaderboardContents, &View::RemainingTime,
           &View::LeagueTitle, &View::Badge, &View::PointsBadge, &View::ScorePointsMessage, &View::Loading,
           &View::SeasonProgress, &View::SeasonMarker, &View::SeasonDay, &View::BoosterTier,
           &View::OnDivisionsInfoClicked, &View::OnPointsInfoClicked, &View::OnLeaguesTutorialClicked,
           &View::OnPlayClicked>();
    d.Optional<&View::TierStrip, &View::LeagueTiers>();
}

void LeagueView::OnEnabled() {
    if (!GameState::Player) return;
    ObserveRun(*this, &GameLeagueManager::CurrentRun, [this] { OnEnabled(); });
    const bool isOpen = GameLeagueManager::IsOpen();
    Content->SetActive(isOpen);
    NoConnection->SetActive(!isOpen);
    if (isOpen) WrapErrors(Display());
}

/// Hides the strip of leagues if it leaves too little height for the ranking.
void LeagueView::FitTierStrip() {
    constexpr float minHeight = 1900;
    const bool hasRoom = node->Size().y >= minHeight;
    if (!TierStrip || TierStrip->node->IsActive() == hasRoom) return;
    TierStrip->node->SetActive(hasRoom);
    shownLeague.clear(); // forces Render() to centre the strip again
}

void LeagueView::OnFrame() {
    FitTierStrip();
    if (platform::MainLoop::Get().RealTime() - lastUpdated >= leagueTickInterval && GameState::Player &&
        GameLeagueManager::IsOpen())
        Render();
}

Task<void> LeagueView::Display() {
    const ReentrancyGuard guard(isShowing);
    if (!guard) co_return;
    Stats::Count(StatsAction::leagues_view_main_dialog, {{StatsProp::source, ""}});
    Feature::MarkOpened(game::KnownETs::FeatureLeagues);
    if (!std::exchange(isListReady, true)) LeaderboardContents->Init();
    PointsBadge->SetActive(!game::CheckFlag(*GameState::Player, pointsInfoSeenFlag));
    Render();
    RenderStandings();
    if (!LeagueTutorialDialog::HasSeen()) {
        Content->SetActive(false); // hidden while the tutorial is open
        co_await LeagueTutorialDialog::Display();
        Content->SetActive(true);
        RenderStandings(); // the tutorial awards points, which put the player into a group with standings
    }
    co_await BeginLoad();
    Stats::Count(StatsAction::view_weekend_tourney_ui); // analytics still use this old name for a view of the standings
    const auto season = ServiceLocator::Leagues->GetFirstUnclaimedReward();
    if (season && !ServiceLocator::UI->IsDialogOpen()) co_await LeagueRewardsDialog::Display(*season, false);
}

/// Loads the standings from the service if they are missing or outdated, or waits if they are being loaded already.
/// Outdated standings stay visible until the response arrives.
Task<void> LeagueView::BeginLoad() {
    auto& service = GameLeagueManager::Service();
    // A player without points has no group, so there are no standings to load.
    const bool isLoaded = service.Standings() || !service.Points();
    if (isLoaded && !service.IsOutdated() && !service.IsRefreshing()) co_return;
    Loading->SetActive(!service.Standings());
    co_await service.Refresh();
    Loading->SetActive(false);
    RenderStandings();
}

void LeagueView::RenderStandings() {
    const auto& service = GameLeagueManager::Service();
    const auto standings = service.Standings();
    const LeagueTier* tier = service.CurrentTier();
    ScorePointsMessage->SetActive(!standings && !Loading->IsActive());
    LeaderboardContents->node->SetActive(standings && tier);
    if (standings && tier) LeaderboardContents->RenderLiveLeaderboard(*standings, *tier, 0, false);
}

void LeagueView::Render() {
    lastUpdated = platform::MainLoop::Get().RealTime();
    const auto& service = GameLeagueManager::Service();
    const TimeSpan left = service.SeasonEnd() - ServiceLocator::Time->GetGameTime(false);
    RemainingTime->SetText(left > TimeSpan::zero() ? FormatTimeLeft(left, 2) : Loc::alize("leagues_soon"));
    RenderSeason(std::max(left, TimeSpan::zero()));
    BoosterTier->node->SetActive(Feature::IsUnlocked(game::KnownETs::FeatureLeaguesBooster));
    if (BoosterTier->node->IsActive()) BoosterTier->RenderEmbedded();
    const std::string& league = ServiceLocator::Social->Me().CurrentLeague;
    if (shownLeague.empty() || shownLeague != league) WrapErrors(RenderTiers());
}

/// Updates the marker that shows the current day of the season.
void LeagueView::RenderSeason(TimeSpan left) {
    const auto length = std::chrono::seconds(GameLeagueManager::Service().Rules()->RecurSeconds);
    const auto days = std::max<std::int64_t>(1, length / 24h);
    const auto day = std::clamp<std::int64_t>((length - left) / 24h, 0, days - 1);
    const float markerPosition = (float(day) + .5f) / float(days);
    SeasonProgress->SetProgressBarFill(markerPosition);
    SeasonMarker->SetAnchors({markerPosition, .5f}, {markerPosition, .5f});
    SeasonDay->SetText(std::to_string(day + 1));
}

/// Shows the list of leagues, scrolled so that the player's league is in the middle.
Task<void> LeagueView::RenderTiers() {
    const auto& service = GameLeagueManager::Service();
    shownLeague = ServiceLocator::Social->Me().CurrentLeague;
    Badge->Render(shownLeague);
    LeagueTitle->SetText(LeagueName(shownLeague));
    const auto& tiers = service.Rules()->Tiers;
    const int tierIndex = service.Rules()->IndexOf(shownLeague);
    for (int i = 0; i < int(LeagueTiers.size()); ++i) {
        LeagueTiers[size_t(i)]->node->SetActive(i < int(tiers.size()));
        if (i < int(tiers.size())) LeagueTiers[size_t(i)]->Render(tiers[size_t(i)].Id, i, tierIndex);
    }
    if (!TierStrip) co_return;
    co_await platform::NextFrame(); // waits for the layout, which sets the strip's size
    const float contentWidth = TierStrip->Content().Size().x, visibleWidth = TierStrip->node->Size().x;
    if (contentWidth > visibleWidth)
        TierStrip->SetNormalizedPosition(
            {std::clamp((contentWidth * (float(tierIndex) + .5f) / float(tiers.size()) - visibleWidth / 2) /
                            (contentWidth - visibleWidth),
                        0.f, 1.f),
             0});
}

void LeagueView::OnRetryClicked() { RestartGame(); }
void LeagueView::OnDivisionsInfoClicked() { WrapErrors(LeagueDivisionsDialog::Display()); }

void LeagueView::OnPointsInfoClicked() {
    if (PointsBadge->IsActive()) WrapErrors(Enqueue(game::CreateSetFlagCommand(pointsInfoSeenFlag, 1)));
    PointsBadge->SetActive(false);
    WrapErrors(LeagueActionsDialog::Display());
}

void LeagueView::OnLeaguesTutorialClicked() { WrapErrors(LeagueTutorialDialog::Display()); }

void LeagueView::OnPlayClicked() { WrapErrors(PlayMatchNow("leagues", {})); }

} // namespace client
