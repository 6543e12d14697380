#pragma once

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TempFolder.h"
#include "content/TestTemplates.h"
#include "game/FeatureList.h"
#include "game/Game.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/scene/Engine.h"
#include "simulation/TestSimulation.h"
#include "state/LivePlayer.h"

namespace client {

/// Disables the log as long as this object exists, so that only the results are printed.
struct DisabledLog {
    DisabledLog() { platform::SetLogLevel(spdlog::level::off); }
    ~DisabledLog() { platform::SetLogLevel(spdlog::level::info); }
};

/// Runs the whole game without drawing, beginning at the home screen of a new player.
class RunningGame {
public:
    RunningGame() {
        platform::Devices::Use({folder.Path()});
        engine = std::make_unique<platform::Engine>();
        StartGame(*engine);
        RunUntilIdle();
    }
    void RunUntilIdle() { engine->RunUntilIdle(platform::Seconds(60)); }

    const DisabledLog disabledLog;
    const TempFolder folder;
    std::unique_ptr<platform::Engine> engine;
};

/// Provides a player with the game's content, but no running game. For measuring a single screen or function.
struct PlayerFixture {
    PlayerFixture() {
        simulation->commands = std::move(*RegisterFeatures().commands);
        ServiceLocator::SimulationManager = simulation;
        ServiceLocator::Time = std::make_shared<TimeManager>();
        GameState::Player = std::make_shared<game::LivePlayer>(PackedTemplates());
    }
    ~PlayerFixture() {
        GameState::Player = nullptr;
        ServiceLocator::Time = nullptr;
        ServiceLocator::SimulationManager = nullptr;
    }
    const DisabledLog disabledLog;
    platform::Engine engine;
    std::shared_ptr<TestSimulation> simulation = std::make_shared<TestSimulation>();
};

} // namespace client
