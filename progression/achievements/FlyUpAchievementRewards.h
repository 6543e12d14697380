#pragma once

#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// A banner that shows rewards, and what they are for, for a moment.
class FlyUpAchievementRewards : public platform::Component {
public:
    /// Returns once the banner is gone. `checkLevelUp` then shows a new level, if there is one. Without a title the
    /// banner is about a goal that the player has just claimed.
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
