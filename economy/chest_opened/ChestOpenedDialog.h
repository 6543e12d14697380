#pragma once

#include "economy/chest_opened/ChestOpenedRewardItem.h"
#include "platform/scene/Canvas.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/WordTiles.h"

namespace platform {
class AnimationPlayer;
class ScrollView;
} // namespace platform

namespace client {

/// Shows rewards that fly out of a chest. Display only: it grants nothing.
class ChestOpenedDialog : public AnswerDialog<bool> {
public:
    using Grants = std::vector<game::Grant>;

    // The tasks of the Display functions complete when the dialog closes.
    static platform::Task<bool> Display(Grants grants, bool isSystemDialog = false, std::string customHeader = {});
    /// Like Display, with a second button that offers another video.
    static platform::Task<bool> DisplayWithWatchAgain(Grants grants, std::function<void()> onWatchAgain,
                                                      bool isSystemDialog = false);
    /// Shows the rewards without a chest. `leagueBooster` is shown separately from them.
    static platform::Task<bool> DisplayAsOverlay(Grants grants, bool isSystemDialog = false,
                                                 std::string customHeader = {},
                                                 std::optional<game::Grant> leagueBooster = {});
    static platform::Task<bool> DisplayAsTravelWorldChest(Grants grants, bool isSystemDialog = false);
    /// Shows the rewards with the word that earned them, instead of a chest.
    static platform::Task<bool> DisplayAsWordlyReward(Grants grants, std::string word, bool isSystemDialog = false);

    static void Describe(platform::Description& d);
    void Close() override;

    /// Moves one grant each of coins, gems, additional time, hints and swaps to the front, in this order.
    static Grants MoveMainRewardsFirst(Grants grants);

private:
    using Item = platform::Ref<ChestOpenedRewardItem>;

    void Show() override;
    void OnCloseClicked() { Close(); }
    void OnW2EClicked();

    std::vector<Item> MakeItems(int count);
    Item MakeItemIn(platform::Node& row);
    platform::Task<void> BeginAnimationSequence(std::vector<Item> items);
    /// Switches to the sprite of the open chest and fades in its light.
    void OpenChest();

    platform::Ref<StateSwitch> headerSwitch, ButtonLayouts;
    platform::Ref<platform::Text> customHeader;
    platform::Ref<platform::AnimationPlayer> chestAnimator;
    platform::Ref<ChestOpenedRewardItem> rewardItemTemplate;
    platform::Ref<platform::Node> rewardItemContainer, rewardItemContainer2, rewardItemContainer3, rewardItemAnimFrom,
        rewardItemContainerGrid, leagueBoosterContainer;
    platform::Ref<platform::Node> rays, gift;
    platform::Ref<platform::Node> reward; // the chest with its rewards
    platform::Ref<platform::ScrollView> rewardItemContainerScroll;
    platform::Ref<platform::OpacityGroup> CloseContainer;
    platform::Ref<platform::OpacityGroup> chestLight;
    platform::Ref<WordTiles> word;
    platform::Sprite openChest;
    int minItemsToScroll = 12;
    /// Seconds from the appearance of the close button until the dialog closes by itself; 0 or less: it stays open.
    float autoCloseAfterRewardsSeconds = -1;
};

} // namespace client
