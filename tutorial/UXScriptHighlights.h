#pragma once

#include "platform/scene/Canvas.h"

namespace client {

/// A widget that stands above the dimmed screen.
struct UXScriptHighlightedItem {
    platform::Ref<platform::Node> HighlightedGO;
    platform::Ref<platform::Node> ClonedGO;                                                // keeps its place
    std::vector<std::pair<platform::Ref<platform::Canvas>, std::string>> PromotedCanvases; // and the bands they had
    std::vector<std::pair<platform::Ref<platform::Node>, bool>> ToggledGameObjects;        // and whether they were on
    game::UXHighlightElement element;                                                      // that it was lifted for
};

/// Lifts widgets above the dimmed screen, leaves a copy of each in its place, and puts them back.
class UXScriptHighlights {
public:
    /// Everything that a step of a tutorial points out. What is not on screen yet follows with RetryPending, and what
    /// is lifted leaves with its screen.
    void HighlightRelevantItems(const game::UXScriptAction& action);
    /// Call it every frame while the step lasts.
    void RetryPending();
    /// Nothing of what the step points out is on screen.
    bool IsWaiting() const { return highlightedItems.empty() && !pendingHighlights.empty(); }
    /// Whether anything on screen has that name.
    bool DoHighlight(const game::UXHighlightElement& element);
    const UXScriptHighlightedItem&
    HighlightSingleObject(platform::Node& object,
                          const std::vector<platform::Ref<platform::Node>>& toggledObjects = {});
    /// Puts everything back, and waits for nothing any more.
    void ClearHighlightedElements();

private:
    void PutBackWhatHasGone();
    /// What is lifted stands where its copy does, also in a window of another shape.
    void FollowCopies();
    platform::Vec2 screen;
    int framesToFollow = 0;
    std::vector<UXScriptHighlightedItem> highlightedItems;
    std::vector<game::UXHighlightElement> pendingHighlights;
};

} // namespace client
