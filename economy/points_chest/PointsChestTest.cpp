#include "economy/points_chest/PointsChestManager.h"

#include "content/EntityTemplateManager.h"
#include "economy/points_chest/PointsChestRewardPickDialog.h"
#include "game/GameTest.h"
#include "match/lifecycle/NewMatch.h"
#include "ui/places/HomeEntries.h"

namespace client {

/// Uses the small chest, which opens after two turns.
class PointsChestTest : public RunningGameTest {
protected:
    PointsChestTest() {
        (*GameState::Player->record.mutable_experiment_overrides())["feature_points_chest"] = 2;
        UnlockByTurns(34);
    }
    static game::PointsChestState Chest() { return PointsChestManager::State(); }
    static void PlayTurn(int correctLetters, const std::string& format = "Default") {
        TurnSummary turn;
        turn.Match.FormatName = format;
        turn.Letters.assign(std::size_t(correctLetters), "a");
        MatchHooks::TurnTaken(turn);
    }
    static std::optional<game::Grant> Pick(int index) {
        return ServiceLocator::PointsChest->PickReward(index).Result();
    }
};

TEST_F(PointsChestTest, PicksDependOnTheCorrectLetters) {
    const struct {
        int first, second, picks;
    } cases[] = {{0, 1, 0}, {1, 1, 1}, {3, 2, 2}, {5, 5, 4}};
    for (const auto& c : cases) {
        GameState::Player->record.clear_points_chest_state();
        PlayTurn(c.first);
        EXPECT_EQ(Chest().turns_to_open(), 1);
        PlayTurn(5, "Duel");
        EXPECT_EQ(Chest().turns_to_open(), 1) << "only matches of the default format count";
        PlayTurn(c.second);
        EXPECT_EQ(Chest().reward_picks_left(), c.picks);
        EXPECT_EQ(PointsChestManager::CanOpenChest(), c.picks > 0);
        if (!c.picks) EXPECT_EQ(Chest().turns_to_open(), 2) << "the next chest starts";
    }
}

TEST_F(PointsChestTest, GrantsEachRewardOnceWithoutDuplicates) {
    PlayTurn(5);
    PlayTurn(5);
    std::set<std::pair<int, int>> rewards;
    for (int index = 0; index < 4; ++index) {
        const auto before = Chest();
        const game::LivePlayer playerBefore(ServiceLocator::GlobalEntityTemplateManager, GameState::Player->record);
        const auto reward = Pick(index);
        ASSERT_TRUE(reward);
        const auto heldAmount = [&](const game::LivePlayer& player) {
            return game::GetResourceValue(player, reward->grant_subject_id(), GameTime::Now());
        };
        EXPECT_EQ(heldAmount(*GameState::Player), heldAmount(playerBefore) + reward->grant_amount());
        rewards.emplace(reward->grant_subject_id(), reward->grant_amount());
        EXPECT_FALSE(Pick(index)) << "a second tap must not give another reward";
        PlayTurn(5);
        if (index < 3)
            EXPECT_EQ(Chest().points(), before.points()) << "turns must not count while the chest can be opened";
    }
    EXPECT_EQ(rewards.size(), 4u);
    EXPECT_TRUE(Chest().picked_indices().empty());
}

TEST_F(PointsChestTest, StartsACooldownAfterOpening) {
    (*GameState::Player->record.mutable_experiment_overrides())["feature_points_chest"] = 0;
    const auto& content = *PointsChestManager::Content();
    for (int turn = 0; turn < content.turns_to_open(); ++turn) PlayTurn(2);
    ASSERT_TRUE(Pick(0));
    EXPECT_EQ(Chest().turns_to_unlock(), content.turns_cooldown());
    for (int turn = 0; turn < content.turns_cooldown(); ++turn) PlayTurn(5);
    EXPECT_TRUE(game::IsChestUnlocked(Chest()));
    EXPECT_EQ(Chest().points(), 0);
}

TEST_F(PointsChestTest, TurnedCardsAreRestoredAfterARestart) {
    PlayTurn(2);
    PlayTurn(2);
    PointsChestManager::Open();
    RunUntilIdle();
    Tap("open");
    Tap("cards[4]/back");
    const std::string reward = Read("cards[4]/Quantity");
    EXPECT_FALSE(reward.empty());
    Tap("PointsChestRewardPickDialog/close");
    Start();
    CloseOpenDialogs(); // closes the level-up dialog; the next start opens the chest's dialog
    engine->Pause();
    Start();
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<PointsChestRewardPickDialog>())
        << "the home screen opens the unfinished chest";
    EXPECT_EQ(Read("cards[4]/Quantity"), reward);
    Tap("cards[0]/back");
    EXPECT_FALSE(PointsChestManager::CanOpenChest());
    Tap("take");
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
}

/// The card on the home screen opens the chest once it is ready, even if the player has closed the chest's own dialog.
TEST_F(PointsChestTest, HomeCardOpensAReadyChest) {
    const auto tapCard = [this](const char* button) {
        platform::Node* card = ServiceLocator::UI->AddHUDElement("UI/Carousel/PointsChestCarouselItem");
        RunUntilIdle();
        Tap(fmt::format("PointsChestCarouselItem/{}", button));
        platform::Destroy(card);
        const bool isOpen = ServiceLocator::UI->IsDialogOpen<PointsChestRewardPickDialog>();
        ServiceLocator::UI->CloseAllDialogs();
        return isOpen;
    };
    static std::string playSource;
    const game::TestHook play(PlayMatchNow, [](std::string from, auto) -> platform::DetachedTask<void> {
        playSource = from;
        co_return;
    });
    PointsChestManager::Open();
    Tap("PointsChestDialog/playButton");
    EXPECT_EQ(playSource, "points_chest");
    PlayTurn(8); // reaches the highest tier
    EXPECT_FALSE(tapCard("look"));
    PlayTurn(2);
    EXPECT_EQ(ServiceLocator::PointsChest->LastTurnProgress()->Goal, 8);
    EXPECT_TRUE(tapCard("openChest"));
}

} // namespace client
