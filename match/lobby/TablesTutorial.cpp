#include "match/lobby/TablesTutorial.h"

#include "app/GameState.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"

namespace client {

namespace {
constexpr const char* viewedFlag = "HighStakesTutorialViewed";
}

bool HighStakesTutorialView::HasBeenViewed() { return game::CheckFlag(GameState::Player->record, viewedFlag); }

platform::Task<bool> HighStakesTutorialView::Display() {
    return ShowForAnswer<bool>("UI/Dialogs/HighStakesTutorialView");
}

void HighStakesTutorialView::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&HighStakesTutorialView::RulesCarousel>();
}

void HighStakesTutorialView::Show() {
    answer = true;
    WrapErrors(Enqueue(game::CreateSetFlagCommand(viewedFlag, 1)));
    RulesCarousel->Reset();
}

void HighStakesTutorialView::OnEscapePressed() {
    if (RulesCarousel->ActiveIndex() > 0)
        RulesCarousel->ReverseCarousel();
    else
        Close();
}

} // namespace client
