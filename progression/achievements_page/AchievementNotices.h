#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/Move.h"
#include "progression/achievements/Goals.h"

namespace client {

/// What achievements are, for who has not seen that page yet.
bool ShouldExplainAchievements();
platform::Task<void> ExplainAchievements();

/// Achievements with a reward that the player was not told of.
game::OpenGoals GetAchievementNotifications();

/// A banner that slides in when an achievement is reached, and out again. Touches pass through it.
class AchievementsNotification : public platform::Component {
public:
    /// One after the other, as long as there is news and there may be more, without those left out. Whether there was
    /// any.
    static platform::Task<bool> Display(int most = 99, std::set<int> leftOut = {});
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
