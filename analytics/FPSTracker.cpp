#include "analytics/FPSTracker.h"

#include "analytics/Stats.h"
#include "app/util/Culture.h"
#include "platform/core/Log.h"

namespace client {

namespace {
constexpr platform::Seconds sampleInterval(.25), oneMinute(60);
} // namespace

void FPSTracker::Update() {
    const auto& loop = platform::MainLoop::Get();
    const FrameSample now{loop.RealTime(), loop.FrameCount()};
    if (!sampleStart) {
        sampleStart = now;
        minuteStart = lastReport = now.time;
    }
    const auto elapsed = now.time - sampleStart->time;
    if (elapsed <= sampleInterval) return;
    const float sample = float((now.frame - sampleStart->frame) / elapsed.count());
    sampleStart = now;
    sum += sample;
    ++samples;
    minFps = std::min(minFps, sample);

    if (now.time - minuteStart > oneMinute) {
        MinuteFPSAverage = sum / float(samples);
        MinuteFPSMin = minFps;
        sum = 0;
        samples = 0;
        minFps = std::numeric_limits<float>::max();
        minuteStart = now.time;
    }
    if (now.time - lastReport > oneMinute && MinuteFPSAverage) {
        lastReport = now.time;
        Report();
    }
}

void FPSTracker::Report() const {
    logger.Info("FPS Report. Average: {} Min: {}", FormatPlainNumber(*MinuteFPSAverage),
                FormatPlainNumber(*MinuteFPSMin));
    Stats::Count(StatsAction::fps,
                 {{StatsProp::average, int(*MinuteFPSAverage)}, {StatsProp::min, int(*MinuteFPSMin)}});
}

} // namespace client
