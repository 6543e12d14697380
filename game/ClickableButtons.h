#pragma once

#include "platform/input/Hits.h"
#include "platform/scene/Engine.h"
#include "platform/widgets/Button.h"

namespace client {

struct ClickableButton {
    const platform::Button* button;
    platform::Vec2 middle; ///< the centre of the button in screen coordinates
};

/// Returns the buttons that a player could press now: those on the screen whose centre is not covered.
inline std::vector<ClickableButton> FindClickableButtons() {
    const platform::Engine& engine = platform::Engine::Get();
    const platform::Vec2 screen = engine.ScreenSize();
    std::vector<ClickableButton> found;
    for (const platform::Node* root : engine.Roots())
        for (const auto* button : root->GetAllBelow<platform::Button>()) {
            if (!button->node->IsActiveInTree() || !button->IsInteractable()) continue;
            const auto corners = button->node->WorldCorners();
            const platform::Vec2 middle = engine.WorldToScreen((corners[0] + corners[2]) * .5f);
            if (!platform::Rect{0, 0, screen.x, screen.y}.Contains(middle)) continue;
            const platform::Node* top = platform::TopNodeAt(middle);
            if (top && top->IsWithin(*button->node)) found.push_back({button, middle});
        }
    return found;
}

} // namespace client
