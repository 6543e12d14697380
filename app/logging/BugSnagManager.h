#pragma once

#include "platform/core/Object.h"
#include "platform/devices/Telemetry.h"

#include <string>

namespace client {

/// Sends crash reports with the player's id, country and language, and with the latest messages from LogBreadCrumb. If
/// the player has consented, the reports also contain data that identifies the player, such as the IP address.
class BugSnagManager : public platform::Object {
public:
    /// Reads the packed settings, and starts the crash reporter if they enable it. Returns whether it is enabled.
    bool Init();
    bool IsEnabled() const { return isEnabled; }
    const std::string& ApiToken() const { return apiToken; }

    /// Adds data about the player and the location to a crash report. Returns false if crash reports are disabled.
    bool AttachContext(platform::CrashReport& report) const;
    /// Sends a test report.
    void Notify();
    void LogBreadCrumb(std::string message);

private:
    bool isEnabled = false;
    std::string apiToken;
};

} // namespace client
