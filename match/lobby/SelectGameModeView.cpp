#include "match/lobby/SelectGameModeView.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "match/lobby/ChallengesGameModeView.h"
#include "match/lobby/ClassicGameModeView.h"
#include "match/lobby/DuelModePreMatchView.h"
#include "match/lobby/NewMatches.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/BaseScene.h"
#include "ui/Loc.h"

namespace client {

namespace {

constexpr const char* newBadgeTimer = "duels_new_badge";
constexpr int newBadgeSeconds = 604'800;

bool HasDuels() { return Feature::IsUnlocked(game::KnownETs::DuelMatches); }

} // namespace

void SelectGameModeView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&SelectGameModeView::Difficulty, &SelectGameModeView::challengesButton,
           &SelectGameModeView::challengesDisabledState, &SelectGameModeView::lightningGameModeButton,
           &SelectGameModeView::lightningMatchNewBadge, &SelectGameModeView::lightningMatchTitle,
           &SelectGameModeView::lightningMatchDescription, &SelectGameModeView::lightningMatchIconSwitch>();
    d.Bind<&SelectGameModeView::OnClassicSelected, &SelectGameModeView::OnChallengesSelected,
           &SelectGameModeView::OnLightningMatchSelected, &SelectGameModeView::OnLightningMatchTutorialClicked>();
}

void SelectGameModeView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    lightningGameModeButton->SetActive(GetExperimentVariant(*GameState::Player, ExperimentNames::LightningModeOff, 0) ==
                                       0);
    Difficulty->Init(GameState::CurrentGameDifficulty(), [this](const std::string& chosen) {
        GameState::SetCurrentGameDifficulty(chosen);
        UpdateChallengesGameModeButton();
    });
    UpdateChallengesGameModeButton();
    UpdateLightningMatchText();
}

/// Disables the button for matches for gems while medium boards are selected. Matches for gems are never played on
/// medium boards.
void SelectGameModeView::UpdateChallengesGameModeButton() {
    challengesButton->interactable = GameState::CurrentGameDifficulty() != "Medium";
    challengesDisabledState->SetActive(!challengesButton->interactable);
}

void SelectGameModeView::UpdateLightningMatchText() {
    const bool hasDuels = HasDuels();
    lightningMatchTitle->SetText(Loc::alize(hasDuels ? "live_duel" : "lightning_match"));
    lightningMatchDescription->SetText(Loc::alize(hasDuels ? "lightning_duel_desc" : "lightning_match_desc"));
    lightningMatchIconSwitch->SetState(hasDuels ? "duel" : "fast");
    lightningMatchNewBadge->SetActive(hasDuels && UpdateNewBadgeTimer());
}

bool SelectGameModeView::UpdateNewBadgeTimer() const {
    const game::Player& player = GameState::Player->record;
    if (game::GetTimer(player, newBadgeTimer))
        return game::GetTimeSinceTimer(player, newBadgeTimer, GameTime::Now()) < newBadgeSeconds;
    WrapErrors(Enqueue(game::CreateSetTimerCommand(newBadgeTimer, GameTime::Now())));
    return true;
}

void SelectGameModeView::OnClassicSelected() { ShowScreen(ClassicGameModeView::ScreenId); }
void SelectGameModeView::OnChallengesSelected() { ShowScreen(ChallengesGameModeView::ScreenId); }

void SelectGameModeView::OnLightningMatchSelected() {
    if (Scene().InputEnabled()) WrapErrors(HasDuels() ? BeginDuelMatch() : BeginFastMatch(Scene()));
}

platform::Task<void> SelectGameModeView::ExplainLightningMatch() {
    if (co_await ExplainMode(HasDuels(), false)) OnLightningMatchSelected();
}

platform::DetachedTask<void> SelectGameModeView::BeginDuelMatch() {
    if (co_await ExplainModeOnce(true) && node) ShowScreen(DuelModePreMatchView::ScreenId);
}

} // namespace client
