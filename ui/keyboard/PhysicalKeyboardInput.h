#pragma once

#include "platform/input/PointerEvents.h"

namespace client {

/// Receives the input of a physical keyboard while it is visible, unless a text field has the focus or a dialog is
/// open.
class PhysicalKeyboardInput : public platform::Component, public platform::TypingHandler {
public:
    void OnSelected(bool) override {}
    bool TakesLatinLetters() const override { return true; } // puzzles with keyboard input are always in English

protected:
    void OnFrame() override;
    void OnDisabled() override;
    /// Whether a dialog is open. The widgets below it ignore the keyboard meanwhile.
    static bool IsCovered();
};

} // namespace client
