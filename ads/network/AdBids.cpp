#include "ads/network/AdBids.h"

#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

using platform::AdFormat;

namespace {

const platform::Log logger("client.AdBids");

platform::AdNetwork& Network() { return platform::Devices::Get().ads; }
bool IsTablet() { return platform::Devices::Get().host.Facts().isTablet; }

} // namespace

/// What is asked for a format.
struct AdBids::Slot {
    AdFormat format;
    const char *name, *tabletName;
    int width, height, tabletWidth, tabletHeight;
    bool isVideo, isOnce;
    const char* retryExperiment;
    int mostRetries;
};

const AdBids::Slot* AdBids::FindSlot(AdFormat format) {
    static constexpr Slot slots[] = {
        {AdFormat::Banner, "banner", "banner_tablet", 320, 50, 728, 90, false, false, "aps_retry_banner", 6},
        {AdFormat::Rectangle, "mrec", "mrec", 300, 250, 300, 250, false, false, nullptr, 0},
        {AdFormat::Interstitial, "video_interstitial", "video_interstitial", 320, 480, 320, 480, true, true,
         "aps_retry_itt", 5},
        {AdFormat::Rewarded, "rewarded_video", "rewarded_video", 320, 480, 320, 480, true, true, "aps_retry_rv", 5},
    };
    const auto* found = std::ranges::find(slots, format, &Slot::format);
    return found == std::end(slots) ? nullptr : found;
}

void AdBids::Start() {
    isStarted = !settings->AmazonAPSAppId.empty();
    if (isStarted) Network().StartBidding(settings->AmazonAPSAppId);
}

void AdBids::Request(AdFormat format, const std::string& unit) {
    const Slot* slot = FindSlot(format);
    if (!isStarted || !slot) return;
    const bool mayRetry = slot->retryExperiment && GetExperimentVariant(slot->retryExperiment) == 1;
    if (slot->isOnce && !asked.insert(mayRetry ? unit : slot->name).second) return;
    WrapErrors(RequestNow(format, unit));
}

platform::Task<void> AdBids::RequestNow(AdFormat format, std::string unit) {
    const Slot& slot = *FindSlot(format);
    const bool isTablet = IsTablet();
    const std::string name = isTablet ? slot.tabletName : slot.name;
    const auto place = std::ranges::find(settings->AmazonAPSPlacements, name, &AdPlacement::FriendlyName);
    if (place == settings->AmazonAPSPlacements.end()) {
        logger.Error("There is no slot {} to ask for a bid on {}", name, unit);
        co_return;
    }
    const auto bid = co_await Network().RequestBid(place->Unit, isTablet ? slot.tabletWidth : slot.width,
                                                   isTablet ? slot.tabletHeight : slot.height, slot.isVideo);
    if (bid) {
        retries.erase(unit);
        Network().SetExtra(unit, "amazon_ad_response", *bid);
        co_return;
    }
    logger.Error("No bid from {} on {}: {} {}", name, unit, bid.error().code, bid.error().message);
    if (bid.error().code) Network().SetExtra(unit, "amazon_ad_error", std::to_string(bid.error().code));
    asked.erase(unit);
    if (!slot.retryExperiment || GetExperimentVariant(slot.retryExperiment) != 1) co_return;
    const int failures = ++retries[unit];
    if (failures > slot.mostRetries) co_return;
    co_await platform::Wait(std::chrono::seconds(30 * failures));
    Request(slot.format, unit);
}

} // namespace client
