#pragma once

#include "ui/keyboard/LetterLook.h"

namespace client {

using WordlyLetterStatesByLetter = std::map<std::string, game::WordlyLetterState>;

/// Magnifies the letters of the pressed key.
class WordlyKeyboardHover : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows one letter, or several to choose from, above a key. The colours tell what is known about each letter.
    void ShowAbove(const platform::Node& key, const std::vector<std::string>& letters,
                   const WordlyLetterStatesByLetter& states);
    void Hide() { node->SetActive(false); }
    /// Highlights and returns the letter above the finger. Returns an empty text if no letter is near.
    std::string HighlightMultiLetter(platform::Vec2 screenPoint);

private:
    /// Places the magnifier above the key, within the keyboard's edges.
    void PlaceOnKey(const platform::Node& key);

    platform::Ref<LetterLook> mainKey;                // the first letter; the others are copies of this node
    std::vector<platform::Ref<LetterLook>> hoverKeys; // one for each letter, `mainKey` first; unused ones are hidden
    int letterCount = 0;
};

} // namespace client
