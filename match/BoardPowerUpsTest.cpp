#include "match/powerups/BoardPowerUps.h"
#include "app/util/Lists.h"
#include "content/TestTemplates.h"
#include "match/BoardTest.h"
#include "match/powerups/PowerUps.h"
#include "match/records/MatchResult.h"
#include "match/rules/MatchHooks.h"
#include "platform/sound/Sound.h"
#include "state/Flags.h"
#include "state/Requirements.h"
#include "state/TestHook.h"
#include "ui/Loc.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

using namespace game::KnownETs;

/// Starts a match with enough letters in the bag for a swap. The player is no newcomer and holds one of each of four
/// power-ups.
class BoardPowerUpsTest : public BoardTest {
protected:
    BoardPowerUpsTest() {
        game::SetCounter(*GameState::Player, "MatchesStarted", 5);
        Begin(game::test::MakeBoard(5, 5,
                                    {{"heart", {0, 0}}, {"house", {0, 0}, true}, {"users", {2, 0}}, {"essay", {4, 0}}},
                                    game::ComputerPlayerId));
        for (const int etid : {PowerUpHint, PowerUpSwap, PowerUpTimeExtend, PowerUpSuperSwap}) SetHeldAmount(etid, 1);
    }
    static int HeldAmount(int etid) { return game::GetResourceValue(*GameState::Player, etid, GameTime::Now()); }
    static void SetHeldAmount(int etid, int amount) {
        game::SetResourceValue(*GameState::Player, etid, amount, GameTime::Now(), game::GrantContextType::Admin);
    }
    std::vector<std::string> AllLetters() const {
        std::vector<std::string> letters;
        for (const auto& letter : board->Model().State().remaining_letters()) letters.push_back(letter);
        for (const auto& player : board->Model().State().players())
            for (const auto& letter : TrayLetters(player)) letters.push_back(letter);
        std::ranges::sort(letters);
        return letters;
    }
};

TEST_F(BoardPowerUpsTest, AHintMarksACellForEachLetterAndAddsTime) {
    const float timeLeft = Turn().TimeRemaining;
    driver.Tap("PowerUpHint");
    driver.Wait(Seconds(1.5));
    EXPECT_EQ(Turn().RevealedLetters.size(), Letters().LettersIn(LetterPlace::Tray).size());
    EXPECT_FALSE(LocalTurnState::Load(board->Model().Match())->RevealedLetters.empty())
        << "the revealed letters are saved at once";
    for (const auto& letter : Turn().RevealedLetters)
        EXPECT_TRUE(driver.IsShown(TileName({letter.Row, letter.Col}) + "/RevealedState"));
    EXPECT_GT(Turn().TimeRemaining, timeLeft + 5);
    EXPECT_EQ(HeldAmount(PowerUpHint), 0);
    driver.Tap("PowerUpHint"); // only one hint per turn is allowed
    driver.Wait(Seconds(1));
    EXPECT_TRUE(driver.IsShown("AlertDialog")) << "an alert says that only one hint per turn is allowed";
    EXPECT_EQ(Turn().RevealedLetters.size(), Letters().LettersIn(LetterPlace::Tray).size());
}

TEST_F(BoardPowerUpsTest, AHintOnACuratedBoardIsRestored) {
    auto state = game::test::MakeBoard(3, 5, {{"essay", {0, 0}}, {"users", {2, 0}}}, game::ComputerPlayerId);
    game::test::Deal(state, game::test::me, "essay");
    state.set_is_curated(true);
    matchId = "m2";
    Begin(std::move(state));
    driver.Tap("PowerUpHint");
    driver.Wait(Seconds(1.5));
    board->ExitMatchView();
    Open();
    ASSERT_FALSE(Turn().RevealedLetters.empty());
    for (const auto& letter : Turn().RevealedLetters)
        EXPECT_TRUE(Part<BoardLayout>().TileAt({letter.Row, letter.Col})->IsRevealed());
}

