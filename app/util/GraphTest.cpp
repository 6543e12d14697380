#include "app/util/Graph.h"

#include <gtest/gtest.h>

namespace client {

TEST(GraphTest, CountsRings) {
    Graph<char> tree, triangle, square;
    tree.Add('a', {'b', 'c'});
    tree.Add('b', {'d'});
    triangle.Add('a', {'b', 'c'});
    triangle.Add('b', {'c'});
    square.Add('a', {'b', 'd', 'c'}); // a square with one diagonal
    square.Add('c', {'b', 'd'});
    EXPECT_EQ(tree.CountCycles(), 0);
    EXPECT_EQ(triangle.CountCycles(), 1);
    EXPECT_EQ(square.CountCycles(), 3);
}

} // namespace client
