#include "simulation/ISimulationManager.h"

#include "app/ServiceLocator.h"

namespace client {

platform::Task<game::PlayerCommandResult> Enqueue(game::PlayerCommand command) {
    if (ServiceLocator::SimulationManager) return ServiceLocator::SimulationManager->EnqueueCommand(std::move(command));
    platform::Promise<game::PlayerCommandResult> refused;
    refused.Resolve(game::ErrorResult("The game has not started yet"));
    return refused.Wait();
}

} // namespace client
