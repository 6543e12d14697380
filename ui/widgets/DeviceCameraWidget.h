#pragma once

#include "platform/draw/Image.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// An area for the picture of the device's camera.
class DeviceCameraWidget : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        d.Bind<&DeviceCameraWidget::cameraContainer, &DeviceCameraWidget::cameraImage>();
        d.Optional<&DeviceCameraWidget::imageSize, &DeviceCameraWidget::stateSwitch,
                   &DeviceCameraWidget::switchCameraButton>();
    }

    int imageSize = 0; // width and height of a picture in pixels
    platform::Ref<platform::Node> cameraContainer, switchCameraButton;
    platform::Ref<platform::TextureImage> cameraImage;
    platform::Ref<StateSwitch> stateSwitch;
};

} // namespace client
