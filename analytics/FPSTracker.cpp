#include "analytics/FPSTracker.h"

#include "analytics/Stats.h"
#include "app/util/Culture.h"
#include "platform/core/Log.h"

namespace client {

namespace {
constexpr platform::Seconds refresh(.25), oneMinute(60);
} // namespace

void FPSTracker::Update() {
    const auto& loop = platform::MainLoop::Get();
    const Moment now{loop.RealTime(), loop.FrameCount()};
    if (!sampleStart) {
        sampleStart = now;
        minuteStart = lastReport = now.time;
    }
    const auto elapsed = now.time - sampleStart->time;
    if (elapsed <= refresh) return;
    const float sample = float((now.frame - sampleStart->frame) / elapsed.count());
    sampleStart = now;
    sum += sample;
    ++samples;
    lowest = std::min(lowest, sample);

    if (now.time - minuteStart > oneMinute) {
        MinuteFPSAverage = sum / float(samples);
        MinuteFPSMin = lowest;
        sum = 0;
        samples = 0;
        lowest = std::numeric_limits<float>::max();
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
