// Long randomised tests of prizes. They check the odds, and that saves stay consistent when the process is killed.
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TempFolder.h"
#include "app/util/Trial.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "economy/pick_prize/PickPrize.h"
#include "economy/points_chest/PointsChest.h"
#include "economy/scratch_card/ScratchCard.h"
#include "platform/core/Log.h"
#include "platform/core/TestDate.h"
#include "platform/devices/Devices.h"
#include "simulation/CommandRunner.h"
#include "simulation/LocalSimulationManager.h"
#include "simulation/PassFrames.h"
#include "state/Flags.h"
#include "state/LootTables.h"
#include "state/PlayerLifecycle.h"
#include "state/Resources.h"

#include <csignal>
#include <gtest/gtest.h>
#include <sys/wait.h>

namespace client {
namespace {

using namespace game;
constexpr int GameEtid = KnownETs::FeaturePickPrize;

// --- The odds of loot tables

using Prize = std::pair<int, int>; // record id and amount
Prize PrizeOf(const Grant& grant) { return {grant.grant_subject_id(), grant.grant_amount()}; }

std::map<Prize, double> OddsOf(const LootTableComponent& table) {
    std::map<Prize, double> odds;
    double sum = 0;
    for (const auto& outcome : table.rolls(0).outcomes()) sum += outcome.weight();
    for (const auto& outcome : table.rolls(0).outcomes()) odds[PrizeOf(outcome.grants(0))] += outcome.weight() / sum;
    return odds;
}

/// Draws `draws` prizes and checks how often each one comes. Returns the largest deviation from `odds`, as a fraction.
double CheckOdds(const std::string& name, const std::map<Prize, double>& odds, int draws,
                 const std::function<Prize()>& draw) {
    std::map<Prize, int> won;
    for (int i = 0; i < draws; ++i) ++won[draw()];
    double largestDeviation = 0;
    for (const auto& [prize, count] : won)
        EXPECT_TRUE(odds.contains(prize)) << name << " must not give " << prize.second << " of " << prize.first;
    for (const auto& [prize, expectedOdds] : odds)
        largestDeviation = std::max(largestDeviation, std::abs(double(won[prize]) / draws - expectedOdds));
    EXPECT_LT(largestDeviation, std::max(.002, 2.5 / std::sqrt(draws))) << name;
    return largestDeviation;
}

const Trial tables("prize_tables", 20'000, 1'000'000, [](int seed, int draws) {
    Player record = CreatePlayer(platform::UtcClock::now(), 42);
    record.set_global_rng_seed(std::uint32_t(42 + seed));
    LivePlayer player(PackedTemplates(), std::move(record));
    const Time now = platform::UtcClock::now();
    int tableCount = 0;
    double largestDeviation = 0;
    const auto check = [&](const std::string& name, const LootTableComponent& table) {
        largestDeviation = std::max(largestDeviation, CheckOdds(name, OddsOf(table), draws, [&] {
                                        return PrizeOf(ProcessLootTable(player, table, now).ResourceGrants.at(0));
                                    }));
        ++tableCount;
    };
    for (const int chest : {KnownETs::PointsChestMain, KnownETs::PointsChestTest})
        check("chest", *FindComponent<LootTableComponent>(player, chest));
    for (const auto& stage : PickPrizeContent(player, GameEtid)->stages())
        check(fmt::format("stage with {} % loss", stage.max_lose_chance()), stage.loot());
    const auto& card = FindComponent<ScratchCardComponent>(player, KnownETs::FeatureScratchCard)->rewards();
    std::map<Prize, double> odds;
    for (const auto& reward : card) odds[PrizeOf(reward.grant())] += reward.chance();
    largestDeviation = std::max(largestDeviation, CheckOdds("scratch card", odds, draws, [&] {
                                    return PrizeOf(card[ChooseWinningPrize(player, card)].grant());
                                }));
    return fmt::format("{} tables, {} draws each: within {:.3f} percentage points", tableCount + 1, draws,
                       100 * largestDeviation);
});

// --- Saves of a process that is killed at a random moment

constexpr const char* StepCounter = "prize_trial_steps";

/// Derives the next step from the player's record, so that a restarted process continues with the same step.
std::vector<PlayerCommand> NextStep(const LivePlayer& player, Time now) {
    std::vector<PlayerCommand> commands;
    const PointsChestState chest = GetPointsChest(player);
    const PickPrizeState game = GetPickPrizeState(player, GameEtid, now);
    const auto& content = *PickPrizeContent(player, GameEtid);
    if (GetCoins(player, now) < 20)
        commands.push_back(CreateGrantResourceCommand(KnownETs::Coins, 50, "trial"));
    else if (CanOpenChest(chest))
        commands.push_back(CreatePointsChestPickRewardCommand(chest.picked_indices_size()));
    else if (GetCounterValue(player, StepCounter) % 2)
        commands.push_back(CreatePointsChestIncPointsCommand(5));
    else if (game.cooldown())
        commands.push_back(
            CreatePickPrizePlayAgainCommand(GameEtid, PriceAfter(content.play_again_costs(), game.completed_count())));
    else if (game.lost() && game.stage() > 0)
        commands.push_back(
            CreatePickPrizeRetryCommand(GameEtid, PriceAfter(content.retry_costs(), game.retry_count())));
    else if (game.stage() >= 7)
        commands.push_back(CreatePickPrizeExitCommand(GameEtid));
    else
        commands.push_back(CreatePickPrizeCommand(GameEtid, game.stage()));
    commands.push_back(CreateIncrementCounterCommand(player, StepCounter));
    return commands;
}

std::shared_ptr<CommandTable> Commands() {
    auto commands = std::make_shared<CommandTable>();
    AddPointsChestCommands(*commands);
    AddPickPrizeCommands(*commands);
    AddResourceCommands(*commands);
    AddFlagCommands(*commands);
    return commands;
}

/// Executes the player's commands and writes the save file, without the rest of the game.
struct BareGame {
    BareGame(const std::filesystem::path& folder, const std::shared_ptr<EntityTemplateManager>& templates) {
        platform::SetTestDate({}); // uses the real time, so that the clock does not go back after a restart
        platform::Devices::Use({folder});
        ServiceLocator::Time = std::make_shared<TimeManager>();
        simulation = std::make_shared<LocalSimulationManager>(
            Commands(), templates, SaveSettings{folder, "phrase", "salt", "blob", &GameTime::Now});
        ServiceLocator::SimulationManager = simulation;
        const auto started = simulation->Init(42, "1.2.005", nullptr);
        PassFramesUntil([&] { return started.IsReady(); });
        GameState::Player = started.Result().PlayerState;
    }
    ~BareGame() {
        platform::MainLoop::Get().CancelAllWaits();
        ServiceLocator::SimulationManager = nullptr;
        ServiceLocator::Time = nullptr;
        GameState::Player = nullptr;
    }
    std::shared_ptr<LocalSimulationManager> simulation;
};

/// Returns the player's resources and the states of the prize games as a text, to compare two players.
std::string Possessions(const LivePlayer& player) {
    const Time now = GameTime::Now();
    std::string all;
    for (const int etid :
         {KnownETs::Coins, KnownETs::ResourceXp, KnownETs::ResourceGems, KnownETs::PowerUpHint, KnownETs::PowerUpSwap})
        all += fmt::format("{} ", GetResourceValue(player, etid, now));
    const PointsChestState chest = GetPointsChest(player);
    const PickPrizeState game = GetPickPrizeState(player, GameEtid, now);
    return all + fmt::format("chest {} {} {} game {} {} {} {}", chest.points(), chest.turns_to_open(),
                             chest.reward_picks_left(), game.stage(), game.rewards_size(), game.lost(),
                             game.completed_count());
}

/// Kills the process at random moments. The save must then hold only complete steps, each with its payment and its
/// prize.
const Trial kills("prizes_cut_by_kills", 12, 500, [](int seed, int rounds) {
    platform::SetLogLevel(spdlog::level::off); // avoids thousands of log lines
    const TempFolder folder;
    const auto templates = PackedTemplates();
    const auto commands = Commands();
    std::mt19937 random(seed);
    std::optional<LivePlayer> replayed;
    {
        const BareGame first(folder.Path(), templates);
        replayed.emplace(templates, GameState::Player->record);
    }
    int steps = 0;
    // Maximum time until the kill, in microseconds; grows on a busy machine, so that some steps are completed.
    int maxKillDelay = 60'000;
    for (int i = 0; i < rounds || (steps < rounds && i < 10 * rounds); ++i) {
        const pid_t child = fork();
        if (child == 0) {
            const BareGame game(folder.Path(), templates);
            while (true) {
                WrapErrors(game.simulation->EnqueueCommands(NextStep(*GameState::Player, GameTime::Now())));
                game.simulation->Update();
                std::this_thread::sleep_for(std::chrono::milliseconds(1)); // the pause between two frames
            }
        }
        std::this_thread::sleep_for(std::chrono::microseconds(random() % unsigned(maxKillDelay)));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        const BareGame saved(folder.Path(), templates);
        const int stepsBefore = steps;
        for (const int savedSteps = GetCounterValue(*GameState::Player, StepCounter); steps < savedSteps; ++steps)
            for (PlayerCommand& command : NextStep(*replayed, GameTime::Now())) {
                CommandStamps().Stamp(command, GameTime::Now());
                EXPECT_TRUE(RunCommand(*commands, *replayed, command).successful());
            }
        EXPECT_EQ(Possessions(*GameState::Player), Possessions(*replayed)) << "after " << steps << " steps";
        if (testing::Test::HasFailure()) break;
        maxKillDelay =
            steps == stepsBefore ? std::min(2 * maxKillDelay, 4'000'000) : std::max(maxKillDelay / 2, 60'000);
    }
    platform::Devices::Use({});
    platform::SetLogLevel(spdlog::level::info);
    EXPECT_GT(steps, 0);
    return fmt::format("{} kills", rounds); // the number of steps depends on the machine
});

} // namespace
} // namespace client
