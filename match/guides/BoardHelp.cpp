#include "match/guides/BoardHelp.h"

#include "app/ExperimentNames.h"
#include "match/board/BoardButtons.h"
#include "match/board/MatchTimer.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "ui/Payment.h"

namespace client {

void BoardHelp::Describe(platform::Description& d) {
    d.Bind<&BoardHelp::RulesButton, &BoardHelp::SkipTutorialButton, &BoardHelp::OnTutorialClick,
           &BoardHelp::OnSkipTutorialClicked>();
}

void BoardHelp::Follow() {
    // A match with somebody else has its chat in that place, and his very first one its lessons.
    RulesButton->SetActive(Played().Match().IsPractice && !Played().Match().IsMiniMatch());
    const int count = Played().FTUEMatchCount();
    const bool canSkip = (count == 1 || count == 2) && GetExperimentVariant(ExperimentNames::FtueSkip) == 1;
    SkipTutorialButton->SetActive(canSkip);
}

void BoardHelp::OnTutorialClick() {
    if (Part<BoardButtons>().TakesTouches()) WrapErrors(BeginShowTutorial());
}

platform::Task<void> BoardHelp::BeginShowTutorial() {
    const BusyScope busy(isOpen);
    if (!busy) co_return;
    const auto time = Part<MatchTimer>().Hold();
    co_await game::FeatureHooks::ShowRules();
}

void BoardHelp::OnSkipTutorialClicked() { WrapErrors(game::FeatureHooks::SkipTutorial(true)); }

} // namespace client
