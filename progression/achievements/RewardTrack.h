#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "progression/achievements/ClaimButton.h"
#include "progression/achievements/Goals.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A goal on a RewardTrack: how many points it takes, what it pays, and whether that waits or was taken.
class RewardTrackMark : public platform::Component {
public:
    enum class State { Ahead, Waiting, Taken };
    void Show(State state, int goal, const std::vector<game::Grant>& rewards);
    static void Describe(platform::Description& d);

private:
    platform::Ref<StateSwitch> markState;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems;
    platform::Ref<platform::Text> goalText;
};

/// Goals along a bar that fills from one to the next, each with its reward, and a button that fetches what waits.
///
///     <RewardTrack name="track"/>      track->Show(*achievement);
///
/// The marks stand at equal distances, or where the layout says: positions=".2,.5,1".
class RewardTrack : public platform::Component {
public:
    /// A content record with an achievement: it pays by ClaimNext.
    void Show(const game::EntityTemplate& achievement);
    /// Any other track, with what each goal pays. Without a claim the button is gone.
    void Show(game::GoalTrack track, std::vector<std::vector<game::Grant>> rewards, ClaimButton::Claim claim = {});

    platform::Ref<ClaimButton> Claim; // may be missing

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void PlaceMarks();
    /// How much of the bar that many points fill.
    float ShareOf(int points) const;
    float PositionOf(int goal) const;
    void Fill(float share);

    game::GoalTrack shown;
    platform::Ref<platform::Node> TrackFill;
    platform::Ref<platform::Text> ProgressText;
    platform::Ref<RewardTrackMark> Mark;
    std::vector<platform::Ref<RewardTrackMark>> marks;
    std::vector<float> positions;
};

} // namespace client
