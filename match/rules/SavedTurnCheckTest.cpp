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

} // namespace game::test
