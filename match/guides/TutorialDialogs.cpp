#include "match/guides/TutorialDialogs.h"

#include "app/GameState.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/Loc.h"

namespace client {

using platform::Task;

namespace {

constexpr const char *duels = "UI/Dialogs/DuelMatchesTutorialDialog",
                     *fastMatches = "UI/Dialogs/LightningMatchesTutorialDialog",
                     *sizes = "UI/Dialogs/DifficultyTutorialDialog", *drag = "UI/Dialogs/TutorialDragDialog",
                     *firstTurn = "UI/Dialogs/ShowTilesFirstTurnDialog", *slim = "UI/Dialogs/SlimTutorialDialog",
                     *confirmSkip = "UI/Dialogs/SkipTutorialConfirmDialog",
                     *offerSkip = "UI/Dialogs/SkipTutorialDialog", *zoom = "UI/Dialogs/ZoomTutorialDialog";

constexpr const char *skipSeen = "skip_tutorial_seen", *zoomSeen = "ZoomTutorialDialog_Seen";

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
    return ExplainMatch(duels, "has_seen_duel_match_tutorial", initialView);
}
Task<bool> LightningMatchTutorialDialog::Display(bool initialView) {
    return ExplainMatch(fastMatches, "has_seen_fast_match_tutorial", initialView);
}
Task<bool> DifficultyTutorial::Display() { return HowToPlayDialog::Display(sizes); }
Task<bool> DragTutorialDialog::Display() { return ShowSystemDialog(drag); }
Task<bool> ShowTilesFirstTurnDialog::Display() { return ShowSystemDialog(firstTurn); }
Task<bool> SlimTutorialDialog::Display() { return ShowSystemDialog(slim); }
Task<bool> SkipTutorialConfirmDialog::Display() { return ShowSystemDialog(confirmSkip); }

bool SkipTutorialDialog::HasSeen() { return game::CheckFlag(*GameState::Player, skipSeen); }
Task<bool> SkipTutorialDialog::Display() {
    SetSeenFlag(skipSeen);
    return ShowSystemDialog(offerSkip);
}

bool ZoomTutorialDialog::ShouldShow() {
    return GetExperimentVariant(ExperimentNames::ZoomTutorialPopup) >= 1 &&
           !game::CheckFlag(*GameState::Player, zoomSeen);
}

Task<bool> ZoomTutorialDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = zoom;
    return ShowForAnswer(std::move(parameters));
}

void ZoomTutorialDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ZoomTutorialDialog::gesture, &ZoomTutorialDialog::OnContinueClicked>();
}

void ZoomTutorialDialog::Show() {
    answer = true;
    SetSeenFlag(zoomSeen);
    gesture->SetState("tap");
}

void ZoomTutorialDialog::OnContinueClicked() {
    if (gesture->State() == "pinch") return Close();
    gesture->SetState("pinch");
}

void RegisterTutorialDialogs(Features& features) {
    for (const char* layout : {duels, fastMatches, sizes, drag, firstTurn, slim, confirmSkip, offerSkip})
        features.Layout<HowToPlayDialog>(layout);
    features.Layout<ZoomTutorialDialog>(zoom);
}

} // namespace client