TEST_F(BoardPowerUpsTest, AHintSkipsCellsThatHoldTheRightLetter) {
    auto state = game::test::MakeBoard(3, 5, {{"essay", {0, 0}}, {"users", {2, 0}}}, game::ComputerPlayerId);
    game::test::Place(state, {0, 1});
    game::test::Deal(state, game::test::me, "sss");
    matchId = "m2";
    Begin(std::move(state));
    const auto tray = Letters().LettersIn(LetterPlace::Tray);
    const auto placed = std::ranges::find_if(tray, [](const auto& letter) { return letter->Letter() == "s"; });
    Letters().MoveLetter(**placed, LetterPlace::On({0, 2}));
    driver.Tap("PowerUpHint");
    driver.Wait(Seconds(1.5));
    for (const Cell cell : {Cell{2, 1}, {2, 4}}) EXPECT_TRUE(Part<BoardLayout>().TileAt(cell)->IsRevealed());
}

TEST_F(BoardPowerUpsTest, ARevealedLetterIsSavedBeforeItsAnimationEnds) {
    (*GameState::Player->record.mutable_experiment_overrides())["direct_reveal_powerup"] = 1;
    driver.Tap("PowerUpHint");
    driver.Wait(Seconds(.2));
    const auto placed = Letters().LettersIn(LetterPlace::Tile);
    ASSERT_EQ(placed.size(), 1);
    const auto& tile = *Part<BoardLayout>().TileAt(placed.front()->place.cell);
    EXPECT_TRUE(tile.IsAnswer(placed.front()->Letter()));
    EXPECT_EQ(placed.front()->node->Parent(), &Letters().DragLayer()) << "the letter is still moving to its cell";
    const auto saved = LocalTurnState::Load(board->Model().Match());
    EXPECT_EQ(std::ranges::count(saved->LocalLetters, false, &LocallyPlacedLetter::InTray), 1);
    EXPECT_FALSE(Part<BoardButtons>().AcceptsTouches());
    driver.Wait(Seconds(2));
    EXPECT_EQ(placed.front()->node->Parent(), tile.AttachmentContainer.Get());
    EXPECT_TRUE(Part<BoardButtons>().AcceptsTouches());
}

TEST_F(BoardPowerUpsTest, ASwapLosesNoLetterAndIsPaidOnlyWhenConfirmed) {
    Letters().MoveLetter(*Letters().LettersIn(LetterPlace::Tray).front(),
                         LetterPlace::On({0, 1})); // this letter is on the board, so the swap must not change it
    const auto lettersBefore = AllLetters();
    const auto tray = Letters().LettersIn(LetterPlace::Tray);
    const std::set swappedLetters{tray[1]->Letter(), tray[2]->Letter()};
    for (const bool isConfirmed : {false, true}) {
        if (isConfirmed) { // the second time, the player owns no swap, only the coins for one
            SetHeldAmount(PowerUpSwap, 0);
            GiveCoins(OfferResource(PowerUpSwap, 1, {}).Price()->Amount - CoinsHeld());
        }
        driver.Tap("PowerUpSwap");
        driver.Wait(Seconds(1));
        ASSERT_TRUE(driver.IsShown("LetterPickerDialog"));
        const float timeLeft = Turn().TimeRemaining;
        driver.Wait(Seconds(5));
        EXPECT_EQ(Turn().TimeRemaining, timeLeft) << "the turn's clock is paused while the dialog is open";
        if (isConfirmed) {
            for (const char* letter : {"pick[1]", "pick[2]"}) driver.Tap(letter);
            driver.Tap("SwapButton");
            driver.Wait(Seconds(.1));
            EXPECT_EQ(LocalTurnState::Load(board->Model().Match())->LocalLetters.size(), 5u)
                << "the new letters are saved at once";
        } else {
            for (int i = 0; i < 2; ++i) driver.Tap("pick"); // selects a letter and deselects it
            driver.Tap("SwapButton");
            driver.Back();
        }
        driver.Wait(Seconds(2));
        EXPECT_EQ(HeldAmount(PowerUpSwap), isConfirmed ? 0 : 1);
        EXPECT_EQ(Turn().HasUsedSwap, isConfirmed);
    }
    EXPECT_EQ(CoinsHeld(), 0);
    for (size_t i = 0; i < tray.size(); ++i)
        EXPECT_EQ(bool(tray[i]), i != 1 && i != 2) << "only the chosen letters have left the tray";
    EXPECT_EQ(AllLetters(), lettersBefore);
    EXPECT_EQ(Letters().AllLetters().size(), 5u);
    for (const auto& letter : Letters().AllLetters())
        EXPECT_TRUE(Contains(tray, letter) || !swappedLetters.contains(letter->Letter()))
            << "the new letters differ from those given away";
    SetHeldAmount(PowerUpSwap, 1);
    driver.Tap("PowerUpSwap");
    driver.Wait(Seconds(1));
    EXPECT_TRUE(driver.IsShown("AlertDialog")) << "only one swap per turn is allowed";
}

