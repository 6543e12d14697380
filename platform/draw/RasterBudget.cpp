#include "platform/draw/RasterBudget.h"

namespace platform {
namespace {

/// A background thread that does the added work in order. When the program exits, work that has not begun is dropped.
class RasterThread {
public:
    void Add(std::move_only_function<void()> work) {
        {
            const std::lock_guard lock(mutex);
            queue.push_back(std::move(work));
        }
        workAdded.notify_one();
    }

private:
    void Run(const std::stop_token& stop) {
        std::unique_lock lock(mutex);
        while (workAdded.wait(lock, stop, [this] { return !queue.empty(); }) && !stop.stop_requested()) {
            auto next = std::move(queue.front());
            queue.pop_front();
            lock.unlock();
            next();
            next = nullptr; // destroys the captured objects before the mutex is locked again
            lock.lock();
        }
    }

    std::mutex mutex;
    std::condition_variable_any workAdded;
    std::deque<std::move_only_function<void()>> queue;
    std::jthread thread{[this](const std::stop_token& stop) { Run(stop); }};
};

} // namespace

void RasterBudget::RasteriseInBackground(std::move_only_function<void()> work) {
    static RasterThread thread;
    thread.Add(std::move(work));
}

} // namespace platform
