#pragma once

#include "platform/scene/Canvas.h"

namespace client {

/// A widget that is highlighted above the dimmed screen.
struct UXScriptHighlightedItem {
    platform::Ref<platform::Node> HighlightedGO;
    platform::Ref<platform::Node> ClonedGO; // copy that keeps its place in the layout
    std::vector<std::pair<platform::Ref<platform::Canvas>, std::string>> PromotedCanvases; // with their original bands
    std::vector<std::pair<platform::Ref<platform::Node>, bool>> ToggledGameObjects; // whether each was active before
    game::UXHighlightElement element;                                               // the step's entry for this widget
};

/// Highlights widgets: lifts them above the dimmed screen, leaves a copy of each in its place, and puts them back.
class UXScriptHighlights {
public:
    /// Highlights all elements of a lesson step. RetryPending adds those that are not on screen yet, and removes those
    /// whose screen has closed.
    void HighlightRelevantItems(const game::UXScriptAction& action);
    /// Call it every frame while the step lasts.
    void RetryPending();
    /// Whether the step has elements, but none of them is on screen.
    bool IsWaiting() const { return highlightedItems.empty() && !pendingHighlights.empty(); }
    /// Highlights all widgets with that name. Returns false if there are none on screen.
    bool DoHighlight(const game::UXHighlightElement& element);
    const UXScriptHighlightedItem&
    HighlightSingleObject(platform::Node& object,
                          const std::vector<platform::Ref<platform::Node>>& toggledObjects = {});
    /// Puts everything back and drops pending elements.
    void ClearHighlightedElements();

private:
    void RemoveClosedHighlights();
    /// Aligns the highlighted widgets with their copies after the window was resized.
    void RealignWithCopies();
    platform::Vec2 screenSize;
    int framesToRealign = 0;
    std::vector<UXScriptHighlightedItem> highlightedItems;
    std::vector<game::UXHighlightElement> pendingHighlights;
};

} // namespace client