TEST_F(BoardPowerUpsTest, ThemedBoardsAllowASwapWithFewLettersLeft) {
    const auto state = game::test::MakeBoard(5, 5, {{"heart", {0, 0}}, {"users", {2, 0}}}, game::ComputerPlayerId);
    for (const std::string difficulty : {"Easy", "EasyThemed"}) {
        matchId = difficulty;
        Begin(state, difficulty);
        driver.Tap("PowerUpSwap");
        driver.Wait(Seconds(1));
        EXPECT_EQ(driver.IsShown("LetterPickerDialog"), matchId == "EasyThemed") << difficulty;
        driver.Back();
        driver.Wait(Seconds(1));
    }
}

TEST_F(BoardPowerUpsTest, ASwapNeedsLettersInTheBag) {
    auto state = game::test::MakeBoard(1, 5, {{"users", {0, 0}}}, game::ComputerPlayerId);
    game::test::Deal(state, game::test::me, "users");
    matchId = "m2";
    Begin(std::move(state), "EasyThemed");
    driver.Tap("PowerUpSwap");
    driver.Wait(Seconds(1));
    EXPECT_TRUE(driver.IsShown("AlertDialog"));
    EXPECT_EQ(HeldAmount(PowerUpSwap), 1);
}

TEST_F(BoardPowerUpsTest, APaidSuperSwapContinuesAfterLeavingTheMatch) {
    const auto lettersBefore = AllLetters();
    const auto chooseLetter = [&] {
        ASSERT_TRUE(driver.IsShown("SuperSwapPickLetterDialog"));
        const auto nextLetter = boost::to_lower_copy(board->Model().State().remaining_letters(0));
        driver.Tap("letter_" + nextLetter);
        driver.Tap("continueButton");
        driver.Wait(Seconds(2));
        EXPECT_TRUE(std::ranges::any_of(Letters().AllLetters(), [&](const auto& letter) {
            return game::IsSameLetter(letter->Letter(), nextLetter);
        }));
        EXPECT_EQ(AllLetters(), lettersBefore);
        EXPECT_FALSE(Turn().SuperSwapInProgress);
    };
    Part<BoardPowerUps>().UsePowerUp(PowerUpSuperSwap, false);
    driver.Wait(Seconds(1));
    driver.Tap("pick");
    SetHeldAmount(PowerUpSuperSwap, 0);
    TapWithoutCoins("SwapButton");
    SetHeldAmount(PowerUpSuperSwap, 1);
    driver.Tap("SwapButton");
    driver.Wait(Seconds(1));
    EXPECT_EQ(HeldAmount(PowerUpSuperSwap), 0);
    EXPECT_TRUE(LocalTurnState::Load(board->Model().Match())->SuperSwapInProgress);
    chooseLetter();

    // Simulates that the program ended after the player had chosen the letter to replace, but not yet the new letter.
    Turn().SuperSwapInProgress = true;
    Turn().SuperSwapChosenLetter = Letters().AllLetters().front()->Letter();
    board->Model().SaveLocalTurnState();
    board->Model().SuspendLocalSave(); // submitting a turn also suspends saving; opening a match must resume it
    Open();
    chooseLetter();
    EXPECT_FALSE(LocalTurnState::Load(board->Model().Match())->SuperSwapInProgress)
        << "the interrupted super swap has been completed";
}

