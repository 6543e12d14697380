#include "lobby/home/LobbyFeatureBar.h"

#include "app/GameState.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "lobby/feature_unlock/FeatureTeaserHUD.h"
#include "platform/input/Input.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "ui/DialogAnimations.h"
#include "ui/Loc.h"

namespace client {

using platform::Ref;

namespace {

/// Returns the name of the next page that the player can unlock, and the id of the feature that unlocks it.
std::pair<std::string, int> NextLockedTab() {
    if (HomeEntries::Get().FindVisible(HomeTab::Events))
        return {Loc::alize("tab_reward_pass"), game::KnownETs::FeatureRewardPass};
    return {Loc::alize("tab_events"), game::KnownETs::FeatureSoloMode};
}

} // namespace

void LobbyFeatureBar::Describe(platform::Description& d) {
    d.Bind<&LobbyFeatureBar::tabContainer, &LobbyFeatureBar::homeTab, &LobbyFeatureBar::shopTab,
           &LobbyFeatureBar::comingSoonTab, &LobbyFeatureBar::Pages>();
}

void LobbyFeatureBar::Init() {
    shopTab->ClickOverrideHandler = [](TabButton&) {
        WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default));
    };
    comingSoonTab->ClickOverrideHandler = [](TabButton&) {
        const auto [name, feature] = NextLockedTab();
        WrapErrors(ShowLockedFeatureInfo(name, feature));
    };
    UpdateVisibleTabs();
    Render();
    HomeEntries::Get().changed.Add(*this, [this] {
        if (HomeEntries::Get().isTutorialRunning() || platform::Input::Get().IsAnyPointerDown() || !UpdateVisibleTabs())
            return;
        Render();
        IgnoreTapsOnChange(*node); // ignore a tap that was meant for the previous tab at this position
    });
}

bool LobbyFeatureBar::UpdateVisibleTabs() {
    auto tabs = HomeEntries::Get().FindAllVisible<HomeTab>();
    if (tabs.size() == size_t(HomeTab::End) && GetExperimentVariant(ExperimentNames::ShopInTabForever) > 0) {
        // Leaves out the leagues, which can also be opened elsewhere, so that the shop keeps its tab.
        tabs = {tabs[int(HomeTab::Achievements)], tabs[int(HomeTab::RewardPass)], tabs[int(HomeTab::Events)]};
    }
    const bool isChanged = tabs != visibleEntries;
    visibleEntries = std::move(tabs);
    return isChanged;
}

TabButton* LobbyFeatureBar::TabOf(const HomeEntry& entry) {
    const auto [cached, isNew] = createdTabs.try_emplace(&entry);
    if (isNew) {
        const platform::Node* created = platform::Assets::Get().Create(entry.layout, tabContainer->node.Get());
        cached->second = created ? created->Get<TabButton>() : nullptr;
        if (const auto& tab = cached->second; tab && tab->Contents) {
            tab->Contents->node->SetParent(Pages.Get());
            tab->Contents->node->Stretch();
        }
    }
    return cached->second.Get();
}

void LobbyFeatureBar::Render() {
    std::vector<Ref<TabButton>> row;
    for (const HomeEntry* entry : visibleEntries)
        if (TabButton* tab = TabOf(*entry)) row.emplace_back(tab);
    if (row.size() <= 3) row.push_back(shopTab);
    if (row.size() == 3) row.push_back(comingSoonTab);
    comingSoonTab->SetLabel(NextLockedTab().first);
    const auto middle = row.size() < 2 ? 0 : (row.size() + 1) / 2;
    row.insert(row.begin() + std::ptrdiff_t(middle), homeTab);

    for (const Ref<TabButton>& tab : tabContainer->node->GetAllBelow<TabButton>()) {
        tab->SetVisible(Contains(row, tab));
        tab->node->SetActive(tab->IsVisible());
    }
    for (const Ref<TabButton>& tab : row) {
        tab->SetDivider(tab != row.back());
        tab->node->SetAsLastSibling();
    }
    tabContainer->TabButtons = std::move(row);
    tabContainer->Init({}, "tab_bar"); // keeps the current page selected if it still has a tab
    tabContainer->RefreshTabStates();
}

bool LobbyFeatureBar::HandleEscape() {
    if (IsHome()) return false;
    SetActiveTab(HomeTabName, "escape");
    return true;
}

} // namespace client
