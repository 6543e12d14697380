// Registers the parts of the platform with the engine.
#include "platform/draw/Image.h"
#include "platform/draw/Pictures.h"
#include "platform/draw/Style.h"
#include "platform/draw/Text.h"
#include "platform/input/Input.h"
#include "platform/input/RecentInput.h"
#include "platform/motion/AnimationPlayer.h"
#include "platform/motion/Burst.h"
#include "platform/motion/Trail.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Arrangers.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"
#include "platform/widgets/Dropdown.h"
#include "platform/widgets/RecyclingList.h"
#include "platform/widgets/ScratchSurface.h"
#include "platform/widgets/Slider.h"
#include "platform/widgets/TextField.h"
#include "platform/widgets/Toggle.h"

namespace platform {

namespace {
struct TweenCleanup {
    ~TweenCleanup() { StopAllTweens(); }
};
constexpr Seconds inputTimeout(30); // without input for this time, LoopWhileInUse tweens pause
struct LowMemoryListener : Object {};
} // namespace

void InstallPlatform(Engine& engine) {
    engine.AddPhaseCallback(FramePhase::Tweens, [](Seconds) { AdvanceTweens(HadInputWithin(inputTimeout)); });
    engine.AddPhaseCallback(FramePhase::Restart, [](Seconds) { StopAllTweens(); });
    engine.AddBusyCheck(&HasFiniteTween);
    engine.Part<TweenCleanup>();
    engine.lowMemory.Add(engine.Part<LowMemoryListener>(), &DropUnusedPictures);
    engine.Part<Input>();
    SetStyleLookup([](std::string_view name) { return Style::Get().Value(name); });

    RegisterComponent<Canvas>();
    RegisterComponent<OpacityGroup>();
    RegisterComponent<ClipArea>();
    RegisterComponent<LayoutItem>();
    RegisterComponent<Row>();
    RegisterComponent<Column>();
    RegisterComponent<Grid>();
    RegisterComponent<FitContent>();
    RegisterComponent<Image>();
    RegisterComponent<TextureImage>();
    RegisterComponent<BlurPanel>();
    RegisterComponent<Text>();
    RegisterComponent<PointerEvents>();
    RegisterComponent<AnimationPlayer>();
    RegisterComponent<Burst>();
    RegisterComponent<Trail>();
    RegisterComponent<Button>();
    RegisterComponent<Toggle>();
    RegisterComponent<Slider>();
    RegisterComponent<TextField>();
    RegisterComponent<Dropdown>();
    RegisterComponent<ScrollView>();
    RegisterComponent<RecyclingList>();
    RegisterComponent<ScratchSurface>();
    RegisterComponent<ListCell>();
}

} // namespace platform
