#include "ui/DialogPassage.h"

#include "app/ServiceLocator.h"
#include "platform/draw/NodeTransition.h"
#include "platform/input/Input.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Engine.h"
#include "ui/BaseDialog.h"
#include "ui/UIManager.h"

namespace client {

using platform::Ease;
using platform::Node;
using platform::NodeTransition;

namespace {

constexpr platform::Seconds arrival{.2}, departure{.15};
/// A dialog that opens within this time after a tap is a response to the tap.
constexpr platform::Seconds answer{.3};

platform::Tween Grow(NodeTransition& passage, float to, platform::Timing timing) {
    return platform::TweenValue(
        passage, [&passage] { return passage.scale; }, [&passage](float now) { passage.scale = now; }, to, timing);
}
platform::Tween Fade(NodeTransition& passage, float to, platform::Timing timing) {
    return platform::TweenValue(
        passage, [&passage] { return passage.opacity; }, [&passage](float now) { passage.opacity = now; }, to, timing);
}

} // namespace

void IgnoreTapsBriefly() {
    if (platform::Engine::IsRunning()) platform::Input::Get().IgnoreTaps(platform::Seconds(.3));
}

void IgnoreTapsOnChange(const Node& changed) {
    const bool isCovered =
        ServiceLocator::UI && ServiceLocator::UI->IsDialogOpen() && !changed.GetUpwards<BaseDialog>();
    if (!isCovered && changed.IsActiveInTree()) IgnoreTapsBriefly();
}

void AnimateOpening(Node& dialog, Node* panel) {
    IgnoreTapsBriefly();
    auto& all = dialog.GetOrAdd<NodeTransition>();
    all.opacity = 0;
    Fade(all, 1, {arrival / 4, Ease::Linear});
    const auto tapped = platform::Input::Get().LastTapWithin(answer);
    if (!panel && !tapped) return;
    auto& moving = panel ? panel->GetOrAdd<NodeTransition>() : all;
    moving.centre = tapped ? platform::Engine::Get().ScreenToWorld(*tapped) : panel->WorldPosition();
    moving.scale = tapped ? .3f : .9f;
    Grow(moving, 1, {arrival, tapped ? Ease::OutCubic : Ease::OutBack});
}

void AnimateClosing(Node& dialog, Node* panel) {
    IgnoreTapsBriefly();
    const auto leave = [&](Node& part, const Node* without, float scale, Ease fading) {
        Node* image = platform::NodeSnapshot::Create(part, dialog, without);
        if (!image) return;
        auto& passage = image->Add<NodeTransition>();
        if (const auto* arrived = part.Get<NodeTransition>()) passage.centre = arrived->centre;
        Grow(passage, scale, {departure, Ease::InCubic});
        Fade(passage, 0, {departure, fading}).OnComplete([image = platform::Ref(image)] { Destroy(image); });
    };
    leave(dialog, panel, 1, Ease::Linear);
    if (panel) leave(*panel, nullptr, .5f, Ease::InCubic);
}

} // namespace client
