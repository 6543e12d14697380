#include "match/board/BoardButtons.h"

#include "app/ExperimentNames.h"
#include "platform/motion/Move.h"
#include "platform/widgets/Button.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

using namespace platform;

void BoardButtons::Describe(Description& d) {
    d.Bind<&BoardButtons::ClickCatch, &BoardButtons::SubmitButton, &BoardButtons::SubmitButtonGlow,
           &BoardButtons::BackButton, &BoardButtons::RequestSpeedUp>();
}

void BoardButtons::OnCreated() {
    Model().changed.Add(*this, &BoardButtons::UpdateFromMatch);
    UpdateFromMatch();
}

void BoardButtons::OnFrame() { ClickCatch->SetActive(!AcceptsTouches()); }

bool BoardButtons::AcceptsTouches() const {
    switch (Model().Phase()) {
    case MatchPhase::ShowingUnseenTurn:
    case MatchPhase::Scoring: return false;
    // A human opponent may take days to reply, so the back button stays usable.
    case MatchPhase::OpponentTurn: return !Model().Match().IsPractice && !holds.IsHeld();
    default: return !holds.IsHeld();
    }
}

void BoardButtons::SetSubmissionAllowed(bool allowed) {
    isSubmissionAllowed = allowed;
    UpdateFromMatch();
}

void BoardButtons::UpdateFromMatch() {
    if (Model().Phase() == MatchPhase::Idle) {
        isSubmissionAllowed = true;
        ShowBackButton(Model().BackButtonAllowed());
    }
    ClickCatch->SetActive(!AcceptsTouches());
    const MatchPhase phase = Model().Phase();
    const bool isEnabled = phase == MatchPhase::Playing && isSubmissionAllowed;
    SubmitButton->SetActive((phase >= MatchPhase::Playing && !Model().IsTrayCovered()) ||
                            game::GetExperimentVariant(ExperimentNames::DoneBtnReposition) != 0);
    SubmitButton->Get<Button>()->interactable = isEnabled;
    submitPulse.Stop();
    SubmitButton->SetScale(1);
    SubmitButtonGlow->SetActive(false);
    const auto& letters = Model().Turn().LocalLetters;
    if (!isEnabled || std::ranges::any_of(letters, &LocallyPlacedLetter::InTray)) return;
    SubmitButtonGlow->SetActive(true); // the tray is empty
    submitPulse =
        ScaleTo(*SubmitButton, 1.05f,
                {.length = Seconds(.5), .ease = Ease::InOutSine, .loops = LoopWhileInUse, .backAndForth = true});
}

} // namespace client
