#include "app/util/CryptUtil.h"
#include "app/util/TempFolder.h"
#include "bench/Work.h"
#include "content/TestTemplates.h"
#include "simulation/LocalSimulationManager.h"

#include <benchmark/benchmark.h>

#include <google/protobuf/util/json_util.h>

namespace {

/// Creates a player's record of at least this size in bytes.
game::Player MakeRecord(std::size_t size = 153'500) {
    game::Player player;
    player.set_id(123456789012);
    for (int i = 0; player.ByteSizeLong() < size; ++i) {
        const std::string name = fmt::format("some_feature_was_seen_{}", i);
        (*player.mutable_flags())[name] = i;
        (*player.mutable_counters())[name] = i * 7;
        (*player.mutable_wallet())[200'000 + i] = i * 100;
        (*player.mutable_client_timers())[name] = 1'700'000'000 + i;
        (*player.mutable_claimed_event_reward_thresholds())[5'000'000'000 + i] = i;
        player.add_recent_matches_completed(fmt::format("{:08x}-0000-4000-8000-{:012x}", i * 7919, i));
        auto& achievement = (*player.mutable_achievement_states())[300'000 + i];
        achievement.set_score(i);
        achievement.mutable_created_at()->set_seconds(1'700'000'000 + i);
    }
    return player;
}

std::string ToJson(const game::Player& player) {
    std::string json;
    (void)google::protobuf::util::MessageToJsonString(player, &json);
    return json;
}

void PlayerToBinary(benchmark::State& state) {
    const game::Player player = MakeRecord();
    for (auto _ : state) benchmark::DoNotOptimize(player.SerializeAsString());
    state.counters["kB"] = double(player.ByteSizeLong()) / 1000;
}
BENCHMARK(PlayerToBinary)->Unit(benchmark::kMillisecond);

void PlayerToJson(benchmark::State& state) {
    const game::Player player = MakeRecord();
    for (auto _ : state) benchmark::DoNotOptimize(ToJson(player));
    state.counters["kB"] = double(ToJson(player).size()) / 1000;
}
BENCHMARK(PlayerToJson)->Unit(benchmark::kMillisecond);

void EncryptPlayer(benchmark::State& state) {
    const client::CryptUtil crypt("0123456789abcdef0123456789abcdef", "thirteen char");
    const std::string json = ToJson(MakeRecord());
    for (auto _ : state) benchmark::DoNotOptimize(crypt.Encrypt(json));
    state.counters["kB"] = double(json.size()) / 1000;
}
BENCHMARK(EncryptPlayer)->Unit(benchmark::kMillisecond);

/// Measures the part of a save that runs on the main thread.
void SavePlayer(benchmark::State& state) {
    const client::TempFolder folder;
    client::PlayerSaves saves({folder.Path(), "0123456789abcdef0123456789abcdef", "thirteen char", "blob",
                               [] { return platform::UtcClock::now(); }},
                              123456789012, "1.2.003", nullptr);
    game::Player player = MakeRecord(state.range(0));
    for (auto _ : state) {
        saves.SaveLocallySoon(player, [](const auto&) {});
        state.PauseTiming();
        saves.FinishWriting();
        state.ResumeTiming();
    }
}
BENCHMARK(SavePlayer)->Arg(30'000)->Arg(153'500)->Unit(benchmark::kMillisecond);

/// Runs a command in each frame, and reports the longest frame. An earlier save may still be written in the background.
void BusyFrames(benchmark::State& state, game::SavePolicy savePolicy) {
    const client::TempFolder folder;
    const auto commands = std::make_shared<game::CommandTable>();
    commands->Add(
        *game::CurrentCase(game::Command(game::DummyCommand())),
        [](const game::PlayerCommand&, game::CommandScope&) { return game::OkResult(); }, savePolicy);
    const auto simulation = std::make_shared<client::LocalSimulationManager>(
        commands, std::make_shared<client::TestTemplates>(),
        client::SaveSettings{folder.Path(), "phrase", "salt", "blob", [] { return platform::UtcClock::now(); }});
    auto& loop = platform::MainLoop::Get();
    const auto started = simulation->Init(42, "1.2.003", nullptr);
    loop.RunReady();
    game::Player player = MakeRecord();
    player.set_id(42);
    started.Result().PlayerState->record = std::move(player);
    double longest = 0;
    for (auto _ : state) {
        const double begin = client::CpuMilliseconds();
        loop.Advance(std::chrono::milliseconds(16));
        loop.RunReady();
        (void)simulation->EnqueueCommand(game::Command(game::DummyCommand()));
        simulation->Update();
        longest = std::max(longest, client::CpuMilliseconds() - begin);
        state.PauseTiming();
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        state.ResumeTiming();
    }
    const int saves = started.Result().PlayerState->record.save_version();
    state.counters["longest_ms"] = longest;
    state.counters["saves"] = saves;
    if (!simulation->ForceSave()) state.SkipWithError("the player was not saved");
}
BENCHMARK_CAPTURE(BusyFrames, kept, game::SavePolicy::Standard)->Iterations(1000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BusyFrames, urgent, game::SavePolicy::Urgent)->Iterations(1000)->Unit(benchmark::kMillisecond);

} // namespace
