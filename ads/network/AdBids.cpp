#include "ads/network/AdBids.h"

#include "ads/network/Network.h"
#include "app/Environment.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "progression/session/SessionManager.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

using platform::AdFormat;
using platform::Task;

namespace {

/// Sends the length of the session to the ad network, whose bidders take it into account.
void SendSessionLength() {
    const auto seconds = std::chrono::floor<std::chrono::seconds>(SessionManager::SessionDuration()).count();
    Network().SetBiddingAttribute("sessDuration", std::to_string(seconds));
}

} // namespace

/// Parameters of the bid requests for one ad format.
struct AdBids::BidSlot {
    AdFormat format;
    const char *name, *tabletName;
    int width, height, tabletWidth, tabletHeight;
    bool isVideo;
    ExperimentName retryExperiment;
    int maxRetries;
};

const AdBids::BidSlot* AdBids::FindBidSlot(AdFormat format) {
    static constexpr BidSlot bidSlots[] = {
        {AdFormat::Banner, "banner", "banner_tablet", 320, 50, 728, 90, false, ExperimentNames::ApsRetryBanner, 6},
        {AdFormat::Rectangle, "mrec", "mrec", 300, 250, 300, 250, false, {}, 0},
        {AdFormat::Interstitial, "video_interstitial", "video_interstitial", 320, 480, 320, 480, true,
         ExperimentNames::ApsRetryItt, 5},
        {AdFormat::Rewarded, "rewarded_video", "rewarded_video", 320, 480, 320, 480, true, ExperimentNames::ApsRetryRv,
         5},
    };
    const auto* found = std::ranges::find(bidSlots, format, &BidSlot::format);
    return found == std::end(bidSlots) ? nullptr : found;
}

void AdBids::Start() {
    isStarted = !settings->AmazonAPSAppId.empty();
    if (!isStarted) return;
    Network().StartBidding(settings->AmazonAPSAppId, Environment::Current && Environment::Current->AdTestMode());
    SendSessionLength();
}

Task<void> AdBids::RequestAndRetry(AdFormat format, std::string unit) {
    const BidSlot* slot = FindBidSlot(format);
    if (!isStarted || !slot || !MayRequestAds()) co_return;
    const bool mayRetry = GetExperimentVariant(slot->retryExperiment) == 1;
    // For videos, requests only one bid per format. In the retry experiment, requests one per ad unit instead.
    const std::string requestKey = mayRetry && slot->isVideo ? unit : slot->name;
    if (!requestedBids.insert(requestKey).second) co_return;
    const bool hasBid = co_await SendBidRequest(format, unit);
    if (!slot->isVideo || (mayRetry && !hasBid)) requestedBids.erase(requestKey);
    int& failureCount = consecutiveFailures[requestKey];
    if (!mayRetry || failureCount >= slot->maxRetries) co_return;
    failureCount = hasBid ? 0 : failureCount + 1;
    if (hasBid) co_return;
    co_await platform::Wait(std::chrono::seconds(30 * failureCount));
    Request(format, unit);
}

Task<bool> AdBids::SendBidRequest(AdFormat format, std::string unit) {
    const BidSlot& slot = *FindBidSlot(format);
    const bool isTablet = platform::Devices::Get().host.Facts().isTablet;
    const auto placement = std::ranges::find(settings->AmazonAPSPlacements, isTablet ? slot.tabletName : slot.name,
                                             &AdPlacement::FriendlyName);
    if (placement == settings->AmazonAPSPlacements.end()) {
        logger.Error("There is no slot {} to ask for a bid on {}", slot.name, unit);
        co_return false;
    }
    SendSessionLength();
    const auto bid = co_await Network().RequestBid(placement->Unit, isTablet ? slot.tabletWidth : slot.width,
                                                   isTablet ? slot.tabletHeight : slot.height, slot.isVideo);
    if (bid) {
        Network().SetExtra(unit, "amazon_ad_response", *bid);
        co_return true;
    }
    logger.Error("No bid from {} on {}: {} {}", slot.name, unit, bid.error().code, bid.error().message);
    if (bid.error().code) Network().SetExtra(unit, "amazon_ad_error", std::to_string(bid.error().code));
    co_return false;
}

} // namespace client
