#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "platform/core/Dates.h"
#include "progression/achievements/Goals.h"
#include "progression/achievements/GoalStates.h"
#include "simulation/CommandRunner.h"
#include "state/Resources.h"
#include "state/TestHook.h"

#include <gtest/gtest.h>

namespace game {

using namespace std::chrono_literals;

/// Tests the rules of goals, with goals that the tests define.
class GoalRulesTest : public testing::Test {
protected:
    GoalRulesTest() {
        AddGoalCommands(commands);
        templates->Add(KnownETs::Coins, "e_resource_coin", R"({"resource": {"storage": 1, "maxValue": 1000}})");
    }

    /// Adds a goal whose tiers need these numbers of points, and pay 1 coin, 2 coins, and so on.
    const EntityTemplate& AddGoal(std::vector<int> points, std::string extraJson) {
        std::string tiers;
        for (int coins = 0; const int goal : points)
            tiers += fmt::format(R"({}{{"goals": [{{"score": {}, "rewards": [{{"grantType": "ResourceGrant",
                "grantSubjectId": 29179, "grantAmount": {}}}]}}]}})",
                                 coins ? "," : "", goal, coins + 1),
                ++coins;
        return templates->Add(etid, "e_goal",
                              fmt::format(R"({{"achievement": {{"tiers": [{}], {}}}}})", tiers, extraJson));
    }
    void Run(PlayerCommand command, Time time) {
        CommandStamps().Stamp(command, time);
        EXPECT_EQ(RunCommand(commands, player, command).error_message(), "");
    }
    /// Reports an action of the player, and applies the resulting changes to the goals.
    void ReportAction(AchievementScoreActionType action, std::vector<ActionProperty> values, Time time) {
        const auto changes =
            CalculateGoalChanges(player, {templates->GetEntityTemplateById(etid)}, action, values, time);
        for (const auto& moved : changes.ScoredGoals) Run(CreateScoreAchievementCommand(etid, moved.scoreInc), time);
        for (const auto* lost : changes.GoalsToReset)
            Run(CreateResetAchievementScoreCommand(lost->entity_template_id()), time);
    }
    void WinMatch(std::string outcome = "won") {
        ReportAction(CompleteMatch, {{MatchOutcome, std::move(outcome)}}, now);
    }
    void Claim() { Run(CreateClaimAchievementTierRewardsCommand(etid), now); }
    GoalTrack Track(Time time) const { return TrackOf(player, *templates->GetEntityTemplateById(etid), time); }
    GoalTrack Track() const { return Track(now); }
    int Coins() { return GetCoins(player, now); }

    static constexpr int etid = 7;
    static constexpr auto wins = R"("scoreAction": {"type": "CompleteMatch", "allRequirements": [
        {"type": "MatchOutcome", "stringReq": {"value": "won"}}]})";
    const Time now = platform::StartOf(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2)) + 12h;
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    LivePlayer player{templates};
    CommandTable commands;
};

TEST_F(GoalRulesTest, ARepeatingGoalPaysOncePerRound) {
    for (const char* kind : {R"("recycleTiers": true)", R"("recycleTiers": true, "tierReset": true)"}) {
        SCOPED_TRACE(kind);
        player.record.clear_achievement_states();
        const int coinsBefore = Coins();
        AddGoal({1, 2}, std::string(wins) + ", " + kind);
        int paidBefore = 0;
        for (int i = 0; i < 12; ++i) {
            WinMatch();
            for (int tries = 0; tries < 3; ++tries) Claim();
            const int paid = Coins() - coinsBefore;
            EXPECT_LE(paid - std::exchange(paidBefore, paid), 2) << "one win pays at most one reward";
        }
        // A round through both tiers pays 3 coins. It takes three wins with `tierReset`, and two wins without.
        EXPECT_EQ(Coins() - coinsBefore, std::string_view(kind).contains("Reset") ? 4 * 3 : 6 * 3);
    }
}

