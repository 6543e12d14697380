#include "app/util/Lists.h"
#include "app/util/Trial.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "platform/core/Dates.h"
#include "progression/achievements/GoalGroups.h"
#include "progression/achievements/Goals.h"
#include "progression/achievements/GoalStates.h"
#include "progression/reward_pass/RewardPass.h"
#include "progression/seasons/Seasons.h"
#include "simulation/CommandRunner.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/PlayerLifecycle.h"
#include "state/Resources.h"
#include "state/TestHook.h"

#include <gtest/gtest.h>

namespace game {

using namespace std::chrono_literals;

namespace {

/// Somebody plays for a year: turns and matches count in his achievements, in the goal of the day, in the seasons and
/// in the challenges of the reward pass, whose keys open its tiers. He claims when he likes, often twice, and buys
/// every other pass. The program is killed now and then, and what was not saved is gone: only claims are on the disk at
/// once. His coins, gems, keys and experience are counted again from what the claims told him, and what a pass has paid
/// from the tiers that he had reached at its end.
class YearOfGoals {
public:
    explicit YearOfGoals(int seed) : random(seed) {
        AddGoalCommands(commands);
        AddGoalGroupCommands(commands);
        AddSeasonCommands(commands);
        AddRewardPassCommands(commands);
        Player fresh = CreatePlayer(now, 42);
        fresh.set_global_rng_seed(std::uint32_t(seed) + 1);
        fresh.clear_rng_state();
        player = Load(std::move(fresh));
        for (const int etid : counted) owned[etid] = GetResourceValue(*player, etid, now);
        saved = player->record;
        passEvent = 0;
    }

    void Play(int days) {
        for (int day = 0; day < days && !testing::Test::HasFailure(); ++day) {
            SCOPED_TRACE(fmt::format("day {}", day));
            now = start + std::chrono::days(day) + random.Next(20) * 1h;
            ChangeGoals(KnownETs::AchievementGroupDaily);
            BeginSeason();
            BeginPass();
            for (int turns = random.Next(12); turns > 0; --turns) Turn();
            if (random.Next(3) == 0) ClaimSome();
            if (random.Next(4) == 0) ClaimTiers();
            if (random.Next(5) < 3) Kill();
            for (const int etid : counted)
                ASSERT_EQ(GetResourceValue(*player, etid, now), owned[etid])
                    << player->Templates().GetEntityTemplateName(etid);
        }
    }
    std::string Tell() const {
        return fmt::format(
            "{} claims paid, {} came again and paid nothing; {} coins, {} gems, {} experience; {} seasons, "
            "{} passes with {} tiers; {} kills",
            paid, empty, owned.at(KnownETs::Coins), owned.at(KnownETs::ResourceGems), owned.at(KnownETs::ResourceXp),
            seasons, passEvent, tiers, kills);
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
        // What pays is on the disk at once, with all that came before it.
        if (commands.MarkOf(command) != CommandMark::None || random.Next(50) == 0) saved = player->record;
        return result;
    }
    void Kill() {
        player = Load(saved);
        ++kills;
    }

    OpenGoals Open() const {
        OpenGoals open;
        for (const auto* goal : templates->GetEntityTemplatesByTag(Achievement))
            if (!goal->components().achievement().achievement_group_etid() &&
                goal->components().achievement().type() != RaceMode)
                open.push_back(goal);
        for (const auto* goal : GoalsUpIn(*player, KnownETs::AchievementGroupDaily)) open.push_back(goal);
        for (const auto& group : PassContent(*player).achievement_groups())
            if (IsPassOn())
                std::ranges::copy(GoalsUpIn(*player, group.achievement_group_etid()), std::back_inserter(open));
        if (const auto season = CurrentSeason(*player); season && season->IsOn(now)) open.push_back(season->Record);
        return open;
    }
    void Turn() {
        const int letters = random.Next(6);
        const std::vector<ScoreValue> turn{{CorrectLetters, letters},
                                           {CompletedWords, letters / 2},
                                           {BounsTiles, random.Next(3)},
                                           {PerfectTurn, int(letters == 5)},
                                           {SeasonalTilePlaced, random.Next(3)},
                                           {TurnDuration, 20 + random.Next(40)}};
        Score(SubmitTurn, turn);
        if (random.Next(7) == 0)
            Score(CompleteMatch, {{MatchOutcome, random.Next(2) ? "won" : "lost"}, {MyWinStreak, random.Next(9)}});
    }
    void Score(AchievementScoreActionType action, const std::vector<ScoreValue>& values) {
        const auto weighed = Weigh(*player, Open(), action, values, now);
        for (const auto& moved : weighed.Moved)
            Run(CreateScoreAchievementCommand(moved.achievement->entity_template_id(), moved.scoreInc));
        for (const auto* lost : weighed.Lost) Run(CreateResetAchievementScoreCommand(lost->entity_template_id()));
    }

    /// From the page, a panel and a prompt at the same moment.
    void ClaimSome() {
        for (const auto* goal : Open())
            for (int times = random.Next(4); times > 0; --times) {
                SCOPED_TRACE(player->Templates().GetEntityTemplateName(goal->entity_template_id()));
                const bool waits = TrackOf(*player, *goal, now).HasReward();
                const auto answer = Run(CreateClaimAchievementTierRewardsCommand(goal->entity_template_id()))
                                        .claim_achievement_tier_rewards_result();
                ++(waits ? paid : empty);
                EXPECT_EQ(answer.grants_size() > 0, waits);
                for (const Grant& grant : answer.grants())
                    if (owned.contains(grant.grant_subject_id()))
                        owned[grant.grant_subject_id()] += grant.grant_amount();
            }
    }

