#pragma once

#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Features.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

// In all these dialogs, Display() returns whether the player pressed the button.

/// Explains duels. `initialView` is true before the player's first duel, and changes only the text of the button.
namespace DuelMatchTutorialDialog {
platform::Task<bool> Display(bool initialView);
}
namespace LightningMatchTutorialDialog {
platform::Task<bool> Display(bool initialView);
}
/// Explains the sizes of boards.
namespace DifficultyTutorial {
platform::Task<bool> Display();
}
/// Explains how to drag letters. Shown if the player has not moved a letter for a long time.
namespace DragTutorialDialog {
platform::Task<bool> Display();
}
/// Tells the player that more letters of the tray fit on the board. Shown when the player ends the very first turn.
namespace ShowTilesFirstTurnDialog {
platform::Task<bool> Display();
}
/// Explains the whole game in three lines.
namespace SlimTutorialDialog {
platform::Task<bool> Display();
}
/// Asks for confirmation before the tutorial is skipped.
namespace SkipTutorialConfirmDialog {
platform::Task<bool> Display();
}
/// Offers once to skip the tutorial.
namespace SkipTutorialDialog {
platform::Task<bool> Display();
bool HasSeen();
} // namespace SkipTutorialDialog

/// Explains how to zoom: first by double tap, then by pinch. Display() always returns true.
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
