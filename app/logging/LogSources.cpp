#include "app/logging/LogSources.h"

#include "app/Environment.h"

namespace client {

LogSources& LogSources::Get() {
    static LogSources sources;
    return sources;
}

void LogSources::Trace(std::string line) {
    // Whether the trace service is processing a line. Lines that it logs while doing so are not sent to it, because
    // that would cause an endless loop.
    static bool isTracing = false;
    struct TracingScope {
        TracingScope() { isTracing = true; }
        ~TracingScope() { isTracing = false; }
    };
    if (isTracing || !Environment::Current || !Environment::Current->LogToTraceService) return;
    platform::MainLoop::Get().Post([line = std::move(line)] {
        const TracingScope scope;
        if (Get().trace) Get().trace(line);
    });
}

} // namespace client
