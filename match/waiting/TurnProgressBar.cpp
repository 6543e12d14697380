#include "match/waiting/TurnProgressBar.h"

#include "platform/motion/Move.h"

namespace client {

using namespace std::chrono_literals;
using platform::Ease;

void TurnProgressBar::Describe(platform::Description& d) {
    d.Bind<&TurnProgressBar::content, &TurnProgressBar::Icon, &TurnProgressBar::Title, &TurnProgressBar::Bar>();
}

platform::Task<void> TurnProgressBar::Play(TurnProgress progress) {
    if (const auto icon = platform::Sprite::Parse(progress.Icon)) Icon->sprite = *icon;
    Title->SetText(progress.Text);
    Bar->Setup(progress.Before, progress.Goal);
    node->SetActive(true);
    content->opacity = 0;
    content->node->SetAnchoredPosition({200, 0});
    FadeTo(*content, 1, {300ms});
    co_await MoveXTo(*content->node, 0, {300ms, Ease::OutBack});
    co_await Bar->AnimateProgressBar(progress.Now, 750ms);
}

} // namespace client
