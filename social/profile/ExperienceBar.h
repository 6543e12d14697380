#pragma once

#include "ui/widgets/ProgressBar.h"

namespace client {

/// The player's experience on the way to his next level. At the last one it is empty and says nothing.
class ExperienceBar : public ProgressBar {
public:
    /// By the content record of the levels.
    void UpdateXpProgressBar(int levelConfigId);
};

} // namespace client
