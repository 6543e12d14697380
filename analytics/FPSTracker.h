#pragma once

#include "platform/core/MainLoop.h"

#include <limits>
#include <optional>

namespace client {

/// Measures the frame rate of the game, and reports it to analytics once a minute.
class FPSTracker {
public:
    /// Call this once per frame.
    void Update();

    // --- Frame rates in the last full minute
    std::optional<float> MinuteFPSAverage, MinuteFPSMin;

private:
    void Report() const;

    struct FrameSample {
        platform::Seconds time;
        long frame;
    };
    std::optional<FrameSample> sampleStart;
    platform::Seconds minuteStart{0}, lastReport{0};
    float sum = 0, minFps = std::numeric_limits<float>::max();
    int samples = 0;
};

} // namespace client
