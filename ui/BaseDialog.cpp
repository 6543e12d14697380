#include "ui/BaseDialog.h"

#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "ui/DialogAnimations.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/UIManager.h"

namespace client {

void BaseDialog::Describe(platform::Description& d) { d.Optional<&BaseDialog::Close, &BaseDialog::panel>(); }

void BaseDialog::OnCreated() {
    if (!IsPrepared()) SetEnabled(false);
}

void BaseDialog::PrepareShow(std::shared_ptr<BaseDialogParams> parameters) {
    baseParameters = std::move(parameters);
    SetEnabled(true);
    if (baseParameters->OnShown)
        platform::MainLoop::Get().RunGuarded("an opened dialog's caller", baseParameters->OnShown);
    if (!baseParameters->IsSystemDialog && LoadingScreen::IsShowingAndVisible())
        logger.Warn("potentially showing loading screen over a dialog: {}", Type().name);
    Show();
    AnimateOpening(*node, panel.Get());
}

void BaseDialog::Close() {
    if (std::exchange(isClosing, true)) return;
    if (baseParameters) {
        for (const auto& callback : std::exchange(baseParameters->OnClosed, {}))
            platform::MainLoop::Get().RunGuarded("a closed dialog's caller", callback);
        AnimateClosing(*node, panel.Get());
        if (ServiceLocator::UI) ServiceLocator::UI->OnDialogClosed(*this);
    }
    Destroy(node);
}

void ShowDialog(std::shared_ptr<BaseDialogParams> parameters) {
    if (ServiceLocator::UI)
        ServiceLocator::UI->ShowDialog(std::move(parameters));
    else
        parameters->Abandon();
}

} // namespace client
