#include "ui/UI.h"

#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/SceneBindings.h"
#include "ui/widgets/Widgets.h"

namespace client {

void RegisterUI(Features& features) {
    RegisterWidgets(features);
    features.Layout<SceneBindings>("Main");
    features.Layout<AlertDialog>("UI/Dialogs/AlertDialog");
    features.Layout<ConfirmDialog>("UI/Dialogs/ConfirmDialog");
}

} // namespace client
