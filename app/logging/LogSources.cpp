#include "app/logging/LogSources.h"

#include "app/Environment.h"

namespace client {

LogSources& LogSources::Get() {
    static LogSources sources;
    return sources;
}

void LogSources::Trace(std::string line) {
    static bool isTracing = false; // true while the trace service itself logs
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
