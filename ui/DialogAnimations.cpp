#include "ui/DialogAnimations.h"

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

constexpr platform::Seconds openDuration{.2}, closeDuration{.15};
/// A dialog that opens within this time after a tap grows out of the tapped point.
constexpr platform::Seconds tapResponseTime{.3};

platform::Tween AnimateScale(NodeTransition& transition, float to, platform::Timing timing) {
    return platform::TweenValue(
        transition, [&transition] { return transition.scale; },
        [&transition](float value) { transition.scale = value; }, to, timing);
}
platform::Tween AnimateOpacity(NodeTransition& transition, float to, platform::Timing timing) {
    return platform::TweenValue(
        transition, [&transition] { return transition.opacity; },
        [&transition](float value) { transition.opacity = value; }, to, timing);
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
    auto& dialogTransition = dialog.GetOrAdd<NodeTransition>();
    dialogTransition.opacity = 0;
    AnimateOpacity(dialogTransition, 1, {openDuration / 4, Ease::Linear});
    const auto tapPosition = platform::Input::Get().LastTapWithin(tapResponseTime);
    if (!panel && !tapPosition) return;
    auto& scaledTransition = panel ? panel->GetOrAdd<NodeTransition>() : dialogTransition;
    scaledTransition.centre =
        tapPosition ? platform::Engine::Get().ScreenToWorld(*tapPosition) : panel->WorldPosition();
    scaledTransition.scale = tapPosition ? .3f : .9f;
    AnimateScale(scaledTransition, 1, {openDuration, tapPosition ? Ease::OutCubic : Ease::OutBack});
}

void AnimateClosing(Node& dialog, Node* panel) {
    IgnoreTapsBriefly();
    const auto animateOut = [&](Node& part, const Node* excluded, float scale, Ease fading) {
        Node* image = platform::NodeSnapshot::Create(part, dialog, excluded);
        if (!image) return;
        auto& transition = image->Add<NodeTransition>();
        if (const auto* openingTransition = part.Get<NodeTransition>()) transition.centre = openingTransition->centre;
        AnimateScale(transition, scale, {closeDuration, Ease::InCubic});
        AnimateOpacity(transition, 0, {closeDuration, fading}).OnComplete([image = platform::Ref(image)] {
            Destroy(image);
        });
    };
    animateOut(dialog, panel, 1, Ease::Linear);
    if (panel) animateOut(*panel, nullptr, .5f, Ease::InCubic);
}

} // namespace client
