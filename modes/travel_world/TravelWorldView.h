#pragma once

#include "modes/travel_world/TravelWorldManager.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "ui/ScreenView.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

class ResourceWidget;

/// A square of the picture. It is covered until the player pays for it.
class TravelWorldViewSection : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Setup(int index, bool isOpen, int cost, std::function<void(int)> onTapped);
    /// Uncovers the square with an animation.
    void Open();

private:
    void OnTapped() {
        if (callback) callback(index);
    }

    platform::Ref<platform::OpacityGroup> BlurContainer;
    platform::Ref<platform::Image> CostCurrencyImage;
    platform::Ref<platform::Text> CostLabel;
    std::function<void(int)> callback;
    int index = 0;
};

/// A button to choose a place, on the map or in the list below the map.
class TravelWorldViewPin : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Setup(int locationEtid, int number, std::function<void(int)> onTapped);

private:
    void OnTapped() {
        if (callback) callback(locationEtid);
    }

    std::vector<platform::Ref<platform::Text>> Label; // shows the place's number among the places on offer, from 1
    platform::Ref<platform::Text> NameLabel;
    std::function<void(int)> callback;
    int locationEtid = 0;
};

/// The screen of the travel mode. Shows the places to choose from, or the picture that the player is uncovering.
class TravelWorldView : public ScreenView {
public:
    static void Describe(platform::Description& d);
    /// Where the player opened the screen from, for analytics.
    static inline std::string StatsSource;
    static platform::Task<void> Open(std::string source);

    void OnShowing(bool back) override;
    void OnShown(bool back) override;
    void OnHidding(bool back) override;

private:
    struct PinLocation {
        std::string EtName; // equals the `name_key` of the pin's place
        platform::Ref<TravelWorldViewPin> Pin;
        static void Describe(platform::Description& d);
    };

    platform::Task<void> Render();
    void RenderPlace();
    void RenderStamps();
    void RenderChoice();
    void RenderDiaryBadge();
    void OnBlurSectionTapped(int index);
    platform::DetachedTask<void> OpenSquare(int index);
    platform::Task<void> ShowPhoto();
    platform::DetachedTask<void> Choose(int locationEtid);

    void OnShopClicked();
    void OnHelpClicked();
    void OnPlayClicked();
    void OnTravelDiaryClicked();
    void OnPolaroidCameraClicked() { cameraTapped.Resolve(true); }

    platform::Ref<StateSwitch> Mode; // states: "place", "choice", or "all" once all places are uncovered
    /// `Purse` shows the number of stamps, and contains a button that opens the shop.
    platform::Ref<platform::Node> DiaryBadgeContainer, Purse;
    platform::Ref<platform::Text> DiaryBadgeAmount;
    platform::Ref<client::ResourceWidget> ResourceWidget;

    std::vector<PinLocation> Pins;
    std::vector<platform::Ref<TravelWorldViewPin>> SelectLocationButtons;

    platform::Ref<platform::Text> CurrentLocationLabel, StampsLabel;
    std::vector<platform::Ref<ShopBundleSingleItem>> LocationPrizes; // the rewards for uncovering a whole picture
    platform::Ref<platform::Node> PlayForStamps, PlayForMore;
    platform::Ref<TimeLeftLabel> LapseLabel;
    platform::Ref<platform::Image> CityImage;
    platform::Ref<platform::Node> BlurSections;
    platform::Ref<TravelWorldViewSection> BlurSection;
    std::vector<platform::Ref<TravelWorldViewSection>> sections;

    platform::Ref<platform::OpacityGroup> PolaroidContainer, PolaroidCamera, PolaroidFrame;
    platform::Ref<platform::Node> PolaroidCard, PolaroidTarget;
    platform::Ref<platform::Text> PolaroidCameraLabel, PolaroidLabel;
    platform::Ref<platform::Image> PolaroidImage;
    /// True when the player taps the camera, false when the player leaves the screen first.
    platform::Promise<bool> cameraTapped;
    bool isBusy = false;
};

/// The card of the travel mode on the home screen and on the events page.
class TravelWorldCarouselItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnEnabled() override { Setup(); }
    void Setup();
    void OnClicked();
    void OnHelpClicked();

    platform::Ref<platform::Image> PlaceImage;
    platform::Ref<platform::Node> BadgeContainer;
    platform::Ref<platform::Text> ProgressText;
    platform::Ref<client::ResourceWidget> TravelResource;
};

} // namespace client
