#pragma once

#include "platform/core/Object.h"
#include "platform/devices/Telemetry.h"

#include <string>

namespace client {

/// Reports crashes to the game's makers, with who played, where, and what happened before.
class BugSnagManager : public platform::Object {
public:
    /// Reads the settings packed with the game. Whether reports are on.
    bool Init();
    bool IsEnabled() const { return isEnabled; }
    const std::string& ApiToken() const { return apiToken; }

    /// Completes a report; false holds it back.
    bool AttachContext(platform::CrashReport& report) const;
    /// A report on trial, for developers.
    void Notify();
    void LogBreadCrumb(std::string message);

private:
    bool isEnabled = false;
    std::string apiToken;
};

} // namespace client
