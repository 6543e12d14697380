#include "match/rules/BotDelay.h"

#include "app/util/Lists.h"

#include <gtest/gtest.h>

namespace game::test {

TEST(BotDelayTest, DependsOnTheKindOfMatch) {
    BotTurnDelayTuning tuning;
    const auto set = [](Int32Range& range, int min, int max) {
        range.set_min(min);
        range.set_max(max);
    };
    set(*tuning.mutable_online_bot_delay_range_seconds(), 100, 103);
    set(*tuning.mutable_offline_bot_delay_range_seconds(), 200, 203);
    set((*tuning.mutable_mode_difficulty_bot_delay_range_seconds())["normal_easy"], 40, 40);

    const struct {
        const char* name;
        const BotTurnDelayTuning* tuning;
        BotDelayContext match;
        int shortest, longest;
    } cases[] = {
        {"without tuning", nullptr, {.isDuel = true}, 30, 30},
        {"an easy match", &tuning, {"Normal", "Easy"}, 40, 40},
        {"a medium match, online", &tuning, {.mode = "Normal", .difficulty = "Medium", .isBotOnline = true}, 100, 102},
        {"a medium match, offline", &tuning, {"Normal", "Medium"}, 200, 202},
        {"a duel begins", &tuning, {.turnCount = 3, .isDuel = true}, 22, 28},
        {"a duel goes on", &tuning, {.turnCount = 5, .isDuel = true}, 17, 20},
        {"a later duel turn", &tuning, {.turnCount = 6, .botLetters = 3, .isDuel = true}, 15, 20},
        {"the bot's last letters", &tuning, {.turnCount = 10, .botLetters = 2, .isDuel = true}, 10, 15},
    };
    client::Random random(1);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        std::set<int> delays;
        for (int i = 0; i < 200; ++i) delays.insert(GenerateBotTurnRandomizedDelay(c.tuning, c.match, random));
        EXPECT_EQ(*delays.begin(), c.shortest);
        EXPECT_EQ(*delays.rbegin(), c.longest);
    }
}

TEST(BotDelayTest, ABotKeepsItsDelayForAWhile) {
    BotDelayTuning tuning;
    for (const int seconds : {60, 300, 900}) tuning.add_delay_sequence_seconds(seconds);
    tuning.set_num_initial_matches(2);
    tuning.set_initial_match_delay_seconds(10);
    BotDelayState state;
    state.set_next_index(4);
    auto& known = (*state.mutable_bot_delay_states())[55];
    known.set_delay_seconds(77);
    *known.mutable_delay_expiration() = ToTimestamp(platform::UnixEpoch + std::chrono::hours(1));

    const struct {
        const char* name;
        std::int64_t bot;
        int matches, hour, seconds;
        bool isNew;
    } cases[] = {
        {"known", 55, 0, 0, 77, false},
        {"in the first matches", 56, 1, 0, 10, false},
        {"the next of the sequence", 56, 2, 0, 300, true},
        {"expired", 55, 2, 1, 300, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const auto delay = TryGetExperimentalBotDelay(tuning, state, c.bot, c.matches,
                                                      platform::UnixEpoch + std::chrono::hours(c.hour));
        ASSERT_TRUE(delay);
        EXPECT_EQ(delay->seconds, c.seconds);
        EXPECT_EQ(delay->isNew, c.isNew);
    }
    tuning.clear_delay_sequence_seconds();
    EXPECT_FALSE(TryGetExperimentalBotDelay(tuning, state, 56, 2, platform::UnixEpoch));
}

} // namespace game::test
