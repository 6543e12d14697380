#include "state/ISimulationManager.h"

#include "app/ServiceLocator.h"

namespace client {

platform::Task<game::PlayerCommandResult> Enqueue(game::PlayerCommand command) {
    if (ServiceLocator::SimulationManager) return ServiceLocator::SimulationManager->EnqueueCommand(std::move(command));
    platform::Promise<game::PlayerCommandResult> refused;
    refused.Resolve(game::ErrorResult("The game has not started yet"));
    return refused.Wait();
}

platform::Task<std::vector<game::PlayerCommandResult>> EnqueueTogether(std::vector<game::PlayerCommand> commands) {
    if (ServiceLocator::SimulationManager)
        return ServiceLocator::SimulationManager->EnqueueCommands(std::move(commands));
    const std::vector refused(commands.size(), game::ErrorResult("The game has not started yet"));
    platform::Promise<std::vector<game::PlayerCommandResult>> promise;
    promise.Resolve(refused);
    return promise.Wait();
}

platform::Task<bool> WhenSaved() {
    if (ServiceLocator::SimulationManager) return ServiceLocator::SimulationManager->WhenSaved();
    platform::Promise<bool> promise;
    promise.Resolve(true);
    return promise.Wait();
}

platform::Task<std::vector<game::PlayerCommandResult>> ISimulationManager::WaitForAll(CommandTasks tasks) {
    std::vector<game::PlayerCommandResult> results;
    for (auto& task : tasks) results.push_back(co_await task);
    co_return results;
}

} // namespace client
