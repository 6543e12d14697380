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
    /// Updates the profile, which may be loaded after the row.
    void Refresh() override;

    /// The visible part of the row. It moves within the row while a player climbs.
    platform::Ref<platform::OpacityGroup> Content;
    platform::Ref<platform::Node> RankContainer;
    /// The target of a match's points, which fly there.
    platform::Ref<platform::Node> MyScoreIcon;

private:
    void OnNewDataReceived() override;
    void OnRecycled() override { RankContainer->SetScale(1); } // an animation may have been cut off
    void OnClicked();
    const class PlayerProfile* Profile() const; // null until it is loaded

    platform::Ref<StateSwitch> PlayeStateSwitch, ZoneStateSwitch, RankStateSwitch;
    std::vector<platform::Ref<platform::Text>> Ranklabels, ScoreLabel;
    platform::Ref<PlayerProfilePic> PlayerProfile;
    platform::Ref<platform::Text> NameLabel, RewardLabel;
    platform::Ref<platform::Node> RewardState;
    platform::Ref<platform::Image> RewardImage;
};

/// The line between two zones.
class LeagueBreakerListItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;

    platform::Ref<platform::Node> PromotionState, DemotionState;
};

} // namespace client
