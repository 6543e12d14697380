#pragma once

#include "platform/draw/Text.h"

namespace client {

/// Whether the text shows the name of a player or team. Long names may be truncated.
inline bool ShowsName(const platform::Text& text) {
    const auto& name = text.node->Name();
    return name == "NameLabel" || name == "ScreenName" || name == "TeamName";
}

/// For tests: lists the texts on screen that overflow or are truncated even at their smallest font size, one per line.
inline std::string TextsThatDoNotFit(const platform::Node& root) {
    std::string found;
    for (const platform::Text* text : root.GetAllBelow<platform::Text>()) {
        if (text->GetText().empty() || !text->node->IsActiveInTree()) continue;
        const platform::TextLayout& layout = text->Layout();
        const platform::Vec2 room = text->node->Size();
        platform::Vec2 size = layout.Size();
        platform::TextStyle style = text->GetStyle();
        if (!style.wrap && layout.FontSize() <= style.smallest && !ShowsName(*text)) { // names may be truncated
            style.size = layout.FontSize();
            style.smallest = 0;
            // The text may have been truncated to fit. So measures the width that the whole text would need.
            size.x = platform::TextLayout::Make(text->GetText(), style, {})->Size().x;
        }
        if (size.x > room.x + 1 || size.y > room.y + 1)
            found += fmt::format("{} \"{}\" takes {:.0f}x{:.0f} of {:.0f}x{:.0f}\n", text->node->Path(),
                                 text->GetText(), size.x, size.y, room.x, room.y);
    }
    return found;
}

} // namespace client
