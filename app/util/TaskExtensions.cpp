#include "app/util/TaskExtensions.h"

namespace client {

using platform::Task;

namespace {

std::map<int, std::vector<std::function<Task<>()>>> queueItems;
// RunQueue owns this token while it runs. If the token has expired, RunQueue has to be started.
std::weak_ptr<char> queueToken;

Task<> RunQueue(std::shared_ptr<char> /*token*/) {
    co_await platform::EndOfFrame();
    while (!queueItems.empty()) {
        const auto batch = std::move(queueItems.extract(queueItems.begin()).mapped());
        std::vector<Task<>> running;
        for (const auto& routine : batch) running.push_back(routine());
        for (const auto& task : running) {
            try {
                co_await task;
            } catch (...) { // one failed coroutine does not stop the others
                platform::LogFailure(std::current_exception());
            }
        }
    }
}

} // namespace

void EnumeratorQueue::StartEnumarator(std::function<Task<>()> routine, int priority) {
    queueItems[priority].push_back(std::move(routine));
    if (!queueToken.expired()) return;
    auto token = std::make_shared<char>();
    queueToken = token;
    platform::WrapErrors(RunQueue(std::move(token)));
}

} // namespace client
