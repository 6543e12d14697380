#pragma once

#include "platform/input/PointerEvents.h"

namespace platform {

/// A text being edited. The caret's position is in characters, not in bytes.
struct TextEdit {
    std::string text;
    int caret = 0;
    bool isAllSelected = false; ///< typing replaces the whole text
    int maxLength = 0;          ///< in characters; 0 for no limit
    bool isMultiline = false;

    void Set(std::string value);
    /// Type and Press return whether the text has changed.
    bool Type(std::string_view typed);
    bool Press(Key key);
};

int CountCharacters(std::string_view text);
/// Returns the position of a character in bytes. If `character` is the number of characters, returns the length of the
/// text.
size_t OffsetOf(std::string_view text, int character);

} // namespace platform
