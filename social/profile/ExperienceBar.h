#pragma once

#include "ui/widgets/ProgressBar.h"

namespace client {

/// Shows the player's experience points towards the next level. At the last level the bar is empty and has no text.
class ExperienceBar : public ProgressBar {
public:
    /// Updates the bar. `levelConfigId` is the id of the content record that defines the levels.
    void UpdateXpProgressBar(int levelConfigId);
};

} // namespace client
