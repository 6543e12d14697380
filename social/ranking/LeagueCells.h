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
    /// Shows the player anew, when it is known who he is.
    void Refresh() override;

    /// Everything to be seen: it moves about in the row when a player climbs.
    platform::Ref<platform::OpacityGroup> Content;
    platform::Ref<platform::Node> RankContainer;
    /// Where the points of a match fly to.
    platform::Ref<platform::Node> MyScoreIcon;

private:
    void OnNewDataReceived() override;
    void OnRecycled() override { RankContainer->SetScale(1); } // it may have been in the middle of a movement
    void OnClicked();
    const class PlayerProfile* Profile() const; // none while it is not known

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
