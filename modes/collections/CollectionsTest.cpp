#include "app/GameConstants.h"
#include "content/ContentDates.h"
#include "cosmetics/CosmeticsManager.h"
#include "cosmetics/CosmeticUnlock.h"
#include "game/GameTest.h"
#include "game/MainGame.h"
#include "modes/collections/CollectionDialogs.h"
#include "modes/collections/CollectionRules.h"
#include "modes/collections/CollectionsView.h"
#include "progression/achievements/Goals.h"
#include "state/ET.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"
#include "ui/places/HomeEntries.h"

namespace client {

class CollectionsTest : public GameTest {
protected:
    CollectionsTest() {
        Start();
        while (!game::FindActiveEvent(game::LoadTileEvents(*GameState::Player, GameTime::Now()), GameTime::Now()))
            AdvanceClock(std::chrono::days(1));
        Start(); // restarts the game, which loads the events of the new date
        UnlockByTurns(1000);
        for (int i = 0; i < 9 && ServiceLocator::UI->IsDialogOpen(); ++i) PressBack();
    }
    static void AdvanceClock(TimeSpan time) {
        ServiceLocator::Time->SetTimeOffset(ServiceLocator::Time->TimeOffset() + time);
    }
    // Allows the test to move the clock, which release builds forbid.
    const game::TestHook<bool> developerBuild{GameConstants::IsReleaseBuild, false};
    void ShowCollection() {
        TapCard("UI/Collections/CollectionEventCarouselItem", "look");
        ASSERT_TRUE(driver.IsShown("CollectionsView"));
        for (int i = 0; i < 9 && ServiceLocator::UI->IsDialogOpen(); ++i) PressBack(); // closes the introduction
    }
    static RunningCollection Running() { return RunningCollection::Find().value(); }
    static bool Owns(int tile) { return game::OwnsCosmetic(GameState::Player->record, game::CosmeticType_Tile, tile); }
    static void GiveCurrency(int amount) {
        game::GrantResource(*GameState::Player, Running().CurrencyEtid, amount, GameTime::Now(),
                            game::GrantContextType::Admin);
    }
};

TEST_F(CollectionsTest, AFullSetBringsARewardTile) {
    ShowCollection();
    const auto eventState = Running().State;
    ASSERT_EQ(eventState.tile_etids_size(), 6);
    Tap("CollectionsView/buy");
    EXPECT_TRUE(driver.IsShown("CurrencyShopDialog")) << "the shop opens if the currency does not suffice";
    PressBack();
    Tap("CollectionsView/shopButton");
    Tap("CurrencyShopDialog/buy1");
    CloseOpenDialogs();
    const int boughtCurrency = Running().CurrencyBalance();
    EXPECT_GT(boughtCurrency, 0);
    EXPECT_TRUE(driver.IsShown("CollectionsView/shopButton"))
        << "the shop remains available until the player can pay for all tiles";
    EXPECT_TRUE(Read("CollectionsView/shopButton/caption").starts_with("Get more "));
    int cost = 0;
    for (const int tile : eventState.tile_etids()) cost += Running().CostOf(tile);
    GiveCurrency(cost - boughtCurrency);
    for (int i = 0; i < 6; ++i) {
        EXPECT_FALSE(driver.IsShown("CollectionsView/claim"));
        EXPECT_FALSE(game::IsCollectionRewardDue(GameState::Player->record, Running().State));
        Tap("CollectionsView/buy");
        PressBack(); // closes the dialog that shows the new tile
        Tap("CollectionsView/use");
        EXPECT_TRUE(Owns(GameState::Player->record.cosmetic_state().tile_style_etid()))
            << "the new tile style is in use";
        EXPECT_FALSE(driver.IsShown("CollectionsView/shopButton")) << "the player can pay for all other tiles";
        EXPECT_EQ(game::CountCollected(GameState::Player->record, Running().State), i + 1);
    }
    EXPECT_EQ(Running().CurrencyBalance(), 0);
    Tap("CollectionsView/claim");
    Tap("CosmeticUnlockedDialog/use");
    EXPECT_EQ(GameState::Player->record.cosmetic_state().tile_style_etid(), eventState.reward_tile_etid());
    EXPECT_FALSE(driver.IsShown("CollectionsView/claim"));
    WrapErrors(DisplayCollectionShop());
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("CurrencyShopDialog"));
    AdvanceClock(std::chrono::days(367));
    ServiceLocator::CosmeticsManager->Init();
    RunUntilIdle();
    EXPECT_FALSE(MainGame::Instance->IsPanicked()) << "the game continues if the player already owns the reward";
}

