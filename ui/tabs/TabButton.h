#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Signal.h"
#include "ui/tabs/TabContent.h"
#include "ui/widgets/Tooltip.h"

namespace client {

class TabContainer;

/// A button of a tab bar. It usually opens a page of its own.
class TabButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

    virtual void Init(TabContainer& container);
    virtual void OnClicked();
    /// Shows the button as active or inactive. Hides it if IsVisible() is false.
    virtual void SetActive(bool isActive);

    bool IsActive() const { return ActiveState && ActiveState->IsActive(); }
    /// Whether the button should be shown. The button of a feature is shown if the feature is unlocked. After a change,
    /// call SetActive to update the button.
    bool IsVisible() const;
    void SetVisible(bool visible) { isVisible = visible; }
    void SetFeature(int etid) { featureEtid = etid; }

    void SetLabel(const std::string& label);
    /// Shows a badge with the text "New" if `showNew` is set. Otherwise shows the number if it is above 0.
    void SetBadge(bool showNew, int badgeNumber);
    void SetDivider(bool isShown);
    /// Shows the button's tooltip, if it has one, and completes when it is gone.
    platform::Task<void> PopTooltip(std::string text);

    std::string TabName;
    platform::Ref<TabContent> Contents; // the page that the button opens; null if it opens none
    /// If set, called when the button is tapped, instead of switching to the tab.
    std::function<void(TabButton&)> ClickOverrideHandler;
    /// Emitted when SetActive is called on a visible button. The value is the one passed to SetActive.
    platform::Signal<bool> OnToggled;

private:
    platform::Ref<platform::Node> ActiveState, InactiveState, NewBadgeContainer, NumberBadgeContainer, Divider;
    std::vector<platform::Ref<platform::Text>> Labels;
    platform::Ref<platform::Text> NumberBadgeText;
    platform::Ref<Tooltip> tooltip;
    int featureEtid = 0; // entity template id of the feature to which the tab belongs; 0 if it belongs to none
    bool isVisible = true, isInitialized = false;
    platform::Ref<TabContainer> container;
};

} // namespace client
