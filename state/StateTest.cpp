#include "state/Resources.h"

#include "app/GameState.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "simulation/CommandRunner.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/Levels.h"
#include "state/PlayerNames.h"
#include "state/Requirements.h"

#include <gtest/gtest.h>

namespace game {

using namespace std::chrono_literals;

class StateTest : public testing::Test {
protected:
    static constexpr int tea = 7, herbs = 8, nothing = 9, coins = KnownETs::Coins, track = KnownETs::FeaturePlayerLevel;

    StateTest() {
        AddFlagCommands(commands);
        AddResourceCommands(commands);
        AddLevelCommands(commands);
        templates->Add(tea, "e_tea", R"({"resource": {"storage": "WalletStorageLocation", "maxValue": 100,
            "initialValues": [{"value": 5, "requirements": [{"requirementType": "FlagRequirement",
                                                             "checkSubject": "host", "checkAmount": 1}]},
                              {"value": 2}]}})",
                       {ResourceWithIV});
        templates->Add(
            herbs, "e_herbs",
            R"({"resource": {"storage": "WalletStorageLocation", "maxValue": 3, "regenerateResourceSeconds": 60}})",
            {RegeneratingResource});
        templates->Add(nothing, "e_nothing", R"({"resource": {"maxValue": 9}})");
        templates->Add(coins, "e_resource_coin", R"({"resource": {"storage": 1, "maxValue": 1000}})");
        templates->Add(KnownETs::ScoreCurrency, "e_score", R"({"resource": {"storage": 1, "maxValue": 1000}})");
        templates->Add(KnownETs::ResourceXp, "e_resource_xp", R"({"resource": {"storage": 1, "maxValue": 10000}})");
        templates->Add(track, "e_level", R"({"feature": {}, "levelConfig": {"xpCurrencyId": 75912, "levels": [{},
            {"threshold": 50, "rewards": [{"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 5}]},
            {"threshold": 75, "rewards": [{"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 7}]}]}})",
                       {LevelConfig});
    }

    int Grant(int etid, int amount) { return GrantResource(player, etid, amount, now, GrantContextType::Admin); }
    int LastChange() const {
        return player.pendingEvents.empty() ? 999 : player.pendingEvents.back().resource_changed().amount_changed();
    }
    PlayerCommandResult Run(PlayerCommand command) {
        CommandStamps().Stamp(command, now);
        return RunCommand(commands, player, command);
    }
    static Requirement Require(RequirementType type, std::string subject, RequirementCheckType check, int amount) {
        Requirement requirement;
        requirement.set_requirement_type(type);
        requirement.set_check_subject(std::move(subject));
        requirement.set_check_type(check);
        requirement.set_check_amount(amount);
        return requirement;
    }

    const Time now =
        platform::StartOf(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2)) + 10h + 30min; // a Monday
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    LivePlayer player{templates};
    CommandTable commands;
};

TEST_F(StateTest, TheWalletStaysWithinItsLimits) {
    EXPECT_EQ(GetResourceValue(player, tea, now), 2) << "the first initial value whose requirements pass";
    (*player.record.mutable_flags())["host"] = 1;
    EXPECT_EQ(GetResourceValue(player, tea, now), 5);
    EXPECT_EQ(Grant(tea, 200), 100);
    EXPECT_EQ(LastChange(), 95);
    EXPECT_EQ(Grant(tea, -300), 0);
    EXPECT_EQ(LastChange(), -100);
    EXPECT_EQ(Grant(tea, std::numeric_limits<int>::min()), 0);

    EXPECT_EQ(Grant(nothing, 5), 0) << "this resource is not stored in the wallet";
    EXPECT_EQ(Grant(12345, 5), 0) << "unknown";
    AssertAllResourceInitialValues(player, now);
    EXPECT_EQ(player.record.wallet().at(tea), 0) << "existing values are not overwritten";
}

TEST_F(StateTest, UnitsThatExpireAreSpentFirstAndQueue) {
    Grant(coins, 20);
    EXPECT_EQ(GrantExpiringResource(player, coins, 1, now, 100, GrantContextType::Admin), 1);
    EXPECT_EQ(GrantExpiringResource(player, coins, 2, now, 60, GrantContextType::Admin), 3);
    const auto units = GetExpiringResourceValue(player, coins, now);
    EXPECT_EQ(units.first, now + 100s);
    EXPECT_EQ(units.last, now + 160s);
    EXPECT_EQ(GetResourceValue(player, coins, now), 23);
    EXPECT_EQ(GetResourceValue(player, coins, now + 100s), 22) << "a resource expires exactly at its end time";

    EXPECT_EQ(Grant(coins, -2), 21);
    EXPECT_EQ(LastChange(), 0);
    EXPECT_EQ(GetExpiringResourceValue(player, coins, now).first, now + 160s)
        << "the units that expire first are spent first";
    EXPECT_EQ(Grant(coins, -10), 11);
    EXPECT_EQ(LastChange(), -9);
}

TEST_F(StateTest, RegenerationStartsWhenAFullResourceIsSpent) {
    Grant(herbs, 3);
    Grant(herbs, -1);
    EXPECT_EQ(ToTime(player.record.regenerating_resource_state().at(herbs)), now + 60s);
    player.record.mutable_regenerating_resource_state()->clear();
    Grant(herbs, -1);
    EXPECT_TRUE(player.record.regenerating_resource_state().empty());
}

TEST_F(StateTest, DiscountsWaitForHigherOnes) {
    const auto grant = [&](int percentage, std::chrono::seconds duration) {
        GrantResourceDiscount(player, tea, percentage, now, int(duration.count()), GrantContextType::Admin);
    };
    const auto discountAtHour = [&](double hour) {
        return GetResourceDiscount(player, tea, now + std::chrono::duration_cast<TimeSpan>(hour * 1h));
    };
    grant(50, 2h);
    grant(20, 1h);
    EXPECT_EQ(discountAtHour(1.5), 50);
    EXPECT_EQ(discountAtHour(2.5), 20);
    grant(70, 1h);
    EXPECT_EQ(discountAtHour(.5), 70);
    EXPECT_EQ(discountAtHour(2.5), 50);
    EXPECT_EQ(discountAtHour(3.5), 20);
    EXPECT_EQ(discountAtHour(4), 0);
}

TEST_F(StateTest, CommandsCannotSpendMoreThanThePlayerHas) {
    Grant(coins, 15);
    GrantExpiringResource(player, coins, 4, now, 60, GrantContextType::Admin);
    EXPECT_EQ(Run(CreateGrantResourceCommand(coins, -20, "shop")).error_message(),
              "Adjusting resource 29179 by -20 will make it negative");
    EXPECT_EQ(Run(CreateGrantResourceCommand(track, 1, "shop")).error_message(), "75911 is not a resource");
    EXPECT_TRUE(Run(CreateGrantResourceCommand(coins, -19, "shop")).successful());
    EXPECT_EQ(GetCoins(player, now), 0);
}

TEST_F(StateTest, RequirementsCompareCurrentValues) {
    Grant(coins, 10);
    IncrementCounter(player, "MatchesStarted", 3);
    *player.record.mutable_install_date() = ToTimestamp(now - 47h);
    const Requirement yes = Require(TrueRequirement, "", EqualTo, 0), no = Require(Unachieveable, "", EqualTo, 0);
    const auto combine = [](RequirementType type, std::vector<Requirement> operands, int amount = 1) {
        Requirement joined = Require(type, "", EqualTo, amount);
        joined.mutable_sub_requirements()->Assign(operands.begin(), operands.end());
        return joined;
    };
    client::GameState::GeoIp.emplace().set_country_iso("ca");
    Requirement coinRequirement = Require(ResourceRequirement, "", GreaterThanOrEqualTo, 10);
    coinRequirement.set_check_subject_id(coins);
    struct {
        const char* name;
        Requirement requirement;
        bool passes;
    } cases[] = {
        {"enough coins", coinRequirement, true},
        {"a counter", Require(CounterRequirement, "MatchesStarted", LessThan, 3), false},
        {"an equal count is not greater", Require(CounterRequirement, "MatchesStarted", GreaterThan, 3), false},
        {"a missing flag is not 0", Require(FlagRequirement, "seen", EqualTo, 0), false},
        {"a missing flag is below 1", Require(FlagRequirement, "seen", LessThan, 1), true},
        {"whole days", Require(DaysSinceInstallRequirement, "", EqualTo, 1), true},
        {"since Monday", Require(SecondsSinceDayRequirement, "Monday", EqualTo, 37800), true},
        {"until Monday", Require(SecondsUntilDayRequirement, "Monday", EqualTo, 567000), true},
        {"an unknown day", Require(SecondsSinceDayRequirement, "monday", EqualTo, 0), true},
        {"and", combine(AndRequirement, {yes, no}), false},
        {"and, without operands", combine(AndRequirement, {}), true},
        {"or", combine(OrRequirement, {no, yes}), true},
        {"not, with only false operands", combine(NotRequirement, {no, no}), true},
        {"not, with one true operand", combine(NotRequirement, {no, yes}), false},
        {"not, without operands", combine(NotRequirement, {}), false},
        {"one of two countries", Require(CountryCodeRequirement, "US,CA", EqualTo, 1), true},
        {"an unsupported requirement", Require(LeagueTierRequirement, "gold", EqualTo, 1), false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        RequirementList list;
        *list.Add() = c.requirement;
        EXPECT_EQ(bool(CheckRequirements(list, player, now)), c.passes);
    }
    client::GameState::GeoIp.reset();
    const RequirementSet empty;
    EXPECT_TRUE(CheckSkip(&empty, player, now));
    EXPECT_FALSE(CheckSkip(nullptr, player, now));
    EXPECT_FALSE(CheckFeature(player, 12345, now));

    RequirementList costs;
    coinRequirement.set_check_amount(6);
    *costs.Add() = coinRequirement;
    *costs.Add() = coinRequirement;
    EXPECT_FALSE(AssessCosts(player, costs, now)) << "two costs of 6 exceed the 10 coins held";
    EXPECT_EQ(GetCoins(player, now), 10);
    costs[1].set_check_amount(4);
    EXPECT_TRUE(AssessCosts(player, costs, now));
    EXPECT_EQ(GetCoins(player, now), 0);
}

TEST_F(StateTest, ExperienceLevelsUpAndTheRewardWaits) {
    for (const int points : {40, 9}) Grant(KnownETs::ResourceXp, points);
    Grant(tea, 9);
    EXPECT_EQ(PlayerLevel(player), 1);
    EXPECT_EQ(GetNextLevelThreshold(player, track, now), 50);
    Grant(KnownETs::ResourceXp, 76);
    EXPECT_EQ(PlayerLevel(player), 3) << "two levels at once, with exactly the required XP";
    EXPECT_EQ(GetResourceValue(player, KnownETs::ScoreCurrency, now), 3);
    EXPECT_EQ(GetCoins(player, now), 0);

    EXPECT_TRUE(Run(CreateAcknowledgeLevelUpCommand(track)).successful());
    EXPECT_EQ(GetCoins(player, now), 12);
    EXPECT_TRUE(player.record.level_state().at(track).unseen_grants().empty())
        << "the next level contains only its own rewards";
    Grant(KnownETs::ResourceXp, 200);
    EXPECT_EQ(PlayerLevel(player), 3) << "there is no higher level";
    EXPECT_EQ(Run(CreateAcknowledgeLevelUpCommand(track)).error_message(),
              "seen level index must be less than actual level index to acknowledge level up for etid 75911");
}

TEST_F(StateTest, GrantsGiveWhatTheyReport) {
    GrantListComponent list;
    google::protobuf::util::JsonStringToMessage(R"({"grants": [
        {"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 5},
        {"grantType": "CounterGrant", "grantSubject": "teas", "grantAmount": 2},
        {"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 3},
        {"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 100,
         "requirements": [{"requirementType": "CounterRequirement", "checkSubject": "teas", "checkAmount": 1}]},
        {"grantType": "ExpiringResourceGrant", "grantSubjectId": 29179, "grantAmount": 1}]})",
                                                &list);
    const auto result = ProcessGrants(player, list.grants(), now, GrantContextType::Admin);
    EXPECT_EQ(GetCoins(player, now), 8);
    EXPECT_EQ(GetCounterValue(player, "teas"), 2);
    EXPECT_EQ(result.AllGrants.size(), 3);
    const auto flat = result.Flattened();
    ASSERT_EQ(flat.size(), 2);
    EXPECT_EQ(flat[0].grant_amount(), 8);

    google::protobuf::util::JsonStringToMessage(R"({"grants": [
        {"grantType": "ProfilePictureUnlockGrant"},
        {"grantType": "RandomResourceGrant", "grantSubjectId": 29179, "minAmount": 10, "maxAmount": 11},
        {"grantType": "DiscountedResourceGrant", "grantSubjectId": 29179, "grantAmount": 40},
        {"grantType": "DiscountedResourceGrant", "grantSubjectId": 29179, "grantAmount": 30, "expiringSeconds": 1}]})",
                                                &list);
    EXPECT_EQ(ProcessGrants(player, list.grants(), now, GrantContextType::Admin).AllGrants.size(), 3);
    EXPECT_TRUE(CheckFlag(player, Flag_CustomProfilePicUnlocked));
    EXPECT_GE(GetCoins(player, now), 8 + 10);
    EXPECT_EQ(GetResourceDiscount(player, 29179, now), 30) << "a discount without an end time is ignored";
}

