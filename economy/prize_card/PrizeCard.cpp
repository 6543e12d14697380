#include "economy/prize_card/PrizeCard.h"

#include "platform/motion/Move.h"
#include "platform/motion/TweenSequence.h"

namespace client {

using platform::Ease;
using platform::Task;

void PrizeCard::Describe(platform::Description& d) {
    d.Bind<&PrizeCard::sides, &PrizeCard::back, &PrizeCard::face, &PrizeCard::lost, &PrizeCard::flash,
           &PrizeCard::kindSwitch, &PrizeCard::rewardItem, &PrizeCard::OnTapped>();
}

void PrizeCard::Deal(Kind kind) {
    StopTweens(*sides->node);
    StopTweens(*sides);
    sides->node->SetScale(1);
    sides->node->SetAnchoredPosition({});
    sides->opacity = 1;
    back->node->SetActive(true);
    face->SetActive(false);
    constexpr std::array names{"normal", "exclusive", "jackpot"};
    kindSwitch->SetState(names[std::size_t(kind)]);
}

Task<void> PrizeCard::FlyIn(platform::Vec3 fromWorld, platform::Timing timing) {
    sides->node->SetWorldPosition(fromWorld);
    co_await MoveTo(*sides->node, {}, timing);
}

void PrizeCard::ShowFace(const Reward& reward) {
    back->node->SetActive(false);
    face->SetActive(true);
    lost->SetActive(!reward);
    rewardItem->node->SetActive(reward.has_value());
    if (reward) rewardItem->Load(*reward, {});
}

Task<void> PrizeCard::TurnOver(Reward reward, platform::Seconds length) {
    SetPickable(false);
    pulse.Stop();
    co_await ScaleTo(*sides->node, {0, 1, 1}, {length / 2, Ease::InCubic});
    ShowFace(reward);
    co_await ScaleTo(*sides->node, {1, 1, 1}, {length / 2, Ease::OutCubic});
}

void PrizeCard::Pulse(bool beginsSmaller) {
    constexpr float scaleChange = .035f;
    constexpr platform::Seconds length(1.4);
    const float firstChange = beginsSmaller ? -scaleChange : scaleChange;
    pulse = platform::TweenSequence()
                .Then(ScaleTo(*sides->node, 1 + firstChange, {length / 2, Ease::OutCubic}))
                .Then(ScaleTo(*sides->node, 1 - firstChange, {length, Ease::InOutCubic}))
                .Then(ScaleTo(*sides->node, 1, {length / 2, Ease::InCubic}))
                .Start(platform::LoopWhileInUse);
}

void PrizeCard::Flash() {
    constexpr platform::Seconds length(.4);
    flash->SetOpacity(1);
    FadeTo(*flash, 0, {length, Ease::InCubic});
    sides->node->SetScale(1.15f);
    ScaleTo(*sides->node, 1, {length, Ease::OutCubic});
}

void PrizeCard::Fade(platform::Seconds length) {
    SetPickable(false);
    FadeTo(*sides, .35f, {length});
}

} // namespace client
