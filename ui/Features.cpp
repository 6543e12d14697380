#include "ui/Features.h"

#include "platform/core/Log.h"

namespace client {

void Features::Call(LifecycleEvent moment) const {
    const auto entry = lifecycleHandlers.find(moment);
    if (entry == lifecycleHandlers.end()) return;
    for (const auto& work : entry->second) try {
            work();
        } catch (const std::exception& error) {
            logger.Error("A feature failed at moment {}: {}", int(moment), error.what());
        }
}

static platform::Task<void> BeginAll(std::vector<std::function<platform::Task<void>(bool)>> all, bool isNewDay) {
    for (const auto& work : all) try {
            co_await work(isNewDay);
        } catch (const std::exception& error) {
            logger.Error("A feature failed to begin the session: {}", error.what());
        }
}

platform::Task<void> Features::BeginSession(bool isNewDay) const { return BeginAll(sessionStarts, isNewDay); }

} // namespace client
