#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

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
