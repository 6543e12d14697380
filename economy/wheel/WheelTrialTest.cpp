// Kills the game at random moments. A spin or a claim must then be saved together with its reward, or not at all.
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TempFolder.h"
#include "app/util/Trial.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "economy/daily_bonus/DailyBonus.h"
#include "economy/daily_bonus/DailyTurns.h"
#include "economy/wheel/ShopPrizeWheel.h"
#include "platform/core/TestDate.h"
#include "platform/devices/Devices.h"
#include "simulation/LocalSimulationManager.h"
#include "simulation/PassFrames.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/Resources.h"

#include <gtest/gtest.h>

#include <sys/wait.h>

namespace client {
namespace {

using namespace game::KnownETs;

constexpr int wheelEtid = 7, startCoins = 1'000'000, startSpins = 100'000;

/// Returns test content: a wheel that always gives one gem, and a daily bonus that gives one hint for each turn.
std::shared_ptr<TestTemplates> Content() {
    auto templates = std::make_shared<TestTemplates>();
    for (const auto& [etid, name] : {std::pair(Coins, "e_coin"), {ResourceGems, "e_gem"}, {PowerUpHint, "e_hint"}})
        templates->Add(etid, name, R"({"resource": {"storage": 1, "maxValue": 100000000}})");
    templates->Add(wheelEtid, "e_wheel",
                   fmt::format(R"({{"prizeWheel": {{"picks": 1, "tables": [{{"items": [{{"pickWeight": 1,
        "grant": {{"grantType": "ResourceGrant", "grantSubjectId": {}, "grantAmount": 1}}}}]}}]}}}})",
                               ResourceGems));
    std::string steps;
    for (int step = 1; step <= 2000; ++step)
        steps += fmt::format(R"({}{{"turns": 1, "rewards": [{{"grantType": "ResourceGrant", "grantSubjectId": {},
            "grantAmount": 1}}]}})",
                             step > 1 ? "," : "", PowerUpHint);
    templates->Add(DailyBonusTurns, "e_turns",
                   fmt::format(R"({{"dailyBonus": {{"timeOfDay": {{"rewardFrequencyHours": 24}},
        "turnProgress": {{"items": [{}]}}}}}})",
                               steps));
    return templates;
}

/// A game without user interface, which only runs commands and saves the player.
struct BareWheel {
    explicit BareWheel(const std::filesystem::path& folder, const std::shared_ptr<TestTemplates>& templates) {
        platform::SetTestDate({}); // uses the real time, which all processes share
        platform::Devices::Use({folder});
        const auto commands = std::make_shared<game::CommandTable>();
        game::AddPrizeWheelCommands(*commands);
        game::AddDailyBonusCommands(*commands);
        game::AddFlagCommands(*commands);
        game::AddGrantCommands(*commands);
        game::AddResourceCommands(*commands);
        ServiceLocator::Time = std::make_shared<TimeManager>();
        const auto simulation = std::make_shared<LocalSimulationManager>(
            commands, templates, SaveSettings{folder, "phrase", "salt", "blob", &GameTime::Now});
        ServiceLocator::SimulationManager = simulation;
        const auto player = simulation->Init(42, "1.2.005", nullptr);
        WaitFor(player);
        GameState::Player = player.Result().PlayerState;
    }
    ~BareWheel() {
        platform::MainLoop::Get().CancelAllWaits();
        ServiceLocator::SimulationManager = nullptr;
        ServiceLocator::Time = nullptr;
        GameState::Player = nullptr;
    }
    template <class Task> static void WaitFor(const Task& task) {
        PassFramesUntil([&] { return task.IsReady(); });
    }
    static int HeldAmount(int etid) { return game::GetResourceValue(*GameState::Player, etid, GameTime::Now()); }

