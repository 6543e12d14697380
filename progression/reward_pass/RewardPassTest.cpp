#include "progression/reward_pass/RewardPass.h"

#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "game/GameTest.h"
#include "simulation/CommandRunner.h"
#include "social/ranking/SampleRanking.h"
#include "state/Grants.h"
#include "state/Resources.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

#include <gtest/gtest.h>

namespace game {

/// Three tiers at 10, 20 and 30 keys; each pays 1 coin, and 5 more to who has the pass.
class RewardPassTest : public testing::Test {
protected:
    RewardPassTest() {
        AddRewardPassCommands(commands);
        const auto pays = [](int coins) {
            return fmt::format(R"([{{"grantType": "ResourceGrant", "grantSubjectId": {}, "grantAmount": {}}}])",
                               KnownETs::Coins, coins);
        };
        const auto tier = [&](int keys) {
            return fmt::format(R"({{"amount": {}, "normalGrants": {}, "premiumGrants": {}}})", keys, pays(1), pays(5));
        };
        templates->Add(KnownETs::RewardPassMain, "e_pass",
                       fmt::format(R"({{"rewardPass": {{"tiers": [{}, {}, {}]}}}})", tier(10), tier(20), tier(30)));
        for (const int resource : {KnownETs::Coins, KnownETs::RewardPassResource})
            templates->Add(resource, fmt::format("e_{}", resource),
                           R"({"resource": {"storage": "WalletStorageLocation", "maxValue": 1000}})");
        Run(CreateRewardPassResetCommand(first));
    }
    ~RewardPassTest() override {
        CurrentPassEvent = [] { return std::int64_t(0); };
    }

    void Run(PlayerCommand command) {
        stamps.Stamp(command, now);
        EXPECT_TRUE(RunCommand(commands, *player, command).successful());
    }
    void Claim(std::int64_t event, int tier, bool premium = false) {
        Run(CreateRewardPassClaimRewardsCommand(event, tier, premium));
    }
    void Earn(int keys) { GrantResource(*player, KnownETs::RewardPassResource, keys, now, GrantContextType::Admin); }
    void BuyPass() {
        CurrentPassEvent = [] { return std::int64_t(first); };
        Grant grant;
        grant.set_grant_type(RewardPassGrant);
        grant.set_grant_amount(1);
        GrantResult given;
        ProcessGrant(*player, grant, now, GrantContextType::Admin, given);
    }
    int Coins() const { return GetCoins(*player, now); }

    static constexpr std::int64_t first = 7, second = 8;
    const Time now = Time(std::chrono::days(740'000));
    CommandTable commands;
    CommandStamps stamps;
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    const std::shared_ptr<LivePlayer> player = std::make_shared<LivePlayer>(templates);
};

TEST_F(RewardPassTest, EachTierIsPaidOnceOnEachTrack) {
    Claim(first, 2);
    EXPECT_EQ(Coins(), 0) << "nothing is reached";
    Earn(25);
    Claim(first, 2);
    Claim(first, 2);
    EXPECT_EQ(Coins(), 2) << "the third tier is not reached";
    Claim(first, 1, true);
    EXPECT_EQ(Coins(), 2) << "he has no pass";
    BuyPass();
    Claim(first, 1, true);
    Claim(first, 1, true);
    EXPECT_EQ(Coins(), 12);
    EXPECT_EQ(GetCurrentTierIndex(*player, first, now), 2);
}

TEST_F(RewardPassTest, ANewSeasonPaysTheLastAndBeginsWithoutKeys) {
    Earn(30);
    BuyPass();
    Claim(first, 0);
    EXPECT_EQ(Coins(), 1);
    Claim(second, 2); // the next one is there already, and the page of the old one is still open
    EXPECT_EQ(Coins(), 18) << "all that the old one owed, and nothing of the new";
    EXPECT_EQ(GetResourceValue(*player, KnownETs::RewardPassResource, now), 0);
    EXPECT_FALSE(PassOf(player->record, second).purchased_premium());
    Run(CreateRewardPassResetCommand(second));
    Claim(second, 2);
    Claim(0, 2);
    EXPECT_EQ(Coins(), 18);
}

} // namespace game

namespace client {

class RewardPassAtHomeTest : public RunningGameTest {};

TEST_F(RewardPassAtHomeTest, TheTabTellsWhatWaits) {
    HavePlayed(100);
    RunSampleEvent("reward_pass",
                   {{"Registration", {{"Ruleset", "{}"}}},
                    {"Scope", {{"Global", {{"Type", "RewardPass"}}}}},
                    {"Scoring", {{"PrimaryScoreName", "points"}}},
                    {"Presentation", json::object()},
                    {"RewardStructure", {{"Tiers", json::array()}}}},
                   30, 0);
    WrapErrors(ServiceLocator::UI->LoadScene(UIManager::HomeScene));
    ComeToRest();
    TurnDownAll();
    EXPECT_FALSE(driver.IsShown("tabContainer/NumberBadgeText"));
    game::GrantResource(*GameState::Player, game::KnownETs::RewardPassResource, 12, GameTime::Now(),
                        game::GrantContextType::Admin);
    HomeEntries::Get().changed();
    ComeToRest();
    EXPECT_EQ(Read("tabContainer/NumberBadgeText"), "1");
}

} // namespace client
