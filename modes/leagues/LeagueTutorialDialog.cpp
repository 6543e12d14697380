#include "modes/leagues/LeagueTutorialDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "content/KnownETs.h"
#include "modes/leagues/GameLeagueManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

namespace {

const std::string seenFlag = "LeaguesTutorialAutoPrompt";

} // namespace

platform::DetachedTask<void> LeagueTutorialDialog::Display() {
    const int points = co_await ShowForAnswer<int>("UI/Leagues/LeaguesTutorialDialog");
    if (points <= 0) co_return;
    PlayClip("CashRegister");
    co_await FlyUpText::Play(game::KnownETs::ResourceLeagueCups, points, {}, true);
}

bool LeagueTutorialDialog::HasSeen() { return game::CheckFlag(*GameState::Player, seenFlag); }

void LeagueTutorialDialog::Describe(platform::Description& d) {
    using Dialog = LeagueTutorialDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::Slides, &Dialog::CloseButton, &Dialog::ContinueButton>();
    d.Optional<&Dialog::OnUnderlayClicked>();
}

void LeagueTutorialDialog::Show() {
    isFirstTime = !HasSeen();
    if (isFirstTime) Stats::Count(StatsAction::leagues_start_tutorial);
    ShowCloseButtons(!isFirstTime);
    Slides->OnAllContentViewed = [this] { OnAllViewed(); };
    Slides->Reset();
}

void LeagueTutorialDialog::ShowCloseButtons(bool on) {
    CloseButton->SetActive(on);
    ContinueButton->SetActive(on);
}

/// Awards league points when the player has viewed all pages. The carousel calls this again after each further page,
/// but the points are awarded only once.
void LeagueTutorialDialog::OnAllViewed() {
    if (!isFirstTime || HasSeen() || std::exchange(didAward, true)) return;
    ShowCloseButtons(true);
    Stats::Count(StatsAction::leagues_complete_tutorial);
    WrapErrors(Enqueue(game::CreateSetFlagCommand(seenFlag, 1)));
    const std::string action = "CompleteLeagueTutorial";
    const int points = ServiceLocator::Leagues->GetLeaguePointsForAction(action, 1, true);
    if (ServiceLocator::Leagues->LogLeagueAction(action, 1)) answer = points;
}

void LeagueTutorialDialog::OnUnderlayClicked() {
    if (CloseButton->IsActive()) Close();
}

} // namespace client
