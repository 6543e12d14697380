#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The race on the home screen.
class RaceModeCarouselItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnFrame() override;
    void Setup();
    void OnClicked();

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Text> nameText, rankLabel, scoreLabel, timerLabel;
    platform::Seconds lastTick{};
};

} // namespace client
