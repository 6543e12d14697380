#include "app/util/Lists.h"
#include "app/util/Trial.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "progression/achievements/GoalGroups.h"
#include "progression/achievements/Goals.h"
#include "progression/achievements/GoalStates.h"
#include "progression/reward_pass/RewardPass.h"
#include "progression/seasons/Seasons.h"
#include "simulation/CommandRunner.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Grants.h"
#include "state/PlayerLifecycle.h"
#include "state/Resources.h"
#include "state/TestHook.h"

#include <gtest/gtest.h>

namespace game {

using namespace std::chrono_literals;

namespace {

/// Simulates a year in which the player earns rewards and claims them at random times, often twice. Sometimes the game
/// is killed and loses unsaved progress. After each day, the player must have exactly the coins, gems, experience and
/// keys that the claims have returned.
class YearOfGoals {
public:
    explicit YearOfGoals(int seed) : random(seed) {
        AddGoalCommands(commands);
        AddGoalGroupCommands(commands);
        AddSeasonCommands(commands);
        AddRewardPassCommands(commands);
        Player newPlayer = CreatePlayer(now, 42);
        newPlayer.set_global_rng_seed(std::uint32_t(seed) + 1);
        newPlayer.clear_rng_state();
        player = Load(std::move(newPlayer));
        passEvent = 0;
        for (const int etid : countedResources) expectedAmounts[etid] = GetResourceValue(*player, etid, now);
        saved = player->record;
    }

    void Play(int days) {
        for (int day = 0; day < days && !testing::Test::HasFailure(); ++day) {
            SCOPED_TRACE(fmt::format("day {}", day));
            now = start + std::chrono::days(day) + random.Next(20) * 1h;
            BeginPass(day / 30 + 1);
            ChangeGoals(KnownETs::AchievementGroupDaily, 0);
            for (const auto& challenges : PassContent(*player).achievement_groups())
                ChangeGoals(challenges.achievement_group_etid(), challenges.achievement_duration());
            BeginSeason();
            for (int turns = random.Next(12); turns > 0; --turns) PlayTurn();
            if (random.Next(3) == 0) Kill();
            if (random.Next(2) == 0) ClaimSome();
            if (random.Next(3) == 0) ClaimPass();
            if (random.Next(3) == 0) Kill();
            for (const int etid : countedResources)
                ASSERT_EQ(GetResourceValue(*player, etid, now), expectedAmounts[etid])
                    << player->Templates().GetEntityTemplateName(etid);
        }
    }
    std::string Summarise() const {
        return fmt::format(
            "{} claims paid, {} duplicate claims paid nothing; {} coins, {} gems, {} experience; {} seasons, "
            "{} passes with {} tiers, {} kills",
            paidClaims, emptyClaims, expectedAmounts.at(KnownETs::Coins), expectedAmounts.at(KnownETs::ResourceGems),
            expectedAmounts.at(KnownETs::ResourceXp), seasons, passEvent, tiers, kills);
    }

private:
    std::shared_ptr<LivePlayer> Load(Player record) {
        auto loaded = std::make_shared<LivePlayer>(templates, std::move(record));
        InitializeExperiments(*loaded, "{}");
        return loaded;
    }
    PlayerCommandResult Run(PlayerCommand command) {
        stamps.Stamp(command, now);
        auto result = RunCommand(commands, *player, command);
        EXPECT_EQ(result.error_message(), "");
        player->pendingEvents.clear();
        // Like the game, saves immediately after commands that grant rewards. This also saves the results of all
        // earlier commands. After other commands, saves only now and then.
        if (commands.SavePolicyOf(command) != SavePolicy::Deferred || random.Next(50) == 0) saved = player->record;
        return result;
    }
    void Kill() {
        player = Load(saved);
        ++kills;
    }

    OpenGoals FindOpenGoals() const {
        OpenGoals open;
        for (const auto* goal : templates->GetEntityTemplatesByTag(Achievement))
            if (!goal->components().achievement().achievement_group_etid() &&
                goal->components().achievement().type() != RaceMode)
                open.push_back(goal);
        for (const auto& group : groups)
            for (const auto* goal : ActiveGoalsIn(*player, group.Etid())) open.push_back(goal);
        if (const auto season = CurrentSeason(*player); season && season->IsOn(now)) open.push_back(season->Record);
        return open;
    }
    void PlayTurn() {
        const int letters = random.Next(6);
        const std::vector<ActionProperty> turn{{CorrectLetters, letters},
                                               {CompletedWords, letters / 2},
                                               {BounsTiles, random.Next(3)},
                                               {PerfectTurn, int(letters == 5)},
                                               {SeasonalTilePlaced, random.Next(3)},
                                               {TurnDuration, 20 + random.Next(40)}};
        ReportAction(SubmitTurn, turn);
        if (random.Next(7) == 0)
            ReportAction(CompleteMatch,
                         {{MatchOutcome, random.Next(2) ? "won" : "lost"}, {MyWinStreak, random.Next(9)}});
    }
    void ReportAction(AchievementScoreActionType action, const std::vector<ActionProperty>& values) {
        const auto changes = CalculateGoalChanges(*player, FindOpenGoals(), action, values, now);
        for (const auto& moved : changes.ScoredGoals)
            Run(CreateScoreAchievementCommand(moved.achievement->entity_template_id(), moved.scoreInc));
        for (const auto* lost : changes.GoalsToReset)
            Run(CreateResetAchievementScoreCommand(lost->entity_template_id()));
    }

