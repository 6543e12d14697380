#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "state/AdOffers.h"
#include "state/BonusWords.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/FtueBoards.h"
#include "state/ProfileMetadata.h"
#include "state/PuzzleDates.h"
#include "state/Resources.h"
#include "state/SubscriberRewards.h"
#include "state/TestHook.h"

#include <gtest/gtest.h>

namespace game {

using namespace std::chrono_literals;
using client::ServiceLocator;

class PlayerRulesTest : public testing::Test {
protected:
    PlayerRulesTest() {
        platform::Devices::Use({});
        ServiceLocator::Time = std::make_shared<client::TimeManager>();
        ServiceLocator::Preferences = std::make_shared<client::PlayerPreferencesManager>();
        templates->Add(KnownETs::GlobalTuningEtid, "e_tuning", R"({"globalTuning": {
            "bonusWordGrants": [
                {"wordLength": 6, "grants": [{"grantType": "ResourceGrant", "grantSubjectId": 71609, "grantAmount": 5}]},
                {"wordLength": 4, "grants": [{"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 10}]}],
            "bonusWordTimePeriod": 3600, "bonusWordGlobalLimit": 10, "bonusWordLevelLimit": 5,
            "keepStreakTuning": {"costs": [{"minStreak": 2, "maxStreak": 4, "coinCost": 10}, {"minStreak": 5, "coinCost": 15}]},
            "matchWaitingRvDailyLimit": 2,
            "subscriberRewardGrantList": 1, "subscriberRewardGrantFrequencySeconds": 86400,
            "subscriberRewardGrantDetails": {"daily": {"grantList": 2, "grantFrequencySeconds": 100}},
            "rvBeforeTurn": {"triggerAmt": 3, "tuningOptions": [{"surfaceChancePercent": 100, "limitPerDay": 1,
                "requirements": [{"requirementType": "FlagRequirement", "checkSubject": "often", "checkAmount": 1}]}]}}})");
        templates->Add(1, "e_usual", R"({"grantList": {"grants": [
            {"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 50}]}})");
        templates->Add(2, "e_daily", R"({"grantList": {"grants": [
            {"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 7}]}})");
        InitializeExperiments(*player, "{}");
        client::GameState::Player = player;
    }

    void SetVariant(const std::string& experiment, int variant) {
        player->experiments->ReceiveTarnwickConfig({{experiment, std::to_string(variant)}});
    }
    void SetMatchesStarted(const char* counter, int count) {
        SetCounter(*player, "MatchesStarted", count);
        SetCounter(*player, counter, count);
    }

    const Time now = platform::StartOf(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2)) + 10h;
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    const std::shared_ptr<LivePlayer> player = std::make_shared<LivePlayer>(templates);
};

TEST_F(PlayerRulesTest, BonusWordsPayWithinTheirLimits) {
    WordLevelPersistentState level;
    for (const char* word : {"KETTLES", "TEA", "CUPS"}) level.add_current_bonus_words_found(word);
    auto peek = PeekBonusWordGrant(*player, level, now);
    ASSERT_TRUE(peek.Grant);
    EXPECT_EQ(peek.Grant->grant_subject_id(), KnownETs::ResourceGems) << "the first word determines the resource";
    EXPECT_EQ(peek.Grant->grant_amount(), 15);
    EXPECT_EQ(player->record.bonus_word_count(), 0);
    EXPECT_EQ(GetBonusWordGrant(*player, level, now)->grant_amount(), 15);
    EXPECT_EQ(player->record.bonus_word_count(), 2) << "short words are neither rewarded nor counted";

    for (int i = 0; i < 4; ++i) level.add_current_bonus_words_found("SUGAR");
    player->record.set_bonus_word_count(8);
    peek = PeekBonusWordGrant(*player, level, now + 1h - 1s);
    EXPECT_TRUE(peek.ExceededLevelCap && peek.ExceededDailyCap);
    EXPECT_FALSE(peek.AtLevelCap || peek.AtDailyCap);
    EXPECT_EQ(peek.Grant->grant_amount(), 5) << "two of seven words are within the limit, but one is too short";
    player->record.set_bonus_word_count(12);
    EXPECT_FALSE(GetBonusWordGrant(*player, level, now + 1h - 1s));

    EXPECT_EQ(PeekBonusWordGrant(*player, level, now + 1h).Grant->grant_amount(), 35)
        << "a new period with five rewarded words";
    EXPECT_EQ(GetBonusWordGrant(*player, level, now + 1h)->grant_amount(), 35) << "the same amount as announced";
    EXPECT_EQ(player->record.bonus_word_count(), 4);
    level.set_has_ever_been_completed(true);
    EXPECT_FALSE(GetBonusWordGrant(*player, level, now + 9h));
    EXPECT_FALSE(PeekBonusWordGrant(*player, level, now + 9h).Grant);
}

TEST_F(PlayerRulesTest, SubscribersAreRewardedPerWholePeriod) {
    EXPECT_FALSE(CheckForSubscriberGrants(*player, now));
    player->record.set_gratis_account(true);
    EXPECT_EQ(CheckForSubscriberGrants(*player, now)->GrantCount, 1) << "the first reward";
    ApplySubscriberRewards(*player, 1, now);
    EXPECT_FALSE(CheckForSubscriberGrants(*player, now + 24h - 1s));
    const auto due = CheckForSubscriberGrants(*player, now + 60h);
    ASSERT_TRUE(due);
    EXPECT_EQ(due->GrantCount, 2);
    EXPECT_EQ(due->Grants.at(0).grant_amount(), 50);
    ApplySubscriberRewards(*player, 2, now + 60h);
    EXPECT_FALSE(CheckForSubscriberGrants(*player, now + 72h - 1s)) << "both rewards have been claimed";
    EXPECT_TRUE(CheckForSubscriberGrants(*player, now + 72h))
        << "the remaining half day counts towards the next reward";

    SetVariant("sub_new_rewards", 2);
    EXPECT_EQ(GetSubscriptionOfferedGrants(*player).at(0).grant_amount(), 7);
    EXPECT_EQ(GetSubscriberGrants(*player).at(0).grant_amount(), 50) << "current subscribers keep their rewards";
    SetSubscriberRewardClaimableOnDate(*player, now, 2);
    EXPECT_FALSE(CheckForSubscriberGrants(*player, now - 1s));
    EXPECT_TRUE(CheckForSubscriberGrants(*player, now - 1h)) << "the clock had been ahead, and was corrected";
    ApplySubscriberRewards(*player, 1, now - 1h);
    EXPECT_FALSE(CheckForSubscriberGrants(*player, now - 1h)) << "the reward has been claimed";
    SetVariant("sub_new_rewards", 0);
    EXPECT_EQ(CheckForSubscriberGrants(*player, now)->Grants.at(0).grant_amount(), 7);
    EXPECT_EQ(GetSubscriberRewardGrantFrequencySeconds(*player), 100);
}

TEST_F(PlayerRulesTest, EachStreakHasItsPrice) {
    for (const auto& [streak, price] : std::map<int, int>{{1, 0}, {2, 10}, {4, 10}, {5, 15}, {99, 15}})
        EXPECT_EQ(GetKeepStreakCoinCost(*player, streak), price) << streak;
}

TEST_F(PlayerRulesTest, TheDailyPuzzleChangesAtEightByThePlayersClock) {
    player->record.set_utc_offset_seconds(-5 * 3600);
    const Time day = platform::StartOf(platform::DayOf(now));
    EXPECT_EQ(NextPuzzleDate(*player, day + 12h + 30min), day + 13h);
    EXPECT_EQ(NextPuzzleDate(*player, day + 13h), day + 37h);
    EXPECT_EQ(CurrPuzzleDate(*player, day + 13h), day + 13h);
    EXPECT_EQ(NextLocalHour(*player, 8, day + 13h + 30min), day + 13h) << "the hour may have begun already";
    EXPECT_EQ(NextLocalHour(*player, 8, day + 14h), day + 37h);
}

TEST_F(PlayerRulesTest, CuratedBoardsFollowTheExperiment) {
    struct {
        const char* name;
        std::string difficulty;
        int variant, fewerBoards, started;
        bool usesFtueBoard;
        std::string nextBoard;
        int matchCount;
    } cases[] = {
        {"off", "Hard", 0, 0, 0, false, "", -1},
        {"first", "Hard", 3, 0, 0, true, "1663261193735947000", 0},
        {"third", "Hard", 3, 0, 2, true, "1663352627952885000", 2},
        {"no third", "Hard", 3, 1, 2, false, "", 2},
        {"no more", "Hard", 3, 0, 3, false, "", 3},
        {"an ordinary board", "Hard", 3, 0, 4, false, "", -1},
        {"an ordinary board sooner", "Hard", 3, 1, 3, false, "", -1},
        {"another difficulty", "Medium", 3, 0, 0, false, "", -1},
        {"an easy board", "Easy", 1, 0, 1, true, "1663084893340193000", 1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        SetVariant("curated_level_ftue_01", c.variant);
        SetVariant("fewer_curated_ftue_boards_01", c.fewerBoards);
        SetMatchesStarted((c.difficulty + "MatchesStarted").c_str(), c.started);
        EXPECT_EQ(ShouldGetFtueBoard(*player, c.difficulty), c.usesFtueBoard);
        EXPECT_EQ(GetNextFtueBoard(*player, c.difficulty), c.nextBoard);
        EXPECT_EQ(GetFtueMatchCount(*player, c.difficulty), c.matchCount);
    }
    SetVariant("curated_level_ftue_01", 3);
    ServiceLocator::Preferences->SetLocale("de");
    EXPECT_EQ(GetNextFtueBoard(*player, "Hard"), "");
}

TEST_F(PlayerRulesTest, FirstBoardsAreShuffledOnce) {
    SetVariant("curated_level_ftue_01", 1);
    CheckForRandomFTUELevels(*player);
    const auto& boards = player->record.ftue_levels();
    EXPECT_EQ(boards.size(), 3);
    EXPECT_EQ(GetNextFtueBoard(*player, "Hard"), boards[0]);
    player->record.clear_ftue_levels();

    SetVariant("mini_ftue_board", 2);
    CheckForRandomFTUELevels(*player);
    CheckForRandomFTUELevels(*player);
    ASSERT_EQ(boards.size(), 1);
    EXPECT_EQ(boards[0], "1680719645972730000");
    player->record.clear_ftue_levels();

    ServiceLocator::Preferences->SetLocale("fr");
    CheckForRandomFTUELevels(*player);
    EXPECT_TRUE(boards.empty());
    SetVariant("french_curated_boards_01", 1);
    CheckForRandomFTUELevels(*player);
    EXPECT_EQ(boards.size(), 3);
    EXPECT_TRUE(boards[0].starts_with("16765")) << "French boards";
}

TEST_F(PlayerRulesTest, VideoBeforeATurnIsOfferedByTurnsOrByChance) {
    EXPECT_FALSE(ShouldShowRvBeforeTurn(*player, now));
    IncRvBeforeTurnCounter(*player);
    SetVariant("rv_before_turn", 1);
    for (int i = 0; i < 3; ++i) IncRvBeforeTurnCounter(*player);
    EXPECT_TRUE(ShouldShowRvBeforeTurn(*player, now));
    ResetRvBeforeTurnCounter(*player);
    EXPECT_FALSE(ShouldShowRvBeforeTurn(*player, now));

    (*player->record.mutable_flags())["often"] = 1;
    EXPECT_TRUE(ShouldShowRvBeforeTurn(*player, now));
    (*player->record.mutable_rv_before_turn_per_day())[LocalDayNumber(now)] = 1;
    EXPECT_FALSE(ShouldShowRvBeforeTurn(*player, now));
    EXPECT_TRUE(ShouldShowRvBeforeTurn(*player, now + 24h));
}

TEST_F(PlayerRulesTest, CoinsForVideosEndWithTheDaysLimit) {
    for (int video = 0; video < 2; ++video) {
        EXPECT_TRUE(CanWatchCoinVideo(*player));
        const SetFlagCommand count = CreateCoinVideoReward(*player, 5, "test").front().set_flag();
        (*player->record.mutable_flags())[count.flag_name()] = count.flag_value();
    }
    EXPECT_FALSE(CanWatchCoinVideo(*player));
}

TEST_F(PlayerRulesTest, BoostLevelsDependOnTheCpm) {
    static float currentCpm;
    const auto getCurrentCpm = [] { return FeatureHooks::Cpm(currentCpm); };
    const TestHook rv(FeatureHooks::GetCurrentRVCPM, getCurrentCpm), itt(FeatureHooks::GetCurrentITTCPM, getCurrentCpm);
    currentCpm = 300;
    EXPECT_EQ(GetRVBoostLevel(*player), 0) << "boosts require the experiment";
    SetVariant("rv_cpm_reward_boost_01", 1);
    SetVariant("itt_cpm_aggro_01", 1);
    for (const auto& [cpm, rvLevel, ittLevel] : std::initializer_list<std::tuple<float, int, int>>{
             {4, 0, 1}, {30, 0, 0}, {50, 0, 2}, {100, 1, 2}, {200, 2, 3}, {201, 3, 3}}) {
        SCOPED_TRACE(cpm);
        currentCpm = cpm;
        EXPECT_EQ(GetRVBoostLevel(*player), rvLevel);
        EXPECT_EQ(GetITTBoostLevel(*player), ittLevel);
    }
}

TEST_F(PlayerRulesTest, ProfileContainsTheLevelAsTheScore) {
    templates->Add(KnownETs::ScoreCurrency, "e_score", R"({"resource": {"storage": 1, "maxValue": 1000}})");
    (*player->record.mutable_level_state())[KnownETs::FeaturePlayerLevel].set_level_index(6);
    GrantResource(*player, KnownETs::ScoreCurrency, 9, now, GrantContextType::Admin);
    player->record.set_my_elo(1300);
    const auto metadata = GenerateMetadata(*player, now);
    EXPECT_EQ(metadata.at("ProgressionScore"), 7);
    EXPECT_EQ(metadata.at("PlayerLevel"), 7);
    EXPECT_EQ(metadata.at("ELO"), 1300);
    EXPECT_EQ(metadata.begin()->key(), "ProgressionScore");
    EXPECT_EQ(metadata.size(), 17);
}

TEST_F(PlayerRulesTest, CustomPictureStaysUnlocked) {
    EXPECT_FALSE(CanSetCustomProfilePicture(*player));
    templates->Add(KnownETs::FeatureCustomProfilePic, "e_picture", R"({"feature": {}})");
    EXPECT_FALSE(CanSetCustomProfilePicture(*player));
    {
        const TestHook network(FeatureHooks::IsConnectedToSocialNetwork, [] { return true; });
        EXPECT_TRUE(CanSetCustomProfilePicture(*player));
    }
    (*player->record.mutable_flags())["custom_profile_pic_unlocked"] = 1;
    EXPECT_TRUE(CanSetCustomProfilePicture(*player));
}

} // namespace game
