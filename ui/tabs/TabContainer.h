#pragma once

#include "ui/tabs/TabButton.h"

namespace client {

/// A row of tab buttons. One of them is active and shows its page.
class TabContainer : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Call it after all buttons are added, and again when they have changed. An active tab stays active. Without
    /// `initialTab`, starts with the default tab, or else with the first one.
    void Init(std::string initialTab = {}, std::string source = {});
    void SetTabActive(const std::string& name, const std::string& source = {});
    /// Adds a button that already exists.
    void AddTab(TabButton& tab);
    /// Creates a button from its own layout. Call Init after adding all of them. Returns null if there is no such
    /// layout.
    TabButton* AddTab(const std::string& tabName, const std::string& tabLabel, platform::Node& content,
                      const game::AssetRef& buttonPrefab);
    void TearDown();

    /// Displays the page of the active tab again.
    void RefreshActiveTab();
    /// Updates only the buttons.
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