    /// Grants spins and coins, and counts one turn as played today. Records how many gems and hints the player has, for
    /// Check().
    static void GrantSpinsAndTurns() {
        game::Grant spins;
        spins.set_grant_type(game::PrizeWheelSpinGrant);
        spins.set_grant_subject_id(wheelEtid);
        spins.set_grant_amount(startSpins);
        WaitFor(
            EnqueueTogether({game::CreateRewardGrantsCommand({spins}, game::GrantContextType::Admin),
                             game::CreateGrantResourceCommand(Coins, startCoins - HeldAmount(Coins), "trial"),
                             game::CreateUpdateDailyBonusStateCommand(DailyBonusTurns),
                             game::CreateIncrementDailyBonusProgressCommand(DailyBonusTurns, game::DailyTurnsPlayed),
                             game::CreateSetFlagCommand("gems", HeldAmount(ResourceGems)),
                             game::CreateSetFlagCommand("hints", HeldAmount(PowerUpHint))}));
        ServiceLocator::SimulationManager->ForceSave();
    }
    static void SpinAndClaim() {
        WaitFor(SpinWheel(wheelEtid, WheelPayment::Free, "trial", {CreateUseOwnedSpinCommand(wheelEtid)}));
        WaitFor(SpinWheel(wheelEtid, WheelPayment::Coins, "trial"));
        WaitFor(Enqueue(game::CreateClaimDailyBonusCommand(DailyBonusTurns)));
    }
    /// Checks that no reward is missing or granted twice. In this test, each spin gives one gem, and each claimed step
    /// gives one hint. Returns the number of rewards.
    static int Check() {
        const game::LivePlayer& player = *GameState::Player;
        const int used = startSpins - CountOwnedSpins(wheelEtid), paid = startCoins - HeldAmount(Coins);
        const int claimed = game::CountClaimedDailyTurnSteps(player);
        EXPECT_EQ(paid % WheelPrice, 0);
        EXPECT_EQ(HeldAmount(ResourceGems) - game::GetFlag(player, "gems", 0), used + paid / WheelPrice);
        EXPECT_EQ(HeldAmount(PowerUpHint) - game::GetFlag(player, "hints", 0), claimed);
        return used + paid / WheelPrice + claimed;
    }
};

const Trial wheelKills("spins_and_claims_cut_by_kills", 12, 500, [](int seed, int rounds) {
    const TempFolder folder;
    const auto templates = Content();
    {
        const BareWheel game(folder.Path(), templates);
        game.GrantSpinsAndTurns();
    }
    std::mt19937 random(seed);
    int rewardCount = 0, successfulRounds = 0;
    for (int i = 0; i < rounds && !testing::Test::HasFailure(); ++i) {
        int pipeEnds[2];
        if (pipe(pipeEnds) != 0) throw std::runtime_error("no pipe");
        const pid_t child = fork();
        if (child == 0) {
            const BareWheel game(folder.Path(), templates);
            for (char round = 0;; ++round) {
                (void)!write(pipeEnds[1], &round, 1);
                game.SpinAndClaim();
                game.WaitFor(WhenSaved()); // real players also tap again only after the save
            }
        }
        close(pipeEnds[1]);
        // Waits until one to three rounds have begun, so that the kills hit different rounds even on a busy machine.
        for (int begun = 0; begun <= i % 3; ++begun) {
            char round;
            (void)!read(pipeEnds[0], &round, 1);
        }
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 20'000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        close(pipeEnds[0]);
        const BareWheel game(folder.Path(), templates);
        const int newRewardCount = game.Check();
        successfulRounds += newRewardCount > rewardCount;
        rewardCount = newRewardCount;
    }
    platform::Devices::Use({});
    EXPECT_GT(successfulRounds, 0);
    return fmt::format("{} kills", rounds); // the number of spins depends on the machine
});

/// Checks that each wedge wins as often as its probability says.
const Trial draws("wheel_draws", 20'000, 1'000'000, [](int seed, int rounds) {
    const auto content = PackedTemplates();
    std::string report;
    for (const int etid :
         {FeaturePrizeWheel, PrizeWheelFree, PrizeWheelNonHighCpm, PrizeWheelIapNonPayer, PrizeWheelIapPayer}) {
        game::LivePlayer player(content);
        player.record.set_global_rng_seed(std::uint32_t(seed));
        const auto& component = *game::FindComponent<game::PrizeWheelComponent>(player, etid);
        const auto items = game::GetPrizeWheelItems(component, player, game::Time()).Items;
        std::vector<int> won(items.size());
        for (int i = 0; i < rounds; ++i) ++won[std::size_t(game::ChooseWinningPrize(player, items))];
        double largestDeviation = 0;
        for (std::size_t i = 0; i < items.size(); ++i)
            largestDeviation =
                std::max(largestDeviation, std::abs(double(won[i]) / rounds - double(items[i].chance())));
        if (rounds >= 1000) EXPECT_LT(largestDeviation, rounds >= 1'000'000 ? .002 : .02);
        report += fmt::format("{}: deviation of at most {:.3f} %; ", content->GetEntityTemplateName(etid),
                              largestDeviation * 100);
    }
    return report;
});

} // namespace
} // namespace client
