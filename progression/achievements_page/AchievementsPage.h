#pragma once

#include "platform/draw/Text.h"
#include "progression/achievements_page/AchievementsUI.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/tabs/TabContent.h"

namespace client {

struct Features;
/// The page of home with all achievements, its tab, and what tells of them.
void RegisterAchievementsPage(Features& features);

/// Behind the tab: made when it is first looked at.
class AchievementsTabContent : public BaseHomeTabContent {
public:
    static void Describe(platform::Description& d) { BaseHomeTabContent::Describe(d); }
    void Display(const std::string& source) override;
};

/// Who the player is, the way to his trophies, and the list.
class AchievementsPage : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Display();

private:
    void OnCreated() override;
    void Render();
    void OnSortSelected(int index);
    void OnHelpClicked();
    void OnTrophyRoomClicked();
    /// The experience that came with it fills the bar, which may bring a new level.
    platform::Task<void> ShowClaim(ClaimButton::Grants given);

    platform::Ref<AchievementsUI> achievementsUI;
    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<ExperienceBar> experience;
    platform::Ref<platform::Node> trophyRoomBadge;
    platform::Ref<platform::Text> trophyRoomBadgeLabel, levelText;
    std::vector<platform::Ref<StateSwitch>> sortItems; // selected, other
};

/// Beside the tab: how much waits there.
class AchievementsTabBadge : public platform::Component {
public:
    static void Describe(platform::Description&) {}

private:
    void OnFirstFrame() override;
    void Render();
};

} // namespace client
