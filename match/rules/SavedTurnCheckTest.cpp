#include "match/rules/SavedTurnCheck.h"

#include "match/rules/TestBoard.h"

#include <gtest/gtest.h>

namespace game::test {

TEST(SavedTurnCheckTest, OnlyATurnThatFitsTheMatchIsRestored) {
    const struct {
        const char* name;
        const char* match;
        int turn;
        std::string letters; // letters of the saved turn; the match's tray holds a, a and b
        const char* fault;   // expected part of the log message
    } cases[] = {
        {"the tray's letters", "m1", 4, "baa", "none"},
        {"a turn of another match", "m2", 4, "aab", "MatchId"},
        {"an earlier turn", "m1", 3, "aab", "TurnNumber"},
        {"too many letters", "m1", 4, "aabcde", "greater than the total tray size"},
        {"a kind of letter is missing", "m1", 4, "aa", "fewer number of distinct letters"},
        {"another letter in its place", "m1", 4, "aac", "doesn't have a count for letter b"},
        {"one of two is missing", "m1", 4, "abc", "lower count for letter a"},
        {"a letter that the bag holds as well", "m1", 4, "aabn", "for letter: n"},
    };
    auto state = MakeBoard(1, 6, {{"banana", {0, 0}}});
    Place(state, {0, 5});
    Deal(state, me, "aab");
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        SavedTurnFacts saved{.matchId = c.match, .turnNumber = c.turn};
        for (const char letter : c.letters) saved.letters.push_back({std::string(1, letter)});
        const auto fault = FindSavedTurnFault(saved, state, me, "m1", 4);
        EXPECT_TRUE(fault.value_or("none").contains(c.fault)) << fault.value_or("none");
    }
}

TEST(SavedTurnCheckTest, DescribesMismatchedLetters) {
    auto state = MakeBoard(1, 4, {{"crab", {0, 0}}});
    Place(state, {0, 3});
    const SavedTurnFacts saved{.letters = {{"c"}, {"r"}, {"b"}}};
    const std::vector<std::string> shown = {"r", "b"};
    EXPECT_EQ(DescribeLetterMismatches(saved, shown, state, "turnCount=2"),
              (std::vector<std::string>{
                  "local activer letter mismatch - local has 1 c active has 0 active totalUnplayed=3 turnCount=2",
                  "letter mismatch - player has 1 b board has 0 played: 1 unplayed totalUnplayed=3 turnCount=2"}));
}

} // namespace game::test
