#include "ui/dialogs/EnterKey.h"

#include "app/ServiceLocator.h"
#include "platform/widgets/Button.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/UIManager.h"

namespace client {

void AnswerWithEnterKey() {
    BaseDialog* dialog = ServiceLocator::UI ? ServiceLocator::UI->FindDialog<BaseDialog>() : nullptr;
    const bool isQuestion = dynamic_cast<AlertDialog*>(dialog) || dynamic_cast<ConfirmDialog*>(dialog) ||
                            dynamic_cast<HowToPlayDialog*>(dialog);
    if (!isQuestion || LoadingScreen::IsShowing()) return;
    const auto green = platform::Sprite::Parse("Art/Buttons/Green");
    for (platform::Button* button : dialog->node->GetAllBelow<platform::Button>()) {
        const auto* face = button->node->Get<platform::Image>();
        if (!button->IsLive() || !button->IsInteractable() || !face || face->sprite != green) continue;
        platform::PointerEvent click;
        return button->OnPointerClick(click);
    }
}

} // namespace client
