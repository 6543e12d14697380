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
    /// Shows the button as active or inactive; hides it if IsVisible() is false.
    virtual void SetActive(bool isActive);

    bool IsActive() const { return ActiveState && ActiveState->IsActive(); }
    /// Whether the button's feature is unlocked, or what SetVisible has set if it has none. A change is applied by the
    /// next SetActive or Init.
    bool IsVisible() const;
    void SetVisible(bool visible) { isVisible = visible; }
    void SetFeature(int etid) { featureEtid = etid; }

    void SetLabel(const std::string& label);
    /// Shows "New", or else the number if it is above 0.
    void SetBadge(bool showNew, int badgeNumber);
    void SetDivider(bool isShown);
    /// Shows the button's tooltip, if it has one, and completes when it is gone.
    platform::Task<void> PopTooltip(std::string text);

    std::string TabName;
    platform::Ref<TabContent> Contents; // may be empty
    /// Called instead of switching to the tab.
    std::function<void(TabButton&)> ClickOverrideHandler;
    /// Emitted each time SetActive is called on a visible button.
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
