#pragma once

#include "ui/tabs/TabButton.h"

namespace client {

/// A row of tab buttons. One of them is active and shows its page.
class TabContainer : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Registers the buttons. If no tab is open yet, opens `initialTab` or, if that is empty, the default tab. Call
    /// this again after adding or removing buttons.
    void Init(std::string initialTab = {}, std::string source = {});
    void SetTabActive(const std::string& name, const std::string& source = {});
    /// Adds an existing button.
    void AddTab(TabButton& tab);
    /// Creates a button from a layout and adds it. Call Init after adding all buttons. Returns null if the layout does
    /// not exist or has no TabButton.
    TabButton* AddTab(const std::string& tabName, const std::string& tabLabel, platform::Node& content,
                      const game::AssetRef& buttonPrefab);
    void TearDown();

    /// Calls Display on the page of the active tab again.
    void RefreshActiveTab();
    /// Updates the buttons, but not the page.
    void RefreshTabStates();
    /// Allows only this tab to be chosen, until this function is called with null.
    void SetForceClickTabButton(platform::Ref<TabButton> tab) { ForceClickTabButton = tab; }

    TabButton* ActiveTab() const { return activeTab.Get(); }
    /// The buttons in display order.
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
