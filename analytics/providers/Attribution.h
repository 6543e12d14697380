#pragma once

#include "analytics/AnalyticsProvider.h"

namespace client {

/// Install attribution: reports revenue and milestones to the service that knows which ad brought the player.
class Attribution final : public AnalyticsProvider {
public:
    std::string_view Section() const override { return "Attribution"; }
    void Start() override;
    void LogMilestone(const std::string& name) override;
    void LogRevenue(const Purchase& purchase) override;
    void LogAdImpression(const PaidAdView& view) override;
};

} // namespace client
