#include "ads/network/AdAdvisor.h"

#include "ads/network/Network.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/RemoteConfigurationManager.h"

#include <boost/algorithm/string/join.hpp>

namespace client {

using platform::AdFormat;
using platform::Task;
using Advice = platform::AdNetwork::Advice;

bool AdAdvisor::IsEnabled() const {
    return !settings->NeftaApiKey.empty() && GetExperimentVariant(ExperimentNames::NeftaIntegration01) > 0;
}

void AdAdvisor::DisableNetworkRetries() const {
    if (!IsEnabled()) return;
    const auto& remote = ServiceLocator::RemoteConfiguration;
    std::vector<std::string> units;
    for (const auto& names : {std::vector{"OtherInterstitial", "HighCPMInterstitial", "FirstInterstitial"},
                              std::vector{"RewardedVideo", "HighCPMRewardedVideo"}}) {
        std::vector<std::string> overrides;
        for (const char* name : names)
            for (const AdPlacement* placement : settings->FindByName(name)) {
                units.push_back(placement->Unit);
                const std::string overrideUnit = remote ? remote->GetString(placement->Unit + "_override") : "";
                if (!overrideUnit.empty()) overrides.push_back(overrideUnit);
            }
        std::ranges::move(overrides, std::back_inserter(units));
    }
    for (const std::string& unit : units) Network().SetExtra(unit, "disable_auto_retries", "true");
    Network().SetExtra("", "disable_b2b_ad_unit_ids", boost::join(units, ","));
}

void AdAdvisor::Start() const {
    if (IsEnabled()) Network().StartAdvisor(settings->NeftaApiKey);
}

Task<std::string> AdAdvisor::Recommend(AdFormat format, std::string unit) {
    constexpr auto timeout = std::chrono::seconds(5);
    if (!IsEnabled()) co_return unit;
    advice.erase(format);
    const auto adviceRequest = Network().GetAdvice(format);
    if (!co_await platform::EndsWithin(adviceRequest, timeout) || !adviceRequest.Result()) {
        logger.Error("Nefta timed out");
        co_return unit;
    }
    advice[format] = *adviceRequest.Result();
    co_return advice[format].unit.empty() ? unit : advice[format].unit;
}

void AdAdvisor::ReportOutcome(AdFormat format, const std::string& unit, bool isLoaded) const {
    const auto usedAdvice = advice.find(format);
    if (usedAdvice != advice.end() && usedAdvice->second.floorPrice >= 0 && IsEnabled())
        Network().ReportToAdvisor(format, usedAdvice->second, unit, isLoaded);
}

} // namespace client
