#include "ui/widgets/ErrorBanner.h"

#include "platform/motion/Move.h"
#include "platform/scene/Description.h"

namespace client {

using platform::Ease;
using namespace std::chrono_literals;

void ErrorBanner::Describe(platform::Description& d) {
    d.Bind<&ErrorBanner::ContainingCanvas>();
    d.Optional<&ErrorBanner::Display>();
}

void ErrorBanner::Display() {
    if (!InitialPosition) InitialPosition = node->AnchoredPosition();
    node->SetActive(true);
    fadeIn.Stop();
    ActiveTween.Stop();
    ContainingCanvas->opacity = 0;
    node->SetAnchoredPosition(*InitialPosition + platform::Vec2{0, 500});
    fadeIn = FadeTo(*ContainingCanvas, 1, {200ms});
    ActiveTween = MoveTo(*node, *InitialPosition, {300ms, Ease::OutBack}).OnComplete([this] {
        ActiveTween = FadeTo(*ContainingCanvas, 0, {.length = 300ms, .delay = 1500ms}).OnComplete([this] {
            node->SetActive(false);
        });
    });
}

} // namespace client
