#pragma once

#include "ui/places/HomeEntries.h"
#include "ui/tabs/TabContainer.h"

namespace client {

/// The tab bar at the bottom of the home screen: home in the middle, the pages that features have registered around it,
/// and the shop if there is room.
class LobbyFeatureBar : public platform::Component {
public:
    static constexpr const char* HomeTabName = "HOME";

    static void Describe(platform::Description& d);
    void Init();

    const std::string& ActiveTab() const { return tabContainer->ActiveTab()->TabName; }
    bool IsHome() const { return ActiveTab() == HomeTabName; }
    void SetActiveTab(const std::string& tabName, const std::string& source) {
        tabContainer->SetTabActive(tabName, source);
    }
    /// Returns to home; false if it is shown already.
    bool HandleEscape();

private:
    void Render();
    /// Updates `visibleEntries`. Returns whether other tabs are visible now.
    bool UpdateVisibleTabs();
    TabButton* TabOf(const HomeEntry& entry);

    platform::Ref<TabContainer> tabContainer;
    platform::Ref<TabButton> homeTab, shopTab, comingSoonTab;
    platform::Ref<platform::Node> Pages;
    std::vector<const HomeEntry*> visibleEntries;
    std::map<const HomeEntry*, platform::Ref<TabButton>> createdTabs;
};

} // namespace client
