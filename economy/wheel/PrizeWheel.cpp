#include "economy/wheel/PrizeWheel.h"

#include "app/GameState.h"
#include "app/HapticsManager.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/TimeFormat.h"
#include "economy/wheel/PrizeWheelRules.h"
#include "platform/motion/Move.h"
#include "platform/scene/Assets.h"
#include "state/ET.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIUtils.h"

namespace client {

namespace {

bool IsSamePrize(const game::Grant& one, const game::Grant& other) {
    return game::WheelPrize{one.grant_subject_id(), one.grant_amount()}.Is(other);
}

} // namespace

void PrizeWheelItemUI::Describe(platform::Description& d) {
    d.Bind<&PrizeWheelItemUI::itemIcon, &PrizeWheelItemUI::amountText>();
    d.Optional<&PrizeWheelItemUI::chanceText, &PrizeWheelItemUI::TimerLabel>();
}

void PrizeWheelItemUI::Setup(const game::Grant& grant, double probability) {
    SafeSetActive(chanceText, probability > 0);
    SafeSetText(chanceText, game::Shop, "prize_wheel_chance",
                {{"percentage", std::to_string(std::max(1l, std::lround(probability * 100)))}});
    const auto look = LookOf(grant);
    if (!look) return;
    look->ShowIcon(itemIcon);
    // A cosmetic shows only its picture, without an amount.
    const bool isCosmetic =
        grant.grant_type() == game::CollectionTileGrant || grant.grant_type() == game::CollectionAvatarGrant;
    amountText->SetText(isCosmetic ? "" : std::to_string(grant.grant_amount()));
    SafeSetActive(TimerLabel, look->Seconds > 0);
    SafeSetText(TimerLabel, FormatTime(std::chrono::seconds(look->Seconds), 2));
}

void PrizeWheel::Describe(platform::Description& d) {
    d.Bind<&PrizeWheel::wedgeContainer, &PrizeWheel::won>();
    d.Optional<&PrizeWheel::itemDistFromCenter, &PrizeWheel::spinDuration, &PrizeWheel::spinRotations>();
}

bool PrizeWheel::Setup(int etid, bool isSold) {
    showsChances = isSold;
    const auto* wheel = ET::Find<game::PrizeWheelComponent>(etid);
    if (!wheel) return false;
    const game::LivePlayer& player = *GameState::Player;
    ShowItems(game::GetPrizeWheelItems(*wheel, player, GameTime::Now(), game::GetPrizeWheelMultiplier(player)).Items);
    return !items.empty();
}

void PrizeWheel::ShowItems(std::vector<game::PrizeWheelItem> shown) {
    items = std::move(shown);
    DestroyAllChildren(*wedgeContainer);
    std::vector<float> chances;
    for (const auto& item : items) chances.push_back(item.chance());
    const auto probabilities = game::GetProbabilities(chances);
    for (std::size_t i = 0; i < items.size(); ++i) AddWedge(i, showsChances ? probabilities[i] : 0);
}

void PrizeWheel::AddWedge(std::size_t index, double probability) {
    if (items[index].item_prefab().empty()) return;
    platform::Node* prizeNode = platform::Assets::Get().Create(items[index].item_prefab(), wedgeContainer.Get());
    auto* prize = prizeNode ? prizeNode->Get<PrizeWheelItemUI>() : nullptr;
    if (!prize) return;
    prize->Setup(items[index].grant(), probability);
    const float angle = AngleOf(index), radians = angle * std::numbers::pi_v<float> / 180;
    const float distance = wedgeContainer->Size().y / 2 * itemDistFromCenter;
    prizeNode->SetAnchoredPosition({distance * std::sin(radians), distance * std::cos(radians)});
    prizeNode->SetAngle(-wedgeContainer->Angle());
}

void PrizeWheel::OnFrame() {
    const float angle = wedgeContainer->Angle();
    if (std::exchange(lastAngle, angle) == angle) return;
    for (platform::Node* prize : wedgeContainer->Children()) prize->SetAngle(-angle);
}

std::optional<std::size_t> PrizeWheel::Find(const game::Grant& grant) const {
    const auto found = std::ranges::find_if(items, [&](const auto& item) { return IsSamePrize(item.grant(), grant); });
    if (found == items.end()) return {};
    return std::size_t(found - items.begin());
}

void PrizeWheel::SetArrowOnGrant(const std::optional<game::Grant>& grant) {
    const auto index = grant ? Find(*grant) : std::nullopt;
    if (index) wedgeContainer->SetAngle(AngleOf(*index));
    won->SetOpacity(index ? 1 : 0);
}

std::string PrizeWheel::GetItemIdWithGrant(const std::optional<game::Grant>& grant) const {
    if (!grant) return "none";
    const auto index = Find(*grant);
    return index ? items[*index].item_id() : "unknown";
}

platform::Task<void> PrizeWheel::SpinToPrize(game::PrizeWheelRewardGrantedModelEvent spin) {
    const bool isSameWheel = std::ranges::equal(items, spin.prizes(), [](const auto& one, const auto& other) {
        return IsSamePrize(one.grant(), other.grant());
    });
    if (!isSameWheel) ShowItems({spin.prizes().begin(), spin.prizes().end()});
    won->SetOpacity(0);
    PlayClip("Prize Wheel_01");
    const float end = AngleOf(std::size_t(spin.prize_index())) - 360.f * float(spinRotations);
    rotation = RotateBy(*wedgeContainer, end - wedgeContainer->Angle(),
                        {platform::Seconds(spinDuration), platform::Ease::OutCubic});
    co_await rotation;
    PlayExpression(HapticsExpression::NotificationSuccess);
    co_await FadeTo(*won, 1, {platform::Seconds(.5)});
}

} // namespace client
