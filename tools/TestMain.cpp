#include "platform/core/MainLoop.h"

#include <gtest/gtest.h>

namespace {

struct FreshClock : testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { platform::MainLoop::Get().ResetClock(); }
};

} // namespace

/// What the font library keeps until the end is no leak of ours.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new FreshClock);
    return RUN_ALL_TESTS();
}
