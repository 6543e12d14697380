#pragma once

#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Features.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

// Small dialogs that each explain one thing of a match. All answer whether the player pressed their button; any other
// way out means no.

/// What a duel is. Before his first one the player may still turn back.
namespace DuelMatchTutorialDialog {
platform::Task<bool> Display(bool initialView);
}
namespace LightningMatchTutorialDialog {
platform::Task<bool> Display(bool initialView);
}
/// How large boards are.
namespace DifficultyTutorial {
platform::Task<bool> Display();
}
/// For somebody who has not moved a letter for long.
namespace DragTutorialDialog {
platform::Task<bool> Display();
}
/// He ends his very first turn with letters that would fit.
namespace ShowTilesFirstTurnDialog {
platform::Task<bool> Display();
}
/// The whole game in three lines.
namespace SlimTutorialDialog {
platform::Task<bool> Display();
}
/// Whether he really wants to do without the lessons.
namespace SkipTutorialConfirmDialog {
platform::Task<bool> Display();
}
/// Offers once to do without them.
namespace SkipTutorialDialog {
platform::Task<bool> Display();
bool HasSeen();
} // namespace SkipTutorialDialog

/// Two taps bring the board nearer, and so do two fingers.
class ZoomTutorialDialog : public AnswerDialog<bool> {
public:
    static bool ShouldShow();
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnContinueClicked();

    platform::Ref<StateSwitch> gesture;
};

void RegisterTutorialDialogs(Features& features);

} // namespace client
