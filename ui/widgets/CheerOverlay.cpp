#include "ui/widgets/CheerOverlay.h"

#include "platform/motion/Move.h"
#include "platform/scene/Description.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Seconds;
using platform::Task;
using namespace std::chrono_literals;

void CheerOverlay::Describe(platform::Description& d) {
    d.Bind<&CheerOverlay::container, &CheerOverlay::celebrationText, &CheerOverlay::subText, &CheerOverlay::OnTapped>();
}

void CheerOverlay::Clear() {
    platform::StopTweens(*container);
    container->opacity = 0;
    SafeSetActive(container, false);
    SafeSetActive(celebrationText, false);
    SafeSetActive(subText, false);
}

Task<void> CheerOverlay::Pause(std::chrono::milliseconds time) {
    for (; time > 0ms && !isSkipping; time -= 50ms) co_await platform::Wait(50ms);
}

Task<void> CheerOverlay::Show(std::string text) {
    Clear();
    isSkipping = false;
    SafeSetText(celebrationText, text);
    SafeSetActive(container, true);
    platform::FadeTo(*container, 1, {Seconds(.5)});
    co_await Pause(500ms);
    SafeSetActive(celebrationText, true);
    celebrationText->PlayImmediate();
    co_await Pause(500ms);
    SafeSetActive(subText, true);
    subText->PlayImmediate();
    co_await Pause(2s);
    co_await platform::FadeTo(*container, 0, {Seconds(.15)});
    Clear();
}

} // namespace client
