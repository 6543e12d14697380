#include "app/util/Trial.h"
#include "content/PackedContent.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/BoardTest.h"
#include "match/powerups/BoardPowerUps.h"
#include "match/powerups/PowerUps.h"
#include "platform/devices/DeviceStore.h"
#include "state/TestHook.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {
namespace {

using namespace game::KnownETs;

/// Plays whole matches with all power-ups, and checks that the player gets everything that was paid for.
class MatchesWithHelp : public BoardTest {
public:
    explicit MatchesWithHelp(int seed) : BoardTest(false), random(seed) {}

    std::string Play(int seed, int matches) {
        Devices::Get().store.preferences.SetInt("FastForwardEnabled", 1);
        const auto levels =
            std::make_shared<QuibbletLevelTemplateManager>(PackedContentFolder(), folder.Path(), Random(seed));
        (void)levels->Init();
        for (int match = 0; match < matches && !HasFailure(); ++match) {
            const auto& experiment = experiments[match % std::size(experiments)];
            SCOPED_TRACE(fmt::format("match {} with {}", match, experiment.name));
            matchId = fmt::format("help-{}-{}", seed, match);
            Random::Shared() = Random(seed + match);
            auto& overrides = *GameState::Player->record.mutable_experiment_overrides();
            for (const char* name : {"dtc_power_ups", "second_chance"}) overrides[name] = 1;
            for (const auto& other : experiments) overrides[other.name] = 0;
            overrides[experiment.name] = experiment.variant;
            if (experiment.name != experiments[0].name) overrides[experiments[0].name] = 1;
            game::SetCounter(*GameState::Player, "MatchesStarted", 5);
            const char* difficulty = match % 2 ? "Medium" : "Easy";
            Begin(*levels->CreatePracticeGame(GameState::Player->record.id(), difficulty), difficulty);
            PlayMatch();
            GoHome();
        }
        return fmt::format("{} matches, {} power-ups used, {} of them paid, {} restarts", matches, uses, paidUses,
                           kills);
    }

private:
    struct Experiment {
        std::string name;
        int variant;
    };
    /// The experiments, each with the variant to test. In variant 0 of "dtc_power_ups", the bar shows no prices, and
    /// dialogs sell the power-ups.
    static inline const Experiment experiments[] = {{"dtc_power_ups", 0},
                                                    {"super_swap", 1},
                                                    {"direct_reveal_powerup_02", 1},
                                                    {"instant_swap", 1},
                                                    {"second_chance_free", 1}};

    static int Held(int etid) { return game::GetResourceValue(*GameState::Player, etid, GameTime::Now()); }
    int LettersOfMatch() const {
        const auto& state = SavedMatch().save_state();
        int letters = state.remaining_letters_size() + state.placed_letters_size();
        for (const auto& player : state.players()) letters += int(TrayLetters(player).size());
        return letters;
    }

    void PlayMatch() {
        const int letters = LettersOfMatch();
        for (int turn = 0; SavedMatch().status() != game::MatchComplete && !HasFailure(); ++turn) {
            ASSERT_LT(turn, 100) << "a match must end";
            GiveCoins(random.Next(3) * 20);
            AnswerDialogs();
            for (const int etid : Part<BoardPowerUps>().PowerUps())
                if (random.Next(3) == 0) Use(etid);
            EXPECT_EQ(LettersOfMatch(), letters);
            if (random.Next(4) == 0) driver.Wait(Seconds(Turn().TimeRemaining + .3));
            AnswerDialogs();
            ContinueToNextTurn(); // the turn may have ended by timeout
            if (SavedMatch().status() == game::MatchComplete) break;
            for (const auto& letter : Letters().LettersIn(LetterPlace::Tray)) PlaceLetter(*letter);
            if (driver.IsShown("SubmitButton")) driver.Tap("SubmitButton");
            RunUntilIdle();
            AnswerDialogs();
            ContinueToNextTurn();
        }
    }

    /// Returns to the home screen and closes all dialogs. Confirms if the game asks whether to leave a match.
    void GoHome() {
        for (int i = 0; ServiceLocator::UI->IsDialogOpen() || !driver.IsShown("PlayButton"); ++i) {
            ASSERT_LT(i, 20) << "the home screen cannot be reached";
            driver.IsShown("ConfirmDialog/GreenButton") ? Tap("ConfirmDialog/GreenButton") : PressBack();
        }
    }

