#include "platform/core/Task.h"

#include "platform/core/Log.h"

namespace platform {

namespace {

struct Failure {
    std::exception_ptr error;
    std::string trace; // source locations of the tasks, from the one that failed to those that awaited it
};
Failure& LatestFailure() {
    static auto* failure = new Failure;
    return *failure;
}
} // namespace

void RecordFailure(const std::source_location& task) {
    auto& [error, trace] = LatestFailure();
    if (const auto now = std::current_exception(); now != error) {
        error = now;
        trace.clear();
    }
    // The file name alone: with a compiler cache the path may be that of another checkout.
    const std::string_view path = task.file_name();
    trace += fmt::format("{}{}:{}", trace.empty() ? "" : ", for ", path.substr(path.rfind('/') + 1), task.line());
}

void LogFailure(const std::exception_ptr& error) {
    const auto& latest = LatestFailure();
    const std::string trace = latest.error == error ? fmt::format(" (task at {})", latest.trace) : "";
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& known) {
        logger.Error("Uncaught error in a task: {}{}", known.what(), trace);
    } catch (...) {
        logger.Error("Uncaught error in a task{}", trace);
    }
}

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

} // namespace platform
