#pragma once

#include "platform/core/Task.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The way from home to pick a prize: a reminder, a card and a row, which differ in their layout only.
class PickPrizeEntry : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Render();
    void OnClicked();

    platform::Ref<StateSwitch> stateSwitch; // play, free, cooldown
    platform::Ref<TimeLeftLabel> timerLabel;
    std::string source; // what it is called in analytics
};

/// Asks a player whether he would like to play, who has not for some hours. Whether it did.
platform::Task<bool> RemindOfPickPrize();

} // namespace client
