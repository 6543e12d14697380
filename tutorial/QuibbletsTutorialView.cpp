#include "tutorial/QuibbletsTutorialView.h"

#include "app/ViewEventBus.h"
#include "content/KnownETs.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "tutorial/SkipTutorial.h"

namespace client {

using platform::Task;

namespace {
struct TutorialViewParams : AnswerDialogParams<bool> {
    bool enableClose = false;
};
} // namespace

Task<bool> QuibbletsTutorialView::ShowTutorial(bool enableClose) {
    auto parameters = std::make_shared<TutorialViewParams>();
    parameters->AssetName = "UI/FTUE/TutorialView";
    parameters->enableClose = enableClose;
    return ShowForAnswer(std::move(parameters));
}

void QuibbletsTutorialView::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&QuibbletsTutorialView::RulesCarousel, &QuibbletsTutorialView::ContinueButton,
           &QuibbletsTutorialView::SkipButton, &QuibbletsTutorialView::CloseButton,
           &QuibbletsTutorialView::OnUnderlayClicked, &QuibbletsTutorialView::OnSkipTutorialClicked>();
    d.Optional<&QuibbletsTutorialView::StealCopy>();
}

void QuibbletsTutorialView::Show() {
    answer = true;
    enableClose = ParametersAs<TutorialViewParams>().enableClose;
    const bool canSteal = Feature::IsUnlocked(game::KnownETs::FeatureLetterStealing);
    for (const auto& copy : StealCopy) copy->SetActive(canSteal);
    RulesCarousel->OnAllContentViewed = [this] { OnAllContentViewed(); };
    RulesCarousel->Reset();
    ContinueButton->SetActive(false);
    CloseButton->SetActive(enableClose);
    SkipButton->SetActive(CanShowSkipTutorial());
}

bool QuibbletsTutorialView::CanShowSkipTutorial() const {
    return !enableClose && !ContinueButton->IsActive() && GetExperimentVariant(ExperimentNames::SkipTutorial, 1) > 0;
}

void QuibbletsTutorialView::OnAllContentViewed() {
    if (enableClose) return;
    ContinueButton->SetActive(true);
    SkipButton->SetActive(CanShowSkipTutorial());
}

void QuibbletsTutorialView::Close() {
    AnswerDialog::Close();
    RaiseViewEventLater(game::TutorialDialogClosedViewEvent());
}

void QuibbletsTutorialView::OnUnderlayClicked() {
    if (enableClose) Close();
}

void QuibbletsTutorialView::OnEscapePressed() {
    if (enableClose && RulesCarousel->ActiveIndex() == 0) return Close();
    if (RulesCarousel->ActiveIndex() > 0) RulesCarousel->ReverseCarousel();
}

Task<void> QuibbletsTutorialView::BeginSkipTutorial() {
    if (co_await SkipTutorial(true)) Close();
}

} // namespace client
