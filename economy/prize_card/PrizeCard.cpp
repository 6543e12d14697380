#include "economy/prize_card/PrizeCard.h"

#include "platform/motion/Move.h"

namespace client {

using platform::Ease;
using platform::Task;

void PrizeCard::Describe(platform::Description& d) {
    d.Bind<&PrizeCard::sides, &PrizeCard::back, &PrizeCard::face, &PrizeCard::lost, &PrizeCard::kindSwitch,
           &PrizeCard::rewardItem, &PrizeCard::OnTapped>();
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
    co_await ScaleTo(*sides->node, {0, 1, 1}, {length / 2, Ease::InCubic});
    ShowFace(reward);
    co_await ScaleTo(*sides->node, {1, 1, 1}, {length / 2, Ease::OutCubic});
}

void PrizeCard::Fade(platform::Seconds length) {
    SetPickable(false);
    FadeTo(*sides, .35f, {length});
}

} // namespace client
