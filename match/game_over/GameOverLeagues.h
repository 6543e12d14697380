#pragma once

#include "social/ranking/LeagueListView.h"

namespace client {

/// Shows how the points of a match move the player up in the league.
class GameOverLeagues : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Fills in the league's ranking. Returns false if the match has earned no points, or if the player is not in a
    /// league now.
    bool SetupLeaguesLeaderboard(int points);
    /// Shows the league and lets the points fly into it from `start`. Completes when the player continues.
    platform::Task<void> PlayLeagueRewardsAnimation(platform::Vec3 start);

private:
    void OnLeaguesContinueClicked() { leaguesContinue.Resolve(); }

    platform::Ref<platform::OpacityGroup> leaguesContent, leaguesContinueButton;
    platform::Ref<LeagueListView> leaguesListView;
    platform::Ref<platform::Node> leaguesRewardIcon;
    platform::Promise<void> leaguesContinue;
    std::optional<int> score; // the player's score in the league, with the points of this match
    bool isListReady = false;
};

} // namespace client
