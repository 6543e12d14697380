#include "ui/widgets/RubberBanner.h"

#include "platform/motion/Move.h"
#include "platform/scene/Description.h"

namespace client {

using platform::Seconds;

void RubberBanner::Describe(platform::Description& d) {
    d.Optional<&RubberBanner::ContainingGroup, &RubberBanner::IntroSpeed, &RubberBanner::FadeDelay,
               &RubberBanner::FadeSpeed>();
}

void RubberBanner::OnLateFrame() {
    if (std::exchange(hasBegun, true)) return;
    const platform::Vec2 size = node->Size();
    node->SetSize({10, size.y});
    WidthTo(*node, size.x, {Seconds(IntroSpeed), platform::Ease::OutBack});
    const platform::Timing fade{.length = Seconds(FadeSpeed), .delay = Seconds(FadeDelay)};
    if (ContainingGroup)
        FadeTo(*ContainingGroup, 0, fade);
    else if (auto* image = node->Get<platform::Image>())
        FadeTo(*image, 0, fade);
}

} // namespace client
