#pragma once

#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// A banner that briefly shows rewards and the reason for them.
class FlyUpAchievementRewards : public platform::Component {
public:
    /// Shows the banner, and completes when it is gone. If `checkLevelUp` is true and the player has reached a new
    /// level, the level-up dialog opens after the banner.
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
