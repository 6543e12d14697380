#pragma once

#include "analytics/AnalyticsProvider.h"

namespace client {

/// Reports revenue and milestones to the install attribution service, which knows through which ad the player found the
/// game.
class Attribution final : public AnalyticsProvider {
public:
    std::string_view Section() const override { return "Attribution"; }
    void Start() override;
    void LogMilestone(const std::string& name) override;
    void LogRevenue(const Purchase& purchase) override;
    void LogAdImpression(const PaidAdView& view) override;
};

} // namespace client
