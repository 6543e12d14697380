#pragma once

#include "platform/draw/Image.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The place for the picture of the device's camera, filled by the screen that uses the camera.
class DeviceCameraWidget : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        d.Bind<&DeviceCameraWidget::cameraContainer, &DeviceCameraWidget::cameraImage>();
        d.Optional<&DeviceCameraWidget::imageSize, &DeviceCameraWidget::stateSwitch,
                   &DeviceCameraWidget::switchCameraButton>();
    }

    int imageSize = 0; // pixels of a picture's side
    platform::Ref<platform::Node> cameraContainer, switchCameraButton;
    platform::Ref<platform::TextureImage> cameraImage;
    platform::Ref<StateSwitch> stateSwitch;
};

} // namespace client
