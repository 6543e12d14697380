#pragma once

#include "app/ServiceLocator.h"
#include "platform/core/MainLoop.h"
#include "state/ISimulationManager.h"

#include <functional>
#include <thread>

namespace client {

/// For tests without a screen: runs frames until `isDone` returns true. Waits for real disk operations. Throws after
/// 1000 frames.
inline void PassFramesUntil(const std::function<bool()>& isDone) {
    auto& loop = platform::MainLoop::Get();
    for (int frame = 0; frame < 1000 && !isDone(); ++frame) {
        loop.Advance(platform::Seconds(1. / 60));
        if (const auto& simulation = ServiceLocator::SimulationManager) simulation->Update();
        loop.RunTimers();
        loop.RunReady();
        for (int waited = 0; waited < 16 && loop.HasBackgroundWork() && !isDone(); ++waited) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            loop.RunReady();
        }
    }
    if (!isDone()) throw std::runtime_error("the expected condition is still false after 1000 frames");
}

} // namespace client
