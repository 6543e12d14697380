#include "match/rules/PracticeMatches.h"

#include "platform/core/Log.h"

#include <gtest/gtest.h>

namespace game::test {

namespace {

Time At(int second) { return platform::UnixEpoch + std::chrono::seconds(second); }

class PracticeMatchesTest : public testing::Test {
protected:
    void Begin(const std::string& id, const std::string& rematchOf = {},
               LocalMatchType type = LocalMatchType::Practice) {
        BeginPracticeMatchCommand command;
        command.set_type(type);
        command.set_unique_id(id);
        command.set_rematch_id(rematchOf);
        command.set_initial_turn_description("begun");
        BeginPracticeMatch(player, command, At(1));
    }
    void Complete(const std::string& id, int second) {
        CompletePracticeMatchCommand command;
        command.set_unique_id(id);
        command.mutable_match_state()->set_level_id("final");
        EXPECT_TRUE(CompletePracticeMatch(player, command, At(second)));
    }
    std::set<std::string> MatchIds() const {
        std::set<std::string> ids;
        for (const auto& [id, match] : player.practice_matches()) ids.insert(id);
        return ids;
    }

    Player player;
};

using Ids = std::set<std::string>;

} // namespace

TEST_F(PracticeMatchesTest, ARematchReplacesTheOldMatch) {
    Begin("a");
    Begin("b");
    Begin("c", "a");
    EXPECT_EQ(MatchIds(), (Ids{"b", "c"}));
    Complete("b", 2);
    Begin("b");
    EXPECT_EQ(player.practice_matches().at("b").status(), MatchInProgress);
}

TEST_F(PracticeMatchesTest, AnUpdateChangesOnlyWhatItNames) {
    Begin("a");
    UpdatePracticeMatchCommand update;
    update.set_unique_id("a");
    update.mutable_match_state()->set_level_id("new");
    UpdatePracticeMatch(player, update, At(5));
    const auto& match = player.practice_matches().at("a");
    EXPECT_EQ(match.save_state().level_id(), "new");
    EXPECT_EQ(match.turn_count(), 0);
    EXPECT_EQ(match.last_move_description(), "begun");
    EXPECT_EQ(match.last_move_on(), 5);

    update.set_advance_turn_counter(true);
    update.set_move_description("moved");
    UpdatePracticeMatch(player, update, At(6));
    EXPECT_EQ(match.turn_count(), 1);
    EXPECT_EQ(match.last_move_description(), "moved");

    update.set_unique_id("gone");
    const platform::LogRecorder log;
    UpdatePracticeMatch(player, update, At(7));
    EXPECT_EQ(log.Count("Tried to update match gone but it didn't exist"), 1);
    EXPECT_EQ(MatchIds(), Ids{"a"});
}

TEST_F(PracticeMatchesTest, TheTwoLatestFinishedMatchesStay) {
    for (const char* id : {"a", "b", "c", "running"}) Begin(id);
    Begin("journey", {}, LocalMatchType::DuelsJourney);
    Complete("journey", 5);
    Complete("b", 10);
    Complete("a", 20);
    Complete("c", 30);
    EXPECT_EQ(MatchIds(), (Ids{"a", "c", "journey", "running"}))
        << "the match of a journey is kept, since the journey may not have counted it yet";
    EXPECT_EQ(player.practice_matches().at("c").save_state().level_id(), "final");
    EXPECT_FALSE(CompletePracticeMatch(player, {}, At(40)));

    ClearRecentPracticeMatches(player);
    EXPECT_EQ(MatchIds(), (Ids{"journey", "running"}));
}

TEST_F(PracticeMatchesTest, TheMatchThatJustEndedIsKeptEvenIfTheClockWasWrong) {
    for (const char* id : {"a", "b", "c"}) Begin(id);
    Complete("a", 1000);
    Complete("b", 2000);
    Complete("c", 30);
    EXPECT_EQ(MatchIds(), (Ids{"b", "c"}));
}

TEST_F(PracticeMatchesTest, TheMiniMatchLeavesNoMatchBehind) {
    Begin("mini");
    player.add_ftue_levels("next");
    CompleteMiniMatch(player, 1);
    EXPECT_TRUE(player.practice_matches().empty());
    EXPECT_EQ(player.ftue_levels_size(), 1);
    CompleteMiniMatch(player, 2);
    EXPECT_EQ(player.ftue_levels_size(), 0);
    EXPECT_EQ(player.counters().at("MiniMatchesCompleted"), 2);
    EXPECT_EQ(player.counters().at("MatchesCompleted"), 3);
}

} // namespace game::test
