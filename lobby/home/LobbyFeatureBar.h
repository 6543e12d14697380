#pragma once

#include "ui/places/HomeEntries.h"
#include "ui/tabs/TabContainer.h"

namespace client {

/// The tab bar at the bottom of the home screen. Home is in the middle, between the pages that features have
/// registered. The shop has a tab only if there is room.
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
    /// Selects the home tab. Returns false if it is already selected.
    bool HandleEscape();

private:
    void Render();
    /// Updates `visibleEntries`. Returns whether the set of visible tabs has changed.
    bool UpdateVisibleTabs();
    TabButton* TabOf(const HomeEntry& entry);

    platform::Ref<TabContainer> tabContainer;
    platform::Ref<TabButton> homeTab, shopTab, comingSoonTab;
    platform::Ref<platform::Node> Pages;
    std::vector<const HomeEntry*> visibleEntries;
    std::map<const HomeEntry*, platform::Ref<TabButton>> createdTabs;
};

} // namespace client
