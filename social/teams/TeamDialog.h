#pragma once

#include "services/social/teams/Team.h"
#include "ui/BaseDialog.h"
#include "ui/tabs/TabContainer.h"

namespace client {

class ResourceWidget;
class TeamEmblem;

/// A page of the team dialog. A visible page is rendered again when the team changes.
class TeamPage : public TabContent {
public:
    void Display(const std::string& source) override {
        TabContent::Display(source);
        Render();
    }
    virtual void Render() = 0;
};

/// Shows the player's team and its chat. For a player without a team, shows the teams to join.
class TeamDialog : public AnswerDialog<bool> {
public:
    /// Shows the dialog, and completes when it is closed. The first time, shows a tutorial before the dialog.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

    static constexpr const char *TabNameChat = "ChatTab", *TabNameMyTeam = "MyTeam", *TabNameRequests = "Requests",
                                *TabNameEvent = "Event", *TabNameSearch = "Search";

    /// Animates coins that fly from a node to the coin counter at the top. Shows `amount` coins, up to a maximum.
    void AnimateCoinsToCounter(platform::Ref<platform::Node> from, int amount);
    /// Reduces the height of the dialog by this amount, for a page with little content. 0 restores the full height.
    void ReduceHeight(float height);
    float GetHeightReduction() const { return below->Size().y; }

private:
    void Show() override;
    /// Updates the tabs. If the player has joined or left a team, also returns to the initial tab.
    void OnTeamChanged();
    void ShowTabs();
    void OnInfoClicked();
    void OnHelpClicked();

    platform::Ref<TabContainer> Tabs;
    platform::Ref<TabButton> ChatTab, RequestsTab, EventTab;
    platform::Ref<platform::Text> TitleLabel;
    platform::Ref<TeamEmblem> Emblem;
    platform::Ref<ResourceWidget> Coins;
    platform::Ref<platform::Node> below;
    std::int64_t shownTeamId = -1;
};

} // namespace client
