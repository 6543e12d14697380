#include "social/profile/ExperienceBar.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/motion/Move.h"
#include "state/Levels.h"

namespace client {

using namespace std::chrono_literals;

namespace {

int MyExperience(int levelConfigId) {
    const auto& levels = GameState::Player->record.level_state();
    const auto found = levels.find(levelConfigId);
    return found == levels.end() ? 0 : found->second.xp_in_level();
}

} // namespace

void ExperienceBar::UpdateXpProgressBar(int levelConfigId) {
    const int needed = game::GetNextLevelThreshold(*GameState::Player, levelConfigId, GameTime::Now());
    Setup(needed > 0 ? MyExperience(levelConfigId) : 0, std::max(needed, 0));
    if (needed <= 0 && progressBarText) progressBarText->SetText("");
}

platform::Task<void> ExperienceBar::AnimateXp(bool full, int levelConfigId) {
    if (Total() <= 0) co_return;
    const int reached = full ? Total() : MyExperience(levelConfigId);
    if (progressBarText) {
        progressBarText->node->SetScale(1.2f);
        ScaleTo(*progressBarText->node, 1, {.5s});
    }
    SetProgressText(reached, Total());
    co_await AnimateProgressBar(reached, .5s);
}

void PlayerLevelTooltip::Describe(platform::Description& d) {
    Tooltip::Describe(d);
    d.Bind<&PlayerLevelTooltip::xpBar>();
    d.Optional<&PlayerLevelTooltip::Show>();
}

void PlayerLevelTooltip::Show() {
    xpBar->UpdateXpProgressBar(game::KnownETs::FeaturePlayerLevel);
    Tooltip::Show("");
}

} // namespace client