TEST_F(BoardPowerUpsTest, APaidRevealIsKeptIfThePlayerLeavesAtOnce) {
    SetHeldAmount(DirectRevealPowerup, 1);
    for (int i = 0; i < 2; ++i) driver.Tap("Tile_0_0"); // zooms in; the board must zoom out before the letter is shown
    driver.Wait(Seconds(.6));
    Part<BoardPowerUps>().UsePowerUp(DirectRevealPowerup, false);
    for (int frame = 0; frame < 60 && HeldAmount(DirectRevealPowerup) > 0; ++frame) engine->Step();
    engine->Step();
    board->ExitMatchView();
    Open();
    ASSERT_EQ(Turn().RevealedLetters.size(), 1u);
    const LocallyRevealedLetter& letter = Turn().RevealedLetters.front();
    EXPECT_TRUE(letter.FullReveal);
    EXPECT_TRUE(driver.IsShown(TileName({letter.Row, letter.Col}) + "/CheatLabel"))
        << "the revealed letter is shown on the board";
}

TEST_F(BoardPowerUpsTest, PausingTheGameCostsNoTurnTime) {
    static int requestedSeconds = 0;
    MatchHooks::MoreTimeRequested.Add(
        *board, [](const Match&, int seconds, const std::string&) { requestedSeconds = seconds; });
    const float timeLeft = Turn().TimeRemaining;
    engine->Pause();
    engine->Resume(Seconds(100));
    driver.Wait(Seconds(.1));
    EXPECT_GT(Turn().TimeRemaining, timeLeft - 1);
    EXPECT_GT(float(requestedSeconds), timeLeft) << "the service keeps the match open until the turn ends";
    requestedSeconds = 0;
    auto clockPause = Part<MatchTimer>().PauseClock();
    driver.Wait(Seconds(6));
    clockPause = nullptr;
    driver.Wait(Seconds(.1));
    EXPECT_GT(float(requestedSeconds), timeLeft - 1) << "also after the clock was paused";
    requestedSeconds = 0;
    driver.Tap("PowerUpHint");
    driver.Wait(Seconds(.1));
    EXPECT_GT(float(requestedSeconds), Turn().TimeRemaining) << "also with the time that the hint adds";
}

TEST_F(BoardPowerUpsTest, PowerUpsHaveNoEffectWithoutPayment) {
    const game::TestHook shop(
        game::FeatureHooks::OpenMiniShop,
        [](game::ShoppingContext) -> game::FeatureHooks::Shopping { co_return game::ShopPurchaseResult(); });
    GiveCoins(-CoinsHeld());
    const float timeLeft = Turn().TimeRemaining;
    for (const int etid : Part<BoardPowerUps>().PowerUps()) {
        SetHeldAmount(etid, 0);
        Part<BoardPowerUps>().UsePowerUp(etid, false);
        driver.Wait(Seconds(.5));
        EXPECT_TRUE(Part<BoardPowerUps>().CanUsePowerUp(etid)) << "the player can still buy the power-up in this turn";
    }
    EXPECT_LT(Turn().TimeRemaining, timeLeft);
    EXPECT_TRUE(Turn().RevealedLetters.empty());
    EXPECT_FALSE(driver.IsShown("LetterPickerDialog"));
}

TEST_F(BoardPowerUpsTest, AddedTimeIsSavedAtOnce) {
    static int requestedSeconds = 0;
    MatchHooks::MoreTimeRequested.Add(
        *board, [](const Match&, int seconds, const std::string&) { requestedSeconds = seconds; });
    const float timeLeft = Turn().TimeRemaining;
    driver.Tap("PowerUpTimeExtend");
    driver.Wait(Seconds(.1));
    EXPECT_GT(LocalTurnState::Load(board->Model().Match())->TimeRemaining, timeLeft + 55)
        << "the added time is saved at once";
    EXPECT_GT(float(requestedSeconds), Turn().TimeRemaining) << "the service keeps the match open until the turn ends";
    EXPECT_TRUE(Part<BoardPowerUps>().CanUsePowerUp(PowerUpTimeExtend))
        << "more time can be bought several times in a turn";
    Pass();
    ContinueToNextTurn();
    EXPECT_GE(SavedMatch().save_state().history_size(), 2);
    EXPECT_EQ(HeldAmount(PowerUpTimeExtend), 0);
}

TEST_F(BoardPowerUpsTest, TheTimerSoundStopsWhenTheBoardIsHidden) {
    auto& sound = dynamic_cast<SilentSound&>(Sound::Get());
    driver.Wait(Seconds(Turn().TimeRemaining - 3));
    sound.stopped.clear();
    board->node->SetActive(false); // as when the game restarts after a long time in the background
    EXPECT_EQ(std::ranges::count(sound.stopped, "TimerLoop"), 1);
}

