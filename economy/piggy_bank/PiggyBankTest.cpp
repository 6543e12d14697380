#include "economy/piggy_bank/PiggyBankManager.h"

#include "economy/piggy_bank/PiggyBankDialog.h"
#include "economy/store/IapManager.h"
#include "economy/store/PurchaseCommand.h"
#include "economy/store/StorePurchaseFlow.h"
#include "match/BoardTest.h"
#include "match/rules/MatchHooks.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

namespace client {

namespace {

game::PiggyBankContents Bank() { return *PiggyBankManager::Bank(); }
void AddCoins(int coins) { WrapErrors(Enqueue(game::CreateFillPiggyBankCommand(coins))); }

} // namespace

/// Starts with enough turns to unlock the piggy bank.
struct PiggyBankTest : RunningGameTest {
    PiggyBankTest() { UnlockByTurns(95); }
};
struct PiggyBankMatchTest : BoardTest {
    PiggyBankMatchTest() { UnlockByTurns(95); }
};

TEST_F(PiggyBankMatchTest, EachTurnAddsACoinAndAPerfectTurnCelebratesIt) {
    EXPECT_EQ(Bank().Amount, 0);
    EXPECT_FALSE(GameState::Player->record.has_piggy_bank_state())
        << "reading the piggy bank must not create its state";
    Begin(game::test::MakeBoard(2, 4, {{"cat", {0, 0}}, {"no", {1, 1}}}, game::ComputerPlayerId));
    ASSERT_EQ(PlaceAllLetters(), 5);
    driver.Tap("SubmitButton");
    bool wasShown = false;
    for (int frame = 0; frame < 1000 && !wasShown; ++frame) {
        engine->Step();
        wasShown = driver.IsShown("PiggyBankCelebration");
    }
    EXPECT_TRUE(wasShown);
    ContinueToNextTurn();
    EXPECT_EQ(Bank().Amount, 1);
    EXPECT_FALSE(driver.IsShown("PiggyBankCelebration"));
}

TEST_F(PiggyBankTest, CelebratesOnlyAfterTheTutorial) {
    AddCoins(5);
    const platform::Ref parent(*ServiceLocator::UI->AddHUDElement("UI/Carousel/PiggyBankCarouselItem"));
    const struct {
        const char* name;
        int ftueDetailsVariant, endTurnVariant, hasSeenTutorial;
        bool isShown;
    } cases[] = {{"by default", 0, 0, 0, true},
                 {"the tutorial was not shown yet", 1, 0, 0, false},
                 {"the tutorial was shown", 1, 0, 1, true},
                 {"points are added up first", 1, 1, 0, true}};
    for (const auto& c : cases) {
        WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand(
            {{"ftue_details", c.ftueDetailsVariant}, {"end_turn_sequence_01", c.endTurnVariant}})));
        WrapErrors(Enqueue(game::CreateSetFlagCommand("has_seen_piggy_tutorial", c.hasSeenTutorial)));
        WrapErrors(MatchHooks::CelebratePerfectTurn(parent, 1));
        EXPECT_EQ(driver.IsShown("PiggyBankCelebration"), c.isShown) << c.name;
        RunUntilIdle();
    }
}

TEST_F(PiggyBankTest, ReportsOnceThatItIsFullAndKeepsCounting) {
    const int capacity = Bank().Content->fill_amount();
    const auto fill = [] {
        const auto filled = ServiceLocator::PiggyBank->Fill();
        return filled.Result();
    };
    AddCoins(capacity - 2);
    EXPECT_FALSE(fill());
    EXPECT_TRUE(fill());
    EXPECT_FALSE(fill());
    EXPECT_EQ(Bank().Amount, capacity + 1);
    EXPECT_EQ(Bank().ShownAmount(), capacity);
}