    /// Others, where those that are up have had their time.
    void ChangeGoals(int groupEtid, std::optional<GoalSchedule> schedule = {}) {
        const auto groups = FindGoalGroups(*templates);
        const auto& group = *std::ranges::find(groups, groupEtid, &GoalGroup::Etid);
        const auto* state = FindGroupState(player->record, groupEtid);
        if (state && now < ToTime(state->refresh_timestamp())) return;
        const auto before = GoalsUpIn(*player, groupEtid);
        const int count = group.Content().num_achievements();
        const auto drawn = DrawGoals(*player, group, count, [](auto&) { return true; });
        ASSERT_EQ(int(drawn.size()), count);
        for (const auto* old : before) EXPECT_FALSE(client::Contains(drawn, old->entity_template_id()));
        const auto until = PeriodAt(schedule.value_or(group.Schedule), now).SlotEnd;
        Run(CreateActivateAchievementGroupCommand(groupEtid, drawn, until + 1s));
    }

    void BeginSeason() {
        const auto last = CurrentSeason(*player);
        if (last && now < last->End) return;
        for (const SeasonRun& season : SeasonRunsAround(*player, now))
            if (season.IsOn(now) && !(last && last->Etid() == season.Etid() && last->Year == season.Year)) {
                Run(CreateActivateSeasonalAchievementCommand(season.Etid(), season.HasRanking() ? 1 : -1, season.Year));
                EXPECT_EQ(TrackOf(*player, *season.Record, now).Points, 0);
                ++seasons;
                return;
            }
    }

    // --- Passes: 28 days of 30, numbered from 1

    bool IsPassOn() const { return (now - start) % (30 * 24h) < 28 * 24h; }

    void BeginPass() {
        const auto current = std::int64_t((now - start) / (30 * 24h)) + 1;
        if (current != passEvent) {
            const auto owed = WhatThePassPays(); // before its keys are gone
            const auto answer = Run(CreateRewardPassResetCommand(current));
            CountPaid(answer.generic_grants_command_result().grants());
            EXPECT_EQ(paidByPass, owed);
            owned[KnownETs::RewardPassResource] = 0;
            paidByPass.clear();
            passEvent = current;
        }
        if (!IsPassOn()) return;
        const auto begins = std::int64_t(platform::ToUnixTime(start + (current - 1) * 30 * 24h));
        for (const auto& group : PassContent(*player).achievement_groups())
            ChangeGoals(group.achievement_group_etid(),
                        GoalSchedule{begins, 28 * 86'400, 2 * 86'400, group.achievement_duration()});
    }

    /// Every tier that is reached, on each track that he has, once.
    std::map<int, int> WhatThePassPays() const {
        std::map<int, int> owed;
        const auto add = [&](const std::optional<Grant>& grant) {
            if (grant && owned.contains(grant->grant_subject_id()))
                owed[grant->grant_subject_id()] += grant->grant_amount();
        };
        for (int tier = 0; passEvent > 0 && IsTierComplete(*player, tier, now); ++tier) {
            add(NormalGrant(*player, tier, now));
            if (PassOf(player->record, passEvent).purchased_premium()) add(PremiumGrant(*player, tier, now));
        }
        return owed;
    }
    void CountPaid(const GrantList& grants) {
        tiers += grants.size();
        for (const Grant& grant : grants)
            if (owned.contains(grant.grant_subject_id())) {
                owned[grant.grant_subject_id()] += grant.grant_amount();
                paidByPass[grant.grant_subject_id()] += grant.grant_amount();
            }
    }

    void ClaimTiers() {
        if (passEvent % 2 == 0 && random.Next(4) == 0) {
            GrantResult given;
            Grant pass;
            pass.set_grant_type(RewardPassGrant);
            pass.set_grant_amount(1);
            ProcessGrant(*player, pass, now, GrantContextType::Admin, given);
            saved = player->record; // as with everything that was paid for
        }
        for (int times = random.Next(5); times > 0; --times) {
            const auto answer = Run(CreateRewardPassClaimRewardsCommand(passEvent, random.Next(30), random.Next(2)));
            CountPaid(answer.generic_grants_command_result().grants());
        }
    }

    static constexpr std::array counted{KnownETs::Coins, KnownETs::ResourceGems, KnownETs::ResourceXp,
                                        KnownETs::RewardPassResource};
    const Time start = platform::StartOf(std::chrono::sys_days(std::chrono::year(2027) / 3 / 20));
    Time now = start;
    client::Random random;
    CommandTable commands;
    CommandStamps stamps;
    const std::shared_ptr<IEntityTemplateProvider> templates = client::PackedTemplates();
    std::shared_ptr<LivePlayer> player;
    Player saved;
    std::map<int, int> owned, paidByPass;
    int paid = 0, empty = 0, seasons = 0, tiers = 0, kills = 0;
    static inline std::int64_t passEvent = 0;
    const TestHook<std::int64_t (*)()> currentPass{CurrentPassEvent, [] { return passEvent; }};
};

const client::Trial goals("goals_of_a_year", 60, 365, [](int seed, int days) {
    YearOfGoals year(seed);
    year.Play(days);
    return year.Tell();
});

} // namespace
} // namespace game
