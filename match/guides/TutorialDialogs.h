#pragma once

#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Features.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

// Display() returns whether the player pressed the dialog's button. In ZoomTutorialDialog, it always returns true.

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
/// Tells the player that more letters of the tray fit on the board. Shown if the player ends the very first turn with
/// few letters.
namespace ShowTilesFirstTurnDialog {
platform::Task<bool> Display();
}
/// Explains the whole game with a picture and two sentences.
namespace SlimTutorialDialog {
platform::Task<bool> Display();
}
/// Asks for confirmation before the tutorial is skipped.
namespace SkipTutorialConfirmDialog {
platform::Task<bool> Display();
}
/// Offers to skip the tutorial. Afterwards, HasSeen() returns true, so that the caller makes the offer only once.
namespace SkipTutorialDialog {
platform::Task<bool> Display();
bool HasSeen();
} // namespace SkipTutorialDialog

/// Explains how to zoom: first by double tap, then by pinch.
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
