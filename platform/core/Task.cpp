#include "platform/core/Task.h"

#include "platform/core/Log.h"

namespace platform {

namespace {
const Log logger("platform.Task");

Task<void> LogFailure(Task<void> task) {
    try {
        co_await task;
    } catch (const std::exception& error) {
        logger.Error("Uncaught error in a task: {}", error.what());
    } catch (...) {
        logger.Error("Uncaught error in a task");
    }
}
} // namespace

Task<void> Wait(std::chrono::milliseconds time) {
    Promise<void> over;
    MainLoop::Get().After(time, [over]() mutable { over.Resolve(); });
    return over.Wait();
}

Task<void> NextFrame() {
    Promise<void> over;
    MainLoop::Get().AtNextFrame([over]() mutable { over.Resolve(); });
    return over.Wait();
}

Task<void> EndOfFrame() {
    Promise<void> over;
    MainLoop::Get().AtEndOfFrame([over]() mutable { over.Resolve(); });
    return over.Wait();
}

void WrapErrors(Task<void> task) { (void)LogFailure(std::move(task)); }

} // namespace platform
