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
    AnalyticsService(DeviceDesk& desk, std::string name) : desk(desk), name("Telemetry." + std::move(name)) {}

    void Start(std::string_view key) { desk.Tell(name + ".Start", {{"key", SetOrEmpty(key)}}); }
    void SetUserId(std::string_view id) { desk.Tell(name + ".SetUserId", {{"id", SetOrEmpty(id)}}); }
    void Event(std::string_view event, json::object properties) {
        desk.Tell(name + ".Event", {{"name", event}, {"properties", std::move(properties)}});
    }
    void SetUserProperty(std::string_view property, json::value value) {
        desk.Tell(name + ".SetUserProperty", {{"name", property}, {"value", std::move(value)}});
    }
    void Revenue(std::string_view product, int quantity, double price) {
        desk.Tell(name + ".Revenue", {{"product", product}, {"quantity", quantity}, {"price", price}});
    }

private:
    DeviceDesk& desk;
    std::string name;
};

struct CrashReport {
    std::string message;
    std::string userId, userEmail, userName;
    std::map<std::string, std::map<std::string, std::string>> tabs; ///< further facts, grouped
    std::vector<std::string> breadcrumbs;                           ///< what happened before, the latest last
};

/// Analytics, attribution and crash reports.
class Telemetry {
public:
    Telemetry(DeviceDesk& desk, DeviceStore& store)
        : product(desk, "Product"), messaging(desk, "Messaging"), desk(desk), store(store) {}

    AnalyticsService product, messaging;

    // --- Attribution.
    void StartAttribution(std::string_view token, bool isTest);
    Task<DeviceAnswer<std::string>> AttributionId();
    Task<DeviceAnswer<InstallSource>> GetInstallSource();
    Signal<const InstallSource&> installSourceChanged;
    void AttributionEvent(std::string_view event) { desk.Tell("Telemetry.AttributionEvent", {{"name", event}}); }
    void AttributionRevenue(std::string_view event, double amount, std::string_view currency,
                            std::string_view transactionId = {});
    void AttributionAdRevenue(double dollars, std::string_view network, std::string_view unit,
                              std::string_view placement);

    // --- Crash reports, which are files in the game's folder.
    /// The callback completes each report and decides whether it is sent.
    void StartCrashReporter(std::string_view token, std::string_view stage,
                            std::function<bool(CrashReport&)> beforeSend);
    void LeaveBreadcrumb(std::string message);
    void ReportError(std::string message);

private:
    DeviceDesk& desk;
    DeviceStore& store;
    std::function<bool(CrashReport&)> beforeSend;
    std::vector<std::string> breadcrumbs;
};

} // namespace platform
