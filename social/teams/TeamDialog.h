#pragma once

#include "services/social/teams/Team.h"
#include "ui/BaseDialog.h"
#include "ui/tabs/TabContainer.h"

namespace client {

class ResourceWidget;
class TeamEmblem;

/// A page of the team dialog. It is rendered again when the team changes while it is shown.
class TeamPage : public TabContent {
public:
    void Display(const std::string& source) override {
        TabContent::Display(source);
        Render();
    }
    virtual void Render() = 0;
};

/// The player's team with its chat, or the teams that the player could join.
class TeamDialog : public AnswerDialog<bool> {
public:
    /// Ends when the dialog is closed. The first time, a tutorial comes before it.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

    static constexpr const char *TabNameChat = "ChatTab", *TabNameMyTeam = "MyTeam", *TabNameRequests = "Requests",
                                *TabNameEvent = "Event", *TabNameSearch = "Search";

    /// Animates `amount` coins, up to a maximum, from a node to the counter at the top.
    void SpawnCoins(platform::Ref<platform::Node> from, int amount);
    /// Makes the card shorter, for a page that does not fill it.
    void ReduceHeight(float by);
    float GetHeightReduction() const { return below->Size().y; }

private:
    void Show() override;
    /// Updates the tabs. A different team begins with its first tab.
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
    std::int64_t shownTeam = -1;
};

} // namespace client
