#pragma once

#include "economy/chest_opened/ChestOpenedRewardItem.h"
#include "modes/leagues/LeagueBadgeView.h"
#include "services/social/LeagueReward.h"
#include "social/ranking/LeagueListView.h"
#include "ui/BaseDialog.h"

namespace client {

/// An ended season and the rewards that it granted.
struct EndedSeason {
    LeagueReward Reward;
    std::vector<game::Grant> GrantedRewards;
};

/// Presents the end of a season in slides: promotion or relegation, final standings, chest and next league.
class LeagueRewardsDialog : public AnswerDialog<bool> {
public:
    /// Grants the season's rewards, then shows the slides until the player closes them.
    static platform::Task<bool> Display(LeagueReward season, bool openLeagueDialogOnClose);
    static void Describe(platform::Description& d);

    void OnContinueClicked();

private:
    void Show() override;
    void Close() override;

    /// The slides of the dialog, in the order in which they are shown. Slides without content are skipped.
    enum class Slide { Intro, Standings, Chest, Rewards, Next, End };
    void OnTapRewardChest() { OnContinueClicked(); }
    bool HasContent(Slide which) const;
    platform::Task<void> ShowSlide(Slide next);
    void FillIntro();
    void FillLadder();
    void FillStandings();
    platform::Task<void> FillPodium(EventLeaderboard standings, LeagueTier tier);

    platform::Ref<StateSwitch> Slides, Outcome;
    platform::Ref<LeagueBadgeView> NewBadge;
    platform::Ref<LeagueListView> LeaderboardContents;
    platform::Ref<platform::Node> PodiumContainer;
    std::vector<platform::Ref<LeagueLeaderboardCell>> Podium; // the players in the first places
    bool hasPodium = false;
    platform::Ref<platform::Text> PlaceLabel, StandingsTitle, NewLeagueLabel;
    platform::Ref<platform::Image> RewardClosedChest, RewardOpenedChest;
    std::vector<platform::Ref<ChestOpenedRewardItem>> Rewards;
    std::vector<platform::Ref<LeagueTierListItem>> TierItems; // sorted, the highest league first

    Slide slide = Slide::Intro;
    bool isChangingSlide = false;
};

} // namespace client
