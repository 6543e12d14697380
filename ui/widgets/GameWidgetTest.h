// What the tests of the game's widgets share.
#pragma once

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TempFolder.h"
#include "content/TestTemplates.h"
#include "platform/core/Files.h"
#include "platform/draw/Text.h"
#include "platform/scene/Assets.h"
#include "platform/widgets/WidgetTest.h"
#include "state/LivePlayer.h"
#include "ui/widgets/Widgets.h"

namespace client {

/// A screen, a finger and a player whose content the test writes.
class GameWidgetTest : public platform::WidgetTest {
protected:
    GameWidgetTest() {
        Features features;
        RegisterWidgets(features);
        platform::Assets::Get().SetFolder(layouts.Path());
        ServiceLocator::Time = std::make_shared<TimeManager>();
        GameState::Player = player;
    }
    ~GameWidgetTest() override {
        GameState::Player = nullptr;
        ServiceLocator::Time = nullptr;
    }

    /// A live tree from the text of a layout, which must be in order.
    platform::Node& Build(const std::string& xml) {
        const std::string name = fmt::format("Layout{}", ++built);
        platform::ReplaceFile(layouts / (name + ".xml"), xml);
        platform::Node& made = *platform::Assets::Get().Create(name, &screen);
        for (const auto& problem : platform::Assets::Get().CheckAll()) ADD_FAILURE() << problem.ToString();
        return made;
    }
    template <class T> T& Build(const std::string& xml) { return *Build(xml).Get<T>(); }

    static std::string TextOf(const platform::Node& root, std::string_view label) {
        return root.Find(label)->Get<platform::Text>()->GetText();
    }
    void Pass(platform::Seconds time) {
        for (const auto end = platform::MainLoop::Get().FrameTime() + time - platform::Seconds(1e-6);
             platform::MainLoop::Get().FrameTime() < end;)
            engine.Step(platform::Seconds(.05));
    }
    void Deliver(const game::ModelEvent& event) { player->events.Deliver(event); }

    const TempFolder layouts;
    const std::shared_ptr<TestTemplates> templates = std::make_shared<TestTemplates>();
    const std::shared_ptr<game::LivePlayer> player = std::make_shared<game::LivePlayer>(templates);

private:
    int built = 0;
};

} // namespace client
