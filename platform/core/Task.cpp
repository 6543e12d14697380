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
    if (const auto currentError = std::current_exception(); currentError != error) {
        error = currentError;
        trace.clear();
    }
    // Omits the folder. After a build with a compiler cache, it may be the folder of another checkout.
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
    Promise<void> elapsed;
    MainLoop::Get().After(time, [elapsed]() mutable { elapsed.Resolve(); });
    return elapsed.Wait();
}

Task<void> NextFrame() {
    Promise<void> reached;
    MainLoop::Get().AtNextFrame([reached]() mutable { reached.Resolve(); });
    return reached.Wait();
}

Task<void> EndOfFrame() {
    Promise<void> reached;
    MainLoop::Get().AtEndOfFrame([reached]() mutable { reached.Resolve(); });
    return reached.Wait();
}

} // namespace platform
