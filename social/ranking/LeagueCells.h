#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "social/profile/PlayerProfilePic.h"
#include "social/ranking/LeagueRows.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A player's row in a league's standings.
class LeagueLeaderboardCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

    void SetScore(int score);
    /// Updates the name and the picture, because the profile may be loaded after the row is shown.
    void Refresh() override;

    /// The visible part of the row. It moves within the row while the standings animate a change of rank.
    platform::Ref<platform::OpacityGroup> Content;
    platform::Ref<platform::Node> RankContainer;
    /// The icon at which the animation of the player's new points ends.
    platform::Ref<platform::Node> MyScoreIcon;

private:
    void OnNewDataReceived() override;
    // Resets the scale, because the row may be reused in the middle of an animation.
    void OnRecycled() override { RankContainer->SetScale(1); }
    void OnClicked();
    const class PlayerProfile* Profile() const; // returns null until the profile is loaded

    platform::Ref<StateSwitch> PlayeStateSwitch, ZoneStateSwitch, RankStateSwitch;
    std::vector<platform::Ref<platform::Text>> Ranklabels, ScoreLabel;
    platform::Ref<PlayerProfilePic> PlayerProfile;
    platform::Ref<platform::Text> NameLabel, RewardLabel;
    platform::Ref<platform::Node> RewardState;
    platform::Ref<platform::Image> RewardImage;
};

/// The line between two zones of the standings. The zones are promotion, staying in the league, and demotion.
class LeagueBreakerListItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;

    platform::Ref<platform::Node> PromotionState, DemotionState;
};

} // namespace client
