#include "economy/due_rewards/DueRewardsDialog.h"

#include "app/SoundManager.h"
#include "state/Grants.h"
#include "ui/Loc.h"
#include "ui/SafeSetExtensions.h"

namespace client {

platform::Task<bool> DueRewardsDialog::Display(std::vector<GrantedReward> rewards) {
    return ShowForAnswer<bool>(Layout, std::move(rewards));
}

void DueRewardsDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&DueRewardsDialog::title, &DueRewardsDialog::buttonLabel, &DueRewardsDialog::list,
           &DueRewardsDialog::viewport, &DueRewardsDialog::nothingWon, &DueRewardsDialog::lineTemplate,
           &DueRewardsDialog::maxListHeight>();
}

void DueRewardsDialog::Show() {
    const auto& rewards = GetSubject<std::vector<GrantedReward>>();
    const bool hasWon =
        std::ranges::any_of(rewards, [](const GrantedReward& reward) { return !reward.grants.empty(); });
    title->SetText(Loc::alize(hasWon ? "due_rewards_title" : "due_rewards_none"));
    buttonLabel->SetText(Loc::alize(hasWon ? "reward_dialog_take" : "solo_continue"));
    SafeSetActive(nothingWon, !hasWon);
    for (const GrantedReward& reward : rewards) {
        platform::Node& line = Copy(*lineTemplate->node, list.Get());
        line.SetActive(true);
        line.Get<DueRewardLine>()->Load(reward);
    }
    node->LayoutNow();
    viewport->SetSize({viewport->Size().x, std::min(maxListHeight, list->Size().y)});
    if (hasWon) PlayClip("ChestOpen");
}

void DueRewardLine::Describe(platform::Description& d) {
    d.Bind<&DueRewardLine::icon, &DueRewardLine::title, &DueRewardLine::items>();
}

void DueRewardLine::Load(const GrantedReward& reward) {
    if (const auto sprite = platform::Sprite::Parse(reward.icon)) icon->sprite = *sprite;
    title->SetText(reward.title);
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(items, game::GetFlattenedAndOtherGrants(reward.grants));
}

} // namespace client
