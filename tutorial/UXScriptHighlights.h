#pragma once

#include "platform/scene/Canvas.h"

namespace client {

/// A widget that is highlighted: it is drawn above the dimmed screen.
struct UXScriptHighlightedItem {
    platform::Ref<platform::Node> HighlightedGO;
    platform::Ref<platform::Node> ClonedGO; // a copy that fills the widget's place in its layout
    /// Canvases inside the widget, each with the name of the drawing layer (band) that it had before the highlight.
    std::vector<std::pair<platform::Ref<platform::Canvas>, std::string>> PromotedCanvases;
    /// Nodes that the highlight activates, and whether they were active before.
    std::vector<std::pair<platform::Ref<platform::Node>, bool>> ToggledGameObjects;
    /// The part of the lesson's step that requests this highlight.
    game::UXHighlightElement element;
};

/// Highlights widgets during a lesson. Moves them above the dimmed screen, leaves a copy of each in its place, and
/// later moves them back.
class UXScriptHighlights {
public:
    /// Highlights all elements that a step names. If some are not on the screen yet, RetryPending highlights them
    /// later.
    void HighlightRelevantItems(const game::UXScriptAction& action);
    /// Highlights elements that have appeared meanwhile, and removes highlights whose screen was closed. Call this in
    /// every frame during the step.
    void RetryPending();
    /// Whether the step names elements, but none of them is highlighted now.
    bool IsWaiting() const { return highlightedItems.empty() && !pendingHighlights.empty(); }
    /// Highlights all visible widgets with the element's name. Returns false if nothing was highlighted.
    bool DoHighlight(const game::UXHighlightElement& element);
    const UXScriptHighlightedItem&
    HighlightSingleObject(platform::Node& object,
                          const std::vector<platform::Ref<platform::Node>>& toggledObjects = {});
    /// Moves all highlighted widgets back to their places. Also cancels highlights of widgets that have not appeared
    /// yet.
    void ClearHighlightedElements();

private:
    void RemoveClosedHighlights();
    /// After the window was resized, moves each highlighted widget to the new position of the copy that fills its place
    /// in the layout.
    void RealignWithCopies();
    platform::Vec2 screenSize;
    int realignFramesLeft = 0;
    std::vector<UXScriptHighlightedItem> highlightedItems;
    std::vector<game::UXHighlightElement> pendingHighlights;
};

} // namespace client
