#pragma once

#include "platform/draw/Text.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Shows the player's score in the event that counts gems won in matches.
class HighStakesEventView : public platform::Component {
public:
    /// Shows the player's score and the remaining time. Hides the view if there is no event.
    void Render();
    static void Describe(platform::Description& d);

private:
    platform::Task<void> LoadScore();
    void OnTap();

    platform::Ref<platform::Text> MyScore, TimeRemaining;
    platform::Ref<TimeLeftLabel> TimeLeft;
};

/// Whether the leaderboards can be opened now.
bool HasLeaderboards();
void OpenLeaderboards();

} // namespace client
