#include "social/teams/TeamsTutorialDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"

namespace client {

bool TeamsTutorialDialog::ShouldDisplay() {
    return !game::CheckFlag(*GameState::Player, game::Flag_TeamsHasSeenTutorial);
}

platform::Task<bool> TeamsTutorialDialog::Display() { return ShowForAnswer<bool>("UI/Dialogs/TeamsTutorialDialog"); }

void TeamsTutorialDialog::Describe(platform::Description& d) {
    using Dialog = TeamsTutorialDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::Slides, &Dialog::CloseButton, &Dialog::ContinueButton, &Dialog::OnUnderlayClicked>();
}

void TeamsTutorialDialog::Show() {
    isFirstTime = ShouldDisplay();
    if (isFirstTime) Stats::Count(StatsAction::teams_start_tutorial);
    CloseButton->SetActive(!isFirstTime);
    ContinueButton->SetActive(!isFirstTime);
    Slides->OnAllContentViewed = [this] { OnComplete(); };
    Slides->Reset();
}

void TeamsTutorialDialog::OnComplete() {
    if (!std::exchange(isFirstTime, false)) return;
    CloseButton->SetActive(true);
    ContinueButton->SetActive(true);
    Stats::Count(StatsAction::teams_complete_tutorial);
    WrapErrors(EnqueueTogether({game::CreateSetFlagCommand(game::Flag_TeamsHasSeenTutorial, 1),
                                game::CreateSetFlagCommand(game::Flag_TeamsHasSeenNewFeatureDialog, 1)}));
}

void TeamsTutorialDialog::OnUnderlayClicked() {
    if (CloseButton->IsActive()) CloseWith(true);
}

} // namespace client
