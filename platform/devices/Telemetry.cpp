#include "platform/devices/Telemetry.h"

#include "platform/core/Files.h"
#include "platform/core/Log.h"
#include "platform/core/Time.h"

namespace platform {

namespace {
constexpr size_t maxBreadcrumbs = 50;
} // namespace

void Telemetry::StartAttribution(std::string_view token, bool isTest) {
    bridge.Send("Telemetry.StartAttribution", {{"token", RedactSecret(token)}, {"isTest", isTest}});
}

Task<DeviceResult<std::string>> Telemetry::AttributionId() {
    return bridge.Ask<std::string>("Telemetry.AttributionId", {}, "local");
}
Task<DeviceResult<InstallSource>> Telemetry::GetInstallSource() {
    return bridge.Ask<InstallSource>("Telemetry.InstallSource", {}, {});
}

void Telemetry::AttributionRevenue(std::string_view event, double amount, std::string_view currency,
                                   std::string_view transactionId) {
    bridge.Send(
        "Telemetry.AttributionRevenue",
        {{"name", event}, {"amount", amount}, {"currency", currency}, {"transactionId", RedactSecret(transactionId)}});
}

void Telemetry::AttributionAdRevenue(double dollars, std::string_view network, std::string_view unit,
                                     std::string_view placement) {
    bridge.Send("Telemetry.AttributionAdRevenue",
                {{"dollars", dollars}, {"network", network}, {"unit", unit}, {"placement", placement}});
}

void Telemetry::StartCrashReporter(std::string_view token, std::string_view stage,
                                   std::function<bool(CrashReport&)> callback) {
    bridge.Send("Telemetry.StartCrashReporter", {{"token", RedactSecret(token)}, {"stage", stage}});
    beforeSend = std::move(callback);
}

void Telemetry::LeaveBreadcrumb(std::string message) {
    bridge.Send("Telemetry.LeaveBreadcrumb", {{"message", message}});
    if (breadcrumbs.size() == maxBreadcrumbs) breadcrumbs.erase(breadcrumbs.begin());
    breadcrumbs.push_back(std::move(message));
}

void Telemetry::ReportError(std::string message) {
    if (!beforeSend) return;
    CrashReport report{.message = std::move(message), .breadcrumbs = breadcrumbs};
    if (!beforeSend(report)) return;
    bridge.Send("Telemetry.ReportError", {{"message", report.message}});
    if (!store.HasFolder()) return;

    const json::object contents{
        {"message", report.message},
        {"user", {{"id", report.userId}, {"email", report.userEmail}, {"name", report.userName}}},
        {"tabs", json::value_from(report.tabs)},
        {"breadcrumbs", json::value_from(report.breadcrumbs)}};
    const auto folder = store.Folder() / "CrashReports";
    std::error_code ignored;
    create_directory(folder, ignored);
    const auto name = fmt::format("{}.json", UtcClock::now().time_since_epoch().count());
    if (const int error = ReplaceFile(folder / name, json::serialize(contents)))
        logger.Warn("Cannot write a crash report: {}", std::strerror(error));

    constexpr std::size_t maxReports = 100; // maximum, since an error in every frame would fill the disk
    std::set<std::filesystem::path> reports;
    for (const auto& file : std::filesystem::directory_iterator(folder, ignored)) reports.insert(file.path());
    if (reports.size() > maxReports) std::filesystem::remove(*reports.begin(), ignored);
}

} // namespace platform
