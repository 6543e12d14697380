#include "platform/core/MainLoop.h"

#include <gtest/gtest.h>

namespace {

struct FreshClock : testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { platform::MainLoop::Get().ResetClock(); }
};

} // namespace

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new FreshClock);
    return RUN_ALL_TESTS();
}