TEST_F(CollectionsTest, TheIntroductionOpensTheCollection) {
    WrapErrors(CollectionEventIntroDialog::Display());
    RunUntilIdle();
    for (int page = 0; page < 3; ++page) Tap("CollectionEventIntroDialog/go");
    EXPECT_TRUE(driver.IsShown("CollectionsView"));
    EXPECT_FALSE(driver.IsShown("CollectionEventIntroDialog")) << "the introduction is closed";
    const int balanceBefore = Running().CurrencyBalance();
    Tap("CollectionsView/rvButton");
    CloseOpenDialogs();
    EXPECT_EQ(Running().CurrencyBalance(), balanceBefore + 5);
    WrapErrors(CollectionEventEndingDialog::Display());
    RunUntilIdle();
    Tap("CollectionEventEndingDialog/RvButton");
    EXPECT_EQ(Running().CurrencyBalance(), balanceBefore + 10);
    PressBack(); // closes the dialog with the reward
    Tap("CollectionEventEndingDialog/RvButton");
    PressBack();
    EXPECT_FALSE(driver.IsShown("CollectionEventEndingDialog/RvButton")) << "the daily limit of videos is reached";
    GameState::Player->record.mutable_collection_event_states()->at(Running().Event.Etid).set_num_rv_in_period(2);
    Tap("CollectionEventEndingDialog/more");
    Tap("CurrencyShopDialog/video");
    PressBack(); // closes the dialog with the reward
    EXPECT_TRUE(driver.IsShown("CurrencyShopDialog"));
    EXPECT_FALSE(driver.IsShown("CurrencyShopDialog/video")) << "the daily limit of videos is reached";
}

TEST(CollectionWheelTest, EveryTenthFreeSpinWinsTheGuaranteedPrize) {
    const struct {
        const char* name;
        std::optional<int> counterBefore;
        bool isFree, isNewPeriod, isTenth;
    } cases[] = {{"first free spin", {}, true, true, false},
                 {"ninth free spin", 8, true, false, false},
                 {"tenth free spin", 9, true, false, true},
                 {"paid spin after the tenth free one", 10, false, false, true},
                 {"eleventh free spin", 10, true, false, false},
                 {"first free spin of a new period", 9, true, true, false},
                 {"paid spin without any free ones", {}, false, true, false}};
    const auto now = platform::StartOf(std::chrono::year(2031) / 1 / 1);
    for (const auto& c : cases) {
        game::Player player;
        if (c.counterBefore) (*player.mutable_counters())["collections_infinite_roulette_spins"] = *c.counterBefore;
        game::CollectionEventState eventState;
        *eventState.mutable_rv_cap_reset_time() =
            game::FromDateTime(now + std::chrono::hours(c.isNewPeriod ? -1 : 1), game::DateType_Utc);
        EXPECT_EQ(game::IsGuaranteedPrizeSpin(player, eventState, c.isFree, now), c.isTenth) << c.name;
    }
}

TEST_F(CollectionsTest, TurnsEarnCurrencyAndTheRewardOutlastsTheEvent) {
    const int balanceBefore = Running().CurrencyBalance();
    const auto track = game::TrackOf(*GameState::Player, *game::ET::Get(Running().Event.Etid), GameTime::Now());
    for (int turn = 0; turn < 2 * track.CurrentTierPoints(); ++turn) WrapErrors(ScoreGoals(game::SubmitTurn, {}));
    RunUntilIdle();
    EXPECT_EQ(Running().CurrencyBalance(), balanceBefore + 20) << "the reward can be earned several times in a match";
    auto& goal = GameState::Player->record.mutable_achievement_states()->at(Running().Event.Etid);
    // Simulates that the game was killed after a goal was reached, but before its reward was granted.
    goal.set_next_claimable_tier_index(goal.tier_index());
    ServiceLocator::SimulationManager->ForceSave();
    Start();
    EXPECT_EQ(Running().CurrencyBalance(), balanceBefore + 30);

    const auto running = Running();
    for (const int tile : running.State.tile_etids())
        (*GameState::Player->record.mutable_cosmetic_state()->mutable_owned_tile_styles())[tile] = true;
    AdvanceClock(running.Event.EndTimeUtc - GameTime::Now() + std::chrono::hours(1));
    EXPECT_FALSE(RunningCollection::Find());
    WrapErrors(HomeEntries::Get().Prompts().at(HomePrompt::CollectionEvent)(HomeArrival::Start));
    RunUntilIdle();
    EXPECT_TRUE(Owns(running.State.reward_tile_etid()));
}

