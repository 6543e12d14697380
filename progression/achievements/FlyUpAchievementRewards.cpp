#include "progression/achievements/FlyUpAchievementRewards.h"

#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "economy/level_up/LevelUpDialog.h"
#include "state/Grants.h"
#include "ui/UIManager.h"

namespace client {

namespace {
constexpr std::chrono::seconds displayTime{2};
}

void FlyUpAchievementRewards::Describe(platform::Description& d) {
    d.Bind<&FlyUpAchievementRewards::header, &FlyUpAchievementRewards::rewardItems>();
}

static bool IsLevelUpOpen() { return ServiceLocator::UI && ServiceLocator::UI->IsDialogOpen<LevelUpDialog>(); }

void FlyUpAchievementRewards::OnFirstFrame() { isAboveLevelUp = IsLevelUpOpen(); }

/// Removes the banner if a level-up dialog opens after it, since the banner would cover the dialog's title.
void FlyUpAchievementRewards::OnFrame() {
    if (!isAboveLevelUp && IsLevelUpOpen()) Destroy(node);
}

platform::Task<void> FlyUpAchievementRewards::Play(std::vector<game::Grant> rewards, bool checkLevelUp,
                                                   std::string title) {
    static platform::Ref<FlyUpAchievementRewards> currentBanner;
    if (currentBanner && title.empty()) Destroy(currentBanner->node);
    while (currentBanner) co_await platform::NextFrame();
    if (!ServiceLocator::UI || !ServiceLocator::UI->IsReady()) co_return;
    platform::Node* bannerNode = ServiceLocator::UI->AddRawToDialogCanvas("UI/Widgets/AchievementsFlyUp");
    const platform::Ref<FlyUpAchievementRewards> flyUp =
        bannerNode ? bannerNode->Get<FlyUpAchievementRewards>() : nullptr;
    currentBanner = flyUp;
    if (flyUp) {
        if (!title.empty()) flyUp->header->SetText(std::move(title));
        ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(flyUp->rewardItems,
                                                                game::GetFlattenedAndOtherGrants(rewards));
        PlayClip("AchievementClaimed");
        co_await platform::Wait(displayTime);
        if (!flyUp) co_return; // replaced by another banner, or removed because a level-up dialog has opened
        Destroy(flyUp->node);
    }
    if (checkLevelUp) LevelUpDialog::CheckAndPopLevelUp();
}

} // namespace client
