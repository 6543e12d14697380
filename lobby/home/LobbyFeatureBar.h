#pragma once

#include "ui/places/HomeEntries.h"
#include "ui/tabs/TabContainer.h"

namespace client {

/// The row of pages at the bottom of the home screen: home in the middle, around it the pages that features have
/// registered, and the shop while there is room for it.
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
    /// Back to home; false when that is what the player sees.
    bool HandleEscape();

private:
    void Render();
    /// Whether the tabs that are to be seen are others than before.
    bool FindVisibleTabs();
    TabButton* TabOf(const HomeEntry& entry);

    platform::Ref<TabContainer> tabContainer;
    platform::Ref<TabButton> homeTab, shopTab, comingSoonTab;
    platform::Ref<platform::Node> Pages;
    std::vector<const HomeEntry*> shown;
    std::map<const HomeEntry*, platform::Ref<TabButton>> made;
};

} // namespace client
