#pragma once

#include "social/ranking/LeagueListView.h"

namespace client {

/// The points that a match brings fly into the player's league, and he climbs there.
class GameOverLeagues : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Whether he has a league that counts them.
    bool SetupLeaguesLeaderboard(int points);
    /// From where they are shown. Ends when he has seen enough.
    platform::Task<void> PlayLeagueRewardsAnimation(platform::Vec3 start);

private:
    void OnLeaguesContinueClicked() { leaguesContinue.Resolve(); }

    platform::Ref<platform::OpacityGroup> leaguesContent, leaguesContinueButton;
    platform::Ref<LeagueListView> leaguesListView;
    platform::Ref<platform::Node> leaguesRewardIcon;
    platform::Promise<void> leaguesContinue;
    std::optional<int> score; // his new one
    bool isListReady = false;
};

} // namespace client
