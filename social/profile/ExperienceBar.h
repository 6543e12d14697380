#pragma once

#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/Tooltip.h"

namespace client {

/// The player's experience on the way to his next level. At the last one it is empty and says nothing.
class ExperienceBar : public ProgressBar {
public:
    /// By the content record of the levels.
    void UpdateXpProgressBar(int levelConfigId);
    /// Grows to what the player has now, or until it is full.
    platform::Task<void> AnimateXp(bool full, int levelConfigId);
};

/// Tells how much that is.
class PlayerLevelTooltip : public Tooltip {
public:
    static void Describe(platform::Description& d);
    void Show();

private:
    platform::Ref<ExperienceBar> xpBar;
};

} // namespace client
