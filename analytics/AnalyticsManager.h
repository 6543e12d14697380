#pragma once

#include "analytics/Stats.h"

#include <functional>
#include <vector>

namespace client {

/// Hands counted actions to every provider.
class AnalyticsManager {
public:
    using Provider = std::function<void(StatsAction, const StatsProps&)>;

    void AddProvider(Provider provider) { providers.push_back(std::move(provider)); }
    void Count(StatsAction action, const StatsProps& properties) {
        for (const auto& provider : providers) provider(action, properties);
    }

private:
    std::vector<Provider> providers;
};

} // namespace client
