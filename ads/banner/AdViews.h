#pragma once

#include "ads/network/AdAdvisor.h"
#include "ads/network/AdBids.h"
#include "ads/network/AdRecords.h"
#include "ads/network/AdSettings.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// Shows and hides the banner and the two medium rectangles (MRECs). The ad network loads these ads and draws them over
/// the game.
class AdViews : public platform::Object {
public:
    AdViews(std::shared_ptr<AdSettings> settings, std::shared_ptr<AdBids> bids, std::shared_ptr<AdAdvisor> advisor)
        : settings(std::move(settings)), bids(std::move(bids)), advisor(std::move(advisor)) {}

    // --- The banner
    void RenderBannerAd();
    void HideBannerAd();
    void DestroyBannerAd();
    /// Whether the banner currently shows an ad.
    bool IsBannerRendered() const { return isBannerRendered; }
    bool IsBannerAtTop() const;
    const std::string& BannerUnit() const { return bannerUnit; }

    // --- The rectangles, "MRec" or "MRecCenter"
    /// Creates the rectangles in advance, so that they can be shown without delay.
    void PrepareRectangles();
    void RenderMRecAd(const std::string& name);
    void HideMRecAd();
    /// Stops the automatic loading of new ads into the rectangles. After this, only TriggerMrecReload loads a new ad.
    void PauseMRECRefresh();
    void TriggerMrecReload(const std::string& name);
    /// Returns the ad unit of the medium rectangle that shows an ad; empty if no rectangle shows one.
    const std::string& RectangleUnit() const { return rectangleUnit; }

    void OnEvent(const platform::AdEvent& event);
    /// Removes the banner and the rectangles from the screen, and destroys them.
    void TearDown();

private:
    void OnLoaded(const platform::AdEvent& event);
    ShownAdInfo CreateShownAdInfo(const platform::AdEvent& event) const;
    const AdPlacement* FindOrCreateRectangle(const std::string& name);

    platform::Task<void> ShowBanner();

    const std::shared_ptr<AdSettings> settings;
    const std::shared_ptr<AdBids> bids;
    const std::shared_ptr<AdAdvisor> advisor;
    std::string bannerUnit, rectangleUnit; // ad units that are currently shown
    bool isBannerRequested = false, isBannerRendered = false, isMrecPaused = false;
    std::map<std::string, std::string> loadedAdIds; // analytics ids of the loaded ads, by ad unit
    /// Analytics ids of the ads that the player has clicked. Only the first click on an ad is reported.
    std::set<std::string> clickedAdIds;
};

} // namespace client
