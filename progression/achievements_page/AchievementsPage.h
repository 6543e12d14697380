#pragma once

#include "platform/draw/Text.h"
#include "progression/achievements_page/AchievementsUI.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/tabs/TabContent.h"

namespace client {

struct Features;
/// Registers the achievements tab of the home screen, its page and its notifications.
void RegisterAchievementsPage(Features& features);

/// Creates the AchievementsPage when the tab is first opened, and shows it.
class AchievementsTabContent : public BaseHomeTabContent {
public:
    static void Describe(platform::Description& d) { BaseHomeTabContent::Describe(d); }
    void Display(const std::string& source) override;
};

/// The achievements page. Shows the player's profile, a button that opens the trophy room, and the list of
/// achievements.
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
    platform::Task<void> ShowClaim(ClaimButton::Grants grants);

    platform::Ref<AchievementsUI> achievementsUI;
    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<ExperienceBar> experience;
    platform::Ref<platform::Node> trophyRoomBadge;
    platform::Ref<platform::Text> trophyRoomBadgeLabel, levelText;
    std::vector<platform::Ref<StateSwitch>> sortItems; // states: "selected", "other"
};

/// The badge on the achievements tab. Shows the number of rewards to claim.
class AchievementsTabBadge : public platform::Component {
public:
    static void Describe(platform::Description&) {}

private:
    void OnFirstFrame() override;
    void Render();
};

} // namespace client
