#pragma once

#include "platform/input/PointerEvents.h"

namespace client {

/// A visible component of this class receives the input of a physical keyboard, unless a text field has the focus or a
/// dialog is open.
class PhysicalKeyboardInput : public platform::Component, public platform::TypingHandler {
public:
    void OnSelected(bool) override {}
    /// Returns true, because puzzles with keyboard input are always in English. Keys of a Cyrillic keyboard, for
    /// example, then type Latin letters.
    bool TakesLatinLetters() const override { return true; }

protected:
    void OnFrame() override;
    void OnDisabled() override;
    /// Whether a dialog is open. If so, the widgets below it ignore the keyboard.
    static bool IsCovered();
};

} // namespace client
