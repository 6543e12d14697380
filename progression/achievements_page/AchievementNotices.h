#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/Move.h"
#include "progression/achievements/Goals.h"

namespace client {

/// Whether the player has not seen the achievements tutorial yet.
bool ShouldExplainAchievements();
platform::Task<void> ExplainAchievements();

/// Returns the achievements that have a reward to claim and of which the player was not notified yet. Leaves out those
/// for which the content allows no notifications.
game::OpenGoals GetAchievementNotifications();

/// A banner that slides in when the player has reached an achievement, and then slides out. It does not react to
/// touches.
class AchievementsNotification : public platform::Component {
public:
    /// Shows the banner for up to `maxNotices` achievements, one after the other. Skips those in `excludedGoals`.
    /// Returns false if no banner was shown, for example because another one is still visible.
    static platform::Task<bool> Display(int maxNotices = 99, std::set<int> excludedGoals = {});
    static void Describe(platform::Description& d);

private:
    platform::Task<void> Show(int achievementEtid);

    platform::Ref<platform::OpacityGroup> notifContainer;
    platform::Ref<platform::Node> notifIcon;
    platform::Ref<platform::Text> notifNameText, notifDescext;
    std::vector<platform::Ref<platform::Node>> tierBanners;
    float notifStartY = 0, notifOffsetY = 0, notifAnimDuration = .3f, notifStayDuration = 2;
};

struct Features;
void RegisterAchievementNotices(Features& features);

} // namespace client
