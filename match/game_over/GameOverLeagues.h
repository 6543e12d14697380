#pragma once

#include "social/ranking/LeagueListView.h"

namespace client {

/// Shows how the points of a match move the player up in the league.
class GameOverLeagues : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Prepares the league's list for the points of this match. Returns false if there are no points, or no league that
    /// counts them.
    bool SetupLeaguesLeaderboard(int points);
    /// Flies the points from `start` into the league. Completes when the player continues.
    platform::Task<void> PlayLeagueRewardsAnimation(platform::Vec3 start);

private:
    void OnLeaguesContinueClicked() { leaguesContinue.Resolve(); }

    platform::Ref<platform::OpacityGroup> leaguesContent, leaguesContinueButton;
    platform::Ref<LeagueListView> leaguesListView;
    platform::Ref<platform::Node> leaguesRewardIcon;
    platform::Promise<void> leaguesContinue;
    std::optional<int> score; // the player's new score
    bool isListReady = false;
};

} // namespace client
