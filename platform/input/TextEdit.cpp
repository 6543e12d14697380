#include "platform/input/TextEdit.h"

namespace platform {

namespace {
bool BeginsCharacter(char byte) { return (byte & 0xC0) != 0x80; }
} // namespace

int CountCharacters(std::string_view text) { return int(std::ranges::count_if(text, BeginsCharacter)); }

size_t OffsetOf(std::string_view text, int character) {
    for (size_t i = 0; i < text.size(); ++i)
        if (BeginsCharacter(text[i]) && character-- == 0) return i;
    return text.size();
}

void TextEdit::Set(std::string value) {
    text = std::move(value);
    if (maxLength > 0) text.resize(OffsetOf(text, maxLength));
    caret = CountCharacters(text);
    isAllSelected = false;
}

bool TextEdit::Type(std::string_view typed) {
    std::string added;
    for (const char c : typed)
        if (uint8_t(c) >= ' ' && c != 0x7F)
            added += c;
        else if (c == '\n')
            added += isMultiline ? '\n' : ' ';
    if (!added.empty() && isAllSelected) Set("");
    if (maxLength > 0) added.resize(OffsetOf(added, std::max(0, maxLength - CountCharacters(text))));
    text.insert(OffsetOf(text, caret), added);
    caret += CountCharacters(added);
    return !added.empty();
}

bool TextEdit::Press(Key key) {
    if (key == Key::NewLine) return isMultiline && Type("\n");
    if (std::exchange(isAllSelected, key == Key::SelectAll && !text.empty()) &&
        (key == Key::Backspace || key == Key::Delete)) {
        Set("");
        return true;
    }
    const int end = CountCharacters(text);
    const auto remove = [&](int character) {
        if (character < 0 || character >= end) return false;
        const size_t from = OffsetOf(text, character);
        text.erase(from, OffsetOf(text, character + 1) - from);
        caret = character;
        return true;
    };
    switch (key) {
    case Key::Backspace: return remove(caret - 1);
    case Key::Delete: return remove(caret);
    case Key::Left: caret = std::max(0, caret - 1); return false;
    case Key::Right: caret = std::min(end, caret + 1); return false;
    case Key::Home: caret = 0; return false;
    case Key::End: caret = end; return false;
    default: return false;
    }
}

} // namespace platform