TEST_F(PiggyBankTest, PurchaseGrantsTheContentsAndStartsANewBank) {
    for (const auto& [coins, button] : {std::pair(120, "open"), {150, "openFull"}}) {
        AddCoins(coins);
        const int before = CoinsHeld();
        ServiceLocator::UI->AddHUDElement("UI/Carousel/PiggyBankCarouselItem");
        const std::string deed = GameState::Player->record.last_deed();
        Tap(std::string("PiggyBankWidget/") + button);
        platform::Devices::Get().bridge.Script("ProductStore.Buy", {.answer = false, .times = 1});
        EXPECT_EQ(GameState::Player->record.last_deed(), deed)
            << "opening the dialog must not count as an action of the player";
        EXPECT_EQ(Read("PiggyBankDialog/buy/Label"), "$1.99");
        Tap("buy"); // the player cancels the purchase, and the dialog stays open
        Tap("buy");
        EXPECT_EQ(CoinsHeld(), before + coins);
        EXPECT_EQ(Bank().Amount, 0);
        CloseOpenDialogs();
    }

    AddCoins(100);
    WrapErrors(PurchaseProduct(game::KnownETs::BasicCoinBundle, "test"));
    RunUntilIdle();
    EXPECT_EQ(Bank().Amount, 100) << "other purchases must not empty the piggy bank";
    const auto sold = game::DescribeSale(*GameState::Player, Bank().Content->iap_etid(), GameTime::Now());
    // These coins arrive while the payment is pending. They are not part of the purchase, so they stay in the piggy
    // bank.
    AddCoins(3);
    WrapErrors(Enqueue(game::CreateApplyTrustedPurchaseCommand(sold, "paid later")));
    EXPECT_EQ(Bank().Amount, 3);
}

TEST_F(PiggyBankTest, InterruptedPurchaseIsDeliveredAtTheNextStart) {
    AddCoins(1000);
    const int before = CoinsHeld(), capacity = Bank().Content->fill_amount();
    {
        const auto bought =
            platform::Devices::Get().products.Buy(*ServiceLocator::IapManager->Find(Bank().Content->iap_etid()));
        RunUntilIdle();
    }
    ServiceLocator::SimulationManager->ForceSave();
    Start();
    EXPECT_EQ(CoinsHeld(), before + capacity);
    EXPECT_EQ(Bank().Amount, 0);
    Start();
    EXPECT_EQ(CoinsHeld(), before + capacity) << "the purchase must be granted only once";
}

TEST_F(PiggyBankTest, RemindsWhenItCanBeBoughtAndThenWaits) {
    const auto isReminded = [&] {
        WrapErrors(PiggyBankManager::Remind());
        RunUntilIdle();
        const bool isOpen = ServiceLocator::UI->IsDialogOpen<PiggyBankDialog>();
        if (isOpen) driver.Tap("PiggyBankDialog/close");
        RunUntilIdle();
        return isOpen;
    };
    AddCoins(99);
    EXPECT_FALSE(isReminded());
    AddCoins(1);
    EXPECT_TRUE(isReminded());
    EXPECT_FALSE(isReminded());
    ComeBackAfter(std::chrono::hours(73));
    const bool openedOnReturn = ServiceLocator::UI->IsDialogOpen<PiggyBankDialog>();
    CloseOpenDialogs(); // closes the dialogs that open after three days of absence
    EXPECT_TRUE(openedOnReturn || isReminded());
    *GameState::Player->record.mutable_piggy_bank_state()->mutable_next_purchase_reminder_at() =
        game::ToTimestamp(GameTime::Now() + std::chrono::hours(9999));
    EXPECT_TRUE(isReminded()) << "a timestamp in the future must not block the reminder";
}

TEST_F(PiggyBankTest, MentionsACheaperOffer) {
    AddCoins(120);
    GameState::Player->record.set_turns_completed(5);
    driver.Wait(platform::Seconds(1)); // meanwhile, an offer begins that sells coins cheaper than the piggy bank
    WrapErrors(PiggyBankManager::Remind());
    RunUntilIdle();
    EXPECT_EQ(Read("PiggyBankDialog/readyText"), Loc::alize("piggy_bank_cheaper"));
}

TEST_F(PiggyBankMatchTest, PlayButtonContinuesTheWaitingMatch) {
    Begin(game::test::MakeBoard(2, 4, {{"cat", {0, 0}}, {"no", {1, 1}}}, game::ComputerPlayerId));
    PressBack();
    Tap("ConfirmDialog/GreenButton");
    ASSERT_FALSE(ShownBoard());
    HomeEntries::Get().OpenFeature(game::KnownETs::FeaturePiggyBank, "test");
    RunUntilIdle();
    driver.Tap("PiggyBankDialog/play");
    RunUntilIdle();
    const auto board = ShownBoard();
    ASSERT_TRUE(board);
    EXPECT_EQ(board->Model().Match().UniqueId, matchId);
}

} // namespace client
