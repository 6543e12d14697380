#include "ui/widgets/Jiggler.h"

#include "platform/motion/Move.h"

namespace client {

void Jiggler::Describe(platform::Description& d) {
    d.Bind<&Jiggler::Delay, &Jiggler::JiggleDuration>();
    d.Optional<&Jiggler::BackAndForth, &Jiggler::Scale, &Jiggler::RotateAmount, &Jiggler::PunchAmount>();
}

void Jiggler::OnEnabled() { lastJiggle = platform::MainLoop::Get().RealTime(); }

void Jiggler::OnFrame() {
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    if ((now - lastJiggle).count() <= Delay) return;
    lastJiggle = now;
    JiggleNow();
}

void Jiggler::JiggleNow() {
    using platform::Ease;
    const platform::Seconds quarter(JiggleDuration / 4);
    for (const auto& object : BackAndForth) {
        if (!object) continue;
        RotateTo(*object, -RotateAmount, {quarter, Ease::OutBack});
        RotateTo(*object, RotateAmount, {quarter * 2, Ease::OutBack, quarter});
        RotateTo(*object, 0, {quarter, Ease::OutBack, quarter * 3});
    }
    for (const auto& object : Scale) {
        if (!object) continue;
        ScaleTo(*object, PunchAmount, {quarter});
        ScaleTo(*object, 1, {.length = quarter, .delay = quarter * 2});
    }
}

} // namespace client
