#include "ui/UI.h"

#include "platform/scene/Assets.h"
#include "ui/SceneBindings.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"

namespace client {

void RegisterUI() {
    auto& assets = platform::Assets::Get();
    assets.Expect<SceneBindings>("Main");
    assets.Expect<AlertDialog>("UI/Dialogs/AlertDialog");
    assets.Expect<ConfirmDialog>("UI/Dialogs/ConfirmDialog");
}

} // namespace client
