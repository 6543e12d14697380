#include "app/Panic.h"

#include "platform/core/Log.h"

namespace client {

namespace {
const platform::Log logger("client.Panic");
std::optional<PanicReport> waiting;
} // namespace

void Panic(PanicReport report) {
    logger.Error("Panic: {} - {} - {}", report.header, report.body, report.message);
    if (!waiting) waiting = std::move(report);
}

std::optional<PanicReport> TakePanic() { return std::exchange(waiting, {}); }

} // namespace client
