#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/widgets/ScrollView.h"
#include "ui/ScreenView.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A level on the map: completed with its stars, current, or locked.
class SoloJourneyLevelItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void SetLevelNumber(int number);
    void SetupLocked() { mainStateSwitch->SetState("locked"); }
    void SetupCurrent() { mainStateSwitch->SetState("current"); }
    void SetupPlayed(int stars);
    /// Shows or hides the journey's prize at this level.
    void ShowPrize(bool isVisible) { prize->SetActive(isVisible); }

private:
    platform::Ref<platform::Node> prize;
    platform::Ref<StateSwitch> mainStateSwitch;
    std::vector<platform::Ref<platform::Text>> levelNumberText;
    std::vector<platform::Ref<platform::Node>> starsFull, starsEmpty;
};

/// The background picture of a journey's map, with the path along which the levels are placed.
class SoloJourneyMap : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Bind<&SoloJourneyMap::pathMarkers>(); }
    /// Places the levels along the path at equal distances.
    void PlaceOnPath(const std::vector<platform::Ref<SoloJourneyLevelItem>>& items);

private:
    void OnCreated() override;
    std::vector<platform::Ref<platform::Node>> pathMarkers; // points that define the path
};

/// The screen of the solo journey: a map with its levels.
class SoloJourneyView : public ScreenView {
public:
    static void Describe(platform::Description& d);
    /// Where the player opened the map from, for analytics, such as "events", "carousel" or "popup". Open() sets it.
    static inline std::string StatsSource;
    static platform::Task<void> Open(std::string source);

    void OnShowing(bool back) override;
    void OnShown(bool back) override;
    void OnHidding(bool back) override;

private:
    void Setup();
    void SetupMap();
    void SetupLevelItems();
    /// Shows the tutorial if the player has not seen it yet. Then scrolls to the current level.
    platform::Task<void> ScreenShown();
    void ScrollToLevel();

    void OnPlayClicked();
    void OnHelpClicked();
    void OnClaimClicked();

    platform::Ref<StateSwitch> mainStateSwitch; // states: "default", "claim", "complete"
    platform::Ref<platform::Text> playLevelText, nameText;
    platform::Ref<platform::Node> mapContainer;
    platform::Ref<SoloJourneyLevelItem> levelItemTemplate;
    platform::Ref<platform::ScrollView> scrollView;

    std::string loadedMapPath;
    platform::Ref<SoloJourneyMap> mapObj;
    std::vector<platform::Ref<SoloJourneyLevelItem>> listItems;
    platform::Tween scrolling;
};

/// Grants and shows the prize of a finished journey.
platform::Task<void> ClaimSoloJourney();

} // namespace client
