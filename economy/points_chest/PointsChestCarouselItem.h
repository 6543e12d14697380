#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The home screen's card of the points chest. Shows the number of turns until it can be opened, or that it can be
/// opened now.
class PointsChestCarouselItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Render();
    void OnClicked();

    platform::Ref<platform::Text> bodyText;
    platform::Ref<platform::Image> chestImage;
    platform::Ref<StateSwitch> stateSwitch; // states: "fills", "ready"
};

} // namespace client
