#pragma once

#include "social/profile/ExperienceBar.h"
#include "ui/widgets/ResourceWidget.h"
#include "ui/widgets/TextLabel.h"

namespace client {

/// The bar at the top of the home screen: the player's picture, level and resources, and buttons such as settings.
class LobbyPlayerBar : public platform::Component {
public:
    /// Fills the bar. From then on, it updates automatically.
    void Init();
    static void Describe(platform::Description& d);

private:
    void Render();
    void RenderEditBadges();

    void OnProfileClicked();
    void OnEditClicked();
    void OnStatsClicked();
    void OnMOTDButtonClicked();
    void OnSettingsClicked();

    platform::Ref<platform::Node> ProfileIcon, EditButton, StatsButton, MOTDButton, editNewBadge, editNewDot,
        coinStoreBadge, coinFreeBadge, playerNameContainer;
    platform::Ref<ExperienceBar> xpProgressContainer;
    platform::Ref<platform::Text> LevelText;
    platform::Ref<TextLabel> NameText;
    platform::Ref<ResourceWidget> Coins, Gems;
};

} // namespace client
