#include "progression/word_levels/WordLevels.h"

#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "simulation/CommandRunner.h"
#include "state/Commands.h"
#include "state/Resources.h"
#include "state/WordStages.h"

namespace game {

TEST(WordLevelsTest, AStageKnowsTheOrderOfItsLevels) {
    client::TestTemplates templates;
    templates.Add(4, "e_stage", R"({"wordStage": {"wordLevels": [1, 2, 3, 2, 5]}})");
    const auto add = [&](int etid, int stage) -> EntityTemplate& {
        auto& level = templates.Add(etid, fmt::format("e_level_{}", etid));
        level.mutable_components()->mutable_derived()->set_word_level_stage_parent(stage);
        return level;
    };
    auto &repeatedLevel = add(2, 4), &last = add(5, 4), &levelWithoutStage = add(9, 0);
    EXPECT_EQ(GetIndexInLevel(templates, repeatedLevel), 1);
    EXPECT_EQ(GetNextLevel(templates, repeatedLevel), &last) << "the last occurrence of a repeated level counts";
    EXPECT_FALSE(IsLastLevel(templates, repeatedLevel));
    EXPECT_TRUE(IsLastLevel(templates, last));
    EXPECT_EQ(GetNextLevel(templates, last), nullptr);
    EXPECT_EQ(GetStageForLevel(templates, levelWithoutStage), nullptr);
    EXPECT_EQ(WordLevelToName(7), "e_word_level_0007");
}

TEST(WordLevelsTest, DisconnectedWordsDoNotCountForStars) {
    WordLevelComponent level;
    for (int i = 0; i < 10; ++i) level.add_answers("word");
    EXPECT_EQ(GetStarThresholds(level), (std::array{3, 5, 8}));
    for (int i = 0; i < 2; ++i) level.mutable_primary_layout()->add_words()->set_is_disconnected(true);
    EXPECT_EQ(GetStarThresholds(level), (std::array{2, 4, 6}));
}

TEST(WordLevelsTest, EachStarOfADailyPuzzlePaysOnce) {
    const auto templates = std::make_shared<client::TestTemplates>();
    templates->Add(KnownETs::GlobalTuningEtid, "e_global_tuning",
                   R"({"globalTuning": {"dailyPuzzleGrants": [{"grantAmount": 10}, {"grantAmount": 20},
                                                             {"grantAmount": 30}]}})");
    LivePlayer player{templates};
    EXPECT_FALSE(GetDailyPuzzleReward(player, 3));
    player.record.mutable_daily_puzzle()->set_one_star_rewarded(true);
    EXPECT_FALSE(GetDailyPuzzleReward(player, 0));
    EXPECT_EQ(GetDailyPuzzleReward(player, 1)->grant_amount(), 0);
    EXPECT_EQ(GetDailyPuzzleReward(player, 3)->grant_amount(), 50);
}

TEST(WordLevelsTest, AStagePaysOnce) {
    const auto templates = std::make_shared<client::TestTemplates>();
    templates->Add(KnownETs::Coins, "e_resource_coin", R"({"resource": {"storage": 1, "maxValue": 1000}})");
    templates->Add(8, "e_gift", R"({"grantList": {"grants": [
        {"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 5}]}})");
    const auto& stage = templates->Add(4, "e_stage", R"({"wordStage": {"stageId": 1, "completionRewardEtid": 8}})");
    templates->Add(5, "e_poor_stage", R"({"wordStage": {"stageId": 2}})");
    LivePlayer player{templates};
    CommandTable commands;
    AddWordLevelCommands(commands);
    const auto claim = [&](int etid) {
        auto command = CreateClaimStageRewardCommand(etid);
        CommandStamps().Stamp(command, platform::UtcClock::now());
        return RunCommand(commands, player, command);
    };
    EXPECT_EQ(claim(4).error_message(), "Couldn't find persistent state");
    EXPECT_EQ(claim(5).error_message(), "Stage had no rewards");
    EXPECT_EQ(claim(8).error_message(), "Entity template wasn't a stage 8");
    StartStage(player, stage).mutable_persistent_data()->mutable_word_stage();
    EXPECT_EQ(claim(4).claim_stage_reward().grants(0).grant_amount(), 5);
    EXPECT_EQ(claim(4).error_message(), "duplicate reward claimed");
    EXPECT_EQ(GetCoins(player, platform::UtcClock::now()), 5);
}

} // namespace game
