// What the tests of the economy's screens share.
#pragma once

#include "app/ViewEventBus.h"
#include "content/TestTemplates.h"
#include "game/FeatureList.h"
#include "game/GameTest.h"
#include "platform/scene/Assets.h"
#include "simulation/TestSimulation.h"

namespace client {

/// The game's own layouts and content without its scenes, a new player, and commands that run at once.
class EconomyTest : public GameTest {
protected:
    EconomyTest() {
        engine = std::make_unique<platform::Engine>();
        simulation->commands = std::move(*RegisterFeatures().commands);
        ServiceLocator::SimulationManager = simulation;
        ServiceLocator::Time = std::make_shared<TimeManager>();
        ServiceLocator::ViewEvents = std::make_shared<ViewEventBus>();
        GameState::Player = std::make_shared<game::LivePlayer>(PackedTemplates());
        ServiceLocator::UI = std::make_shared<UIManager>();
        ServiceLocator::UI->Init(*platform::Assets::Get().Create("Main")->Get<SceneBindings>());
    }

    const std::shared_ptr<TestSimulation> simulation = std::make_shared<TestSimulation>();
};

} // namespace client
