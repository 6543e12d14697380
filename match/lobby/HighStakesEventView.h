#pragma once

#include "platform/draw/Text.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// How the player stands in the event for which matches at the tables count.
class HighStakesEventView : public platform::Component {
public:
    /// Hidden while there is none.
    void Render();
    static void Describe(platform::Description& d);

private:
    platform::Task<void> LoadScore();
    void OnTap();

    platform::Ref<platform::Text> MyScore, TimeRemaining;
    platform::Ref<TimeLeftLabel> TimeLeft;
};

/// The tables of the best players, where that feature is open.
bool HasLeaderboards();
void OpenLeaderboards();

} // namespace client
