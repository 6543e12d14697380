#include "app/util/Lists.h"

#include <gtest/gtest.h>

namespace client {

TEST(ListsTest, ShuffleDrawsForTheLastElementFirst) {
    std::vector<int> list = {0, 1, 2}, drawnBounds;
    Shuffle(list, [&](int n) {
        drawnBounds.push_back(n);
        return 0;
    });
    EXPECT_EQ(list, (std::vector{1, 2, 0}));
    EXPECT_EQ(drawnBounds, (std::vector{3, 2}));

    std::vector<int> single = {7};
    Shuffle(single, [](int) -> int { throw std::logic_error("nothing to draw"); });
}

TEST(ListsTest, TheSameSeedGivesTheSameOrderOnEveryDevice) {
    std::vector<int> list(8);
    std::iota(list.begin(), list.end(), 0);
    ShuffleSeeded(list, 42);
    EXPECT_EQ(list, (std::vector{1, 0, 3, 7, 5, 4, 2, 6}));
}

TEST(ListsTest, DrawsStayInRangeAndReachAllOfIt) {
    Random random(-5);
    std::set<int> drawn;
    for (int i = 0; i < 200; ++i) drawn.insert(random.Next(-2, 3));
    EXPECT_EQ(drawn, (std::set{-2, -1, 0, 1, 2}));
    EXPECT_THROW(random.Next(0), std::invalid_argument);
}

TEST(ListsTest, PopTakesOneOut) {
    std::vector<std::string> list = {"a", "b", "c"};
    EXPECT_EQ(Pop(list, 1), "b");
    EXPECT_EQ(list, (std::vector<std::string>{"a", "c"}));
}

TEST(ListsTest, PrintsInnerListsOnLinesOfTheirOwn) {
    EXPECT_EQ(Print(std::vector<std::string>{}), "[]");
    EXPECT_EQ(Print(std::vector<std::string>{"a", "b"}), "[a, b]");
    EXPECT_EQ(Print(std::vector<std::vector<int>>{{1, 2}, {3}}), "[[1, 2]\n[3]]");
}

} // namespace client
