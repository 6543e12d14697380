#include "app/logging/BugSnagManager.h"

#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/logging/LogSources.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/util/Json.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/scene/Engine.h"

namespace client {

using platform::CrashReport;
using platform::Devices;

namespace {

std::string ReleaseStage() {
    if (GameConstants::IsReleaseBuild) return "release";
    return Environment::Current && Environment::Current->IsProduction() ? "staging" : "dev";
}

} // namespace

bool BugSnagManager::Init() {
    logger.Info("Initializing BugSnag");
    const auto text = Devices::Get().store.ReadInstalledFile("Environment/offline_instruments_config.json");
    if (!text || text->empty()) return false;
    const auto settings = ParseJsonObject(*text);
    if (!settings) {
        logger.Error("Failed to deserialize offline settings");
        return false;
    }
    const auto* bugSnagSettings = SafeGetDict(*settings, "BugSnag");
    if (!bugSnagSettings) {
        logger.Error("Failed to deserialize offline settings - was not a dictionary");
        return false;
    }
    isEnabled = SafeGetBool(*bugSnagSettings, "Enabled");
    apiToken = SafeGetString(*bugSnagSettings, "ApiToken");
    if (!isEnabled) return false;

    const platform::Ref<BugSnagManager> self(this);
    Devices::Get().telemetry.StartCrashReporter(
        apiToken, ReleaseStage(), [self](CrashReport& report) { return self && self->AttachContext(report); });
    if (platform::Engine::IsRunning())
        platform::Engine::Get().uncaughtError.Add(
            *this, [](const std::string& error) { Devices::Get().telemetry.ReportError(error); });
    return true;
}

bool BugSnagManager::AttachContext(CrashReport& report) const {
    if (!isEnabled) return false;
    const auto& sources = LogSources::Get();
    auto& account = report.tabs["account"];
    if (const auto player = sources.LoadedPlayerId(); player && sources.gameAccountId && sources.gameAccountId()) {
        const auto orNone = [](const std::function<std::string()>& source) {
            const std::string text = source ? source() : std::string();
            return text.empty() ? "none" : text;
        };
        report.userId = account["player_id"] = fmt::to_string(*player);
        if (sources.MayIdentify()) {
            report.userEmail = orNone(sources.accountEmail);
            report.userName = orNone(sources.screenName);
        }
    }
    if (sources.geoIp) {
        const auto location = sources.geoIp();
        account["country"] = location.country();
        if (sources.MayIdentify()) {
            account["ip"] = location.ip_raw();
            account["city"] = location.city();
        }
    }
    if (ServiceLocator::Preferences) account["locale"] = ServiceLocator::Preferences->Locale();
    return true;
}

void BugSnagManager::Notify() {
    if (isEnabled) Devices::Get().telemetry.ReportError("Test error");
}

void BugSnagManager::LogBreadCrumb(std::string message) {
    if (isEnabled) Devices::Get().telemetry.LeaveBreadcrumb(std::move(message));
}

} // namespace client
