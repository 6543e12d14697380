#include "services/social/PlayerProfile.h"
#include "game/GameTest.h"

namespace client {

TEST_F(RunningGameTest, ParsesLeagueRewardsAndHelpRequests) {
    const auto profile = PlayerProfile::Parse(*ParseJsonObject(R"({
        "PlayerId": 7,
        "SocialNetworkSettings": {"FacebookSettings": {"FacebookId": 99, "FirstName": "Ann"}},
        "LeagueRewards": [
            {"Season": 4, "Position": 1, "CompletedLeague": "bronze", "NewLeague": "silver", "DidPromote": true,
             "FinalLeaderboard": {"EventId": 3, "Scores": [{"PlayerId": 5, "Score": 40}, {"PlayerId": 7, "Score": 30}]},
             "RewardTier": {"ThresholdType": 0, "StartThreshold": 0, "EndThreshold": 2, "Rewards": {"Grants": [
                 {"grantType": "ResourceGrant", "grantSubjectId": "e_resource_coin", "grantAmount": 9},
                 {"grantType": "LeagueScoreGrant", "grantSubject": "WinEasyMatch"}]}}},
            {"Season": 3, "Claimed": true},
            {"Season": 2, "RewardTier": {"ThresholdType": 0, "Rewards": {"Grants": [{"grantType": "Nonsense"}]}}},
            "nothing"],
        "TeamMemberState": {"RequestState": {"Types": {"CoinRequest": {"RecentSends": [100, "x", 200]}}}}})"));
    ASSERT_EQ(profile.LeagueRewards.size(), 2u) << "invalid rewards are skipped";
    const LeagueReward& lastReward = profile.LeagueRewards.front();
    ASSERT_TRUE(lastReward.Reward);
    ASSERT_EQ(lastReward.Reward->Rewards.size(), 2u);
    EXPECT_EQ(lastReward.Reward->Rewards[0].grant_amount(), 9);
    EXPECT_EQ(lastReward.Reward->Rewards[1].grant_subject(), "WinEasyMatch");
    ASSERT_TRUE(lastReward.FinalLeaderboard && lastReward.FinalLeaderboard->Me);
    EXPECT_EQ(lastReward.FinalLeaderboard->Me->Rank, 1);
    EXPECT_TRUE(profile.LeagueRewards[1].Claimed);
    ASSERT_TRUE(profile.TeamState);
    EXPECT_EQ(profile.TeamState->StateByType.at("CoinRequest").RecentSends, (std::vector<std::int64_t>{100, 200}));
    ASSERT_TRUE(profile.FacebookUser);
    EXPECT_EQ(profile.FacebookUser->FirstName, "Ann");
}

} // namespace client