TEST_F(BoardPowerUpsTest, MoreTimeIsOfferedOncePerTurn) {
    SetHeldAmount(PowerUpTimeExtend, 0);
    game::GrantExpiringResource(*GameState::Player, PowerUpTimeExtend, 1, GameTime::Now(),
                                int(Turn().TimeRemaining) + 5, game::GrantContextType::Admin);
    GiveCoins(100);
    const int coinsBefore = CoinsHeld();
    static int requestedSeconds, secondsRequestedForVideo, videos;
    videos = 0;
    MatchHooks::MoreTimeRequested.Add(
        *board, [](const Match&, int seconds, const std::string&) { requestedSeconds = seconds; });
    auto& sound = dynamic_cast<SilentSound&>(Sound::Get());
    sound.played.clear(), sound.stopped.clear();
    driver.Wait(Seconds(Turn().TimeRemaining + .2));
    ASSERT_TRUE(driver.IsShown("HelpOfferDialog"));
    EXPECT_EQ(std::ranges::count(sound.played, "TimerLoop", &SilentSound::PlayedClip::clip), 1);
    EXPECT_EQ(std::ranges::count(sound.stopped, "TimerLoop"), 1) << "the ticking sound stops while the offer is open";
    EXPECT_GE(requestedSeconds, 30) << "the service keeps the match open while the player decides";
    EXPECT_TRUE(driver.IsShown("PowerUpButton"));
    driver.Wait(Seconds(6));
    EXPECT_FALSE(driver.IsShown("PowerUpButton")) << "the free power-up has expired, so the button would cost coins";
    TapWithoutCoins("CoinButton");
    driver.Tap("CoinButton");
    driver.Wait(Seconds(3));
    EXPECT_TRUE(LocalTurnState::Load(board->Model().Match())->DidCoinTurnExtend) << "the purchase is saved at once";
    EXPECT_GT(Turn().TimeRemaining, 50);
    EXPECT_GT(float(requestedSeconds), Turn().TimeRemaining) << "the service keeps the match open until the turn ends";
    EXPECT_EQ(CoinsHeld(), coinsBefore - 3);
    driver.Wait(Seconds(Turn().TimeRemaining + .2));
    EXPECT_FALSE(driver.IsShown("HelpOfferDialog"));
    ContinueToNextTurn();
    EXPECT_GE(SavedMatch().save_state().history_size(), 2);

    SetHeldAmount(PowerUpTimeExtend, 1);
    driver.Wait(Seconds(Turn().TimeRemaining + .2));
    EXPECT_FALSE(driver.IsShown("CoinButton"));
    Tap("HelpOfferDialog/PowerUpButton");
    EXPECT_GT(Turn().TimeRemaining, 50);
    EXPECT_EQ(HeldAmount(PowerUpTimeExtend), 0);
    EXPECT_EQ(CoinsHeld(), coinsBefore - 3) << "a power-up that the player holds costs no coins";
    driver.Wait(Seconds(Turn().TimeRemaining + .2));
    RunUntilIdle();
    requestedSeconds = 0;
    ContinueToNextTurn();
    EXPECT_GE(requestedSeconds, 90) << "the service keeps the match open, however long the turn's card is shown";

    const game::TestHook videoAvailable(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const game::TestHook watchVideo(game::FeatureHooks::WatchRewardedVideo,
                                    [](game::RewardedVideoOffer) -> Task<game::WatchedVideo> {
                                        secondsRequestedForVideo = requestedSeconds;
                                        co_return game::WatchedVideo{++videos > 1, {}};
                                    });
    driver.Wait(Seconds(Turn().TimeRemaining + .2));
    Tap("HelpOfferDialog/VideoButton"); // the first video is not watched to its end
    Tap("HelpOfferDialog/VideoButton");
    EXPECT_GT(Turn().TimeRemaining, 50);
    EXPECT_GT(secondsRequestedForVideo, 90) << "the service keeps the match open during the video";
}

TEST_F(BoardPowerUpsTest, ASecondChanceIsOfferedThreeTimesADay) {
    static bool hasVideo;
    const game::TestHook videoAvailable(game::FeatureHooks::IsRewardedVideoAvailable, [] { return hasVideo; });
    const auto submitWrongLetter = [&] {
        const auto letter = Letters().LettersIn(LetterPlace::Tray).front();
        const auto wrong = std::ranges::find_if(Tiles(), [&](const auto* tile) {
            return tile->IsLetterCell() && !tile->IsSolved() && !tile->IsAnswer(letter->Letter());
        });
        driver.Drag(letter->node->Name(), TileName((*wrong)->Cell()));
        driver.Tap("SubmitButton");
        driver.Wait(Seconds(.5));
        return letter;
    };
    const struct {
        const char* button;
        bool hasVideo;
        int coins;
    } payments[] = {{"FreeButton", true, 0}, {"VideoButton", true, 0}, {"CoinButton", false, 5}};
    for (const auto& payment : payments) {
        SCOPED_TRACE(payment.button);
        hasVideo = payment.hasVideo;
        GiveCoins(5 - CoinsHeld());
        const int turns = SavedMatch().save_state().history_size();
        const auto letter = submitWrongLetter();
        ASSERT_TRUE(driver.IsShown("HelpOfferDialog"));
        for (const auto& other : payments) EXPECT_EQ(driver.IsShown(other.button), &other == &payment) << other.button;
        const float timeLeft = Turn().TimeRemaining;
        driver.Tap(payment.button);
        driver.Wait(Seconds(.2));
        EXPECT_FALSE(LocalTurnState::Load(board->Model().Match())->IncorrectLetters.empty())
            << "the second chance is saved at once";
        driver.Wait(Seconds(4));
        EXPECT_EQ(CoinsHeld(), 5 - payment.coins);
        EXPECT_GT(Turn().TimeRemaining, timeLeft + 20);
        EXPECT_EQ(letter->place.kind, LetterPlace::Tray);
        EXPECT_EQ(Turn().IncorrectLetters.size(), 1u);
        EXPECT_EQ(SavedMatch().save_state().history_size(), turns) << "the turn continues";
        Pass();
        ContinueToNextTurn();
    }
    submitWrongLetter();
    EXPECT_FALSE(driver.IsShown("HelpOfferDialog"));
    platform::MainLoop::Get().AdvanceSuspended(std::chrono::hours(25));
    WrapErrors(Enqueue(game::CreateSecondChanceUsedCommand()));
    RunUntilIdle();
    EXPECT_EQ(GameState::Player->record.second_chance_timestamps_size(), 1) << "uses from the previous day are removed";
    matchId = "the next day";
    Begin(game::test::MakeBoard(3, 5, {{"essay", {0, 0}}, {"users", {2, 0}}}, game::ComputerPlayerId));
    submitWrongLetter();
    EXPECT_TRUE(driver.IsShown("HelpOfferDialog"));
}

TEST_F(BoardPowerUpsTest, LettersCannotBeMovedWhileASecondChanceReturnsThem) {
    const auto tray = Letters().LettersIn(LetterPlace::Tray);
    for (const auto& letter : tray) {
        const auto wrong = std::ranges::find_if(Tiles(), [&](const auto* tile) {
            return tile->IsLetterCell() && !tile->AttachedLetter() &&
                   std::ranges::none_of(tray, [&](const auto& other) { return tile->IsAnswer(other->Letter()); });
        });
        ASSERT_NE(wrong, Tiles().end());
        driver.Drag(letter->node->Name(), TileName((*wrong)->Cell()));
    }
    driver.Tap("SubmitButton");
    driver.Wait(Seconds(.5));
    driver.Tap("FreeButton");
    driver.Wait(Seconds(.5));
    const auto& last = *tray.back();
    ASSERT_EQ(last.place.kind, LetterPlace::Tile) << "the other letters return first";
    EXPECT_FALSE(Part<BoardButtons>().AcceptsTouches());
    driver.Wait(Seconds(5));
    EXPECT_EQ(last.place.kind, LetterPlace::Tray);
    EXPECT_TRUE(Part<BoardButtons>().AcceptsTouches());
}

TEST_F(BoardPowerUpsTest, WithoutPricesOnTheBarADialogSellsPowerUps) {
    (*GameState::Player->record.mutable_experiment_overrides())["dtc_power_ups"] = 0;
    SetHeldAmount(PowerUpHint, 0);
    GiveCoins(100);
    const auto now = GameTime::Now();
    game::GrantResourceDiscount(*GameState::Player, PowerUpHint, 50, now, 5, game::GrantContextType::Admin);
    const int discountedPrice = OfferResource(PowerUpHint, 1, {}).Price()->Amount, coinsBefore = CoinsHeld();
    driver.Tap("PowerUpHint");
    driver.Wait(Seconds(1));
    ASSERT_TRUE(driver.IsShown("HelpOfferDialog"));
    EXPECT_EQ(Read("CostLabel"), std::to_string(discountedPrice));
    driver.Wait(Seconds(6));
    const int price = OfferResource(PowerUpHint, 1, {}).Price()->Amount;
    EXPECT_GT(price, discountedPrice);
    EXPECT_EQ(Read("CostLabel"), std::to_string(price)) << "the price has changed, since the discount has expired";
    driver.Tap("CoinButton");
    driver.Wait(Seconds(2));
    EXPECT_FALSE(Turn().RevealedLetters.empty());
    EXPECT_EQ(CoinsHeld(), coinsBefore - price);
    EXPECT_EQ(HeldAmount(PowerUpHint), 0);
}

TEST_F(BoardPowerUpsTest, ThePlayerIsRemindedOfUnusedPowerUps) {
    const auto endTurn = [&] {
        game::SetCounter(*GameState::Player, "NoPowerupTurns", 10);
        Pass();
        RunUntilIdle();
        ASSERT_TRUE(driver.IsShown("StartGameBtn"));
        EXPECT_TRUE(driver.IsShown("reminderText"));
        EXPECT_TRUE(driver.IsShown("TimeLeftSpacer")) << "there is room for the reminder below the bar";
        EXPECT_FALSE(driver.IsShown("PowerUpHint/disabledState")) << "the power-up must not look disabled";
    };
    endTurn();
    board->ExitMatchView();
    board->RenderGameboard(ToMatch(SavedMatch(), GameState::Player->record.id()), SavedMatch().save_state());
    board->StartGameLoop();
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("reminderText")) << "the reminder appears only once";
    for (const char* button : {"PowerUpHint", "SubmitButton"})
        EXPECT_FALSE(driver.IsShown(button)) << button << " is hidden until the turn begins";
    ContinueToNextTurn();
    for (const char* button : {"PowerUpHint", "SubmitButton"}) EXPECT_TRUE(driver.IsShown(button)) << button;

    endTurn();
    driver.Tap("PowerUpHint");
    EXPECT_TRUE(Turn().RevealedLetters.empty()) << "a hint cannot be used before the turn begins";
    ContinueToNextTurn();
    EXPECT_FALSE(driver.IsShown("reminderText"));
    driver.Tap("PowerUpHint");
    driver.Wait(Seconds(2));
    EXPECT_FALSE(Turn().RevealedLetters.empty());
}

