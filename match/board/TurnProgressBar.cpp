#include "match/board/TurnProgressBar.h"

#include "app/SoundManager.h"
#include "platform/motion/Move.h"

namespace client {

using namespace std::chrono_literals;
using platform::Task;

void TurnProgressBar::Describe(platform::Description& d) {
    d.Bind<&TurnProgressBar::content, &TurnProgressBar::Icon, &TurnProgressBar::Title, &TurnProgressBar::Bar,
           &TurnProgressBar::Prize, &TurnProgressBar::OnTapped>();
}

Task<void> TurnProgressBar::SlideIn(TurnProgress progress, platform::Seconds length) {
    if (const auto icon = platform::Sprite::Parse(progress.Icon)) Icon->sprite = *icon;
    Title->SetText(progress.Text);
    Prize->node->SetActive(progress.Reward && Prize->Load(*progress.Reward));
    onTapped = progress.Open;
    Bar->Setup(progress.Before, progress.Goal);
    node->SetActive(true);
    content->opacity = 0;
    content->node->SetAnchoredPosition({200, 0});
    FadeTo(*content, 1, {length});
    co_await MoveXTo(*content->node, 0, {length, platform::Ease::OutBack});
}

Task<void> TurnProgressBar::Play(TurnProgress progress) {
    const int newValue = progress.Now;
    co_await SlideIn(std::move(progress), 300ms);
    PlayClip("AwardPopup");
    co_await GrowTo(newValue, 750ms);
}

} // namespace client
