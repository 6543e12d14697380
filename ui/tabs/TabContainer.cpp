#include "ui/tabs/TabContainer.h"

#include "platform/core/Log.h"
#include "platform/scene/Assets.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIUtils.h"

namespace client {

using platform::Ref;

void TabContainer::Describe(platform::Description& d) {
    d.Optional<&TabContainer::TabButtons, &TabContainer::DefaultTab, &TabContainer::TabButtonPrefab,
               &TabContainer::TabButtonContainer>();
}

void TabContainer::Init(std::string initialTab, std::string source) {
    defaultSource = std::move(source);
    tabNameToTabs.clear();
    for (const Ref<TabButton>& tab : std::vector(TabButtons)) Register(*tab);
    if (activeTab && std::ranges::find(TabButtons, activeTab) != TabButtons.end()) return;
    if (initialTab.empty() && !TabButtons.empty())
        initialTab = DefaultTab ? DefaultTab->TabName : TabButtons.front()->TabName;
    SetTabActive(initialTab);
}

void TabContainer::Register(TabButton& tab) {
    if (!tabNameToTabs.insert_or_assign(tab.TabName, tab).second) logger.Error("Duplicate tab name {}", tab.TabName);
    tab.Init(*this);
}

void TabContainer::SetTabActive(const std::string& name, const std::string& source) {
    const auto entry = tabNameToTabs.find(name);
    if (entry == tabNameToTabs.end()) {
        logger.Error("Unknown tab name {}", name);
        return;
    }
    const Ref<TabButton> tab = entry->second;
    if (tab == activeTab || (ForceClickTabButton && tab != ForceClickTabButton)) return;

    if (activeTab && activeTab->Contents) activeTab->Contents->Hide();
    activeTab = tab;
    RefreshTabStates();
    if (tab->Contents) tab->Contents->Display(source.empty() ? defaultSource : source);
    if (OnActiveTabChanged) OnActiveTabChanged(*tab);
}

void TabContainer::AddTab(TabButton& tab) {
    TabButtons.push_back(tab);
    Register(tab);
}

TabButton* TabContainer::AddTab(const std::string& tabName, const std::string& tabLabel, platform::Node& content,
                                const game::AssetRef& buttonPrefab) {
    platform::Node& parent = TabButtonContainer ? *TabButtonContainer : *node;
    platform::Node* newNode = platform::Assets::Get().Create(buttonPrefab.path(), &parent);
    TabButton* tab = newNode ? newNode->Get<TabButton>() : nullptr;
    if (!tab) {
        logger.Error("Failed to load asset at path {}", buttonPrefab.path());
        if (newNode) platform::Destroy(newNode);
        return nullptr;
    }
    SetParent(*newNode, parent, true);
    tab->Contents = content.GetOrAdd<TabContent>();
    tab->SetLabel(tabLabel);
    tab->TabName = tabName;
    TabButtons.push_back(*tab);
    newNode->SetActive(true);
    SafeSetActive(TabButtonPrefab, false);
    return tab;
}

void TabContainer::TearDown() {
    defaultSource.clear();
    tabNameToTabs.clear();
    if (activeTab && activeTab->Contents) activeTab->Contents->Hide();
    activeTab = nullptr;
}

void TabContainer::RefreshActiveTab() {
    if (activeTab && activeTab->Contents) activeTab->Contents->Display(defaultSource);
}

void TabContainer::RefreshTabStates() {
    for (const Ref<TabButton>& tab : std::vector(TabButtons))
        if (tab) tab->SetActive(tab == activeTab);
}

} // namespace client
