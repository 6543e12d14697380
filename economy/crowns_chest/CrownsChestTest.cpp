#include "economy/crowns_chest/CrownsChest.h"

#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "simulation/CommandRunner.h"
#include "state/FeatureHooks.h"
#include "state/Resources.h"

#include <gtest/gtest.h>

namespace game {

using namespace std::chrono_literals;

class CrownsChestTest : public testing::Test {
protected:
    CrownsChestTest() {
        AddCrownsChestCommands(commands);
        templates->Add(KnownETs::Coins, "e_resource_coin", R"({"resource": {"storage": 1, "maxValue": 1000}})");
        templates->Add(KnownETs::GlobalTuningEtid, "e_tuning", R"({"globalTuning": {
            "crownTuning": {"win": 5, "draw": 2, "loss": 1},
            "dailyChestRewards": [{"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 5}]}})");
    }

    PlayerCommandResult Run(PlayerCommand command, Time at) {
        CommandStamps().Stamp(command, at);
        return RunCommand(commands, player, command);
    }
    PlayerCommandResult Open(Time at) {
        player.record.set_daily_point_count(23);
        return Run(CreateTurnInDailyWinCommand(), at);
    }

    enum class Outcome { Win, Draw, Loss, Conceded };
    void EndOnlineMatch(Outcome outcome, Time at) {
        LogMatchCompletedCommand match;
        match.set_did_win(outcome == Outcome::Win);
        match.set_did_draw(outcome == Outcome::Draw);
        match.set_was_conceded(outcome == Outcome::Conceded);
        for (const auto countMatch : FeatureHooks::OnOnlineMatchCounted) countMatch(player, match, at);
    }

    const Time now = platform::StartOf(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2));
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    LivePlayer player{templates};
    CommandTable commands;
};

TEST_F(CrownsChestTest, FillsWithMatchesAndVideos) {
    using enum Outcome;
    for (const auto outcome : {Win, Draw, Loss, Loss, Conceded}) EndOnlineMatch(outcome, now);
    EXPECT_EQ(player.record.daily_point_count(), 9);
    EXPECT_EQ(GetCrownsChestState(player, now), CrownsChestState::InProgress);
    EXPECT_EQ(Run(CreateTurnInDailyWinCommand(), now).error_message(), "Player didn't have enough points to turn in!");
    Run(CreateClaimW2ECrownRewardCommand(), now);
    EXPECT_EQ(GetCrownsChestState(player, now), CrownsChestState::Collect);
}

TEST_F(CrownsChestTest, CoolsDownAfterSecondOpeningWithinADay) {
    EXPECT_EQ(Open(now).daily_win().grants_size(), 1);
    EXPECT_EQ(player.record.daily_point_count(), 0) << "opening the chest uses up all crowns";
    EXPECT_EQ(GetCrownsChestState(player, now), CrownsChestState::InProgress);
    Open(now + 3h);
    EXPECT_EQ(CrownsChestTimeRemaining(player, now + 4h), TimeSpan(23h));
    EXPECT_EQ(CrownsChestTimeRemaining(player, now - 48h), TimeSpan())
        << "a timestamp in the future must not lock the chest";
    EndOnlineMatch(Outcome::Win, now + 27h - 1s);
    EXPECT_EQ(player.record.daily_point_count(), 0);
    EndOnlineMatch(Outcome::Win, now + 27h);
    EXPECT_EQ(player.record.daily_point_count(), 5);

    Open(now + 27h);
    EXPECT_EQ(GetCrownsChestState(player, now + 27h), CrownsChestState::InProgress)
        << "the first opening of a new day does not lock the chest";
    EXPECT_EQ(GetCoins(player, now), 15);
}

} // namespace game
