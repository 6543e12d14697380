#include "app/Panic.h"

#include "app/logging/Trace.h"
#include "app/util/GameFile.h"
#include "platform/core/Log.h"

#include <optional>

namespace client {

namespace {
std::optional<PanicReport> waiting;

constexpr std::string_view names[] = {"Unknown", "None", "Update", "Restart", "AppDown"};
} // namespace

void Panic(PanicReport report) {
    logger.Error("Panicking game for reason {} {}", report.message, names[int(report.solution)]);
    Trace::Log("PANIC - " + report.message);
    if (!waiting || !IsHDFull(waiting->message)) waiting = std::move(report); // a full disk causes the later errors
}

std::optional<PanicReport> TakePanic() { return std::exchange(waiting, {}); }

} // namespace client
