#pragma once

#include "modes/race/RacePrize.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The race's card on the home screen and on the events page.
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
    std::vector<platform::Ref<RacePrize>> prizes;
    platform::Seconds lastTick{};
};

} // namespace client
