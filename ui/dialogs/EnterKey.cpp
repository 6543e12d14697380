#include "ui/dialogs/EnterKey.h"

#include "app/ServiceLocator.h"
#include "platform/widgets/Button.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/ScreenView.h"
#include "ui/UIManager.h"

namespace client {

/// Presses the main button of `page`, which is green. Returns false if there is no green button that can be tapped.
static bool PressGreenButton(const platform::Node& page) {
    const auto greenSprite = platform::Sprite::Parse("Art/Buttons/Green");
    for (platform::Button* button : page.GetAllBelow<platform::Button>()) {
        const auto* background = button->node->Get<platform::Image>();
        if (!button->IsLive() || !button->IsInteractable() || !background || background->sprite != greenSprite)
            continue;
        platform::PointerEvent click;
        button->OnPointerClick(click);
        return true;
    }
    return false;
}

void ConfirmDialogWithEnterKey() {
    BaseDialog* dialog = ServiceLocator::UI ? ServiceLocator::UI->FindDialog<BaseDialog>() : nullptr;
    const bool isQuestion = dynamic_cast<AlertDialog*>(dialog) || dynamic_cast<ConfirmDialog*>(dialog) ||
                            dynamic_cast<HowToPlayDialog*>(dialog);
    if (isQuestion && !LoadingScreen::IsShowing()) PressGreenButton(*dialog->node);
}

void SubmitFormWithEnterKey(const platform::Node& field) {
    if (LoadingScreen::IsShowing()) return;
    for (const platform::Node* page = field.Parent(); page && !PressGreenButton(*page); page = page->Parent())
        if (page->Get<BaseDialog>() || page->Get<ScreenView>()) return;
}

} // namespace client
