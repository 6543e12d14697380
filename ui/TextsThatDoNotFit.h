#pragma once

#include "platform/draw/Text.h"

namespace client {

/// For tests: the texts on screen that run out of their own rectangles, although they may have shrunk. A line each.
inline std::string TextsThatDoNotFit(const platform::Node& root) {
    std::string found;
    for (const platform::Text* text : root.GetAllBelow<platform::Text>()) {
        if (text->GetText().empty() || !text->node->IsActiveInTree()) continue;
        const platform::Vec2 room = text->node->Size(), size = text->Layout().Size();
        if (size.x > room.x + 1 || size.y > room.y + 1)
            found += fmt::format("{} \"{}\" takes {:.0f}x{:.0f} of {:.0f}x{:.0f}\n", text->node->Path(),
                                 text->GetText(), size.x, size.y, room.x, room.y);
    }
    return found;
}

} // namespace client
