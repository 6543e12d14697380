#include "ui/widgets/Doober.h"

#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "ui/Icons.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::Ease;
using platform::Node;
using platform::Ref;
using platform::Seconds;
using platform::Task;
using platform::Vec2;

void Doober::Describe(platform::Description& d) {
    d.Bind<&Doober::IconGroup, &Doober::Icon>();
    d.Optional<&Doober::Trail, &Doober::ScaleDuration, &Doober::HoldDelay, &Doober::FlyDuration, &Doober::isComplete>();
}

Doober* Doober::Make(const std::string& assetPath, Vec2 from, Vec2 to) {
    if (!ServiceLocator::UI || !ServiceLocator::UI->IsReady()) return nullptr;
    Node* newNode = ServiceLocator::UI->AddRawToDialogCanvas(assetPath);
    if (!newNode) return nullptr;
    auto* doober = newNode->Get<Doober>();
    if (!doober) {
        logger.Error("{} is no doober", assetPath);
        Destroy(*newNode);
        return nullptr;
    }
    newNode->SetWorldPosition(from);
    newNode->SetScale(1);
    doober->targetPosition = to;
    SafeSetActive(doober->Trail, false);
    return doober;
}

Task<Ref<Doober>> Doober::Spawn(Ref<Node> from, Ref<Node> to, bool autoPlay, int iconEtid, std::string assetPath) {
    if (!from || !to) co_return nullptr;
    const Ref<Doober> doober = Make(assetPath, from->WorldPosition(), to->WorldPosition());
    if (!doober) co_return nullptr;
    if (iconEtid > 0) SetIcon(doober->Icon, iconEtid);
    if (autoPlay) co_await doober->Play();
    co_return doober;
}

Task<Ref<Doober>> Doober::SpawnClone(Ref<Node> source, Ref<Node> to, bool autoPlay) {
    if (!source || !to) co_return nullptr;
    const Ref<Doober> doober = Make(DefaultAsset, source->WorldPosition(), to->WorldPosition());
    if (!doober) co_return nullptr;
    // Copies only the look of the node, so that buttons and counters in the copy do nothing.
    Node& clone = CopyLook(*source, source->Parent());
    clone.SetActive(false);
    clone.SetParent(doober->IconGroup->node.Get(), platform::Keep::PlaceOnScreen);
    clone.SetLocalPosition({});
    doober->clone = clone;
    if (autoPlay) co_await doober->Play();
    co_return doober;
}

Task<void> Doober::Play() {
    if (isComplete) co_return;
    arrived = {};
    const auto arrival = arrived;
    if (clone)
        FlyClone();
    else
        FlyIcon();
    co_await arrival;
}

void Doober::FlyAlongPath(Seconds delay) {
    const Vec2 start = node->WorldPosition();
    const Seconds length(FlyDuration);
    platform::CallAfter(delay, [self = Ref(this)] {
        if (self) SafeSetActive(self->Trail, true);
    });
    MoveAlong(
        *node,
        {{start.x + .1f * (targetPosition.x - start.x), start.y + .5f * (targetPosition.y - start.y)}, targetPosition},
        {.length = length, .delay = delay})
        .OnComplete([this] { Destroy(node); });
    platform::CallAfter(
        delay + length * .9,
        [self = Ref(this), arrival = arrived]() mutable {
            if (self) SafeSetActive(self->Trail, false);
            arrival.Resolve(true);
        },
        true);
}

void Doober::FlyIcon() {
    const Seconds pop(ScaleDuration), flight(FlyDuration), hold = pop + Seconds(HoldDelay);
    node->SetScale(.5f);
    ScaleTo(*node, 1.5f, {pop, Ease::OutBack});
    FlyAlongPath(hold);
    ScaleTo(*node, .8f, {.length = flight * .2, .delay = hold + flight * .8});
    FadeTo(*IconGroup, 0, {.length = flight * .2, .delay = hold + flight * .8});
}

void Doober::FlyClone() {
    const Seconds flight(FlyDuration);
    clone->SetActive(true);
    if (Icon) Icon->SetEnabled(false);
    ScaleTo(*clone, 1.5f, {flight, Ease::Linear});
    FlyAlongPath({});
    FadeTo(*IconGroup, 0, {.length = flight * .2, .delay = flight * .8});
}

} // namespace client
