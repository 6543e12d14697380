#include "economy/scratch_card/ScratchCard.h"

#include "economy/scratch_card/ScratchCardDialog.h"
#include "game/GameTest.h"
#include "simulation/VideoReward.h"
#include "state/ET.h"
#include "state/TestHook.h"

namespace client {

class ScratchCardTest : public RunningGameTest {
protected:
    static game::ScratchCardRewards Card(std::initializer_list<float> chances) {
        game::ScratchCardRewards rewards;
        for (const float chance : chances) rewards.Add()->set_chance(chance);
        return rewards;
    }
};

TEST_F(ScratchCardTest, OnlyTheWinningPrizeAppearsThreeTimes) {
    for (const int prizes : {1, 2, 3, 4, 5, 6, 12}) {
        const auto rewards = Card({.5f, .1f, .1f, .1f, .1f, 0, 0, 0, 0, 0, 0, 0});
        game::ScratchCardRewards rewardSubset(rewards.begin(), rewards.begin() + prizes);
        const auto shown = game::GetScratchCardRewardsDisplay(rewardSubset, prizes - 1);
        EXPECT_EQ(int(shown.size()), prizes == 1 ? 3 : std::min(prizes + 3, 9));
        for (const auto& reward : rewardSubset)
            EXPECT_EQ(std::ranges::count(shown, &reward) == 3, &reward == &rewardSubset[prizes - 1]);
    }
}

TEST_F(ScratchCardTest, VideoGrantsThePrizeAndUnlocksScratching) {
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    static std::vector<game::PlayerCommand> rewardCommands;
    static int before;
    static const auto heldAmount = [] {
        const int prize = rewardCommands.at(0).claim_scratch_card().prize().grant_subject_id();
        return game::GetResourceValue(*GameState::Player, prize, GameTime::Now());
    };
    const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, [](game::RewardedVideoOffer offer) {
        rewardCommands = offer.Reward;
        before = heldAmount();
        return GiveVideoReward(std::move(offer));
    });
    WrapErrors(ScratchCardDialog::Display(game::KnownETs::FeatureScratchCard));
    RunUntilIdle();
    driver.Drag("scratchCardManager", "ScratchCardDialog/close");
    auto* surface = driver.Find("scratchCardManager")->Get<platform::ScratchSurface>();
    EXPECT_EQ(surface->Progress(), 0) << "scratching has no effect before the video";
    Tap("claim");
    ASSERT_EQ(rewardCommands.size(), 1u);
    const int after = heldAmount();
    EXPECT_EQ(after, before + rewardCommands[0].claim_scratch_card().prize().grant_amount());
    driver.Tap("scratchCardManager");
    const float progressAfterTap = surface->Progress();
    EXPECT_GT(progressAfterTap, 0);
    driver.Drag("scratchCardManager", "ScratchCardItemUI[0]");
    EXPECT_GT(surface->Progress(), progressAfterTap);
    EXPECT_LT(surface->Progress(), .5);
    surface->eraserSize = 3000;
    driver.Drag("scratchCardManager", "ScratchCardItemUI[0]");
    RunUntilIdle();
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen<ScratchCardDialog>());
    EXPECT_EQ(heldAmount(), after) << "scratching must not grant the prize again";
}

} // namespace client
