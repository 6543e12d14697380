#include "economy/crowns_chest/CrownFlyUp.h"

#include "app/ServiceLocator.h"
#include "platform/motion/Move.h"
#include "ui/UIManager.h"

namespace client {

using namespace std::chrono_literals;
using platform::Ease;

platform::Task<void> CrownFlyUp::Play(std::chrono::milliseconds delay, bool system) {
    if (delay > 0ms) co_await platform::Wait(delay);
    const auto ui = ServiceLocator::UI;
    if (!ui) co_return;
    constexpr const char* asset = "UI/Widgets/CrownFlyup";
    platform::Node* made = system ? ui->AddRawToSystemCanvas(asset) : ui->AddRawToDialogCanvas(asset);
    if (made) co_await made->Get<CrownFlyUp>()->Begin();
}

platform::Task<void> CrownFlyUp::Begin() {
    platform::OpacityGroup& group = *CurrencyDisplayGroup;
    platform::Node& flying = *group.node;
    group.opacity = 0;
    flying.SetAnchoredPosition({flying.AnchoredPosition().x, -1000});
    MoveYTo(flying, 0, {.5s, Ease::OutCubic});
    FadeTo(group, 1, {.5s});
    co_await platform::Wait(500ms);
    if (IsDestroyed()) co_return;
    MoveYTo(flying, 2000, {.5s, Ease::InCubic});
    FadeTo(group, 0, {.25s, {}, .25s});
    co_await platform::Wait(500ms);
    if (!IsDestroyed()) Destroy(node);
}

} // namespace client
