#pragma once

#include "ui/keyboard/LetterLook.h"

namespace client {

using WordlyLetterStatesByLetter = std::map<std::string, game::WordlyLetterState>;

/// The magnifier above the pressed key. For a group it shows all its letters, and the finger slides to one of them.
class WordlyKeyboardHover : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows one letter, or several to choose from, coloured by their states.
    void ShowAbove(const platform::Node& key, const std::vector<std::string>& letters,
                   const WordlyLetterStatesByLetter& states);
    void Hide() { node->SetActive(false); }
    /// Highlights and returns the letter that is nearest to the finger; empty if the finger is too far away.
    std::string HighlightMultiLetter(platform::Vec2 screenPoint);

private:
    /// Places the magnifier above the key, within the keyboard's edges.
    void PlaceOnKey(const platform::Node& key);

    platform::Ref<LetterLook> mainKey;                // the first one, from which the others are copied
    std::vector<platform::Ref<LetterLook>> hoverKeys; // reused for other groups
    int letterCount = 0;
};

} // namespace client
