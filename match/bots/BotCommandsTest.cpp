#include "match/bots/BotCommands.h"
#include "content/PackedContent.h"
#include "content/TestTemplates.h"
#include "state/LivePlayer.h"

#include <gtest/gtest.h>

namespace game::test {

TEST(BotRatingTest, BotStrengthFollowsThePlayersRating) {
    LivePlayer player{client::PackedTemplates()};
    EXPECT_EQ(ChooseBotByRating(player), 0) << "no bot is chosen by rating for the first match";
    (*player.record.mutable_player_stats())["Easy"].set_games_played(1);
    const struct {
        int rating;
        const char* botName;
    } cases[] = {{0, "e_bot_difficulty_easy"}, {9999, "e_bot_difficulty_very_hard"}};
    for (const auto& [rating, botName] : cases) {
        player.record.set_my_elo(rating);
        EXPECT_EQ(player.Templates().GetEntityTemplateName(ChooseBotByRating(player)), botName);
    }
}

} // namespace game::test
