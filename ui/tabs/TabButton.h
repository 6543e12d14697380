#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Signal.h"
#include "ui/tabs/TabContent.h"
#include "ui/widgets/Tooltip.h"

namespace client {

class TabContainer;

/// One button of a tab bar, with the page that it shows.
class TabButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

    virtual void Init(TabContainer& container);
    virtual void OnClicked();
    /// Active or not, it shows only while it is visible.
    virtual void SetActive(bool isActive);

    bool IsActive() const { return ActiveState && ActiveState->IsActive(); }
    /// Behind a feature, as long as that is unlocked. The next SetActive or Init shows it.
    bool IsVisible() const;
    void SetVisible(bool visible) { isVisible = visible; }
    void SetFeature(int etid) { featureEtid = etid; }

    void SetLabel(const std::string& label);
    /// "New", else the number if there is one.
    void SetBadge(bool showNew, int badgeNumber);
    void SetDivider(bool isShown);
    /// Says something above the button, if it has a tooltip; ends when that has gone.
    platform::Task<void> PopTooltip(std::string text);

    std::string TabName;
    platform::Ref<TabContent> Contents; // may be empty
    /// Called instead of switching to the tab.
    std::function<void(TabButton&)> ClickOverrideHandler;
    /// Each time the state of a visible button is set.
    platform::Signal<bool> OnToggled;

private:
    platform::Ref<platform::Node> ActiveState, InactiveState, NewBadgeContainer, NumberBadgeContainer, Divider;
    std::vector<platform::Ref<platform::Text>> Labels;
    platform::Ref<platform::Text> NumberBadgeText;
    platform::Ref<Tooltip> tooltip;
    int featureEtid = 0; // 0: none
    bool isVisible = true, isInitialized = false;
    platform::Ref<TabContainer> container;
};

} // namespace client
