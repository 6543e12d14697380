#pragma once

#include "ui/BaseDialog.h"

namespace client {

/// Offers another match for a video, once the player has many matches.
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

/// Whether the next match costs a video.
bool IsMatchLimitW2EHit();

} // namespace client
