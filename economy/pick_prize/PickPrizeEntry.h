#pragma once

#include "platform/core/Task.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// A widget on the home screen that opens the game "pick a prize". Its layout can be a button, a card or a row.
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

/// Reminds the player of the game "pick a prize", at most once in four hours. If the player accepts, opens the game.
/// Returns whether a reminder was shown.
platform::Task<bool> RemindOfPickPrize();

} // namespace client
