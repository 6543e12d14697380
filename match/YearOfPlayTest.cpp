#include "app/util/Trial.h"
#include "content/PackedContent.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/BoardTest.h"
#include "platform/devices/DeviceStore.h"
#include "state/Flags.h"

namespace client {
namespace {

/// Plays a match against the bot every day, on the bundled boards. Each morning the program restarts, and the player's
/// record is compared with the matches that were played.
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
            Count(Record().save_state());
            driver.Back();
            ComeBackAfter(std::chrono::hours(24));
            // When the player returns, a dialog may open a game of another kind.
            while (ServiceLocator::UI->IsDialogOpen() || !driver.IsShown("PlayButton")) PressBack();
            Compare(day + 1);
        }
        return fmt::format("{} days, {} turns, {} letters", days, turns, letters);
    }

private:
    struct Counted {
        int turns = 0, letters = 0, words = 0, items = 0, perfect = 0, best = 0;
    };

    void PlayMatch(Random& dice) {
        for (int turn = 0; Record().status() != game::MatchComplete; ++turn) {
            ASSERT_LT(turn, 100) << "a match must end";
            for (const auto& letter : Letters().LettersIn(LetterPlace::Tray)) PutDown(*letter, dice);
            driver.Tap("SubmitButton");
            Settle();
            for (; ServiceLocator::UI->IsDialogOpen(); Settle()) driver.Back(); // a dialog may open between turns
        }
    }
    /// Usually places the letter correctly, sometimes on a wrong cell, and sometimes in the trash.
    void PutDown(QuibbletsPlaceableLetter& letter, Random& dice) {
        const int mood = dice.Next(10);
        if (mood == 0) return driver.Drag(letter.node->Name(), "TrashCan");
        for (const auto* tile : Tiles())
            if (tile->IsLetterCell() && !tile->IsSolved() && !tile->AttachedLetter() &&
                tile->IsAnswer(letter.Letter()) == (mood > 1))
                return driver.Drag(letter.node->Name(), NameOf(tile->Cell()));
    }

    void Count(const game::QuibbletGameState& state) {
        for (const auto& turn : state.history()) {
            if (turn.player_id() != me) continue;
            ++turns, ++sum.turns;
            letters += turn.letters_placed_size();
            sum.letters += turn.letters_placed_size();
            sum.perfect += turn.letters_placed_size() == game::TraySize;
            sum.best = std::max(sum.best, turn.total_score());
            for (const auto& modifier : turn.modifiers()) {
                sum.words += modifier.has_word_completed();
                sum.items += modifier.has_multiplier() || modifier.has_bonus();
            }
        }
    }
    void Compare(int matches) {
        const game::Player& player = GameState::Player->record;
        EXPECT_EQ(player.turns_completed(), turns);
        EXPECT_EQ(player.recent_matches_completed_size(), matches);
        EXPECT_EQ(game::GetCounterValue(player, "MatchesStarted"), matches);
        const auto& known = player.player_stats().at("Practice"); // these statistics include all difficulties
        EXPECT_EQ(known.turns_submitted(), sum.turns);
        EXPECT_EQ(known.total_letters_completed(), sum.letters);
        EXPECT_EQ(known.total_words_completed(), sum.words);
        EXPECT_EQ(player.player_history().total_words_found(), sum.words) << "the total shown to other players";
        EXPECT_EQ(known.total_bonus_squares(), sum.items);
        EXPECT_EQ(known.perfect_turns_submitted(), sum.perfect);
        EXPECT_EQ(known.best_turn_to_date(), sum.best);
    }
    void TestBody() override {}

    const std::int64_t me = GameState::Player->record.id();
    Counted sum;
    int turns = 0, letters = 0;
};

const Trial year("year_of_play", 1, 365, [](int seed, int days) { return YearOfPlay().Play(seed, days); });

} // namespace
} // namespace client