/// A new set needs seven tiles that the player lacks. A set that has already begun may need fewer.
TEST_F(CollectionsTest, ABegunSetStaysOpenWhenFewTilesAreLeft) {
    ServiceLocator::SimulationManager->ForceSave();
    AdvanceClock(std::chrono::days(200)); // to the summer, when the winter's collection is still to come
    Start();
    CloseOpenDialogs();
    const auto event = Running().Event;
    for (const game::TileEvent& other : game::LoadTileEvents(*GameState::Player, GameTime::Now()))
        for (const auto& tiles : {other.Content->cosmetic_etids(), other.Content->completion_cosmetic_reward_etid()})
            for (const int tile : tiles)
                if (other.Etid != event.Etid)
                    (*GameState::Player->record.mutable_cosmetic_state()->mutable_owned_tile_styles())[tile] = true;
    ShowCollection();
    GiveCurrency(1000);
    Tap("CollectionsView/buy");
    ServiceLocator::SimulationManager->ForceSave();
    Start();
    ASSERT_TRUE(RunningCollection::Find());
    EXPECT_EQ(game::CountCollected(GameState::Player->record, Running().State), 1);
    Cosmetics().ScheduleLocalNotifs([](auto...) { ADD_FAILURE() << "no other collection can begin"; }, "new");
}

TEST_F(CollectionsTest, RemindersAreOnlyForPlayersWhoHaveCollections) {
    int reminders = 0;
    const auto count = [&](auto...) { ++reminders; };
    Cosmetics().ScheduleLocalNotifs(count, "ending");
    EXPECT_GT(reminders, 0);
    reminders = 0;
    GameState::Player->record.clear_ftue_unlocking_features_state();
    UnlockByTurns(20 - game::GetTurnsCompletedForFeatures(*GameState::Player)); // the wardrobe, but no collections
    ASSERT_TRUE(Cosmetics().IsFeatureUnlocked());
    for (const char* kind : {"new", "ending"}) Cosmetics().ScheduleLocalNotifs(count, kind);
    EXPECT_EQ(reminders, 0);
}

TEST_F(CollectionsTest, AFullSetOfLastYearStillBringsItsRewardTile) {
    auto& owned = *GameState::Player->record.mutable_cosmetic_state()->mutable_owned_tile_styles();
    const auto comeBackNextYear = [this] {
        AdvanceClock(Running().Event.StartTimeUtc + std::chrono::days(367) - GameTime::Now());
        ServiceLocator::CosmeticsManager->Init();
        RunUntilIdle();
    };
    const auto firstRun = Running();
    owned[firstRun.State.tile_etids(0)] = true;
    comeBackNextYear();
    EXPECT_FALSE(Owns(firstRun.State.reward_tile_etid())) << "one tile of the set does not unlock the reward";
    owned.clear();

    const auto completedRun = Running();
    for (const int tile : completedRun.State.tile_etids()) owned[tile] = true;
    comeBackNextYear();
    ASSERT_EQ(Running().Event.Etid, completedRun.Event.Etid);
    EXPECT_TRUE(Owns(completedRun.State.reward_tile_etid()));
    const auto followingRun = Running();
    EXPECT_NE(followingRun.State.reward_tile_etid(), completedRun.State.reward_tile_etid());
    comeBackNextYear();
    EXPECT_FALSE(Owns(followingRun.State.reward_tile_etid())) << "no reward without tiles of the set";
}

} // namespace client
