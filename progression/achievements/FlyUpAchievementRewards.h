#pragma once

#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// What a goal has paid, on a banner for a moment.
class FlyUpAchievementRewards : public platform::Component {
public:
    /// Ends when it is gone. With `checkLevelUp` a level that came with it is told then.
    static platform::Task<void> Play(std::vector<game::Grant> rewards, bool checkLevelUp);
    static void Describe(platform::Description& d);

private:
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems;
};

} // namespace client
