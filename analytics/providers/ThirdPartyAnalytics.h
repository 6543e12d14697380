#pragma once

#include "analytics/AnalyticsProvider.h"

namespace client {

/// An external analytics service that receives events and properties of the player.
class ThirdPartyAnalytics : public AnalyticsProvider {
public:
    ThirdPartyAnalytics(platform::AnalyticsService& service, std::string section)
        : service(service), section(std::move(section)) {}

    std::string_view Section() const final { return section; }
    void SetAttribution(const platform::InstallSource& source) override;
    void SetPlayerProperty(std::string_view name, const json::value& value) override {
        service.SetUserProperty(name, value);
    }
    void LogExperiments(const std::map<std::string, int>& gameExperiments,
                        const std::map<std::string, int>& rewarded) override;

protected:
    void SetText(std::string_view property, const std::string& text) {
        service.SetUserProperty(property, json::value(text));
    }
    platform::AnalyticsService& service;

private:
    std::string section;
};

/// The service that analyses how players use the game.
class ProductAnalytics final : public ThirdPartyAnalytics {
public:
    using ThirdPartyAnalytics::ThirdPartyAnalytics;
    void Start() override;
    void SetUserId(std::int64_t id) override;
    void LogExperiments(const std::map<std::string, int>& gameExperiments,
                        const std::map<std::string, int>& rewarded) override;
    void Count(std::string_view action, const StatsProps& properties) override;
    void LogRevenue(const Purchase& purchase) override { service.Revenue(purchase.ProductId, 1, purchase.Dollars); }
};

/// The analytics of the push notification service. It also receives every ad view for which the game is paid.
class MessagingAnalytics final : public ThirdPartyAnalytics {
public:
    using ThirdPartyAnalytics::ThirdPartyAnalytics;
    void Start() override;
    void SetUserId(std::int64_t id) override;
    void Count(std::string_view action, const StatsProps& properties) override;
    void LogAdImpression(const PaidAdView& view) override;

    static std::string FormatEventName(std::string_view name);
};

} // namespace client
