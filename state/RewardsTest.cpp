#include "state/Rewards.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/TestTemplates.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/core/TestTimeZone.h"
#include "simulation/CommandRunner.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/RequirementsJson.h"
#include "state/Resources.h"
#include "state/TestHook.h"
#include "state/ViewRequirements.h"

#include <gtest/gtest.h>

namespace game {

using namespace std::chrono_literals;

class RewardsTest : public testing::Test {
protected:
    static constexpr int tea = 7, gift = 8, hidden = 30, open = 31;

    RewardsTest() {
        AddRewardCommands(commands);
        AddFeatureCommands(commands);
        templates->Add(tea, "e_tea", R"({"resource": {"storage": "WalletStorageLocation", "maxValue": 100}})");
        templates->Add(gift, "e_gift", R"({"singleTimeGrant": {
            "grants": [{"grantType": "ResourceGrant", "grantSubjectId": 7, "grantAmount": 5}],
            "claimRequirements": {"unlock": [{"requirementType": "FlagRequirement", "checkSubject": "guest",
                                              "checkAmount": 1}]}}})");
        templates->Add(hidden, "e_hidden",
                       R"({"feature": {"requirements": {"visible": [{"requirementType": "Unachieveable"}]}}})",
                       {Feature});
        templates->Add(open, "e_open", R"({"feature": {}})", {Feature});
    }

    PlayerCommandResult Run(PlayerCommand command) {
        CommandStamps().Stamp(command, now);
        return RunCommand(commands, player, command);
    }
    GrantList MakeTeaGrants(int amount) {
        GrantList grants;
        Grant& grant = *grants.Add();
        grant.set_grant_type(ResourceGrant);
        grant.set_grant_subject_id(tea);
        grant.set_grant_amount(amount);
        return grants;
    }

    const Time now = platform::StartOf(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2));
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    const std::shared_ptr<LivePlayer> sharedPlayer = std::make_shared<LivePlayer>(templates);
    LivePlayer& player = *sharedPlayer;
    CommandTable commands;
};

TEST_F(RewardsTest, PendingRewardsAreClaimedOnceInAnyOrder) {
    for (int amount : {1, 2, 3}) Run(CreateAddPendingRewardCommand(MakeTeaGrants(amount), "xpromo", gift));
    const auto& pending = player.record.pending_rewards();
    const PendingReward second = pending[1];
    EXPECT_NE(pending[0].reward_id(), second.reward_id());
    EXPECT_TRUE(Run(CreateClaimPendingRewardCommand(second)).successful());
    EXPECT_EQ(GetResourceValue(player, tea, now), 2);
    EXPECT_EQ(GetCounterValue(player, "pr_claim_xpromo"), 1);
    ASSERT_EQ(pending.size(), 2);
    EXPECT_EQ(pending[1].rewards(0).grant_amount(), 3);
    EXPECT_EQ(Run(CreateClaimPendingRewardCommand(second)).error_message(),
              "Failed to find reward id " + second.reward_id());

    for (int i = 0; i < 120; ++i) Run(CreateAddPendingRewardCommand(MakeTeaGrants(50 + i), "xpromo", gift));
    EXPECT_EQ(pending.size(), 100);
    EXPECT_EQ(pending[99].rewards(0).grant_amount(), 50 + 97) << "rewards beyond the limit are dropped";
}

TEST_F(RewardsTest, ASingleTimeRewardIsGivenOnce) {
    EXPECT_EQ(Run(CreateClaimSingleTimeRewardCommand(99)).error_message(), "Unknown entity template - 99");
    EXPECT_EQ(Run(CreateClaimSingleTimeRewardCommand(tea)).error_message(),
              "Entity template didn't have a single time grant attached to it 7");
    EXPECT_EQ(Run(CreateClaimSingleTimeRewardCommand(gift)).error_message(), "Grant could not be claimed 8");

    RequirementList available;
    available.Add()->set_requirement_type(SingleTimeRewardAvailableRequirement);
    available[0].set_check_subject_id(gift);
    available[0].set_check_amount(1);
    (*player.record.mutable_flags())["guest"] = 1;
    EXPECT_TRUE(CheckRequirements(available, player, now));
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(Run(CreateClaimSingleTimeRewardCommand(gift)).successful());
    EXPECT_EQ(GetResourceValue(player, tea, now), 5);
    EXPECT_FALSE(CheckRequirements(available, player, now));
}

