#pragma once

#include "platform/draw/Image.h"

namespace client {

/// A rotating ring that grows from one end and then shrinks towards the other.
class LoadingSpinner : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnFrame() override;

    platform::Ref<platform::Image> Image;
    float SingleSideSpeed = .8f, ReverseDelay = .1f; // seconds of one sweep, and seconds of the pause between sweeps
    float MinFill = .1f, MaxFill = .9f;
    float RotateSpeed = -180; // degrees per second
    double startedAt = 0;
};

} // namespace client
