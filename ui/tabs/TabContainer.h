#pragma once

#include "ui/tabs/TabButton.h"

namespace client {

/// A row of tab buttons. One of them is active and shows its page.
class TabContainer : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// After the buttons are complete, and again when they have changed: a tab that is active stays so. Without a name
    /// it begins with the default tab, or the first one.
    void Init(std::string initialTab = {}, std::string source = {});
    void SetTabActive(const std::string& name, const std::string& source = {});
    /// A button that is there already.
    void AddTab(TabButton& tab);
    /// A new button from its own layout; Init follows once all are added. Null when there is no such layout.
    TabButton* AddTab(const std::string& tabName, const std::string& tabLabel, platform::Node& content,
                      const game::AssetRef& buttonPrefab);
    void TearDown();

    /// Shows the page of the active tab once more.
    void RefreshActiveTab();
    /// Only the looks of the buttons.
    void RefreshTabStates();
    /// No other tab can be chosen until this is called with null.
    void SetForceClickTabButton(platform::Ref<TabButton> tab) { ForceClickTabButton = tab; }

    TabButton* ActiveTab() const { return activeTab.Get(); }
    /// In the order of the bar.
    std::vector<platform::Ref<TabButton>> TabButtons;
    std::function<void(TabButton&)> OnActiveTabChanged;

private:
    void Register(TabButton& tab);

    std::map<std::string, platform::Ref<TabButton>> tabNameToTabs;
    platform::Ref<TabButton> DefaultTab, TabButtonPrefab, activeTab, ForceClickTabButton;
    platform::Ref<platform::Node> TabButtonContainer;
    std::string defaultSource;
};

} // namespace client
