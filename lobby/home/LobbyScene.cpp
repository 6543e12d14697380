#include "lobby/home/LobbyScene.h"

#include "app/GameState.h"
#include "app/logging/Trace.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/ViewEventBus.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "lobby/home/HomePrompts.h"
#include "lobby/home/HomeView.h"
#include "lobby/home/LoginReports.h"
#include "lobby/home/MatchView.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lobby/NewMatches.h"
#include "match/practice/PracticeStarter.h"
#include "match/streaks/MatchStreak.h"
#include "match/turn/LocalTurnState.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FtueBoards.h"
#include "state/LivePlayer.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"
#include "ui/widgets/FoldOut.h"

namespace client {

using platform::Task;

namespace {

/// Gives the player the full time for the current turn again.
void RestoreTurnTime(const Match& match) {
    auto turnState = LocalTurnState::Load(match);
    if (!turnState) return;
    turnState->TimeRemaining += std::exchange(turnState->TimeTaken, 0);
    turnState->Save(match);
}
} // namespace

Task<void> LobbyScene::Setup(std::shared_ptr<BaseSceneArguments> arguments) {
    for (const auto& [id, layout] : HomeEntries::Get().Screens()) AddScreen(id, layout);
    co_await BaseScene::Setup(std::move(arguments));
    co_await ShowScreenAsync(HomeViewId, true);
}

HomeView& LobbyScene::Home() { return dynamic_cast<HomeView&>(*GetScreenView(HomeViewId)); }

Task<void> LobbyScene::OnDisplayed() {
    HomeEntries::Get().tabRequested.Add(*this, &LobbyScene::SelectTab);
    HomeEntries::Get().promptBecameDue.Add(*this, [] { HomePrompts::Get().RetryPrompts(); });
    if (ServiceLocator::Matches)
        ServiceLocator::Matches->OnOpenMatchRequested.Add(
            *this, [this](const std::string& matchId) { WrapErrors(OpenMatch(matchId)); });
    GameState::Player->events.On<game::DailyBonusClaimedModelEvent>(*this, [](const auto& claimed) {
        if (claimed.entity_template_id() != game::KnownETs::DailyBonusTurns)
            return; // all other bonuses show their rewards on their own screens
        WrapErrors(ChestOpenedDialog::Display({claimed.rewards_granted().begin(), claimed.rewards_granted().end()}));
    });
    Trace::Log("Lobby Loaded");
    logger.Info("Lobby scene displayed");
    ReportDailyLogin();
    ReportAttributedInstall();
    HomePrompts::Get().Arrive(HomeArrival::Start);
    co_return;
}

bool LobbyScene::IsAtHome() const {
    const auto* home = dynamic_cast<const HomeView*>(GetActiveScreenView());
    return InputEnabled() && home && home->IsHomeTabActive();
}

bool LobbyScene::IsMatchViewActive() const { return HomeEntries::Get().isMatchShown(); }

void LobbyScene::SelectTab(const std::string& tabName, const std::string& source) { Home().SelectTab(tabName, source); }

void LobbyScene::OnBackAtHome() {
    ReportAttributedInstall();
    if (wasInMatch) RaiseViewEventLater(game::LobbyViewAnimationComplete());
    HomeEntries::Get().returnedHome();
    HomePrompts::Get().Arrive(std::exchange(wasInMatch, false) ? HomeArrival::AfterMatch : HomeArrival::Return);
}

Task<void> LobbyScene::CleanUp() {
    if (ScreenView* screen = GetActiveScreenView()) co_await screen->Hide(false, true);
}

Task<void> LobbyScene::HandleBackToNullScene() { co_await ShowScreenAsync(HomeViewId, false, true); }

void LobbyScene::OnEscapePressed() {
    const auto& tutorialOverlay = ServiceLocator::UI->Canvases().TutorialClickCatch;
    // While a tutorial highlights an element, the player may only tap this element, so ignore the back key.
    if (!InputEnabled() || (tutorialOverlay && tutorialOverlay->IsActive())) return;
    ScreenView* screen = GetActiveScreenView();
    if (screen && FoldOut::CloseIn(*screen->node)) return;
    if (!screen || !screen->OnEscapePressed()) BaseScene::OnEscapePressed();
}

Task<void> LobbyScene::OpenMatch(std::string matchId, bool showChat) {
    const InputLock lock(*this);
    auto match = co_await LoadMatch(std::move(matchId));
    if (!match) co_return;
    const std::string difficulty = match->MatchState.Difficulty;
    if (GetExperimentVariant(ExperimentNames::KeepStreakLastChance) != 0 && !match->MatchState.IsComplete() &&
        CanKeepStreak(difficulty))
        co_await OfferToKeepStreak(difficulty, true);
    co_await BeginShowScreenAsync(MatchViewId, std::make_shared<MatchViewParams>(std::move(*match), showChat));
    wasInMatch = true;
}

Task<void> LobbyScene::PlayNewMatch(std::string source) {
    const InputLock lock(*this);
    const auto unplayed = PracticeStarter::FindUnplayed();
    if (unplayed) RestoreTurnTime(*unplayed);
    const std::string matchId = unplayed ? unplayed->UniqueId : co_await MatchView::BeginMatch(std::move(source));
    if (matchId.empty())
        RestartGame(); // no board was available: a restart reloads the boards
    else
        co_await OpenMatch(matchId);
}

bool LobbyScene::HasChoiceOfMatches() {
    return OnlineMatches() && !game::ShouldGetFtueBoard(*GameState::Player, GameState::CurrentGameDifficulty());
}

void LobbyScene::AskForNewMatch(std::string source) {
    if (HasChoiceOfMatches())
        ShowScreen(NewMatchScreen());
    else
        WrapErrors(PlayNewMatch(std::move(source)));
}

} // namespace client
