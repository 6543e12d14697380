#include "economy/level_up/LevelManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/ViewEventBus.h"
#include "state/ISimulationManager.h"
#include "state/Levels.h"

namespace client {

void LevelManager::Init() {
    if (const auto& views = ServiceLocator::ViewEvents) views->On(*this, &LevelManager::OnRemoteConfigUpdated);
}

void LevelManager::OnRemoteConfigUpdated(const game::RemoteConfigUpdatedViewEvent&) {
    if (GameState::Player) WrapErrors(Enqueue(game::CreateCheckLevelUpsCommand()));
}

} // namespace client
