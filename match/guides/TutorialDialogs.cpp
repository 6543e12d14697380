#include "match/guides/TutorialDialogs.h"

#include "app/GameState.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/Loc.h"

namespace client {

using platform::Task;

namespace {

constexpr const char *duelsLayout = "UI/Dialogs/DuelMatchesTutorialDialog",
                     *fastMatchesLayout = "UI/Dialogs/LightningMatchesTutorialDialog",
                     *sizesLayout = "UI/Dialogs/DifficultyTutorialDialog",
                     *dragLayout = "UI/Dialogs/TutorialDragDialog",
                     *firstTurnLayout = "UI/Dialogs/ShowTilesFirstTurnDialog",
                     *slimLayout = "UI/Dialogs/SlimTutorialDialog",
                     *confirmSkipLayout = "UI/Dialogs/SkipTutorialConfirmDialog",
                     *offerSkipLayout = "UI/Dialogs/SkipTutorialDialog", *zoomLayout = "UI/Dialogs/ZoomTutorialDialog";

constexpr const char *skipSeenFlag = "skip_tutorial_seen", *zoomSeenFlag = "ZoomTutorialDialog_Seen";

void SetSeenFlag(const char* flag) { WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, 1))); }

Task<bool> ExplainMatch(const char* layout, const char* flag, bool isFirst) {
    SetSeenFlag(flag);
    return HowToPlayDialog::Display(
        {.layout = layout,
         .buttonText = Loc::alize(isFirst ? "lightning_match_initial_button" : "lightning_match_default_button")});
}

Task<bool> ShowSystemDialog(const char* layout) {
    return HowToPlayDialog::Display({.layout = layout, .isSystemDialog = true});
}

} // namespace

Task<bool> DuelMatchTutorialDialog::Display(bool initialView) {
    return ExplainMatch(duelsLayout, "has_seen_duel_match_tutorial", initialView);
}
Task<bool> LightningMatchTutorialDialog::Display(bool initialView) {
    return ExplainMatch(fastMatchesLayout, "has_seen_fast_match_tutorial", initialView);
}
Task<bool> DifficultyTutorial::Display() { return HowToPlayDialog::Display(sizesLayout); }
Task<bool> DragTutorialDialog::Display() { return ShowSystemDialog(dragLayout); }
Task<bool> ShowTilesFirstTurnDialog::Display() { return ShowSystemDialog(firstTurnLayout); }
Task<bool> SlimTutorialDialog::Display() { return ShowSystemDialog(slimLayout); }
Task<bool> SkipTutorialConfirmDialog::Display() { return ShowSystemDialog(confirmSkipLayout); }

bool SkipTutorialDialog::HasSeen() { return game::CheckFlag(*GameState::Player, skipSeenFlag); }
Task<bool> SkipTutorialDialog::Display() {
    SetSeenFlag(skipSeenFlag);
    return ShowSystemDialog(offerSkipLayout);
}

bool ZoomTutorialDialog::ShouldShow() {
    return GetExperimentVariant(ExperimentNames::ZoomTutorialPopup) >= 1 &&
           !game::CheckFlag(*GameState::Player, zoomSeenFlag);
}

Task<bool> ZoomTutorialDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = zoomLayout;
    return ShowForAnswer(std::move(parameters));
}

void ZoomTutorialDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ZoomTutorialDialog::gesture, &ZoomTutorialDialog::OnContinueClicked>();
}

void ZoomTutorialDialog::Show() {
    answer = true;
    SetSeenFlag(zoomSeenFlag);
    gesture->SetState("tap");
}

void ZoomTutorialDialog::OnContinueClicked() {
    if (gesture->State() == "pinch") return Close();
    gesture->SetState("pinch");
}

void RegisterTutorialDialogs(Features& features) {
    for (const char* layout : {duelsLayout, fastMatchesLayout, sizesLayout, dragLayout, firstTurnLayout, slimLayout,
                               confirmSkipLayout, offerSkipLayout})
        features.Layout<HowToPlayDialog>(layout);
    features.Layout<ZoomTutorialDialog>(zoomLayout);
}

} // namespace client
