#pragma once

#include "modes/duel_journey/DuelJourneyBoss.h"
#include "platform/draw/Image.h"
#include "platform/motion/Tween.h"
#include "platform/widgets/ScrollView.h"
#include "ui/ScreenView.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// One opponent on the map.
class DuelJourneyListItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Setup(int level, const JourneyLevel& opponent, int progress);
    std::function<void(int level)> OnSelected;

private:
    void OnClicked() {
        if (OnSelected) OnSelected(levelIndex);
    }

    platform::Ref<StateSwitch> itemStateSwitch; // states: "completed", "locked", "current"
    platform::Ref<StateSwitch> difficultyStateSwitch;
    platform::Ref<platform::Node> iconContainer;
    std::vector<platform::Ref<platform::Text>> nameText, levelText;
    int levelIndex = 0;
    std::string loadedIcon;
    platform::Ref<platform::Node> loadedIconObj;
};

/// The screen of the journey, shown as a map. The first opponent is at the bottom, the boss at the top.
class DuelJourneyView : public ScreenView {
public:
    static void Describe(platform::Description& d);
    /// Where the player opened the map from, for analytics, e.g. "events" or "ftue".
    static inline std::string StatsSource;
    /// Opens the map. If a match is open, the map replaces it.
    static platform::Task<void> Open(std::string source);

    void OnShowing(bool back) override;
    void OnShown(bool back) override;
    void OnHidding(bool back) override;

private:
    void OnFrame() override;
    void Layout();
    void LayoutBoss();
    void LayoutHearts();
    void LayoutPath();
    platform::Task<void> OfferRevive();
    platform::Task<void> ScrollToLevel();

    void OnItemSelected(int level);
    void OnPlayClicked();
    void OnHelpClicked();

    platform::Ref<platform::TextureImage> backgroundImage;
    platform::Ref<platform::Text> finalWordmasterText, bossMessageText, bossLevelText, playLevelText;
    platform::Ref<DuelJourneyBoss> boss;
    platform::Ref<platform::Node> bossRewardObj, playButton;
    platform::Ref<StateSwitch> bossStateSwitch;     // states: "locked", "current", "complete"
    platform::Ref<StateSwitch> hardModeStateSwitch; // states: "hard", "normal"
    platform::Ref<StateSwitch> lifeHeartTemplate;   // states: "full", "empty"
    platform::Ref<TimeLeftLabel> timeLeftText;
    platform::Ref<DuelJourneyListItem> listItemTemplate;
    platform::Ref<platform::ScrollView> scrollView;
    platform::Ref<platform::Node> listContainer, lineTemplate;

    std::vector<platform::Ref<DuelJourneyListItem>> listItems;
    std::vector<platform::Ref<platform::Node>> lines;
    std::vector<platform::Ref<StateSwitch>> lifeHeartInstances;
    platform::Tween scrolling;
    bool isOfferingRevive = false;
};

} // namespace client
