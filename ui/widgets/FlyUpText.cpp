#include "ui/widgets/FlyUpText.h"

#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "ui/Icons.h"
#include "ui/RewardLook.h"
#include "ui/UIManager.h"

namespace client {

using platform::Ref;
using platform::Task;
using namespace std::chrono_literals;

/// Returns extra time for reading a long text. Short texts need none, since they can be read while they move.
static std::chrono::milliseconds TimeToRead(std::string_view text) {
    const auto letters = std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; });
    return std::clamp<std::int64_t>(letters - 20, 0, 50) * 40ms;
}

void FlyUpText::Describe(platform::Description& d) {
    d.Bind<&FlyUpText::CurrencyAmount>();
    d.Optional<&FlyUpText::CurrencyDisplayGroup, &FlyUpText::IconContainer, &FlyUpText::OnTapToSkip>();
}

// --- Creating a notice

Task<Ref<FlyUpText>> FlyUpText::Launch(std::string path, Delay delay, bool system) {
    if (delay > 0ms) co_await platform::Wait(delay);
    if (!ServiceLocator::UI || !ServiceLocator::UI->IsReady()) co_return nullptr;
    platform::Node* newNode =
        system ? ServiceLocator::UI->AddRawToSystemCanvas(path) : ServiceLocator::UI->AddRawToDialogCanvas(path);
    auto* flyUp = newNode ? newNode->Get<FlyUpText>() : nullptr;
    if (newNode && !flyUp) {
        logger.Error("{} is no fly-up", path);
        Destroy(*newNode);
    }
    co_return flyUp;
}

Task<void> FlyUpText::Play(int etid, int amountGranted, Delay delay, bool system) {
    const Ref<FlyUpText> flyUp = co_await Launch("UI/Widgets/ResourceFlyup", delay, system);
    if (!flyUp) co_return;
    flyUp->Setup(etid, amountGranted);
    co_await flyUp->Fly();
}

Task<void> FlyUpText::PlayGeneric(std::string text, Delay delay, bool system) {
    const Ref<FlyUpText> flyUp = co_await Launch("UI/Widgets/GenericFlyUp", delay, system);
    if (!flyUp) co_return;
    flyUp->extraDuration = TimeToRead(text);
    flyUp->CurrencyAmount->SetText(std::move(text));
    co_await flyUp->Fly();
}

Task<void> FlyUpText::PlayCustom(int etid, int amountGranted, std::string path, platform::Seconds duration, Delay delay,
                                 bool system) {
    const Ref<FlyUpText> flyUp = co_await Launch(std::move(path), delay, system);
    if (!flyUp) co_return;
    flyUp->Setup(etid, amountGranted);
    co_await platform::Wait(std::chrono::duration_cast<std::chrono::milliseconds>(duration));
    if (flyUp) Destroy(flyUp->node);
}

Task<void> FlyUpText::PlayLayout(std::string path, Delay delay, bool system) {
    const Ref<FlyUpText> flyUp = co_await Launch(std::move(path), delay, system);
    if (flyUp) co_await flyUp->Fly();
}

Task<void> FlyUpText::Play(game::Grant grant, Delay delay, bool system) {
    if (grant.grant_type() == game::ResourceGrant || grant.grant_type() == game::ExpiringResourceGrant)
        co_return co_await Play(grant.grant_subject_id(), grant.grant_amount(), delay, system);
    const auto look = LookOf(grant);
    if (!look) co_return logger.Error("Unhandled grant type: {}", game::GrantType_Name(grant.grant_type()));
    const Ref<FlyUpText> flyUp = co_await Launch("UI/Widgets/ResourceFlyup", delay, system);
    if (!flyUp) co_return;
    look->ShowIcon(flyUp->IconContainer);
    flyUp->CurrencyAmount->SetText(look->Text);
    co_await flyUp->Fly();
}

Task<void> FlyUpText::Play(std::vector<game::Grant> grants, Delay delay, bool system) {
    for (const game::Grant& grant : grants) co_await Play(grant, delay, system);
}

// --- Animation

Task<void> FlyUpText::Fly() {
    co_await ShowIntroSplash();
    Destroy(node);
}

void FlyUpText::Setup(int etid, int amountGranted) {
    SetIcon(IconContainer, etid);
    CurrencyAmount->SetText(etid == KnownETs::AdFreeResource ? AdFreeText(amountGranted) : AmountText(amountGranted));
}

Task<void> FlyUpText::ShowIntroSplash() {
    using platform::Ease;
    const Ref<platform::OpacityGroup> group = CurrencyDisplayGroup;
    if (!group) co_return;
    group->opacity = 0;
    platform::Node& panel = *group->node;
    panel.SetAnchoredPosition({panel.AnchoredPosition().x, -1000});
    MoveYTo(panel, 0, {500ms, Ease::OutCubic});
    FadeTo(*group, 1, {500ms});
    co_await platform::Wait(500ms + extraDuration);
    MoveYTo(*group->node, 2000, {500ms, Ease::InCubic});
    FadeTo(*group, 0, {.length = 250ms, .delay = 250ms});
    co_await platform::Wait(500ms);
}

} // namespace client
