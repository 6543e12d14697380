#include "match/guides/TutorialLetterProgressBar.h"

#include "app/ExperimentNames.h"
#include "match/board/TurnLetters.h"
#include "platform/motion/Move.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

namespace {

struct LetterCounts {
    int found, total;
};
LetterCounts CountLetters(const game::QuibbletGameState& state) {
    const int found = state.placed_letters_size();
    return {found, found + game::BoardGrid(state).CountOpen()};
}

void SetBarFill(platform::Image& bar, float share, bool isAnimated) {
    StopTweens(bar);
    if (isAnimated)
        FillTo(bar, share, {platform::Seconds(.5)});
    else
        bar.fillAmount = share;
}

} // namespace

void TutorialLetterProgressBar::Describe(platform::Description& d) {
    using Bar = TutorialLetterProgressBar;
    d.Bind<&Bar::TutorialProgress, &Bar::PreviewFill, &Bar::FullFill, &Bar::ProgressLabel>();
}

void TutorialLetterProgressBar::OnCreated() {
    Model().changed.Add(*this, &TutorialLetterProgressBar::UpdateFromMatch);
    Part<TurnLetters>().letterPutDown.Add(*this, [this] {
        const auto [found, total] = CountLetters(Model().State());
        RenderPreview(int(Part<TurnLetters>().LettersIn(LetterPlace::Tile).size()), found, total);
    });
}

void TutorialLetterProgressBar::UpdateFromMatch() {
    if (std::exchange(phase, Model().Phase()) == phase) return;
    const auto [found, total] = CountLetters(Model().State());
    if (phase == MatchPhase::Idle) {
        TutorialProgress->SetActive(Model().FTUEMatchCount() == 0 &&
                                    game::GetExperimentVariant(ExperimentNames::TutorialProgressMeter) >= 1);
        Init(found, total);
    } else if (phase == MatchPhase::Playing || phase == MatchPhase::OpponentTurn) {
        RenderActual(found, total);
    }
}

void TutorialLetterProgressBar::Init(int numCorrect, int numTotal) {
    const float share = float(numCorrect) / float(std::max(1, numTotal));
    SetBarFill(*PreviewFill, share, false);
    SetBarFill(*FullFill, share, false);
    ProgressLabel->SetText(fmt::format("{}/{}", numCorrect, numTotal));
}

void TutorialLetterProgressBar::RenderPreview(int numPreview, int numCorrect, int numTotal) {
    SetBarFill(*PreviewFill, float(numPreview + numCorrect) / float(std::max(1, numTotal)), true);
    SetBarFill(*FullFill, float(numCorrect) / float(std::max(1, numTotal)), false);
    ProgressLabel->SetText(fmt::format("{}/{}", numPreview + numCorrect, numTotal));
}

void TutorialLetterProgressBar::RenderActual(int numCorrect, int numTotal) {
    if (!TutorialProgress->IsActive()) return;
    for (const auto& bar : {PreviewFill, FullFill})
        SetBarFill(*bar, float(numCorrect) / float(std::max(1, numTotal)), true);
    ProgressLabel->SetText(fmt::format("{}/{}", numCorrect, numTotal));
}

} // namespace client
