#pragma once

#include "social/profile/ExperienceBar.h"
#include "ui/widgets/ResourceWidget.h"
#include "ui/widgets/TextLabel.h"

namespace client {

/// The player's picture with his level, what he can spend, and the buttons that are always there.
class LobbyPlayerBar : public platform::Component {
public:
    /// Once: what is in it follows the player by itself.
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
