#include "levels/BoardGrid.h"

#include "match/rules/TestBoard.h"

#include <gtest/gtest.h>

namespace game::test {

TEST(BoardGridTest, FindsTheLetterAndTheWordsOfEachCell) {
    auto state = MakeBoard(3, 3, {{"cat", {0, 0}}, {"tea", {0, 2}, true}});
    Place(state, {0, 2});
    const BoardGrid grid(state);
    EXPECT_EQ(grid.Find({0, 2})->words, (std::vector{0, 1}));
    EXPECT_EQ(grid.OpenCells("A"), (std::vector<Cell>{{0, 1}, {2, 2}}));
    EXPECT_FALSE(grid.Find({1, 1})->IsOpen()) << "no word covers this cell";
    EXPECT_EQ(grid.Find({-1, 0}), nullptr);
    EXPECT_EQ(grid.CountFilled(), 1);
    EXPECT_FLOAT_EQ(grid.FilledShare(), 0.2f);

    EXPECT_EQ(GetPlayerIdForSolvedTile(state, {0, 2}, me), me);
    state.mutable_placed_letters(0)->set_player_id(ComputerPlayerId);
    EXPECT_EQ(GetPlayerIdForSolvedTile(state, {0, 2}, me), opponent);
    EXPECT_EQ(GetPlayerIdForSolvedTile(state, {0, 0}, me), -1);
}

TEST(BoardGridTest, AccentedLettersTakeOneCell) {
    EXPECT_EQ(LettersOf("été"), (std::vector<std::string>{"é", "t", "é"}));
    EXPECT_TRUE(IsSameLetter("é", "É"));
    EXPECT_FALSE(IsSameLetter("é", "e"));
}

TEST(BoardGridTest, TwoCluesShareTheCellBeforeTheirWords) {
    const auto state = MakeBoard(4, 5, {{"tie", {1, 1}, true}, {"oat", {0, 2}}, {"ants", {0, 4}, true}});
    const auto spots = ClueSpots(state);
    ASSERT_EQ(spots.size(), 2);
    EXPECT_EQ(spots[0].cell, (Cell{0, 1}));
    EXPECT_EQ(spots[0].down, 0);
    EXPECT_EQ(spots[0].across, 1);
    EXPECT_EQ(spots[1].cell, (Cell{-1, 4}));
    EXPECT_EQ(spots[1].across, -1);
}

} // namespace game::test
