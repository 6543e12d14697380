#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/keyboard/LetterState.h"

namespace client {

/// A letter with a background that shows its state in the puzzle. Used for keys and for tiles.
class LetterLook : public platform::Component {
public:
    static void Describe(platform::Description& d);

    const std::string& Letter() const { return letter; }
    /// Sets the letter, which is displayed in upper case.
    void SetLetter(const std::string& value);
    void SetLetterState(game::WordlyLetterState state);
    game::WordlyLetterState LetterState() const { return letterState; }

private:
    platform::Ref<platform::Text> LetterText;
    platform::Ref<platform::Node> normalState, correctState, inWordState, notUsedState;
    std::optional<platform::Colour> defaultColour;
    std::string letter;
    game::WordlyLetterState letterState = game::WordlyLetterState::Default;
};

} // namespace client