    /// Returns a number that grows when this power-up is used in the current turn. For hints and reveals it is the
    /// number of revealed letters.
    int CountUses(int etid) {
        const auto& turn = Turn();
        return etid == PowerUpTimeExtend  ? turn.PowerUpTurnExtendCount
               : etid == PowerUpSwap      ? turn.HasUsedSwap
               : etid == PowerUpSuperSwap ? turn.HasUsedSuperSwap
                                          : int(turn.RevealedLetters.size());
    }

    void Use(int etid) {
        const std::string button = GetPowerUp(etid).Name;
        if (!driver.IsShown(button) || !Part<BoardPowerUps>().CanUsePowerUp(etid)) return;
        SCOPED_TRACE(button);
        const int heldBefore = Held(etid), coinsBefore = CoinsHeld(), usesBefore = CountUses(etid);
        driver.Tap(button);
        ++uses;
        if (random.Next(6) == 0) {
            driver.Wait(Seconds(.1 * random.Next(12)));
            AnswerDialogs(1);
            engine->Pause(); // the game saves its state when it is paused; devices pause it before they end the process
            ++kills;
            Start();
            GoHome();
            Open();
        }
        AnswerDialogs();
        const bool hasPaid = Held(etid) < heldBefore || (CoinsHeld() < coinsBefore && Held(etid) <= heldBefore);
        paidUses += hasPaid;
        EXPECT_TRUE(!hasPaid || CountUses(etid) > usesBefore) << "the player has paid for a power-up without an effect";
    }

    /// Answers up to `maxDialogs` dialogs with random buttons.
    void AnswerDialogs(int maxDialogs = 100) {
        RunUntilIdle();
        for (int i = 0; driver.IsShown("featurePrompt") && i < 9; ++i) Tap("featurePrompt/continue");
        for (int i = 0; ServiceLocator::UI->IsDialogOpen(); ++i, RunUntilIdle()) {
            ASSERT_LT(i, 50) << "the dialogs never end";
            if (i >= maxDialogs) return;
            const char* buttons[] = {"FreeButton", "PowerUpButton", "VideoButton",    "CoinButton",
                                     "pick",       "SwapButton",    "continueButton", "StopButton"};
            std::vector<std::string> choices{""};
            for (const char* button : buttons)
                if (driver.IsShown(button)) choices.insert(choices.end(), 3, button);
            if (driver.IsShown("SuperSwapPickLetterDialog"))
                choices = {"letter_" +
                               boost::to_lower_copy(PickRandom(SavedMatch().save_state().remaining_letters(), random)),
                           "continueButton"};
            const std::string button = PickRandom(choices, random);
            button.empty() ? driver.Back() : driver.Tap(button);
        }
    }

    void PlaceLetter(QuibbletsPlaceableLetter& letter) {
        const bool placesCorrectly = random.Next(6) > 0;
        for (const auto* tile : Tiles())
            if (tile->IsLetterCell() && !tile->IsSolved() && !tile->AttachedLetter() &&
                tile->IsAnswer(letter.Letter()) == placesCorrectly)
                return driver.Drag(letter.node->Name(), TileName(tile->Cell()));
    }
    void TestBody() override {}

    Random random;
    int uses = 0, paidUses = 0, kills = 0;
    game::TestHook<decltype(game::FeatureHooks::IsRewardedVideoAvailable)> videoAvailable{
        game::FeatureHooks::IsRewardedVideoAvailable, [] { return Random::Shared().Next(2) == 0; }};
    game::TestHook<decltype(game::FeatureHooks::WatchRewardedVideo)> watchVideo{
        game::FeatureHooks::WatchRewardedVideo, [](game::RewardedVideoOffer offer) -> Task<game::WatchedVideo> {
            // The player has closed the video too early.
            if (Random::Shared().Next(3) == 0) co_return game::WatchedVideo{};
            co_return game::WatchedVideo{true, co_await EnqueueTogether(std::move(offer.Reward))};
        }};
};

const Trial help("matches_with_help", 1, 30,
                 [](int seed, int matches) { return MatchesWithHelp(seed).Play(seed, matches); });

} // namespace
} // namespace client
