#include "ui/BaseDialog.h"

#include "app/ServiceLocator.h"
#include "ui/UIManager.h"

namespace client {

void BaseDialog::Describe(platform::Description& d) { d.Bind<&BaseDialog::Close>(); }

void BaseDialog::PrepareShow(std::shared_ptr<BaseDialogParams> parameters) {
    baseParameters = std::move(parameters);
    if (baseParameters->OnShown) baseParameters->OnShown();
    Show();
}

void BaseDialog::Close() {
    if (std::exchange(isClosing, true)) return;
    if (baseParameters && baseParameters->OnClosed) baseParameters->OnClosed();
    if (ServiceLocator::UI) ServiceLocator::UI->OnDialogClosed(*this);
    Destroy(node);
}

void ShowDialog(std::shared_ptr<BaseDialogParams> parameters) {
    if (ServiceLocator::UI)
        ServiceLocator::UI->ShowDialog(std::move(parameters));
    else
        parameters->Abandon();
}

} // namespace client