TEST_F(GoalRulesTest, ALostStreakKeepsItsReachedTier) {
    AddGoal({2, 4}, std::string(wins) + R"(, "didntScore": {})");
    WinMatch();
    ReportAction(SubmitTurn, {}, now); // an action of another type, which must not end the streak
    WinMatch();
    WinMatch();
    EXPECT_EQ(Track().Points, 3);
    WinMatch("lost");
    EXPECT_EQ(Track().Points, 0);
    WinMatch();
    EXPECT_TRUE(Track().HasReward());
    EXPECT_EQ(FindGoalFault(player, etid, now), GoalFault::None);
    Claim();
    EXPECT_EQ(Coins(), 1);
    EXPECT_FALSE(Track().HasReward());
}

TEST_F(GoalRulesTest, OnlyALongWordInAQuickTurnCounts) {
    AddGoal({9}, R"("scoreAction": {"type": "SubmitTurn", "allRequirements": [
        {"type": "CompletedWorLen", "intReq": {"value": 6, "checkType": "GreaterThanOrEqualTo"}},
        {"type": "TurnDuration", "intReq": {"value": 30, "checkType": "LessThanOrEqualTo"}}]})");
    for (const auto& [length, seconds] : {std::pair(5, 30), {6, 31}, {6, 30}}) {
        ReportAction(SubmitTurn, {{CompletedWorLen, length}, {TurnDuration, seconds}}, now);
        EXPECT_EQ(Track().Points, length == 6 && seconds == 30) << length << " letters, " << seconds << " seconds";
    }
}

TEST_F(GoalRulesTest, DailyPointsExpireAtMidnight) {
    AddGoal({3}, std::string(wins) + R"(, "endOfDay": {"dayOffset": 0})");
    WinMatch();
    WinMatch();
    const Time midnight = platform::FromLocalTime(platform::GetStartOfDay(platform::ToLocalTime(now)) + 24h);
    EXPECT_EQ(Track(midnight - 1s).Points, 2);
    EXPECT_EQ(Track(midnight + 1s).Points, 0);
    EXPECT_EQ(Track(midnight - 400 * 24h).Points, 0) << "points from a time when the clock was ahead do not count";
    ReportAction(CompleteMatch, {{MatchOutcome, "won"}}, midnight + 1h);
    EXPECT_EQ(Track(midnight + 1h).Points, 1);
}

TEST_F(GoalRulesTest, CustomRequirementsSetThePoints) {
    const TestHook leagues(DivisionOfLeague, [](const std::string& league) { return int(league.size()); });
    AddGoal({5, 9}, R"("scoreAction": {"type": "CompleteMatch", "allRequirements": [
        {"type": "MyWinStreak", "customReq": {"value": "ScoreAsValue"}, "useValueAsScore": true}]})");
    for (const auto& [streak, points] : {std::pair(3, 3), {1, 3}, {3, 3}, {6, 6}, {20, 9}}) {
        ReportAction(CompleteMatch, {{MyWinStreak, streak}}, now);
        EXPECT_EQ(Track().Points, points) << "the points are the longest streak, capped at the goal of the last tier";
    }

    player.record.clear_achievement_states();
    EntityTemplate& divisions = const_cast<EntityTemplate&>(
        AddGoal({1, 2, 3}, R"("scoreAction": {"type": "LeagueAchievementScoreAction", "allRequirements": [
        {"type": "LeagueDivisionAchievementScoreRequirement", "customReq": {"value": "LeagueDivision"}, "useValueAsScore": true}]})"));
    for (int tier = 0; const char* league : {"a", "bb", "cccc"})
        divisions.mutable_components()->mutable_achievement()->mutable_tiers(tier++)->mutable_goals(0)->set_score_str(
            league);
    const auto reach = [&](std::string league) {
        ReportAction(LeagueAchievementScoreAction, {{LeagueDivisionAchievementScoreRequirement, std::move(league)}},
                     now);
        return Track().ReachedTiers;
    };
    EXPECT_EQ(reach(""), 0);
    EXPECT_EQ(reach("xxx"), 2);
    EXPECT_EQ(reach("x"), 2) << "a player who moves down a league keeps the reached tiers";
    EXPECT_EQ(reach("xxxx"), 3);
}

