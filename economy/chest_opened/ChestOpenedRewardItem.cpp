#include "economy/chest_opened/ChestOpenedRewardItem.h"

#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

std::string TimeText(const RewardLook& look, bool isBoost) {
    if (isBoost && look.Seconds > 3600)
        return Loc::alize(game::General, "reward_booster_hours", {{"hours", std::to_string(look.Seconds / 3600)}});
    return RewardTimeText(look.Seconds);
}

} // namespace

void ChestOpenedRewardItem::Describe(platform::Description& d) {
    using Item = ChestOpenedRewardItem;
    d.Bind<&Item::amountText, &Item::iconImage>();
    d.Optional<&Item::headerText, &Item::discountText, &Item::timerText, &Item::discountContainer,
               &Item::normalBackground, &Item::timeLimitedBackground, &Item::timerContainer, &Item::boostIcon>();
}

bool ChestOpenedRewardItem::CanShow(const game::Grant& grant) { return LookOf(grant).has_value(); }

bool ChestOpenedRewardItem::Render(const game::Grant& grant) {
    const auto look = LookOf(grant);
    const bool isBoost = grant.grant_type() == game::LeagueBoosterGrant, isTimeLimited = look && look->Seconds > 0;
    const bool hasAmount = look && !look->Discount && !isBoost;
    SafeSetActive(normalBackground, look && !isTimeLimited);
    SafeSetActive(std::array{timeLimitedBackground, timerContainer}, isTimeLimited);
    SafeSetActive(discountContainer, look && look->Discount);
    SafeSetActive(amountText, hasAmount);
    SafeSetActive(boostIcon, isBoost);
    if (!look) return false;

    if (hasAmount) SafeSetText(amountText, look->Text);
    if (isTimeLimited) SafeSetText(timerText, TimeText(*look, isBoost));
    SafeSetText(discountText, fmt::format("{}%", look->Discount));
    SafeSetText(headerText, NameOf(grant));
    isBoost ? void(SetIcon(iconImage, look->Etid)) : look->ShowIcon(iconImage);
    return true;
}

void ChestOpenedRewardItem::PopulateItemsFromGrants(std::span<const platform::Ref<ChestOpenedRewardItem>> items,
                                                    std::span<const game::Grant> grants) {
    auto grant = grants.begin();
    for (const auto& item : items) {
        grant = std::find_if(grant, grants.end(), CanShow);
        SafeSetActive(item, grant != grants.end());
        if (grant != grants.end() && item) item->Render(*grant++);
    }
}

void ChestOpenedRewardListItem::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&ChestOpenedRewardListItem::RewardItem>();
}

void ChestOpenedRewardListItem::OnNewDataReceived() {
    RewardItem->node->SetActive(RewardItem->Render(DataAs<ChestOpenedRewardListItemData>().Grant));
}

} // namespace client
