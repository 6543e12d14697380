#pragma once

#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// A banner that briefly shows rewards and the reason for them.
class FlyUpAchievementRewards : public platform::Component {
public:
    /// Returns when the banner is gone. With `checkLevelUp`, the level-up dialog then opens if the player has reached a
    /// new level. With an empty `title`, the banner says that a goal was claimed.
    static platform::Task<void> Play(std::vector<game::Grant> rewards, bool checkLevelUp, std::string title = {});
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    platform::Ref<platform::Text> header;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems;
    bool isAboveLevelUp = false;
};

} // namespace client
