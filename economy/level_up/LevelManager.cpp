#include "economy/level_up/LevelManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/ViewEventBus.h"
#include "state/Levels.h"

namespace client {

void LevelManager::Init() {
    if (const auto& views = ServiceLocator::ViewEvents) views->On(*this, &LevelManager::OnRemoteConfigUpdated);
    OnRemoteConfigUpdated({});
}

void LevelManager::OnRemoteConfigUpdated(const game::RemoteConfigUpdatedViewEvent&) {
    if (GameState::Player) game::CheckLevelUps(*GameState::Player, GameTime::Now());
}

} // namespace client
