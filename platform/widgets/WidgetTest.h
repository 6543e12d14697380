// Shared by all tests of widgets.
#pragma once

#include "platform/input/Input.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace platform {

/// Provides an empty screen, and simulates the touches of a finger. One point of the screen is one unit of the layout.
class WidgetTest : public testing::Test {
protected:
    WidgetTest() { screen.Add<Canvas>(); }

    static Node& AddBox(const char* name, Node& parent, Rect area) {
        Node& node = Node::Create(name, &parent);
        node.SetAnchors({0, 0}, {0, 0});
        node.SetOffsets(area.Position(), area.Position() + area.Size());
        return node;
    }
    void Press(Vec2 position) {
        input.Press(finger, position);
        engine.Step();
    }
    /// Moves the finger in this number of frames.
    void MoveTo(Vec2 position, int frames = 1) {
        const Vec2 from = input.LastEvent(finger)->position;
        for (int i = 1; i <= frames; ++i) {
            input.Move(finger, from + (position - from) * (float(i) / float(frames)));
            engine.Step();
        }
    }
    void Release() {
        input.Release(finger);
        engine.Step();
    }
    void Tap(Vec2 position) {
        Press(position);
        Release();
    }

    Engine engine;
    Input& input = Input::Get();
    Node& screen = Node::Create("screen");
    int finger = 0;
};

} // namespace platform
