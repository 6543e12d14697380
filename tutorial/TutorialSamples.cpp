#include "app/GameState.h"
#include "match/guides/TutorialDialogs.h"
#include "state/LivePlayer.h"
#include "tutorial/QuibbletsTutorialView.h"
#include "tutorial/SingleTimeGrantDialog.h"
#include "ui/Sample.h"

namespace client {
namespace {

const Samples
    tutorialSamples("tutorial",
                    {
                        {"DifficultyTutorial", [] { return DifficultyTutorial::Display(); }},
                        {"DragTutorialDialog", [] { return DragTutorialDialog::Display(); }},
                        {"DuelMatchTutorialDialog", [] { return DuelMatchTutorialDialog::Display(true); }},
                        {"LightningMatchTutorialDialog", [] { return LightningMatchTutorialDialog::Display(false); }},
                        {"QuibbletsTutorialView", [] { return QuibbletsTutorialView::ShowTutorial(true); }},
                        {"QuibbletsTutorialView-lesson", [] { return QuibbletsTutorialView::ShowTutorial(false); }},
                        {"ShowTilesFirstTurnDialog", [] { return ShowTilesFirstTurnDialog::Display(); }},
                        {"SingleTimeGrantDialog",
                         [] {
                             const auto* reward = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(
                                 "e_reward_first_steps");
                             return SingleTimeGrantDialog::Display(reward->entity_template_id());
                         }},
                        {"SkipTutorialConfirmDialog", [] { return SkipTutorialConfirmDialog::Display(); }},
                        {"SkipTutorialDialog", [] { return SkipTutorialDialog::Display(); }},
                        {"SlimTutorialDialog", [] { return SlimTutorialDialog::Display(); }},
                        {"ZoomTutorialDialog", [] { return ZoomTutorialDialog::Display(); }},
                    });

} // namespace
} // namespace client
