#include "social/profile/ExperienceBar.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "state/Levels.h"

namespace client {

void ExperienceBar::UpdateXpProgressBar(int levelConfigId) {
    const auto progress = game::GetLevelProgress(*GameState::Player, levelConfigId, GameTime::Now());
    Setup(progress.Points, progress.Goal);
    if (progress.Goal <= 0 && progressBarText) progressBarText->SetText("");
}

} // namespace client
