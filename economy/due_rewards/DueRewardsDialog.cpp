#include "economy/due_rewards/DueRewardsDialog.h"

#include "app/SoundManager.h"
#include "state/Grants.h"
#include "ui/Loc.h"
#include "ui/SafeSetExtensions.h"

namespace client {

platform::Task<bool> DueRewardsDialog::Display(std::vector<GivenReward> given) {
    return ShowForAnswer<bool>(Layout, std::move(given));
}

void DueRewardsDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&DueRewardsDialog::title, &DueRewardsDialog::buttonLabel, &DueRewardsDialog::list,
           &DueRewardsDialog::viewport, &DueRewardsDialog::comfort, &DueRewardsDialog::lineTemplate,
           &DueRewardsDialog::maxListHeight>();
}

void DueRewardsDialog::Show() {
    const auto& all = GetSubject<std::vector<GivenReward>>();
    const bool hasWon = std::ranges::any_of(all, [](const GivenReward& given) { return !given.grants.empty(); });
    title->SetText(Loc::alize(hasWon ? "due_rewards_title" : "due_rewards_none"));
    buttonLabel->SetText(Loc::alize(hasWon ? "reward_dialog_take" : "solo_continue"));
    SafeSetActive(comfort, !hasWon);
    for (const GivenReward& given : all) {
        platform::Node& line = Copy(*lineTemplate->node, list.Get());
        line.SetActive(true);
        line.Get<DueRewardLine>()->Load(given);
    }
    node->LayoutNow();
    viewport->SetSize({viewport->Size().x, std::min(maxListHeight, list->Size().y)});
    if (hasWon) PlayClip("ChestOpen");
}

void DueRewardLine::Describe(platform::Description& d) {
    d.Bind<&DueRewardLine::icon, &DueRewardLine::title, &DueRewardLine::items>();
}

void DueRewardLine::Load(const GivenReward& given) {
    if (const auto sprite = platform::Sprite::Parse(given.icon)) icon->sprite = *sprite;
    title->SetText(given.title);
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(items, game::GetFlattenedAndOtherGrants(given.grants));
}

} // namespace client