TEST_F(RewardsTest, FeaturesOpenByTheirRequirements) {
    client::ServiceLocator::Time = std::make_shared<client::TimeManager>();
    client::GameState::Player = sharedPlayer;
    client::FeatureManager features;
    features.Init(player);
    EXPECT_FALSE(client::Feature::IsUnlocked(hidden));
    EXPECT_FALSE(client::Feature::IsVisible(hidden));
    EXPECT_TRUE(features.IsFeatureUnlocked(hidden)) << "a hidden feature can be used";
    EXPECT_TRUE(client::Feature::IsUnlocked(open));
    EXPECT_FALSE(client::Feature::IsUnlocked(12345));
    platform::LogRecorder log;
    EXPECT_FALSE(features.IsFeatureUnlocked(12345));
    EXPECT_EQ(log.Count("Unknown feature 12345"), 1);

    Run(CreateLogFeatureUnlockedCommand(open));
    EXPECT_TRUE(player.record.ftue_unlocking_features_state().logged_unlocks_by_feature_etid().at(open));
    client::GameState::Player = nullptr;
    client::ServiceLocator::Time = nullptr;
}

TEST_F(RewardsTest, AFeatureIsNewUntilMidnightAlsoOnADayOf25Hours) {
    const platform::TestTimeZone home("Europe/Berlin");
    const Time midnight = platform::FromLocalTime(platform::StartOf(2026y / 10 / 25));
    Run(CreateLogFeatureUnlockedCommand(open));
    SetTimer(player, fmt::format("feature_unlocked_{}", open), ToTimestamp(midnight + 30min).seconds());
    EXPECT_FALSE(WasFeatureUnlockedBeforeToday(player.record, open, midnight + 24h));
    EXPECT_TRUE(WasFeatureUnlockedBeforeToday(player.record, open, midnight + 26h));
}

TEST_F(RewardsTest, ViewRequirementsCheckMatchesAndEvents) {
    PracticeMatch match;
    match.mutable_save_state();
    match.set_status("InProgress");
    (*player.record.mutable_practice_matches())["theirs"] = match;
    match.set_is_player_turn(true);
    (*player.record.mutable_practice_matches())["ours"] = match;
    const TestHook events(FeatureHooks::CountActiveEvents,
                          [](const std::string& name) { return name.empty() ? 3 : int(name == "fair"); });

    const auto check = [&](const char* json) {
        RequirementSet set;
        *set.add_visible() = *ParseRequirement(*client::ParseJsonObject(json), &player);
        return bool(CheckVisibleAndUnlocked(&set, client::ViewRequirementsManager(player), now));
    };
    EXPECT_TRUE(
        check(R"({"requirementType": "PracticeMatchActiveRequirement", "checkType": "EqualTo", "checkAmount": 1})"));
    EXPECT_TRUE(check(R"({"requirementType": "RealMatchActiveRequirement", "checkType": "EqualTo"})"));
    EXPECT_TRUE(
        check(R"({"requirementType": "EventActiveRequirement", "checkType": "GreaterThan", "checkAmount": 2})"));
    EXPECT_FALSE(
        check(R"({"requirementType": "EventActiveRequirement", "checkType": "NotEqualTo", "checkSubject": "x"})"));
    EXPECT_FALSE(check(R"({"requirementType": "FlagRequirement", "checkType": "NotEqualTo"})"))
        << "the screens do not support this requirement";
}

TEST_F(RewardsTest, RequirementsAreParsedFromJson) {
    platform::LogRecorder log;
    const auto set = ParseRequirementSet(*client::ParseJsonObject(R"({"Cost": [5,
        {"requirementType": "ResourceRequirement", "checkType": "GreaterThanOrEqualTo", "checkSubject": "e_tea",
         "checkAmount": 3},
        {"requirementType": "6", "checkType": "EqualTo", "checkAmount": "1", "subRequirements": [
            {"requirementType": "TrueRequirement", "checkType": "EqualTo", "checkSubject": "e_tea"},
            {"requirementType": "truerequirement"}]},
        {"requirementType": "TrueRequirement"}], "Skip": 4})"),
                                         &player);
    ASSERT_EQ(set.cost_size(), 2);
    EXPECT_EQ(set.cost(0).check_subject_id(), tea);
    EXPECT_EQ(set.cost(0).check_amount(), 3);
    EXPECT_EQ(set.cost(1).requirement_type(), OrRequirement);
    EXPECT_EQ(set.cost(1).check_amount(), 0) << "a string is not a valid amount";
    ASSERT_EQ(set.cost(1).sub_requirements_size(), 1);
    EXPECT_EQ(set.cost(1).sub_requirements(0).check_subject_id(), tea);
    EXPECT_EQ(log.Count("Requirement was not an object"), 1);
    EXPECT_EQ(log.Count("Failed to parse req type - unknown truerequirement"), 1);
    EXPECT_EQ(log.Count("Failed to parse requirement - missing check type"), 1);
}

} // namespace game