TEST_F(GoalRulesTest, ALockedGoalDoesNotChange) {
    AddGoal({1, 10}, std::string(wins) + R"(, "lockTierGoals": true)");
    auto& tier = *const_cast<EntityTemplate*>(templates->GetEntityTemplateById(etid))
                      ->mutable_components()
                      ->mutable_achievement()
                      ->mutable_tiers(1);
    AchievementTierGoal easy = tier.goals(0);
    easy.set_score(4);
    auto& coinRequirement = *easy.add_requirements();
    coinRequirement.set_requirement_type(ResourceRequirement);
    coinRequirement.set_check_subject_id(KnownETs::Coins);
    coinRequirement.set_check_amount(5);
    coinRequirement.set_check_type(LessThan);
    tier.mutable_goals()->Add(std::move(easy));
    std::swap(*tier.mutable_goals(0), *tier.mutable_goals(1));
    EXPECT_EQ(Track().TierPoints, (std::vector{1, 4}));
    WinMatch();
    GrantResource(player, KnownETs::Coins, 100, now, GrantContextType::Admin);
    EXPECT_EQ(Track().TierPoints, (std::vector{1, 4}));
    player.record.clear_achievement_states();
    EXPECT_EQ(Track().TierPoints, (std::vector{1, 10}));
}

TEST_F(GoalRulesTest, ABrokenStateIsRepairedWithoutExtraRewards) {
    AddGoal({2, 4}, wins);
    const struct {
        const char* name;
        int tier, claimed, next, points, owed;
    } cases[] = {{"more tiers claimed than reached", 1, 5, 5, 4, 2},
                 {"a claimable tier without points", 0, -1, 1, 0, 0},
                 {"indices beyond the last tier", 90, 91, 95, 4, 0},
                 {"negative indices", -7, -9, -9, 1, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        AchievementState& state = (*player.record.mutable_achievement_states())[etid];
        state.set_tier_index(c.tier);
        state.set_last_claimed_tier_index(c.claimed);
        state.set_next_claimable_tier_index(c.next);
        state.set_score(c.points);
        for (int i = 0; i < 2; ++i)
            if (const GoalFault fault = FindGoalFault(player, etid, now); fault != GoalFault::None)
                Run(CreateFixAchievementStateCommand(etid, fault), now);
        EXPECT_EQ(FindGoalFault(player, etid, now), GoalFault::None);
        const int coinsBefore = Coins();
        for (int i = 0; i < 4; ++i) Claim();
        EXPECT_EQ(Coins() - coinsBefore, c.owed);
    }

    AchievementState& old = (*player.record.mutable_achievement_states())[etid];
    auto& content = *const_cast<EntityTemplate*>(templates->GetEntityTemplateById(etid))->mutable_components();
    content.mutable_collection_event(); // in collection events, the points needed depend on how much the player plays
    old.set_next_claimable_tier_index(1);
    EXPECT_EQ(FindGoalFault(player, etid, now), GoalFault::None)
        << "reached tiers are kept when the required points change";
    content.clear_collection_event();
    old.Clear(); // older versions saved only the points and the claimed tiers
    old.set_score(4);
    old.set_tier_index(1);
    Run(CreateUpdateAchievementStateVersionCommand(etid), now);
    const int coinsBefore = Coins();
    for (int i = 0; i < 4; ++i) Claim();
    EXPECT_EQ(Coins() - coinsBefore, 2) << "only the second tier was reached and not yet claimed";
}

} // namespace game
