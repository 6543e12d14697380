#pragma once

#include "ads/network/AdAdvisor.h"
#include "ads/network/AdBids.h"
#include "ads/network/AdRecords.h"
#include "ads/network/AdSettings.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// The banner and the two rectangles. The network loads them and draws them over the game by itself; here is said when.
class AdViews : public platform::Object {
public:
    AdViews(std::shared_ptr<AdSettings> settings, std::shared_ptr<AdBids> bids, std::shared_ptr<AdAdvisor> advisor)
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
    /// Ahead, for players who have them.
    void PrepareRectangles();
    void RenderMRecAd(const std::string& name);
    void HideMRecAd();
    /// From now on they change only when they are told to.
    void PauseMRECRefresh();
    void TriggerMrecReload(const std::string& name);
    /// The one with an ad in it; empty while there is none.
    const std::string& RectangleUnit() const { return rectangleUnit; }

    void OnEvent(const platform::AdEvent& event);
    /// Takes all of them off the screen.
    void TearDown();

private:
    void OnLoaded(const platform::AdEvent& event);
    SeenAd Describe(const platform::AdEvent& event) const;
    const AdPlacement* Rectangle(const std::string& name);

    platform::Task<void> ShowBanner();

    const std::shared_ptr<AdSettings> settings;
    const std::shared_ptr<AdBids> bids;
    const std::shared_ptr<AdAdvisor> advisor;
    std::string bannerUnit, rectangleUnit; // those that are shown
    bool isBannerWanted = false, isBannerRendered = false, isMrecPaused = false;
    std::map<std::string, std::string> loads; // by unit: the ad that is in it, as analytics knows it
    std::set<std::string> clicked;            // each counts one click
};

} // namespace client
