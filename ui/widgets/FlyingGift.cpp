#include "ui/widgets/FlyingGift.h"

#include "app/SoundManager.h"
#include "platform/motion/Move.h"
#include "platform/scene/Assets.h"
#include "ui/UIUtils.h"

namespace client {

using platform::Ease;
using platform::Task;
using platform::Vec2;
using namespace std::chrono_literals;

Task<void> FlyingGift::FlyToCenterScreen(platform::Ref<platform::Node> container, platform::Vec3 position) {
    platform::Node* newNode = container ? platform::Assets::Get().Create("UI/FlyingGift", container.Get()) : nullptr;
    auto* gift = newNode ? newNode->Get<FlyingGift>() : nullptr;
    if (!gift) co_return;
    SetParent(*newNode, *container, true);
    newNode->SetWorldPosition(position);
    co_await gift->Fly();
}

Task<void> FlyingGift::Fly() {
    // `middle` is the origin of the world coordinates, which is the centre of the screen.
    const Vec2 start = node->WorldPosition(), middle;
    PlayClip("GiftWoosh", 200ms);
    MoveAlong(*node, {{start.x * .5f, start.y * .9f}, middle}, {600ms, Ease::Linear});
    GiftIcon->node->SetScale(1);
    co_await ScaleTo(*GiftIcon->node, 8, {600ms, Ease::InQuint});
    FadeTo(*MainCanvasGroup, 0, {.length = 200ms, .delay = 600ms});
    co_await ScaleTo(*GiftIcon->node, 30, {800ms, Ease::InBack});
    Destroy(node);
}

} // namespace client
