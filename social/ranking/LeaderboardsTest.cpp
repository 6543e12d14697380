#include "social/ranking/Leaderboards.h"
#include "game/GameTest.h"
#include "services/social/SocialManager.h"

namespace client {

class LeaderboardsTest : public RunningGameTest {};

TEST_F(LeaderboardsTest, FriendsWithTheSameRatingShareARank) {
    json::array friends{json::value()}; // one invalid entry must not hide the valid ones
    for (const int rating : {1900, 1800, 1800, 1700})
        friends.push_back({{"PlayerId", 100 + std::int64_t(friends.size())},
                           {"AppId", 47},
                           {"ScreenName", "Somebody"},
                           {"AvatarUrl", "Avatar:Owl"},
                           {"ClientTrustedMeta", fmt::format(R"({{"ELO":{}}})", rating)}});
    ServiceLocator::Social->AddFriends(&friends);
    WrapErrors(LeaderboardDialog::Display("elo"));
    RunUntilIdle();
    std::multiset<std::string> ranks;
    for (const platform::Text* text : driver.Find("LeaderboardDialog/Scroller")->GetAllBelow<platform::Text>())
        if (text->node->Name() == "Rank" && text->node->IsActiveInTree()) ranks.insert(text->GetText());
    EXPECT_EQ(ranks, (std::multiset<std::string>{"1", "2", "2", "4", "5"}));
}

TEST_F(LeaderboardsTest, BotsHaveTheRatingShownOnTheirCard) {
    json::array friends;
    friends.push_back(
        {{"PlayerId", 100}, {"AppId", 47}, {"ScreenName", "Robin"}, {"AvatarUrl", "Avatar:Owl"}, {"Country", "BOT"}});
    ServiceLocator::Social->AddFriends(&friends);
    GameState::Player->record.set_my_elo(1000);
    WrapErrors(LeaderboardDialog::Display("elo"));
    RunUntilIdle();
    std::multiset<std::string> scores;
    for (const platform::Text* text : driver.Find("LeaderboardDialog/Scroller")->GetAllBelow<platform::Text>())
        if (text->node->Name() == "PlayerScore" && text->node->IsActiveInTree()) scores.insert(text->GetText());
    EXPECT_EQ(scores, (std::multiset<std::string>{"1,000", "930"}));
}

} // namespace client
