#pragma once

#include "platform/input/PointerEvents.h"

namespace platform {

/// A text that is being typed. The caret counts characters.
struct TextEdit {
    std::string text;
    int caret = 0;
    bool isAllMarked = false; ///< what is typed next replaces it
    int maxLength = 0;        ///< in characters; 0: any
    bool hasSeveralLines = false;

    void Set(std::string value);
    /// Whether the text changed.
    bool Type(std::string_view typed);
    bool Press(Key key);
};

int CountCharacters(std::string_view text);
/// Where a character begins; the text's end for one past the last.
size_t OffsetOf(std::string_view text, int character);

} // namespace platform
