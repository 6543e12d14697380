#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"

namespace client {

/// The lobby's card of the points chest: how many turns are left.
class PointsChestCarouselItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Render();
    void OnClicked();

    platform::Ref<platform::Text> bodyText;
    platform::Ref<platform::Image> chestImage;
};

} // namespace client
