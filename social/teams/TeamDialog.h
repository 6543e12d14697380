#pragma once

#include "services/social/teams/Team.h"
#include "ui/BaseDialog.h"
#include "ui/tabs/TabContainer.h"

namespace client {

class ResourceWidget;
class TeamEmblem;

/// One page of the team dialog. It is filled anew whenever the team has changed while it is in front.
class TeamPage : public TabContent {
public:
    void Display(const std::string& source) override {
        TabContent::Display(source);
        Render();
    }
    virtual void Render() = 0;
};

/// Everything about teams: the player's own with its chat, or those that he could join.
class TeamDialog : public AnswerDialog<bool> {
public:
    /// Ends when it is closed. Whoever opens it first is told what teams are.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

    static constexpr const char *TabNameChat = "ChatTab", *TabNameMyTeam = "MyTeam", *TabNameRequests = "Requests",
                                *TabNameEvent = "Event", *TabNameSearch = "Search";

    /// Lets so many coins fly from there to the counter at the top.
    void SpawnCoins(platform::Ref<platform::Node> from, int amount);
    /// For a page that does not fill the card.
    void Shorten(float by);
    float ShortenedBy() const { return below->Size().y; }

private:
    void Show() override;
    /// The tabs that he has now. In another team than before he begins with the first of them.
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
