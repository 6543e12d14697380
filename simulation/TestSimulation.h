#pragma once

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "simulation/CommandRunner.h"
#include "state/ISimulationManager.h"

namespace client {

/// Executes each command immediately on the current player, for tests that do not need saving. Assign it to
/// ServiceLocator::SimulationManager, and add the commands of the feature under test.
struct TestSimulation : ISimulationManager {
    game::CommandTable commands;
    std::vector<game::PlayerCommandResult> results;

    platform::Task<game::PlayerCommandResult> EnqueueCommand(game::PlayerCommand command) override {
        game::CommandStamps().Stamp(command, GameTime::Now());
        const auto result = results.emplace_back(game::RunCommand(commands, *GameState::Player, command));
        game::DeliverEvents(*GameState::Player, {result}); // may enqueue more commands, so `result` is a copy
        co_return result;
    }
    platform::Task<std::vector<game::PlayerCommandResult>>
    EnqueueCommands(std::vector<game::PlayerCommand> together) override {
        std::vector<game::PlayerCommandResult> batchResults;
        for (game::PlayerCommand& command : together)
            batchResults.push_back(co_await EnqueueCommand(std::move(command)));
        co_return batchResults;
    }
    platform::Task<SimulationInitializationResult> Init(std::int64_t, std::string,
                                                        std::shared_ptr<SaveStateManager>) override {
        co_return SimulationInitializationResult();
    }
    platform::Task<bool> Reset() override { co_return false; }
    void Panic(const std::string&) override {}
    void Suspend() override {}
    bool ForceSave() override { return true; }
    bool PersistenceEnabled() const override { return false; }
    void SetPersistenceEnabled(bool) override {}
};

} // namespace client
