#include "modes/leagues/LeagueHudButton.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TimeFormat.h"
#include "modes/leagues/GameLeagueManager.h"
#include "modes/leagues/LeagueBadgeView.h"
#include "modes/leagues/LeagueBooster.h"
#include "modes/leagues/LeagueView.h"
#include "platform/motion/Move.h"
#include "services/social/SocialManager.h"
#include "social/ranking/LeagueListView.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/tabs/TabButton.h"
#include "ui/UIManager.h"

namespace client {

using namespace std::chrono_literals;

namespace {
const std::string newPointsFlag = "league_points_updated";
} // namespace

void LeagueHudButton::Describe(platform::Description& d) {
    using Button = LeagueHudButton;
    d.Bind<&Button::RemainingTime, &Button::Position, &Button::OnLeaguesButtonClicked>();
    d.Bind<&Button::BoosterBadge, &Button::BoosterLabel>();
    d.Optional<&Button::LeagueLabel, &Button::Shield, &Button::TimeBadge, &Button::PositionBadge, &Button::RisenMark,
               &Button::FallenMark>();
}

void LeagueHudButton::OnEnabled() {
    if (!GameState::Player || !GameLeagueManager::IsOpen()) return;
    Render();
    if (!game::CheckFlag(*GameState::Player, newPointsFlag)) return;
    WrapErrors(Enqueue(game::CreateSetFlagCommand(newPointsFlag, 0)));
    PunchScale(*node, {.2f, .2f, 0}, 500ms);
}

void LeagueHudButton::OnFrame() {
    if (platform::MainLoop::Get().RealTime() - lastUpdated >= leagueTickInterval) Render();
}

void LeagueHudButton::Render() {
    lastUpdated = platform::MainLoop::Get().RealTime();
    if (!GameState::Player || !GameLeagueManager::IsOpen()) return;
    const auto& service = GameLeagueManager::Service();
    const int position = ServiceLocator::Leagues->Position();
    Position->SetText(position > 0 ? std::to_string(position) : "");
    SafeSetActive(PositionBadge, position > 0);
    const int lastSeenPosition = GetLastSeenLeagueRank().value_or(position - 1) + 1;
    SafeSetActive(RisenMark, position < lastSeenPosition);
    SafeSetActive(FallenMark, position > lastSeenPosition);
    const std::string& league = ServiceLocator::Social->Me().CurrentLeague;
    SafeSetText(LeagueLabel, LeagueName(league));
    if (Shield) Shield->Render(league);
    const auto* booster = game::FindRunningLeagueBooster(GameState::Player->record, GameTime::Now());
    BoosterBadge->SetActive(booster);
    if (booster) BoosterLabel->SetText(fmt::format("+{}%", booster->multiplier_percent()));
    const TimeSpan left = service.SeasonEnd() - ServiceLocator::Time->GetGameTime(false);
    RemainingTime->SetText(left > TimeSpan::zero() ? FormatTimeLeft(left, 2) : "");
    SafeSetActive(TimeBadge, left > TimeSpan::zero());
}

void LeagueHudButton::OnLeaguesButtonClicked() { ShowLeague("hud"); }

void LeaguesTabBadge::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &LeaguesTabBadge::Render);
    Render();
}

void LeaguesTabBadge::Render() {
    const bool hasResult = ServiceLocator::Leagues && ServiceLocator::Leagues->GetFirstUnclaimedReward();
    node->Get<TabButton>()->SetBadge(false, hasResult);
}

void ShowLeague(const std::string& source) {
    const HomeEntries& home = HomeEntries::Get();
    const bool isBarFull = home.FindAllVisible<HomeTab>().size() == size_t(HomeTab::End);
    if (isBarFull && GetExperimentVariant(ExperimentNames::ShopInTabForever) > 0) {
        if (auto* scene = ServiceLocator::UI->ActiveScene()) scene->ShowScreen(LeagueScreenView::ScreenId);
        return;
    }
    HomeEntries::Get().tabRequested("LEAGUES", source);
}

} // namespace client
