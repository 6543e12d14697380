#pragma once

#include "app/util/TempFolder.h"
#include "game/Game.h"
#include "platform/devices/Devices.h"
#include "platform/run/Driver.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace client {

/// The whole game without a window, on a device of its own that has never seen it.
class GameTest : public testing::Test {
protected:
    GameTest() { platform::Devices::Use({folder.Path()}); }
    ~GameTest() override { engine.reset(); }

    /// Starts the program, again if it runs, and lets the game come to rest.
    void Start() {
        engine.reset();
        engine = std::make_unique<platform::Engine>();
        StartGame(*engine);
        ComeToRest();
    }
    void ComeToRest() { EXPECT_TRUE(engine->RunUntilIdle(platform::Seconds(60))); }

    TempFolder folder;
    std::unique_ptr<platform::Engine> engine;
    platform::Driver driver; // taps by name
};

} // namespace client
