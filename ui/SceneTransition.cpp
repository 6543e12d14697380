#include "ui/SceneTransition.h"

#include "platform/motion/Move.h"

namespace client {

using platform::Node;
using platform::Ref;
using platform::Task;

Task<Ref<SceneTransition>> SceneTransition::CrossFade(Ref<Node> below, platform::Seconds duration,
                                                      platform::Colour colour) {
    Node& overlay = Node::Create("TransitionCover", below->Parent());
    overlay.SetSiblingIndex(below->SiblingIndex());
    overlay.Stretch();
    auto& transition = overlay.Add<SceneTransition>();
    transition.halfDuration = duration / 2;
    auto& cover = overlay.Add<platform::Image>();
    cover.SetColour(colour);
    cover.SetOpacity(0);
    cover.catchesTouches = true;
    transition.cover = cover;
    const Ref<SceneTransition> result = transition;
    co_await platform::FadeTo(cover, 1, {duration / 2, platform::Ease::Linear});
    co_return result;
}

Task<void> SceneTransition::FadeIn() {
    co_await platform::FadeTo(*cover, 0, {halfDuration, platform::Ease::Linear});
    platform::Destroy(node);
}

} // namespace client
