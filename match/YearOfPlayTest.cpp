#include "app/util/Trial.h"
#include "content/PackedContent.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/BoardTest.h"
#include "platform/devices/DeviceStore.h"
#include "state/Flags.h"

namespace client {
namespace {

class YearOfPlay : public BoardTest {
public:
    YearOfPlay() : BoardTest(false) {}

    std::string Play(int seed, int days) {
        Random dice(seed);
        Devices::Get().store.preferences.SetInt("FastForwardEnabled", 1);
        const auto levels =
            std::make_shared<QuibbletLevelTemplateManager>(PackedContentFolder(), folder.Path(), Random(seed));
        (void)levels->Init();
        for (int day = 0; day < days && !HasFailure(); ++day) {
            SCOPED_TRACE(fmt::format("day {}", day));
            matchId = fmt::format("day-{}-{}", seed, day);
            Random::Shared() = Random(seed + day); // seeds the bot's choices
            const char* difficulty = std::array{"Easy", "Medium", "Hard"}[dice.Next(3)];
            Begin(*levels->CreatePracticeGame(me, difficulty), difficulty);
            PlayMatch(dice);
            Count(SavedMatch().save_state());
            driver.Back();
            ComeBackAfter(std::chrono::hours(24));
            // Goes back to the home screen, since a dialog may have opened a game of another kind.
            while (ServiceLocator::UI->IsDialogOpen() || !driver.IsShown("PlayButton")) PressBack();
            CompareWithRecord(day + 1);
        }
        return fmt::format("{} days, {} turns, {} letters", days, turns, letters);
    }

private:
    struct Totals {
        int turns = 0, letters = 0, words = 0, specialCells = 0, perfectTurns = 0, bestTurn = 0;
    };

    void PlayMatch(Random& dice) {
        for (int turn = 0; SavedMatch().status() != game::MatchComplete; ++turn) {
            ASSERT_LT(turn, 100) << "a match must end";
            for (const auto& letter : Letters().LettersIn(LetterPlace::Tray)) PlaceLetter(*letter, dice);
            driver.Tap("SubmitButton");
            ContinueToNextTurn();
            for (; ServiceLocator::UI->IsDialogOpen(); ContinueToNextTurn())
                driver.Back(); // a dialog may open between turns
        }
    }
    /// Usually places the letter correctly, sometimes on a wrong cell, and sometimes in the trash.
    void PlaceLetter(QuibbletsPlaceableLetter& letter, Random& dice) {
        const int choice = dice.Next(10);
        if (choice == 0) return driver.Drag(letter.node->Name(), "TrashCan");
        for (const auto* tile : Tiles())
            if (tile->IsLetterCell() && !tile->IsSolved() && !tile->AttachedLetter() &&
                tile->IsAnswer(letter.Letter()) == (choice > 1))
                return driver.Drag(letter.node->Name(), TileName(tile->Cell()));
    }

    void Count(const game::QuibbletGameState& state) {
        for (const auto& turn : state.history()) {
            if (turn.player_id() != me) continue;
            ++turns, ++totals.turns;
            letters += turn.letters_placed_size();
            totals.letters += turn.letters_placed_size();
            totals.perfectTurns += turn.letters_placed_size() == game::TraySize;
            totals.bestTurn = std::max(totals.bestTurn, turn.total_score());
            for (const auto& modifier : turn.modifiers()) {
                totals.words += modifier.has_word_completed();
                totals.specialCells += modifier.has_multiplier() || modifier.has_bonus();
            }
        }
    }
    void CompareWithRecord(int matches) {
        const game::Player& player = GameState::Player->record;
        EXPECT_EQ(player.turns_completed(), turns);
        EXPECT_EQ(player.recent_matches_completed_size(), matches);
        EXPECT_EQ(game::GetCounterValue(player, "MatchesStarted"), matches);
        const auto& stats = player.player_stats().at("Practice"); // these statistics include all difficulties
        EXPECT_EQ(stats.turns_submitted(), totals.turns);
        EXPECT_EQ(stats.total_letters_completed(), totals.letters);
        EXPECT_EQ(stats.total_words_completed(), totals.words);
        EXPECT_EQ(player.player_history().total_words_found(), totals.words) << "the total shown to other players";
        EXPECT_EQ(stats.total_bonus_squares(), totals.specialCells);
        EXPECT_EQ(stats.perfect_turns_submitted(), totals.perfectTurns);
        EXPECT_EQ(stats.best_turn_to_date(), totals.bestTurn);
    }
    void TestBody() override {}

    const std::int64_t me = GameState::Player->record.id();
    Totals totals;
    int turns = 0, letters = 0;
};

const Trial year("year_of_play", 1, 365, [](int seed, int days) { return YearOfPlay().Play(seed, days); });

} // namespace
} // namespace client
