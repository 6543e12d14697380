#include "match/rules/SavedTurnCheck.h"

#include "match/rules/TestBoard.h"

#include <gtest/gtest.h>

namespace game::test {

TEST(SavedTurnCheckTest, OnlyATurnThatFitsTheMatchGoesOn) {
    const struct {
        const char* name;
        const char* match;
        int turn;
        std::string letters; // the tray holds a, a and b
        std::string kingdom; // of the fault, or none
    } cases[] = {
        {"the tray's letters", "m1", 4, "baa", "none"},
        {"of another match", "m2", 4, "aab", "match-id-mismatch"},
        {"of an earlier turn", "m1", 3, "aab", "turn-num-mismatch"},
        {"too many letters", "m1", 4, "aabcde", "big-tray-error"},
        {"a kind of letter is missing", "m1", 4, "aa", "my-tray-error"},
        {"another letter in its place", "m1", 4, "aac", "my-tray-error"},
        {"one of two is missing", "m1", 4, "abc", "my-tray-error"},
        {"a letter that the bag holds as well", "m1", 4, "aabn", "letter-error"},
    };
    auto state = MakeBoard(1, 6, {{"banana", {0, 0}}});
    Place(state, {0, 5});
    Deal(state, me, "aab");
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        SavedTurnFacts saved{.matchId = c.match, .turnNumber = c.turn};
        for (const char letter : c.letters) saved.letters.push_back({std::string(1, letter)});
        const auto fault = FindSavedTurnFault(saved, state, me, "m1", 4);
        EXPECT_EQ(fault ? fault->kingdom : "none", c.kingdom);
    }
}

TEST(SavedTurnCheckTest, TellsWhichLettersAreWrong) {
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
