#include "economy/due_rewards/DueRewards.h"

#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "economy/due_rewards/DueRewardsDialog.h"
#include "game/GameTest.h"
#include "state/ISimulationManager.h"
#include "state/Rewards.h"

namespace client {

using namespace game::KnownETs;

class DueRewardsTest : public RunningGameTest {
protected:
    DueRewardsTest() {
        AddDueRewards(HomePrompt::Notifications, [this] {
            std::vector<DueReward> due;
            if (!chest.empty())
                due.push_back({"Art/Icons/Chest", "Your chest", [this] { return OpenChest(&chest, isServiceAway); }});
            if (hasCalendar)
                due.push_back({"Art/Icons/Calendar", "Your week", {}, [this] { return OpenCalendar(&hasCalendar); }});
            for (bool* isOver : {&hasTourney, &hasGemWeek})
                if (*isOver)
                    due.push_back({"Art/Icons/Trophy", "A ranking",
                                   [this, isOver] {
                                       *isOver = false;
                                       return OpenChest(&noGrants, false);
                                   },
                                   [this] { return OpenAlone(&wasOpenedAlone); },
                                   [isOver] { return std::string(*isOver ? "" : "A ranking: place 40"); }});
            return due;
        });
    }
    static platform::DetachedTask<std::vector<game::Grant>> OpenChest(std::vector<game::Grant>* chest,
                                                                      bool isServiceAway) {
        if (isServiceAway) throw std::runtime_error("no answer");
        co_return std::exchange(*chest, {});
    }
    static platform::Task<bool> OpenCalendar(bool* hasCalendar) { co_return std::exchange(*hasCalendar, false); }
    static void AddPendingCoins(int coins) {
        game::GrantList grants;
        *grants.Add() = Reward(game::ResourceGrant, Coins, coins);
        WrapErrors(Enqueue(game::CreateAddPendingRewardCommand(grants, "varav_xpromo", 0)));
    }
    static platform::Task<bool> OpenAlone(bool* isOpened) { co_return * isOpened = true; }
    void ArriveOnHomeScreen() {
        HomeEntries::Get().promptBecameDue();
        RunUntilIdle();
    }
    static int CountLines() {
        const auto* dialog = ServiceLocator::UI->FindDialog<DueRewardsDialog>();
        return dialog ? int(std::ranges::count_if(dialog->node->GetAllBelow<DueRewardLine>(),
                                                  [](auto* line) { return line->node->IsActive(); }))
                      : 0;
    }

    std::vector<game::Grant> chest, noGrants;
    bool isServiceAway = false, hasCalendar = false, hasTourney = false, hasGemWeek = false, wasOpenedAlone = false;
};

TEST_F(DueRewardsTest, OwnDialogOpensWhenAllOtherClaimsFail) {
    chest = {Reward(game::ResourceGrant, ResourceGems, 1)};
    hasCalendar = isServiceAway = true;
    ArriveOnHomeScreen();
    EXPECT_FALSE(hasCalendar);
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
}

TEST_F(DueRewardsTest, ResultOfAnEndedEventOpensEvenWithoutReward) {
    hasTourney = true;
    chest = {Reward(game::ResourceGrant, ResourceGems, 1)};
    AddPendingCoins(5);
    ArriveOnHomeScreen();
    EXPECT_EQ(CountLines(), 2);
    EXPECT_FALSE(wasOpenedAlone) << "the ranking's own dialog opens only after this one";
    Tap("take");
    EXPECT_TRUE(wasOpenedAlone);
    const int before = CoinsHeld();
    AddPendingCoins(5); // a pending reward, such as that for opening an advertised game
    ComeBackAfter(std::chrono::seconds(1));
    EXPECT_EQ(CoinsHeld(), before + 5);
}

TEST_F(DueRewardsTest, ResultsWithoutRewardShareOneDialog) {
    chest = {Reward(game::ResourceGrant, ResourceGems, 1)};
    hasTourney = hasGemWeek = isServiceAway = true;
    ArriveOnHomeScreen();
    EXPECT_EQ(CountLines(), 2);
    Tap("take");
    EXPECT_FALSE(wasOpenedAlone);
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
}

TEST_F(DueRewardsTest, DueRewardsOpenInOneDialogAndAreClaimedOnce) {
    const int before = CoinsHeld();
    AddPendingCoins(5);
    AddPendingCoins(7);
    chest = {Reward(game::ResourceGrant, ResourceGems, 1)};
    isServiceAway = true;
    ArriveOnHomeScreen();
    EXPECT_EQ(CountLines(), 2) << "a reward that cannot be claimed must not block the others";
    EXPECT_EQ(CoinsHeld(), before + 12);
    Tap("take");

    isServiceAway = false;
    ArriveOnHomeScreen();
    EXPECT_EQ(CountLines(), 0);
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<ChestOpenedDialog>()) << "a single reward has its own dialog";
    driver.Wait(platform::Seconds(3));
    Tap("take");
    ArriveOnHomeScreen();
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
    EXPECT_EQ(CoinsHeld(), before + 12);
}

} // namespace client
