#include "tutorial/UXScriptHighlights.h"

#include "app/ServiceLocator.h"
#include "platform/scene/Engine.h"
#include "tutorial/TutorialGesture.h"
#include "ui/UIManager.h"

namespace client {

using game::UXHighlightElement;
using platform::Canvas;
using platform::Node;
using platform::Ref;

namespace {

Node& HighlightStage() { return *ServiceLocator::UI->Canvases().HighlightStage; }

Node& InsertPlaceholder(const Node& object) {
    // The copy that takes the widget's place must not show the pointing finger.
    std::vector<Node*> fingers;
    for (const auto* gesture : object.GetAllBelow<TutorialGesture>())
        if (gesture->node->IsActive()) fingers.push_back(gesture->node.Get());
    for (Node* finger : fingers) finger->SetActive(false);
    Node& copy = CopyLook(object, object.Parent());
    copy.SetSiblingIndex(object.SiblingIndex());
    for (Node* finger : fingers) finger->SetActive(true);
    return copy;
}

void RestoreItem(const UXScriptHighlightedItem& item) {
    Node *const object = item.HighlightedGO.Get(), *const copy = item.ClonedGO.Get();
    if (object && object->Parent() == &HighlightStage()) {
        // Returns the widget to its place, which the copy has filled. A widget that other code has moved meanwhile is
        // left alone.
        if (copy)
            object->MoveBehind(*copy);
        else
            // If the copy no longer exists, the widget's screen was destroyed, so destroy the widget as well.
            DestroyNow(*object);
    }
    if (copy) DestroyNow(*copy);
    for (const auto& [canvas, band] : item.PromotedCanvases)
        if (canvas) canvas->band = band;
    for (const auto& [toggled, wasActive] : item.ToggledGameObjects)
        if (toggled) toggled->SetActive(wasActive);
}

} // namespace

void UXScriptHighlights::HighlightRelevantItems(const game::UXScriptAction& action) {
    pendingHighlights.assign(action.highlight_elements().begin(), action.highlight_elements().end());
    RetryPending();
}

void UXScriptHighlights::RealignWithCopies() {
    if (const auto currentSize = platform::Engine::Get().ScreenSize(); currentSize != screenSize) {
        realignFramesLeft = screenSize.x > 0 ? 5 : 0;
        screenSize = currentSize;
    }
    if (realignFramesLeft == 0) return;
    --realignFramesLeft;
    for (const auto& item : highlightedItems) {
        if (!item.HighlightedGO || !item.ClonedGO || item.HighlightedGO->Parent() != &HighlightStage()) continue;
        item.HighlightedGO->MoveBehind(*item.ClonedGO);
        item.HighlightedGO->SetParent(&HighlightStage(), platform::Keep::PlaceOnScreen);
    }
}

void UXScriptHighlights::RetryPending() {
    RemoveClosedHighlights();
    RealignWithCopies();
    const auto& scene = ServiceLocator::UI->ActiveScene();
    if (scene && !scene->InputEnabled()) return; // wait until the screen transition has ended
    std::erase_if(pendingHighlights, [this](const UXHighlightElement& element) { return DoHighlight(element); });
}

void UXScriptHighlights::RemoveClosedHighlights() {
    const auto isScreenClosed = [](const UXScriptHighlightedItem& item) {
        return item.ClonedGO && item.ClonedGO->Parent() && !item.ClonedGO->Parent()->IsActiveInTree();
    };
    for (const auto& item : highlightedItems | std::views::reverse | std::views::filter(isScreenClosed)) {
        if (!std::ranges::count(pendingHighlights, item.element.name(), &UXHighlightElement::name))
            pendingHighlights.push_back(item.element);
        RestoreItem(item);
    }
    std::erase_if(highlightedItems, [](const auto& item) { return !item.ClonedGO; });
}

bool UXScriptHighlights::DoHighlight(const UXHighlightElement& element) {
    // The only other type is letters on the board, which the board highlights itself.
    if (element.highlight_type() != game::UxHighlightElementType::SimpleGameObject) return false;
    auto found = ServiceLocator::UI->Highlightables().Get(element.name(), false);
    // Ignore inactive widgets, because they have no position yet.
    std::erase_if(found, [](const auto& highlightable) { return !highlightable->node->IsActiveInTree(); });
    if (found.empty()) return false;
    platform::Engine::Get().LayoutNow(); // computes the positions of new widgets
    for (const auto& highlightable : found) {
        HighlightSingleObject(*highlightable->node, highlightable->ToggledHighlightObjects);
        highlightedItems.back().element = element;
    }
    return true;
}

const UXScriptHighlightedItem& UXScriptHighlights::HighlightSingleObject(Node& object,
                                                                         const std::vector<Ref<Node>>& toggledObjects) {
    UXScriptHighlightedItem item{object, InsertPlaceholder(object), {}, {}, {}};
    // Removes each canvas from its drawing layer, so that it is drawn together with the highlighted widget.
    for (Canvas* canvas : object.GetAllBelow<Canvas>())
        item.PromotedCanvases.push_back({canvas, std::exchange(canvas->band, {})});
    for (const auto& toggled : toggledObjects) {
        if (!toggled) continue;
        item.ToggledGameObjects.push_back({toggled, toggled->IsActive()});
        toggled->SetActive(true);
    }
    HighlightStage().SetActive(true); // activate the new parent first, so that the widget is visible all the time
    object.SetParent(&HighlightStage(), platform::Keep::PlaceOnScreen);
    return highlightedItems.emplace_back(std::move(item));
}

void UXScriptHighlights::ClearHighlightedElements() {
    pendingHighlights.clear();
    // Restore the widgets in reverse order, because a widget may be a child of one that was highlighted before it.
    for (const auto& item : std::exchange(highlightedItems, {}) | std::views::reverse) RestoreItem(item);
}

} // namespace client
