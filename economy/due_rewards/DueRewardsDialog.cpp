#include "economy/due_rewards/DueRewardsDialog.h"

#include "app/SoundManager.h"
#include "state/Grants.h"

namespace client {

platform::Task<bool> DueRewardsDialog::Display(std::vector<GivenReward> given) {
    return ShowForAnswer<bool>(Layout, std::move(given));
}

void DueRewardsDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&DueRewardsDialog::list, &DueRewardsDialog::viewport, &DueRewardsDialog::lineTemplate,
           &DueRewardsDialog::most>();
}

void DueRewardsDialog::Show() {
    for (const GivenReward& given : About<std::vector<GivenReward>>()) {
        platform::Node& line = Copy(*lineTemplate->node, list.Get());
        line.SetActive(true);
        line.Get<DueRewardLine>()->Load(given);
    }
    node->LayoutNow();
    viewport->SetSize({viewport->Size().x, std::min(most, list->Size().y)});
    PlayClip("ChestOpen");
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