TEST_F(BoardPowerUpsTest, TheBoardMakesRoomForExpiryTimesOnlyBetweenTurns) {
    game::GrantExpiringResource(*GameState::Player, PowerUpSwap, 1, GameTime::Now(), 3600,
                                game::GrantContextType::Admin);
    EXPECT_FALSE(driver.IsShown("TimeLeftSpacer")) << "the layout does not change during a turn";
    Pass();
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("TimeLeftSpacer"));
}

TEST_F(BoardPowerUpsTest, TurnTakenIsSentOnceForAStoredTurn) {
    std::vector<int> letterCounts;
    MatchHooks::TurnTaken.Add(*board, [&](const TurnSummary& turn) {
        letterCounts.push_back(int(turn.Letters.size()));
        EXPECT_EQ(turn.PowerUps, (std::vector<std::string>{"time_extend", "hint"}));
        throw std::runtime_error("a feature that fails");
    });
    for (const char* button : {"PowerUpTimeExtend", "PowerUpHint"}) {
        driver.Tap(button);
        driver.Wait(Seconds(2));
    }
    const int placed = PlaceAllLetters();
    driver.Tap("SubmitButton");
    ContinueToNextTurn();
    EXPECT_EQ(letterCounts, std::vector{placed});
    EXPECT_GE(SavedMatch().save_state().history_size(), 2) << "the match continues although a feature fails";
}

