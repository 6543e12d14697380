#include "app/Panic.h"

#include "app/logging/Trace.h"
#include "app/util/GameFile.h"
#include "platform/core/Log.h"

#include <optional>

namespace client {

namespace {
std::optional<PanicReport> pendingReport;

constexpr std::string_view solutionNames[] = {"Unknown", "None", "Update", "Restart", "AppDown"};
} // namespace

void Panic(PanicReport report) {
    logger.Error("Panicking game for reason {} {}", report.message, solutionNames[int(report.solution)]);
    Trace::Log("PANIC - " + report.message);
    // Keeps a report of a full disk, since that is the cause of the later errors.
    if (!pendingReport || !IsHDFull(pendingReport->message)) pendingReport = std::move(report);
}

std::optional<PanicReport> TakePanic() { return std::exchange(pendingReport, {}); }

} // namespace client
