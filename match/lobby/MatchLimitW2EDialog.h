#pragma once

#include "ui/BaseDialog.h"

namespace client {

/// Another match for a video: the player has many already, and ads pay for the service.
class MatchLimitW2EDialog : public AnswerDialog<bool> {
public:
    /// True when he has watched it.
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
