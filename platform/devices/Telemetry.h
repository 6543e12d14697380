#pragma once

#include "platform/devices/DeviceStore.h"
#include "platform/scene/Signal.h"

#include <boost/describe.hpp>

namespace platform {

/// The advertising that led to the install. Any text may be empty.
struct InstallSource {
    std::string trackerToken, trackerName = "Organic", network = "Organic", campaign, adgroup, creative, clickLabel;
    std::optional<double> costAmount;
    std::string costCurrency;
};
BOOST_DESCRIBE_STRUCT(InstallSource, (),
                      (trackerToken, trackerName, network, campaign, adgroup, creative, clickLabel, costAmount,
                       costCurrency))

/// An analytics service. Its name is part of every recorded call: "Telemetry.Product.Event".
class AnalyticsService {
public:
    AnalyticsService(DeviceBridge& bridge, std::string name) : bridge(bridge), name("Telemetry." + std::move(name)) {}

    void Start(std::string_view key) { bridge.Send(name + ".Start", {{"key", RedactSecret(key)}}); }
    void SetUserId(std::string_view id) { bridge.Send(name + ".SetUserId", {{"id", RedactSecret(id)}}); }
    void Event(std::string_view event, json::object properties) {
        bridge.Send(name + ".Event", {{"name", event}, {"properties", std::move(properties)}});
    }
    void SetUserProperty(std::string_view property, json::value value) {
        bridge.Send(name + ".SetUserProperty", {{"name", property}, {"value", std::move(value)}});
    }
    void Revenue(std::string_view product, int quantity, double price) {
        bridge.Send(name + ".Revenue", {{"product", product}, {"quantity", quantity}, {"price", price}});
    }

private:
    DeviceBridge& bridge;
    std::string name;
};

struct CrashReport {
    std::string message;
    std::string userId, userEmail, userName;
    /// Additional data: for each tab of the report, names and their values.
    std::map<std::string, std::map<std::string, std::string>> tabs;
    std::vector<std::string> breadcrumbs; ///< log of earlier events, the latest last
};

/// Analytics, attribution and crash reports.
class Telemetry {
public:
    Telemetry(DeviceBridge& bridge, DeviceStore& store)
        : product(bridge, "Product"), messaging(bridge, "Messaging"), bridge(bridge), store(store) {}

    AnalyticsService product, messaging;

    // --- Attribution.
    void StartAttribution(std::string_view token, bool isTest);
    Task<DeviceResult<std::string>> AttributionId();
    Task<DeviceResult<InstallSource>> GetInstallSource();
    Signal<const InstallSource&> installSourceChanged;
    void AttributionEvent(std::string_view event) { bridge.Send("Telemetry.AttributionEvent", {{"name", event}}); }
    void AttributionRevenue(std::string_view event, double amount, std::string_view currency,
                            std::string_view transactionId = {});
    void AttributionAdRevenue(double dollars, std::string_view network, std::string_view unit,
                              std::string_view placement);

    // --- Crash reports, which are files in the game's folder.
    /// The callback may add data to each report. The report is sent only if the callback returns true.
    void StartCrashReporter(std::string_view token, std::string_view stage,
                            std::function<bool(CrashReport&)> beforeSend);
    void LeaveBreadcrumb(std::string message);
    void ReportError(std::string message);

private:
    DeviceBridge& bridge;
    DeviceStore& store;
    std::function<bool(CrashReport&)> beforeSend;
    std::vector<std::string> breadcrumbs;
};

} // namespace platform
