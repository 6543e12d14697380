#include "levels/LetterBag.h"

#include "match/rules/TestBoard.h"
#include "platform/core/Log.h"

#include <gtest/gtest.h>

namespace game::test {

namespace {

using Letters = std::vector<std::string>;

Letters Sorted(Letters letters) {
    std::ranges::sort(letters);
    return letters;
}

} // namespace

TEST(LetterBagTest, TheSeedIsTheSameOnEveryDevice) {
    EXPECT_EQ(GetFillTraySeed("", 0), 371857150);
    EXPECT_EQ(GetFillTraySeed("abc", 0), 1099313834);
    EXPECT_EQ(GetFillTraySeed("abc", 2), 1099313836);
    EXPECT_EQ(GetFillTraySeed("abc", 2147483647 - 1099313834), 0);
}

TEST(LetterBagTest, ATrayIsFilledFromTheBagThenFromTheOpponent) {
    const struct {
        const char* name;
        std::string bag, mine, theirs;
        bool allowsStealing;
        Letters drawn; // the letters from the bag, sorted
        int stolen;
    } cases[] = {
        {"from the bag", "abc", "de", "fgh", true, {"a", "b", "c"}, 0},
        {"new letters first", "aab", "acde", "", true, {"b"}, 0},
        {"letter case makes no difference", "Ab", "acde", "", true, {"b"}, 0},
        {"doubles when nothing else is left", "aa", "acde", "", true, {"a"}, 0},
        {"the rest by stealing", "ab", "c", "def", true, {"a", "b"}, 2},
        {"the opponent's last letter is stolen", "", "abcd", "e", true, {}, 1},
        {"stealing is not allowed", "ab", "c", "def", false, {"a", "b"}, 0},
        {"a full tray", "ab", "cdefg", "hij", true, {}, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto state = MakeBoard(1, 1, {});
        Deal(state, me, c.mine);
        Deal(state, opponent, c.theirs);
        for (const char letter : c.bag) state.add_remaining_letters(std::string(1, letter));

        auto copy = state;
        auto dealt = FillTray(state, me, {.seed = 5, .allowsStealing = c.allowsStealing});
        EXPECT_EQ(FillTray(copy, me, {.seed = 5, .allowsStealing = c.allowsStealing}), dealt);

        ASSERT_EQ(dealt.size(), c.drawn.size() + c.stolen);
        EXPECT_EQ(CountHeldLetters(*FindPlayer(state, me)), c.mine.size() + dealt.size());
        EXPECT_EQ(CountHeldLetters(*FindPlayer(state, opponent)), c.theirs.size() - c.stolen);
        EXPECT_EQ(state.remaining_letters_size(), c.bag.size() - c.drawn.size());
        dealt.resize(c.drawn.size());
        EXPECT_EQ(Sorted(dealt), c.drawn);
    }
}

TEST(LetterBagTest, SwappedLettersReturnOnlyIfNoOthersAreLeft) {
    auto state = MakeBoard(1, 1, {});
    for (const char* letter : {"a", "b", "c", "d", "e", "f"}) state.add_remaining_letters(letter);
    const Letters swapped = {"a", "b"};
    auto dealt = FillTray(state, me, {.seed = 1, .avoided = swapped});
    dealt.pop_back();
    EXPECT_EQ(Sorted(dealt), (Letters{"c", "d", "e", "f"}));
}

TEST(LetterBagTest, DealtLettersFormNoRudeWord) {
    const struct {
        const char *name, *mine, *bag;
    } cases[] = {{"the word needs all five letters", "", "ashit"},
                 {"the tray already holds the beginning", "sh", "tie"},
                 {"only these letters are left", "", "tihs"},
                 {"the bag also contains blanks", "", "tihs   "}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        for (int seed = 0; seed < 200; ++seed) {
            auto state = MakeBoard(1, 1, {});
            Deal(state, me, c.mine);
            for (const char letter : std::string_view(c.bag))
                state.add_remaining_letters(letter == ' ' ? "" : std::string(1, letter));
            auto copy = state;
            const auto dealt = FillTray(state, me, {.seed = seed});
            const auto tray = TrayLetters(*FindPlayer(state, me));
            const std::string row = fmt::format("{}", fmt::join(tray, ""));
            ASSERT_FALSE(row.contains("shit"));
            ASSERT_EQ(row, fmt::format("{}{}", c.mine, fmt::join(dealt, "")))
                << "letters that were in the tray keep their slots";
            FillTray(copy, me, {.seed = seed});
            ASSERT_EQ(TrayLetters(*FindPlayer(copy, me)), tray) << "the order is the same on every device";
        }
    }
}

TEST(LetterBagTest, DealingATrayReplacesTheOldOne) {
    auto state = MakeBoard(1, 4, {{"crab", {0, 0}}});
    Deal(state, me, "cr");
    DealTray(state, *FindPlayer(state, me), Letters{"B", "c"});
    EXPECT_EQ(TrayLetters(*FindPlayer(state, me)), (Letters{"B", "c"}));
    EXPECT_EQ(Letters(state.remaining_letters().begin(), state.remaining_letters().end()), (Letters{"a", "r"}));
    EXPECT_EQ(CountAvailableLetters(state, opponent, false), 2);
    EXPECT_EQ(CountAvailableLetters(state, opponent, true), 4);
}

TEST(LetterBagTest, RepairsTheLetterCount) {
    const struct {
        const char* name;
        void (*damage)(QuibbletGameState&);
        int code;
    } cases[] = {
        {"nothing wrong", [](auto&) {}, 0},
        {"the opponent holds a letter that the board does not need",
         [](auto& state) { AddLetter(*FindPlayer(state, opponent), "q"); }, 1},
        {"both hold the same letter", [](auto& state) { AddLetter(*FindPlayer(state, me), "c"); }, 2},
        {"the bag holds one letter too many", [](auto& state) { state.add_remaining_letters("b"); }, 3},
        {"the bag holds several letters too many",
         [](auto& state) {
             for (int i = 0; i < 3; ++i) state.add_remaining_letters("b");
         },
         3},
        {"a letter is lost", [](auto& state) { state.mutable_remaining_letters()->RemoveLast(); }, 4},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const platform::LogRecorder log;
        auto state = MakeBoard(1, 4, {{"crab", {0, 0}}});
        Deal(state, opponent, "c");
        Deal(state, me, "r");
        c.damage(state);
        // Code 1 means that the opponent holds a letter that the board does not need. CheckLetters ignores such
        // letters.
        EXPECT_EQ(CheckLetters(state), c.code == 0 || c.code == 1);
        EXPECT_EQ(ValidateAndFixLetters(state, me).Code(), c.code);
        EXPECT_TRUE(CheckLetters(state));
        EXPECT_EQ(TrayLetters(*FindPlayer(state, opponent)), Letters{"c"});
        EXPECT_EQ(TrayLetters(*FindPlayer(state, me)), Letters{"r"});
        EXPECT_EQ(log.Lines().empty(), c.code == 0);
    }
}

} // namespace game::test
