#pragma once

#include "platform/core/Object.h"
#include "platform/devices/Telemetry.h"

#include <string>

namespace client {

/// Sends crash reports with the player's account and country, and with the latest log messages (breadcrumbs).
class BugSnagManager : public platform::Object {
public:
    /// Reads the packed settings. Returns whether crash reports are enabled.
    bool Init();
    bool IsEnabled() const { return isEnabled; }
    const std::string& ApiToken() const { return apiToken; }

    /// Adds the player's account and country to a report. Returns false if the report must not be sent.
    bool AttachContext(platform::CrashReport& report) const;
    /// Sends a test report.
    void Notify();
    void LogBreadCrumb(std::string message);

private:
    bool isEnabled = false;
    std::string apiToken;
};

} // namespace client