TEST_F(StateTest, RewardsOfSeveralLevelsAreJoinedAndGiveTheSame) {
    GrantListComponent list;
    google::protobuf::util::JsonStringToMessage(R"({"grants": [
        {"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 5},
        {"grantType": "ExpiringResourceGrant", "grantSubjectId": 7, "grantAmount": 1, "expiringSeconds": 60},
        {"grantType": "ResourceGrant", "grantSubjectId": 7, "grantAmount": 10},
        {"grantType": "ExpiringResourceGrant", "grantSubjectId": 7, "grantAmount": 2, "expiringSeconds": 9000},
        {"grantType": "CounterGrant", "grantSubject": "teas", "grantAmount": 1},
        {"grantType": "ExpiringResourceGrant", "grantSubjectId": 7, "grantAmount": 3, "expiringSeconds": 60},
        {"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 3}]})",
                                                &list);
    const auto joined = FlattenLevelUpGrants(list.grants());
    EXPECT_EQ(joined.size(), 5);
    ProcessGrants(player, {joined.begin(), joined.end()}, now, GrantContextType::Admin);
    EXPECT_EQ(GetCoins(player, now), 5 + 3);
    EXPECT_EQ(GetCounterValue(player, "teas"), 1);
    EXPECT_EQ(GetResourceValue(player, tea, now), 2 + 10 + 1 + 3 + 2);
    EXPECT_EQ(GetResourceValue(player, tea, now + 60s), 2 + 10 + 2);
}

TEST_F(StateTest, FlagsDistinguishUnsetFromZero) {
    EXPECT_EQ(GetFlag(player, "x", -1), -1);
    EXPECT_TRUE(CheckFlag(player, "x", true, -5));
    EXPECT_TRUE(Run(CreateSetFlagCommand("x", 0)).successful());
    EXPECT_EQ(GetFlag(player, "x", -1), 0);
    EXPECT_FALSE(CheckFlag(player, "x", true));
    EXPECT_FALSE(TryGetTimerDateTime(player, "ftue_completed_at"));
    Run(CreateSetFlagCommand("ftue_complete", 0));
    EXPECT_EQ(TryGetTimerDateTime(player, "ftue_completed_at"), now);
}

} // namespace game
