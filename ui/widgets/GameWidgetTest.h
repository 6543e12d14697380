// Base class of the tests for the game's widgets.
#pragma once

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/TestTemplates.h"
#include "platform/draw/Text.h"
#include "platform/widgets/WidgetTest.h"
#include "state/LivePlayer.h"
#include "ui/TestLayouts.h"
#include "ui/widgets/Widgets.h"

namespace client {

/// Provides a screen, simulated touches, and a player whose content the test defines.
class GameWidgetTest : public platform::WidgetTest {
protected:
    GameWidgetTest() {
        Features features;
        RegisterWidgets(features);
        ServiceLocator::Time = std::make_shared<TimeManager>();
        GameState::Player = player;
    }

    /// Creates the nodes of a layout. `T` is the component of its root.
    template <class T> T& Build(const std::string& xml) { return layouts.Create<T>(xml, screen); }

    static std::string TextOf(const platform::Node& root, std::string_view label) {
        return root.Find(label)->Get<platform::Text>()->GetText();
    }
    void AdvanceTime(platform::Seconds time) {
        for (const auto end = platform::MainLoop::Get().FrameTime() + time - platform::Seconds(1e-6);
             platform::MainLoop::Get().FrameTime() < end;)
            engine.Step(platform::Seconds(.05));
    }

    TestLayouts layouts;
    const std::shared_ptr<TestTemplates> templates = std::make_shared<TestTemplates>();
    const std::shared_ptr<game::LivePlayer> player = std::make_shared<game::LivePlayer>(templates);
};

} // namespace client
