#pragma once

#include "ads/network/AdAdvisor.h"
#include "ads/network/AdBids.h"
#include "ads/network/AdSettings.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// The banner and the two rectangles. The network loads them and draws them over the game by itself; here is said when.
class AdViews : public platform::Object {
public:
    AdViews(std::shared_ptr<const AdSettings> settings, std::shared_ptr<AdBids> bids,
            std::shared_ptr<AdAdvisor> advisor)
        : settings(std::move(settings)), bids(std::move(bids)), advisor(std::move(advisor)) {}

    // --- The banner
    void RenderBannerAd();
    void HideBannerAd();
    void DestroyBannerAd();
    /// Whether an ad is in it.
    bool IsBannerRendered() const { return isBannerRendered; }
    bool IsBannerAtTop() const;
    const std::string& BannerUnit() const { return bannerUnit; }

    // --- The rectangles, "MRec" or "MRecCenter"
    void RenderMRecAd(const std::string& name);
    void HideMRecAd();
    /// From now on they change only when they are told to.
    void PauseMRECRefresh();
    void TriggerMrecReload(const std::string& name);
    /// The one with an ad in it; empty while there is none.
    const std::string& RectangleUnit() const { return rectangleUnit; }

    void OnEvent(const platform::AdEvent& event);

private:
    void OnLoaded(const platform::AdEvent& event);
    void OnClicked(const platform::AdEvent& event);
    const AdPlacement* Rectangle(const std::string& name);

    platform::Task<void> ShowBanner();

    const std::shared_ptr<const AdSettings> settings;
    const std::shared_ptr<AdBids> bids;
    const std::shared_ptr<AdAdvisor> advisor;
    std::string bannerUnit, rectangleUnit; // those that are shown
    bool isBannerWanted = false, isBannerRendered = false, isMrecPaused = false;
    std::map<std::string, int> loads;              // of a unit, so far
    std::set<std::pair<std::string, int>> clicked; // each load counts one click
};

} // namespace client
