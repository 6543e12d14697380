#include "match/board/BoardButtons.h"

#include "app/ExperimentNames.h"
#include "platform/motion/Move.h"
#include "platform/widgets/Button.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

using namespace platform;

void BoardButtons::Describe(Description& d) {
    d.Bind<&BoardButtons::ClickCatch, &BoardButtons::SubmitButton, &BoardButtons::SubmitButtonGlow,
           &BoardButtons::BackButton, &BoardButtons::Hurry>();
}

void BoardButtons::OnCreated() {
    Played().changed.Add(*this, &BoardButtons::Follow);
    Follow();
}

void BoardButtons::OnFrame() { ClickCatch->SetActive(!TakesTouches()); }

bool BoardButtons::TakesTouches() const {
    switch (Played().Phase()) {
    case MatchPhase::Shown:
    case MatchPhase::Judged: return false;
    // A human opponent may take days, so the back button stays usable.
    case MatchPhase::Answering: return !Played().Match().IsPractice && !holds.IsAny();
    default: return !holds.IsAny();
    }
}

void BoardButtons::AllowSubmission(bool allowed) {
    isSubmissionAllowed = allowed;
    Follow();
}

void BoardButtons::Follow() {
    if (Played().Phase() == MatchPhase::Opened) {
        isSubmissionAllowed = true;
        ShowBackButton(Played().BackButtonAllowed());
    }
    ClickCatch->SetActive(!TakesTouches());
    const MatchPhase phase = Played().Phase();
    const bool isEnabled = phase == MatchPhase::Playing && isSubmissionAllowed;
    // The button appears with the turn, and stays while a bot replies. An experiment always shows it.
    SubmitButton->SetActive((phase >= MatchPhase::Playing && !Played().IsTrayCovered()) ||
                            game::GetExperimentVariant(ExperimentNames::DoneBtnReposition) != 0);
    SubmitButton->Get<Button>()->interactable = isEnabled;
    submitPrompt.Stop();
    SubmitButton->SetScale(1);
    SubmitButtonGlow->SetActive(false);
    const auto& letters = Played().Turn().LocalLetters;
    if (!isEnabled || std::ranges::any_of(letters, &LocallyPlacedLetter::InTray)) return;
    SubmitButtonGlow->SetActive(true); // the tray is empty
    submitPrompt =
        ScaleTo(*SubmitButton, 1.05f,
                {.length = Seconds(.5), .ease = Ease::InOutSine, .loops = WhileWatched, .backAndForth = true});
}

} // namespace client
