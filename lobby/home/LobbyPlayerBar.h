#pragma once

#include "social/profile/ExperienceBar.h"
#include "ui/widgets/ResourceWidget.h"
#include "ui/widgets/TextLabel.h"

namespace client {

/// The player's picture, level and resources, and the buttons that are always there.
class LobbyPlayerBar : public platform::Component {
public:
    /// Called once; the contents then update by themselves.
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
