#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "platform/widgets/Button.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

/// Whether the button is drawn in front of the text, on the same background. Returns false if the button is on a panel
/// of its own, such as a dialog.
inline bool SharesBackground(const platform::Node& button, const platform::Node& text) {
    const auto pathTo = [](const platform::Node& node) {
        std::vector<const platform::Node*> path;
        for (const auto* at = &node; at; at = at->Parent()) path.insert(path.begin(), at);
        return path;
    };
    const auto buttonPath = pathTo(button), textPath = pathTo(text);
    const auto [first, second] = std::ranges::mismatch(buttonPath, textPath);
    return first != buttonPath.end() && second != textPath.end() &&
           (*first)->SiblingIndex() > (*second)->SiblingIndex() &&
           std::none_of(first, buttonPath.end() - 1,
                        [](const auto* between) { return between->template Get<platform::Graphic>(); });
}

/// For tests: lists the texts on screen that are partly covered by a button, one per line.
inline std::string TextsUnderButtons(const platform::Node& root) {
    std::string found;
    // Number of layout units by which a button's rounded edge may cover the end of a line.
    constexpr float tolerance = 8;
    const auto buttons = root.GetAllBelow<platform::Button>();
    for (const platform::Text* text : root.GetAllBelow<platform::Text>()) {
        const platform::Node& node = *text->node;
        const bool isOnBoard = text->GetText().size() < 2; // single letters are tiles, which may move below buttons
        if (text->GetText().empty() || isOnBoard || !node.IsActiveInTree() || text->Opacity() == 0) continue;
        for (const platform::Button* button : buttons) {
            const platform::Node& buttonNode = *button->node;
            const auto* background = buttonNode.Get<platform::Graphic>();
            if (!buttonNode.IsActiveInTree() || !background || background->Opacity() < .5f ||
                node.IsWithin(buttonNode) || node.GetUpwards<BaseDialog>() != buttonNode.GetUpwards<BaseDialog>() ||
                node.GetUpwards<platform::ClipArea>() != buttonNode.GetUpwards<platform::ClipArea>() ||
                node.GetUpwards<CarouselScrollerItem>() != buttonNode.GetUpwards<CarouselScrollerItem>())
                continue;
            const platform::Rect textRect = node.LocalRect(), buttonRect = node.BoundsOf(buttonNode);
            const bool isBelow = std::ranges::any_of(text->Layout().Lines(), [&](const auto& line) {
                const platform::Rect bounds{textRect.x + line.bounds.x,
                                            textRect.Top() - line.bounds.y - line.bounds.height, line.bounds.width,
                                            line.bounds.height};
                const platform::Rect overlap = bounds.Intersection(buttonRect);
                return overlap.width > tolerance && overlap.height > tolerance && overlap.width < bounds.width - 1;
            });
            if (isBelow && SharesBackground(buttonNode, node))
                found += fmt::format("{} \"{}\" runs below {}\n", node.Path(), text->GetText(), buttonNode.Path());
        }
    }
    return found;
}

} // namespace client
