// What plugs into the engine: a line for each part of the platform.
#include "platform/scene/Arrangers.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"

namespace platform {

void InstallPlatform(Engine& engine) {
    RegisterComponent<Canvas>();
    RegisterComponent<OpacityGroup>();
    RegisterComponent<ClipArea>();
    RegisterComponent<LayoutItem>();
    RegisterComponent<Row>();
    RegisterComponent<Column>();
    RegisterComponent<Grid>();
    RegisterComponent<FitContent>();
}

} // namespace platform
