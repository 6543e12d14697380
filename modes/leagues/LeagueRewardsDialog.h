#pragma once

#include "economy/chest_opened/ChestOpenedRewardItem.h"
#include "modes/leagues/LeagueBadgeView.h"
#include "services/social/LeagueReward.h"
#include "social/ranking/LeagueListView.h"
#include "ui/BaseDialog.h"

namespace client {

/// A season and what it brought, which the player has already.
struct EndedSeason {
    LeagueReward Reward;
    std::vector<game::Grant> Given;
};

/// How the season went: up or down, the last standings, a chest, and the league to come.
class LeagueRewardsDialog : public AnswerDialog<bool> {
public:
    /// Gives the player what the season brings, then shows it. Ends when he has seen enough.
    static platform::Task<bool> Display(LeagueReward season, bool openLeagueDialogOnClose);
    static void Describe(platform::Description& d);

    void OnContinueClicked();

private:
    void Show() override;
    void Close() override;

    /// In this order; what there is not is left out.
    enum class Slide { Intro, Standings, Chest, Rewards, Next, End };
    void OnTapRewardChest() { OnContinueClicked(); }
    bool Has(Slide which) const;
    platform::Task<void> Turn(Slide next);
    void FillIntro();
    void FillLadder();
    void FillStandings();
    platform::Task<void> FillPodium(EventLeaderboard standings, LeagueTier tier);

    platform::Ref<StateSwitch> Slides, Outcome;
    platform::Ref<LeagueBadgeView> NewBadge;
    platform::Ref<LeagueListView> LeaderboardContents;
    platform::Ref<platform::Node> PodiumContainer;
    std::vector<platform::Ref<LeagueLeaderboardCell>> Podium; // the first places
    bool hasPodium = false;
    platform::Ref<platform::Text> PlaceLabel, StandingsTitle, NewLeagueLabel;
    platform::Ref<platform::Image> RewardClosedChest, RewardOpenedChest;
    std::vector<platform::Ref<ChestOpenedRewardItem>> Rewards;
    std::vector<platform::Ref<LeagueTierListItem>> TierItems; // the highest one first

    Slide slide = Slide::Intro;
    bool isTurning = false;
};

} // namespace client