TEST_F(BoardPowerUpsTest, NewPlayersSeeAllPowerUps) {
    game::SetCounter(*GameState::Player, "MatchesStarted", 2);
    Part<BoardPowerUps>().Bar().SyncInventory();
    driver.Wait(Seconds(1));
    for (const char* button : {"PowerUpTimeExtend", "PowerUpHint", "PowerUpSwap", "CoinsRVButton"})
        EXPECT_TRUE(driver.IsShown(button)) << button;
}

/// Collects the ids of all items that `message`, a part of the game's content, may give to the player. Skips shop items
/// that the player cannot see.
void CollectGrantedItems(const google::protobuf::Message& message, std::set<int>& grantedItems) {
    if (const auto* item = dynamic_cast<const game::ShopItem*>(&message))
        if (!game::CheckVisibility(game::RequirementsOf(*item), *GameState::Player, GameTime::Now())) return;
    if (const auto* grant = dynamic_cast<const game::Grant*>(&message)) grantedItems.insert(grant->grant_subject_id());
    const auto& reflection = *message.GetReflection();
    std::vector<const google::protobuf::FieldDescriptor*> fields;
    reflection.ListFields(message, &fields);
    for (const auto* field : fields) {
        if (field->cpp_type() != google::protobuf::FieldDescriptor::CPPTYPE_MESSAGE) continue;
        if (!field->is_repeated()) CollectGrantedItems(reflection.GetMessage(message, field), grantedItems);
        for (int i = 0; field->is_repeated() && i < reflection.FieldSize(message, field); ++i)
            CollectGrantedItems(reflection.GetRepeatedMessage(message, field, i), grantedItems);
    }
}

