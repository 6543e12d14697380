#include "match/guides/TutorialDialogs.h"
#include "tutorial/QuibbletsTutorialView.h"
#include "ui/Sample.h"

namespace client {
namespace {

const Samples samples("tutorial",
                      {
                          {"DragTutorialDialog", [] { return DragTutorialDialog::Display(); }},
                          {"DuelMatchTutorialDialog", [] { return DuelMatchTutorialDialog::Display(true); }},
                          {"LightningMatchTutorialDialog", [] { return LightningMatchTutorialDialog::Display(false); }},
                          {"QuibbletsTutorialView", [] { return QuibbletsTutorialView::ShowTutorial(true); }},
                          {"QuibbletsTutorialView-lesson", [] { return QuibbletsTutorialView::ShowTutorial(false); }},
                          {"ShowTilesFirstTurnDialog", [] { return ShowTilesFirstTurnDialog::Display(); }},
                          {"SkipTutorialConfirmDialog", [] { return SkipTutorialConfirmDialog::Display(); }},
                          {"SkipTutorialDialog", [] { return SkipTutorialDialog::Display(); }},
                          {"SlimTutorialDialog", [] { return SlimTutorialDialog::Display(); }},
                          {"ZoomTutorialDialog", [] { return ZoomTutorialDialog::Display(); }},
                      });

} // namespace
} // namespace client
