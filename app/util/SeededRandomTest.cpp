#include "app/util/SeededRandom.h"

#include <gtest/gtest.h>

namespace client {

TEST(SeededRandomTest, MatchTheReferenceNumbers) {
    Xorshift byDefault, one(1);
    for (const std::uint32_t expected : {723471715u, 2497366906u, 2064144800u})
        EXPECT_EQ(byDefault.Generate(), expected);
    for (const std::uint32_t expected : {270369u, 67634689u, 2647435461u}) EXPECT_EQ(one.Generate(), expected);

    SplitMix64 split;
    EXPECT_EQ(split.Generate64(), 0xE220A8397B1DCDAF);
    EXPECT_EQ(split.Generate64(), 0x6E789E6AA1B965F4);
    EXPECT_EQ(SplitMix64().Generate(), 2065550767u);

    Xoro128 xoro;
    EXPECT_EQ(xoro.Generate64(), 0x971708F3725093ED);
    xoro.Init(1);
    EXPECT_EQ(xoro.Generate64(), 0x4FF5BB8DEE914928);
    EXPECT_EQ(xoro.Generate64(), 0xF00568DB34FBB666);
}

TEST(SeededRandomTest, ResumesFromItsLastNumber) {
    Xorshift stream(77);
    Xorshift resumed(stream.Generate());
    EXPECT_EQ(resumed.Generate(), stream.Generate());
}

TEST(SeededRandomTest, SeedsThatWouldOnlyGiveZerosAreRefused) {
    EXPECT_THROW(Xorshift(0), std::invalid_argument);
    EXPECT_THROW(Xoro128().Init(0, 0), std::invalid_argument);
    EXPECT_NO_THROW(Xoro128().Init(0, 1));
}

TEST(SeededRandomTest, AJumpLeadsToAnotherPartOfTheSameStream) {
    // Jumping and then drawing a value must lead to the same state as drawing a value and then jumping.
    Xoro128 jumpFirst, stepFirst;
    jumpFirst.Init(1);
    stepFirst.Init(1);
    jumpFirst.Jump();
    jumpFirst.Generate64();
    stepFirst.Generate64();
    stepFirst.Jump();
    EXPECT_EQ(jumpFirst.Generate64(), stepFirst.Generate64());
}

} // namespace client
