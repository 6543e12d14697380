#pragma once

#include "ui/keyboard/LetterLook.h"

namespace client {

using WordlyLetterStatesByLetter = std::map<std::string, game::WordlyLetterState>;

/// The magnifier above the key that is held. A key that stands for several letters offers them there, and the finger
/// slides to the one that is meant.
class WordlyKeyboardHover : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// One letter, or several to choose from in the colours of what is known of them.
    void ShowAbove(const platform::Node& key, const std::vector<std::string>& letters,
                   const WordlyLetterStatesByLetter& states);
    void Hide() { node->SetActive(false); }
    /// Marks the letter that a finger there means. Empty when it has gone too far away from all of them.
    std::string HighlightMultiLetter(platform::Vec2 screenPoint);

private:
    /// Above the key, and within the keyboard's edges.
    void PlaceOnKey(const platform::Node& key);

    platform::Ref<LetterLook> mainKey;                // the first one; more are copied from it
    std::vector<platform::Ref<LetterLook>> hoverKeys; // those beside it stay for the next group
    int letterCount = 0;
};

} // namespace client
