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

constexpr platform::Seconds openDuration{.2}, closeDuration{.15};
/// A dialog that opens within this time after a tap is animated as a response to the tap.
constexpr platform::Seconds tapResponseTime{.3};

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
    auto& dialogPassage = dialog.GetOrAdd<NodeTransition>();
    dialogPassage.opacity = 0;
    Fade(dialogPassage, 1, {openDuration / 4, Ease::Linear});
    const auto tapPosition = platform::Input::Get().LastTapWithin(tapResponseTime);
    if (!panel && !tapPosition) return;
    auto& scaledPassage = panel ? panel->GetOrAdd<NodeTransition>() : dialogPassage;
    scaledPassage.centre = tapPosition ? platform::Engine::Get().ScreenToWorld(*tapPosition) : panel->WorldPosition();
    scaledPassage.scale = tapPosition ? .3f : .9f;
    Grow(scaledPassage, 1, {openDuration, tapPosition ? Ease::OutCubic : Ease::OutBack});
}

void AnimateClosing(Node& dialog, Node* panel) {
    IgnoreTapsBriefly();
    const auto animateOut = [&](Node& part, const Node* excluded, float scale, Ease fading) {
        Node* image = platform::NodeSnapshot::Create(part, dialog, excluded);
        if (!image) return;
        auto& passage = image->Add<NodeTransition>();
        if (const auto* arrived = part.Get<NodeTransition>()) passage.centre = arrived->centre;
        Grow(passage, scale, {closeDuration, Ease::InCubic});
        Fade(passage, 0, {closeDuration, fading}).OnComplete([image = platform::Ref(image)] { Destroy(image); });
    };
    animateOut(dialog, panel, 1, Ease::Linear);
    if (panel) animateOut(*panel, nullptr, .5f, Ease::InCubic);
}

} // namespace client
