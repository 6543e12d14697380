#pragma once

#include "analytics/AnalyticsProvider.h"
#include "platform/core/Object.h"
#include "platform/core/Task.h"

namespace client {

/// Reports installations, active days, purchases and ads to the publisher's own service. Up to 200 unsent events are
/// queued.
class PublisherAnalytics final : public AnalyticsProvider, public platform::Object {
public:
    std::string_view Section() const override { return "Tarnwick"; }
    void Configure(const json::object& section) override;
    void SetTokens(const std::string& user, const std::string& game) override {
        userToken = user;
        gameToken = game;
    }
    void Update() override;
    void OnPause() override { Send(); }

    void LogInstall() override;
    void LogDAU() override;
    void LogRevenue(const Purchase& purchase) override;
    void LogSubscriptionBegin(const std::string& productId, int pennies, int days, int freeDays) override;
    void LogAdStart(std::string_view type, const std::string& source) override;
    void LogAdImpression(const PaidAdView& view) override;

private:
    struct QueuedEvent {
        std::string_view member; ///< name of the event's list in the request, such as "IAPLogs"
        json::object details;
    };
    json::object CommonMembers() const;
    void QueueEvent(std::string_view member, json::object details = {});
    void Send();
    platform::Task<void> Post();

    std::string userToken, gameToken;
    bool isEnabled = false, isSending = false;
    std::optional<platform::Seconds> failedAt;
    std::set<std::string_view> disabledMembers;
    std::deque<QueuedEvent> queuedEvents;
};

} // namespace client
