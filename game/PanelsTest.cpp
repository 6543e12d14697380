// Tests that "Back" first closes a panel that covers part of a page, such as the emoji list. The page stays open.
#include "game/GameTest.h"
#include "platform/scene/Canvas.h"
#include "ui/Sample.h"

namespace client {

struct PanelCase {
    const char *sample, *button, *opened, *page;
};

class PanelsTest : public GameTest, public testing::WithParamInterface<PanelCase> {
protected:
    bool IsOpen(const char* name) const {
        const platform::Node* node = driver.Find(name);
        const auto* group = node ? node->Get<platform::OpacityGroup>() : nullptr;
        return node && (!group || group->interactable);
    }
};

TEST_P(PanelsTest, CloseBeforeThePage) {
    const auto [sample, button, opened, page] = GetParam();
    Start();
    OpenSample(*engine, *Samples::Find(sample).front());
    RunUntilIdle();
    driver.Tap(button);
    engine->RunUntilIdle(platform::Seconds(1)); // a short time, because some panels close automatically
    ASSERT_TRUE(IsOpen(opened));
    const bool isInDialog = ServiceLocator::UI->IsDialogOpen();
    PressBack();
    EXPECT_FALSE(IsOpen(opened));
    EXPECT_TRUE(driver.IsShown(page));
    EXPECT_EQ(ServiceLocator::UI->IsDialogOpen(), isInDialog) << "closing the panel opens no dialog";
}

INSTANTIATE_TEST_SUITE_P(
    Everywhere, PanelsTest,
    testing::Values(PanelCase{"match/Waiting", "emojiButton", "emojiContainer", "GameboardCard"},
                    PanelCase{"match/Easy", "TrashCan", "TrashCanContainer", "GameboardCard"},
                    PanelCase{"social/friends/FriendsList", "MoreButton", "More", "FriendsListDialog"},
                    PanelCase{"economy/shop/ShopDialog", "about_premium", "TileShopView/info", "ShopDialog"},
                    PanelCase{"modes/word_jumble/WordJumbleView-phrase", "collected3", "purchaseMissingLetterContainer",
                              "WordJumbleView"}),
    [](const auto& info) {
        return std::string(info.param.opened).substr(std::string(info.param.opened).find('/') + 1);
    });

} // namespace client