    /// Claims the reward of each goal up to three times, as if the player claimed it on several screens at once.
    void ClaimSome() {
        for (const auto* goal : FindOpenGoals())
            for (int times = random.Next(4); times > 0; --times) {
                SCOPED_TRACE(player->Templates().GetEntityTemplateName(goal->entity_template_id()));
                const bool hasReward = TrackOf(*player, *goal, now).HasReward();
                const auto claimResult = Run(CreateClaimAchievementTierRewardsCommand(goal->entity_template_id()))
                                             .claim_achievement_tier_rewards_result();
                ++(hasReward ? paidClaims : emptyClaims);
                EXPECT_EQ(claimResult.grants_size() > 0, hasReward);
                for (const Grant& grant : claimResult.grants())
                    if (expectedAmounts.contains(grant.grant_subject_id()))
                        expectedAmounts[grant.grant_subject_id()] += grant.grant_amount();
            }
    }

    void ChangeGoals(int groupEtid, int seconds) {
        auto& group = *std::ranges::find(groups, groupEtid, &GoalGroup::Etid);
        if (seconds > 0) group.Schedule = {group.Schedule.Start, seconds, 0, seconds};
        const auto* state = FindGroupState(player->record, groupEtid);
        if (state && now < ToTime(state->refresh_timestamp())) return;
        const auto previousGoals = ActiveGoalsIn(*player, groupEtid);
        const int count = std::max(1, group.Content().num_achievements());
        const auto drawn = DrawGoals(*player, group, count, [](auto&) { return true; });
        ASSERT_EQ(int(drawn.size()), count);
        for (const auto* previousGoal : previousGoals)
            EXPECT_EQ(std::ranges::count(drawn, previousGoal->entity_template_id()), 0);
        Run(CreateActivateAchievementGroupCommand(groupEtid, drawn, PeriodAt(group.Schedule, now).SlotEnd + 1s));
    }

    // --- The pass

    void CountGrants(const PlayerCommandResult& result) {
        for (const Grant& grant : result.generic_grants_command_result().grants()) {
            if (grant.grant_subject_id() == KnownETs::Coins) paidByPass += grant.grant_amount();
            if (expectedAmounts.contains(grant.grant_subject_id()))
                expectedAmounts[grant.grant_subject_id()] += grant.grant_amount();
        }
    }
    void ClaimPass() {
        for (int times = 1 + random.Next(2); times > 0; --times)
            for (const bool premium : {false, true})
                CountGrants(Run(CreateRewardPassClaimRewardsCommand(passEvent, random.Next(30), premium)));
    }
    /// Starts a new season of the reward pass. The previous one must have paid each reached tier exactly once.
    void BeginPass(int event) {
        if (event == passEvent) return;
        int expectedCoins = 0;
        for (int tier = 0; event > 1 && IsTierComplete(*player, tier, now); ++tier, ++tiers)
            for (const auto& grant :
                 {NormalGrant(*player, tier, now), hasBought ? PremiumGrant(*player, tier, now) : std::nullopt})
                if (grant && grant->grant_subject_id() == KnownETs::Coins) expectedCoins += grant->grant_amount();
        for (int i = 0; i < 2; ++i) CountGrants(Run(CreateRewardPassResetCommand(event)));
        EXPECT_EQ(std::exchange(paidByPass, 0), expectedCoins);
        expectedAmounts[KnownETs::RewardPassResource] = 0;
        passEvent = event;
        hasBought = event % 2;
        if (!hasBought) return;
        Grant pass;
        pass.set_grant_type(RewardPassGrant);
        ProcessGrants(*player, GrantList(&pass, &pass + 1), now, GrantContextType::RewardPass);
        saved = player->record;
    }

    void BeginSeason() {
        const auto previousSeason = CurrentSeason(*player);
        if (previousSeason && now < previousSeason->End) return;
        for (const SeasonRun& season : SeasonRunsAround(*player, now))
            if (season.IsOn(now) &&
                !(previousSeason && previousSeason->Etid() == season.Etid() && previousSeason->Year == season.Year)) {
                Run(CreateActivateSeasonalAchievementCommand(season.Etid(), season.HasRanking() ? 1 : -1, season.Year));
                EXPECT_EQ(TrackOf(*player, *season.Record, now).Points, 0);
                ++seasons;
                return;
            }
    }

    static constexpr std::array countedResources{KnownETs::Coins, KnownETs::ResourceGems, KnownETs::ResourceXp,
                                                 KnownETs::RewardPassResource};
    const Time start = platform::StartOf(std::chrono::sys_days(std::chrono::year(2027) / 3 / 20));
    Time now = start;
    client::Random random;
    CommandTable commands;
    CommandStamps stamps;
    const std::shared_ptr<IEntityTemplateProvider> templates = client::PackedTemplates();
    std::vector<GoalGroup> groups = FindGoalGroups(*templates);
    std::shared_ptr<LivePlayer> player;
    Player saved;
    std::map<int, int> expectedAmounts;
    int paidClaims = 0, emptyClaims = 0, seasons = 0, kills = 0;

    static inline std::int64_t passEvent = 0;
    const TestHook<std::int64_t (*)()> passEventHook{CurrentPassEvent, [] { return passEvent; }};
    bool hasBought = false;
    // Coins claimed from the current season of the reward pass, and the number of tiers reached in all earlier seasons.
    int paidByPass = 0, tiers = 0;
};

const client::Trial goals("goals_of_a_year", 60, 365, [](int seed, int days) {
    YearOfGoals year(seed);
    year.Play(days);
    return year.Summarise();
});

} // namespace
} // namespace game
