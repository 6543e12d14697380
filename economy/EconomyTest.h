// What the tests of the economy's screens share.
#pragma once

#include "app/ServiceLocator.h"
#include "app/ViewEventBus.h"
#include "content/TestTemplates.h"
#include "game/FeatureList.h"
#include "platform/run/Driver.h"
#include "platform/scene/Engine.h"
#include "simulation/TestSimulation.h"
#include "state/Resources.h"
#include "ui/UIManager.h"

#include <gtest/gtest.h>

namespace client {

/// The game's own layouts and content, a new player, and commands that run at once.
class EconomyTest : public testing::Test {
protected:
    EconomyTest() {
        simulation->commands = std::move(*RegisterFeatures().commands);
        ServiceLocator::SimulationManager = simulation;
        ServiceLocator::Time = std::make_shared<TimeManager>();
        ServiceLocator::ViewEvents = std::make_shared<ViewEventBus>();
        GameState::Player = std::make_shared<game::LivePlayer>(PackedTemplates());
        ServiceLocator::UI = std::make_shared<UIManager>();
        ServiceLocator::UI->Init(*platform::Assets::Get().Create("Main")->Get<SceneBindings>());
    }
    ~EconomyTest() override {
        ServiceLocator::SimulationManager = nullptr;
        ServiceLocator::Time = nullptr;
        ServiceLocator::ViewEvents = nullptr;
        ServiceLocator::UI = nullptr;
        GameState::Player = nullptr;
    }

    static game::Grant Reward(game::GrantType type, int subject, int amount, int seconds = 0) {
        game::Grant grant;
        grant.set_grant_type(type);
        grant.set_grant_subject_id(subject);
        grant.set_grant_amount(amount);
        grant.set_expiring_seconds(seconds);
        return grant;
    }
    static int CoinsHeld() { return game::GetCoins(*GameState::Player, GameTime::Now()); }

    platform::Engine engine;
    platform::Driver driver;
    const std::shared_ptr<TestSimulation> simulation = std::make_shared<TestSimulation>();
};

} // namespace client