TEST_F(BoardPowerUpsTest, EveryPowerUpThatContentGrantsCanBeUsed) {
    const auto content = PackedTemplates();
    const auto boardPowerUps = Part<BoardPowerUps>().PowerUps();
    for (const auto& [etid, name] : content->Index()->entity_id_to_name()) {
        std::set<int> grantedItems;
        CollectGrantedItems(*content->GetEntityTemplateById(etid), grantedItems);
        for (const int powerUp :
             {PowerUpTimeExtend, PowerUpHint, PowerUpSwap, PowerUpSuperSwap, game::KnownETs::DirectRevealPowerup})
            EXPECT_TRUE(!grantedItems.contains(powerUp) || Contains(boardPowerUps, powerUp))
                << name << " contains a power-up that cannot be used: " << content->GetEntityTemplateName(powerUp);
    }
}

TEST_F(BoardPowerUpsTest, EveryPowerUpHasANameAndADescription) {
    for (const int etid : Part<BoardPowerUps>().PowerUps())
        for (const std::string text : {"powerup_name_", "powerup_desc_"})
            EXPECT_TRUE(Loc::HasKey(game::General, text + GetPowerUp(etid).Event)) << text << GetPowerUp(etid).Event;
}

TEST(MatchResultTest, APlayerWhoConcedesHasLost) {
    game::QuibbletGamePlayer me, opponent;
    me.set_player_id(1);
    opponent.set_player_id(2);
    me.set_score(9);
    opponent.set_score(3);
    Match match{.TurnCount = 5};
    EXPECT_EQ(GetMatchOutcome(match, me, opponent), MatchEnding::Won);
    match.Conceded = true;
    match.ConcededBy = 1;
    EXPECT_EQ(GetMatchOutcome(match, me, opponent), MatchEnding::Lost);
    match.TimedOut = true;
    EXPECT_EQ(GetMatchOutcome(match, me, opponent), MatchEnding::Lost) << "a player whose time runs out loses";
    match.TurnCount = 1; // a match that ends this early is cancelled, and counts as lost for both players
    match.ConcededBy = 2;
    EXPECT_EQ(GetMatchOutcome(match, me, opponent), MatchEnding::Lost);
    EXPECT_EQ(GetOpponentMatchOutcome(MatchEnding::Lost, match), MatchEnding::Lost);
}

} // namespace client
