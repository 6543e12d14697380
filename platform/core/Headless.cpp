#include "platform/core/Headless.h"

#include "platform/core/MainLoop.h"

namespace platform {

void WaitForBackgroundThreads() {
    MainLoop& loop = MainLoop::Get();
    for (int waited = 0; loop.HasBackgroundWork() && (waited < 16 || !loop.HasTimers()); ++waited) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        loop.RunReady();
    }
}

} // namespace platform
