#pragma once

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "simulation/CommandRunner.h"
#include "simulation/ISimulationManager.h"

namespace client {

/// Runs every command of a test at once, against the test's own player, who is the current one meanwhile. Nothing is
/// saved. The rules come from the features under test: `simulation->commands`.
class TestSimulation final : public ISimulationManager {
public:
    /// Fills the game's slots until the test ends.
    static std::shared_ptr<TestSimulation> Use(std::shared_ptr<game::LivePlayer> player) {
        auto simulation = std::make_shared<TestSimulation>();
        simulation->player = GameState::Player = std::move(player);
        ServiceLocator::SimulationManager = simulation;
        return simulation;
    }
    static void End() {
        platform::MainLoop::Get().EndAllWaits();
        ServiceLocator::SimulationManager.reset();
        GameState::Player.reset();
    }

    game::PlayerCommandResult Run(game::PlayerCommand command) {
        stamps.Stamp(command, now);
        player->commandTime = now;
        return results.emplace_back(game::RunCommand(commands, *player, command));
    }

    platform::Task<SimulationInitializationResult> Init(std::int64_t, std::string,
                                                        std::shared_ptr<SaveStateManager>) override {
        co_return SimulationInitializationResult{.Successful = true, .PlayerState = player};
    }
    platform::Task<game::PlayerCommandResult> EnqueueCommand(game::PlayerCommand command) override {
        const auto result = Run(std::move(command));
        game::DeliverEvents(*player, {result});
        co_return result;
    }
    platform::Task<bool> Reset() override { co_return true; }
    void Panic(const std::string& reason) override { throw std::runtime_error(reason); }
    void Suspend() override {}
    void ForceSave() override {}
    bool PersistenceEnabled() const override { return true; }
    void SetPersistenceEnabled(bool) override {}

    game::CommandTable commands;
    std::vector<game::PlayerCommandResult> results; // of every command so far
    game::Time now;

private:
    std::shared_ptr<game::LivePlayer> player;
    game::CommandStamps stamps;
};

} // namespace client
