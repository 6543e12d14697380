#include "social/profile/ExperienceBar.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "state/Levels.h"

namespace client {

void ExperienceBar::UpdateXpProgressBar(int levelConfigId) {
    const int needed = game::GetNextLevelThreshold(*GameState::Player, levelConfigId, GameTime::Now());
    const auto& levels = GameState::Player->record.level_state();
    const auto found = levels.find(levelConfigId);
    const bool isOnTheWay = needed > 0 && found != levels.end();
    Setup(isOnTheWay ? found->second.xp_in_level() : 0, std::max(needed, 0));
    if (needed <= 0 && progressBarText) progressBarText->SetText("");
}

} // namespace client
