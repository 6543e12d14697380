#pragma once

#include "platform/draw/Image.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The word jumble's card on the home screen. Shows the picture for today's word or phrase, or the time until the next
/// round.
class WordJumbleCarouselItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override { Setup(); }
    void Setup();
    void OnClicked();

    platform::Ref<platform::Image> picture;
    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<TimeLeftLabel> timerLabel;
};

} // namespace client
