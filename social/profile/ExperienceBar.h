#pragma once

#include "ui/widgets/ProgressBar.h"

namespace client {

/// The experience towards the player's next level. Empty and without text at the last one.
class ExperienceBar : public ProgressBar {
public:
    /// Shows the levels of this content record.
    void UpdateXpProgressBar(int levelConfigId);
};

} // namespace client
