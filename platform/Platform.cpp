// What plugs into the engine: a line for each part of the platform.
#include "platform/input/Input.h"
#include "platform/motion/AnimationPlayer.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Arrangers.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"

namespace platform {

namespace {
struct NoTweensAfterwards {
    ~NoTweensAfterwards() { StopAllTweens(); }
};
} // namespace

void InstallPlatform(Engine& engine) {
    engine.At(Moment::Tweens, [](Seconds) { AdvanceTweens(); });
    engine.At(Moment::Restart, [](Seconds) { StopAllTweens(); });
    engine.AddBusyCheck(&IsSomethingMoving);
    engine.Part<NoTweensAfterwards>();
    engine.Part<Input>();

    RegisterComponent<Canvas>();
    RegisterComponent<OpacityGroup>();
    RegisterComponent<ClipArea>();
    RegisterComponent<LayoutItem>();
    RegisterComponent<Row>();
    RegisterComponent<Column>();
    RegisterComponent<Grid>();
    RegisterComponent<FitContent>();
    RegisterComponent<PointerEvents>();
    RegisterComponent<AnimationPlayer>();
}

} // namespace platform
