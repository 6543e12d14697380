#include "match/rules/TurnTexts.h"

#include "app/util/LocalText.h"
#include "match/rules/TestBoard.h"

#include <gtest/gtest.h>

namespace game::test {

TEST(TurnTextsTest, NameTheTurnAndTheWinner) {
    client::SetLocalTextSource([](std::string_view key, const client::Substitutions& substitutions) {
        std::string text(key);
        for (const auto& [name, value] : substitutions) text += fmt::format(" {}={}", name, value);
        return text;
    });
    QuibbletTurn turn;
    turn.set_player_id(me);
    turn.set_total_score(1);
    EXPECT_EQ(GenerateMoveDescription(turn, me), "player_turn_description_single score=1");
    turn.set_total_score(0);
    EXPECT_EQ(GenerateMoveDescription(turn, opponent), "opponent_turn_description score=0");
    EXPECT_EQ(GeneratePushNotifText(turn, "Ann", 1, false), "pn_your_move");
    EXPECT_EQ(GeneratePushNotifText(turn, "Ann", 2, false), "pn_turn_scored name=Ann points=0");
    EXPECT_EQ(GeneratePushNotifTitle("Ann", 2, true), "pn_challenge_played name=Ann");

    auto state = MakeBoard(1, 1, {}, -3);
    FindPlayer(state, me)->set_score(1234);
    const struct {
        const char* name;
        std::int64_t winner;
        std::string expected;
    } cases[] = {
        {"a draw", 0, "game_complete_draw scorePlayer1=1,234 scorePlayer2=0"},
        {"the player", me,
         "game_complete_win winningPlayerScore=1,234 losingPlayerScore=0 winningPlayerScreenName=Ann"},
        {"the bot", -3,
         "game_complete_win winningPlayerScore=0 losingPlayerScore=1,234 winningPlayerScreenName=bot_name"},
        {"another player", 99, "game_complete_generic"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(GenerateCompleteDescription(state, me, c.winner, "Ann"), c.expected);
    }
    client::SetLocalTextSource({});
}

} // namespace game::test
