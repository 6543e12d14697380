#pragma once

#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// What was paid and what for, on a banner for a moment.
class FlyUpAchievementRewards : public platform::Component {
public:
    /// Ends when it is gone. With `checkLevelUp` a level that came with it is told then. Without a title it is for a
    /// goal that he has just collected.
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
