#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "progression/achievements/Goals.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The mark of one tier on a RewardTrack. Shows the tier's points and rewards, and whether they can be claimed.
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

/// A progress bar with a mark for each tier of a goal.
class RewardTrack : public platform::Component {
public:
    void Show(const game::EntityTemplate& achievement);

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void PlaceMarks();
    /// Returns the fraction of the bar that is filled at this number of points.
    float ShareOf(int points) const;
    float PositionOf(int tier) const;
    void Fill(float share);

    game::GoalTrack goalTrack;
    platform::Ref<platform::Node> TrackFill;
    platform::Ref<RewardTrackMark> Mark;
    std::vector<platform::Ref<RewardTrackMark>> marks;
    std::vector<float> positions;
};

} // namespace client
