#pragma once

#include "platform/input/PointerEvents.h"

namespace client {

/// Receives the input of a physical keyboard while it is visible, unless a text field has the focus or a dialog is
/// open.
class PhysicalKeyboardInput : public platform::Component, public platform::TypingHandler {
public:
    void OnSelected(bool) override {}
    /// On a keyboard of another script, each key types the Latin letter in its place, because puzzles with keyboard
    /// input are always in English.
    bool TakesLatinLetters() const override { return true; }

protected:
    void OnFrame() override;
    void OnDisabled() override;
    /// Whether a dialog is open. If so, the widgets below it ignore the keyboard.
    static bool IsCovered();
};

} // namespace client
