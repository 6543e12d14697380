#include "ui/clues/ClueFit.h"

#include "platform/draw/TextLayout.h"
#include "ui/UIUtils.h"

namespace client {

namespace {

constexpr float readable = 12;

/// Whether the text is in its room with each word in one piece, or parted after a hyphen.
bool Fits(const platform::TextLayout& layout, platform::Vec2 room, int lines) {
    if (int(layout.Lines().size()) > lines || layout.Size().x > room.x || layout.Size().y > room.y) return false;
    const auto characters = layout.Characters();
    for (size_t i = 1; i < characters.size(); ++i) {
        const auto &before = characters[i - 1], &next = characters[i];
        if (next.word >= 0 && next.word == before.word && next.line != before.line && before.code != '-') return false;
    }
    return true;
}

} // namespace

float SizeHintToFit(std::string_view hint, platform::TextStyle style, platform::Vec2 room, const ClueLimits& limits) {
    const std::string text = PrepareHint(std::string(hint));
    style.smallest = 0; // each size is tried as it is
    const auto fits = [&](float size, int lines) {
        style.size = size;
        return Fits(*platform::TextLayout::Make(text, style, room), room, lines);
    };
    for (float size = limits.largest; size >= limits.smallest; --size)
        if (fits(size, limits.lines)) return size;
    for (float size = limits.largest; size > readable; --size)
        if (fits(size, limits.lines + 1)) return size;
    return readable;
}

} // namespace client
