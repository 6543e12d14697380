#include "progression/achievements/Goals.h"
#include "bench/RunningGame.h"
#include "bench/Work.h"
#include "content/TestTemplates.h"
#include "platform/core/Log.h"
#include "progression/achievements/AchievementsManager.h"
#include "simulation/CommandRunner.h"
#include "state/Flags.h"
#include "state/PlayerLifecycle.h"
#include "state/PlayerNames.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

#include <benchmark/benchmark.h>

namespace {

/// Counts a turn for 100 open goals and runs the resulting commands. The benchmark's argument is the number of goals
/// that the turn advances.
void CountTurnForGoals(benchmark::State& state) {
    platform::SetLogLevel(spdlog::level::off);
    const auto templates = std::make_shared<client::TestTemplates>();
    game::LivePlayer player(templates, game::CreatePlayer(platform::UtcClock::now(), 42));
    game::CommandTable commands;
    game::AddGoalCommands(commands);
    game::OpenGoals goals;
    for (int i = 0; i < 100; ++i)
        goals.push_back(&templates->Add(
            1000 + i, fmt::format("e_goal_{}", i),
            fmt::format(R"({{"achievement": {{"scoreAction": {{"type": "SubmitTurn", "allRequirements": [
                {{"type": "CorrectLetters", "intReq": {{"value": {}, "checkType": "GreaterThanOrEqualTo"}},
                  "useValueAsScore": true}}]}},
                "tiers": [{{"goals": [{{"score": 5000000}}]}}, {{"goals": [{{"score": 60000000}}]}},
                          {{"goals": [{{"score": 70000000}}]}}, {{"goals": [{{"score": 800000000}}]}}]}}}})",
                        i < state.range(0) ? 1 : 99)));
    const std::vector<game::ActionProperty> turn{
        {game::CorrectLetters, 5}, {game::CompletedWords, 3},  {game::TurnPoints, 31},     {game::PerfectTurn, 1},
        {game::BounsTiles, 2},     {game::CompletedWorLen, 4}, {game::MatchType, "normal"}};
    const auto now = platform::UtcClock::now();
    game::CommandStamps stamps;
    for (auto _ : state) {
        const auto changes = game::CalculateGoalChanges(player, goals, game::SubmitTurn, turn, now);
        for (const auto& change : changes.ScoredGoals) {
            auto command =
                game::CreateScoreAchievementCommand(change.achievement->entity_template_id(), change.scoreInc);
            stamps.Stamp(command, now);
            benchmark::DoNotOptimize(game::RunCommand(commands, player, command));
        }
        player.pendingEvents.clear();
    }
    platform::SetLogLevel(spdlog::level::info);
}
BENCHMARK(CountTurnForGoals)->Arg(0)->Arg(20)->Unit(benchmark::kMicrosecond);

/// The game's content with additional achievements.
class ManyAchievements : public game::IEntityTemplateProvider {
public:
    explicit ManyAchievements(int count) {
        std::vector<const game::EntityTemplate*> normalGoals;
        for (const auto* goal : packed->GetEntityTemplatesByTag(game::Achievement, false))
            if (goal->components().achievement().type() == game::Normal) normalGoals.push_back(goal);
        for (int i = int(normalGoals.size()); i < count; ++i) {
            game::EntityTemplate copy = *normalGoals[std::size_t(i) % normalGoals.size()];
            copy.set_entity_template_id(9000000 + i);
            additionalGoals.emplace(copy.entity_template_id(), std::move(copy));
        }
    }
    const game::EntityTemplate* GetEntityTemplateById(int etid) const override {
        const auto copy = additionalGoals.find(etid);
        return copy == additionalGoals.end() ? packed->GetEntityTemplateById(etid) : &copy->second;
    }
    const game::EntityTemplate* GetEntityTemplateByNameThisIsExpensive(std::string_view name) const override {
        return packed->GetEntityTemplateByNameThisIsExpensive(name);
    }
    bool EntityTemplateExists(std::string_view name) const override { return packed->EntityTemplateExists(name); }
    std::vector<const game::EntityTemplate*> GetEntityTemplatesByTag(game::EntityTag tag,
                                                                     bool includeAbstract) const override {
        auto found = packed->GetEntityTemplatesByTag(tag, includeAbstract);
        if (tag == game::Achievement)
            for (const auto& [etid, copy] : additionalGoals) found.push_back(&copy);
        return found;
    }
    std::string GetEntityTemplateName(int etid) const override { return packed->GetEntityTemplateName(etid); }

private:
    const std::shared_ptr<client::EntityTemplateManager> packed = client::PackedTemplates();
    std::map<int, game::EntityTemplate> additionalGoals;
};

/// A running game of a player who has played for some time, with `count` achievements.
struct GameWithGoals : client::RunningGame {
    explicit GameWithGoals(int count) {
        using client::GameState, client::ServiceLocator;
        game::Player record = GameState::Player->record;
        (*record.mutable_flags())[game::Flag_FTUEComplete] = 1;
        (*record.mutable_flags())["has_seen_achievements_tutorial"] = 1;
        const auto experiments = GameState::Player->experiments;
        GameState::Player = std::make_shared<game::LivePlayer>(std::make_shared<ManyAchievements>(count), record);
        GameState::Player->experiments = experiments;
        game::IncTurnsCompletedForFeatures(*GameState::Player, 60);
        ServiceLocator::Achievements = std::make_shared<client::AchievementsManager>();
        ServiceLocator::Achievements->Init();
        WrapErrors(ServiceLocator::Achievements->OnSessionStart(false));
        RunUntilIdle();
        activeAchievementCount = int(ServiceLocator::Achievements->GetActiveNormalAchievements().size());
    }
    int activeAchievementCount = 0;
};

/// Measures the update that runs twice a second. It checks whether new goals are due.
void UpdateAchievements(benchmark::State& state) {
    const GameWithGoals game(60);
    client::IUpdateable& manager = *client::ServiceLocator::Achievements;
    for (auto _ : state) manager.Update();
}
BENCHMARK(UpdateAchievements)->Unit(benchmark::kMicrosecond);

/// Opens the page with 60 achievements. The first time is excluded, since it also loads pictures and layouts.
void OpenAchievementsPage(benchmark::State& state) {
    GameWithGoals game(60);
    double longest = 0;
    bool isFirst = true;
    for (auto _ : state) {
        const auto home = client::ServiceLocator::UI->LoadScene(client::UIManager::HomeScene, {}, false);
        game.RunUntilIdle();
        const double start = client::CpuMilliseconds();
        client::HomeEntries::Get().tabRequested("ACHIEVEMENTS", "bench");
        game.engine->Step();
        const double first = client::CpuMilliseconds() - start;
        const double frame = std::max(first, client::LongestFrame(*game.engine, 60));
        if (!std::exchange(isFirst, false)) longest = std::max(longest, frame);
    }
    state.counters["longest_ms"] = longest;
    state.counters["achievements"] = game.activeAchievementCount;
}
BENCHMARK(OpenAchievementsPage)->Unit(benchmark::kMillisecond)->Iterations(30);

} // namespace
