#pragma once

#include "ui/BaseDialog.h"

namespace client {

/// Offers another match for a video when the player already has many open matches.
class MatchLimitW2EDialog : public AnswerDialog<bool> {
public:
    /// Returns true if the player has watched the video.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnWatchClicked() { WrapErrors(Watch()); }
    platform::Task<void> Watch();

    bool isWatching = false;
};

/// Whether the player has to watch a video before the next match.
bool IsMatchLimitW2EHit();

} // namespace client
