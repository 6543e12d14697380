#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "progression/achievements/Goals.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A tier on a RewardTrack: its points, its rewards, and whether they can be claimed.
class RewardTrackMark : public platform::Component {
public:
    enum class State { Unreached, Claimable, Claimed };
    void Show(State state, const std::string& points, const game::AchievementTierGoal& goal);
    static void Describe(platform::Description& d);

private:
    platform::Ref<StateSwitch> markState;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems;
    platform::Ref<platform::Text> goalText;
};

/// The tiers of a goal along a progress bar, each with its reward.
///
///     <RewardTrack name="track"/>      track->Show(*achievement);
///
/// The marks stand at equal distances, or where the layout says: positions=".2,.5,1".
class RewardTrack : public platform::Component {
public:
    void Show(const game::EntityTemplate& achievement);

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void PlaceMarks();
    /// Returns the share of the bar that these points fill.
    float ShareOf(int points) const;
    float PositionOf(int goal) const;
    void Fill(float share);

    game::GoalTrack goalTrack;
    platform::Ref<platform::Node> TrackFill;
    platform::Ref<RewardTrackMark> Mark;
    std::vector<platform::Ref<RewardTrackMark>> marks;
    std::vector<float> positions;
};

} // namespace client
