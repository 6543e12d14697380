#pragma once

#include "platform/core/Task.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Opens the game from the home screen. The same class serves as a button, a card and a row, with different layouts.
class PickPrizeEntry : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Render();
    void OnClicked();

    platform::Ref<StateSwitch> stateSwitch; // states: "play", "free", "cooldown"
    platform::Ref<TimeLeftLabel> timerLabel;
    std::string source; // where this widget is shown, for analytics
};

/// Reminds the player of a game that was not played yet, at most every 4 hours. Returns whether it showed a dialog.
platform::Task<bool> RemindOfPickPrize();

} // namespace client
