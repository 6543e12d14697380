#include "ads/network/AdAdvisor.h"

#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/motion/Tween.h"
#include "state/experiments/ExperimentManager.h"
#include "state/RemoteConfigurationManager.h"

namespace client {

using platform::AdFormat;
using platform::Task;
using Advice = platform::AdNetwork::Advice;

namespace {

const platform::Log logger("client.AdAdvisor");

platform::AdNetwork& Network() { return platform::Devices::Get().ads; }

Task<void> Ask(AdFormat format, platform::Promise<std::optional<Advice>> answer) {
    const auto told = co_await Network().GetAdvice(format);
    answer.Resolve(told ? std::optional(*told) : std::nullopt);
}

} // namespace

bool AdAdvisor::IsOn() const {
    return !settings->NeftaApiKey.empty() && GetExperimentVariant("nefta_integration_01") > 0;
}

void AdAdvisor::Start() {
    if (!IsOn()) return;
    std::string all;
    for (const char* name :
         {"OtherInterstitial", "HighCPMInterstitial", "FirstInterstitial", "RewardedVideo", "HighCPMRewardedVideo"})
        for (const AdPlacement* placement : settings->Named(name)) {
            const auto& remote = ServiceLocator::RemoteConfiguration;
            for (const std::string& unit :
                 {placement->Unit, remote ? remote->GetString(placement->Unit + "_override") : std::string()}) {
                if (unit.empty()) continue;
                Network().SetExtra(unit, "disable_auto_retries", "true");
                all += (all.empty() ? "" : ",") + unit;
            }
        }
    Network().SetExtra("", "disable_b2b_ad_unit_ids", all);
    Network().StartAdvisor(settings->NeftaApiKey);
}

Task<std::string> AdAdvisor::Recommend(AdFormat format, std::string unit) {
    constexpr platform::Seconds patience(5);
    if (!IsOn()) co_return unit;
    advice.erase(format);
    platform::Promise<std::optional<Advice>> answer;
    WrapErrors(Ask(format, answer));
    platform::CallAfter(patience, [answer]() mutable { answer.Resolve(std::nullopt); }, true);
    const auto told = co_await answer.Wait();
    if (!told) {
        logger.Error("Nefta timed out");
        co_return unit;
    }
    advice[format] = *told;
    co_return told->unit.empty() ? unit : told->unit;
}

void AdAdvisor::TellOutcome(AdFormat format, const std::string& unit, bool isLoaded) const {
    const auto followed = advice.find(format);
    if (followed != advice.end() && followed->second.floorPrice >= 0 && IsOn())
        Network().TellAdvisor(format, followed->second, unit, isLoaded);
}

} // namespace client
