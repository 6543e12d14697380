#include "platform/core/Headless.h"

#include "platform/core/MainLoop.h"

namespace platform {

void WaitForBackgroundThreads() {
    MainLoop& loop = MainLoop::Get();
    for (int waitedMilliseconds = 0; loop.HasBackgroundWork() && (waitedMilliseconds < 16 || !loop.HasTimers());
         ++waitedMilliseconds) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        loop.RunReady();
    }
}

} // namespace platform
