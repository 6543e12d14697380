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

Node& LeaveCopy(const Node& object) {
    // A finger that points at the object stays with it.
    std::vector<Node*> fingers;
    for (const auto* gesture : object.GetAllBelow<TutorialGesture>())
        if (gesture->node->IsActive()) fingers.push_back(gesture->node.Get());
    for (Node* finger : fingers) finger->SetActive(false);
    Node& copy = CopyLook(object, object.Parent());
    copy.SetSiblingIndex(object.SiblingIndex());
    for (Node* finger : fingers) finger->SetActive(true);
    return copy;
}

void PutBack(const UXScriptHighlightedItem& item) {
    Node *const object = item.HighlightedGO.Get(), *const copy = item.ClonedGO.Get();
    if (object && object->Parent() == &HighlightStage()) { // else somebody has moved it meanwhile
        if (copy)
            object->TakePlaceOf(*copy);
        else
            DestroyNow(*object); // its screen has gone, and has taken the copy along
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

void UXScriptHighlights::FollowCopies() {
    if (const auto now = platform::Engine::Get().ScreenSize(); now != screen) {
        framesToFollow = screen.x > 0 ? 5 : 0;
        screen = now;
    }
    if (framesToFollow == 0) return;
    --framesToFollow;
    for (const auto& item : highlightedItems) {
        if (!item.HighlightedGO || !item.ClonedGO || item.HighlightedGO->Parent() != &HighlightStage()) continue;
        item.HighlightedGO->TakePlaceOf(*item.ClonedGO);
        item.HighlightedGO->SetParent(&HighlightStage(), platform::Keep::PlaceOnScreen);
    }
}

void UXScriptHighlights::RetryPending() {
    PutBackWhatHasGone();
    FollowCopies();
    const auto& scene = ServiceLocator::UI->ActiveScene();
    if (scene && !scene->InputEnabled()) return; // a screen slides in, and nothing is in its place yet
    std::erase_if(pendingHighlights, [this](const UXHighlightElement& element) { return DoHighlight(element); });
}

void UXScriptHighlights::PutBackWhatHasGone() {
    const auto hasGone = [](const UXScriptHighlightedItem& item) {
        return item.ClonedGO && item.ClonedGO->Parent() && !item.ClonedGO->Parent()->IsActiveInTree();
    };
    for (const auto& item : highlightedItems | std::views::reverse | std::views::filter(hasGone)) {
        if (!std::ranges::count(pendingHighlights, item.element.name(), &UXHighlightElement::name))
            pendingHighlights.push_back(item.element);
        PutBack(item);
    }
    std::erase_if(highlightedItems, [](const auto& item) { return !item.ClonedGO; });
}

bool UXScriptHighlights::DoHighlight(const UXHighlightElement& element) {
    // The letters of the board are lifted by the board itself.
    if (element.highlight_type() != game::UxHighlightElementType::SimpleGameObject) return false;
    auto found = ServiceLocator::UI->Highlightables().Get(element.name(), false);
    // What its screen shows only a moment later has no place yet.
    std::erase_if(found, [](const auto& each) { return !each->node->IsActiveInTree(); });
    if (found.empty()) return false;
    platform::Engine::Get().LayoutNow(); // they may be new, and not in their places yet
    for (const auto& each : found) {
        HighlightSingleObject(*each->node, each->ToggledHighlightObjects);
        highlightedItems.back().element = element;
    }
    return true;
}

const UXScriptHighlightedItem& UXScriptHighlights::HighlightSingleObject(Node& object,
                                                                         const std::vector<Ref<Node>>& toggledObjects) {
    UXScriptHighlightedItem item{object, LeaveCopy(object), {}, {}, {}};
    for (Canvas* canvas : object.GetAllBelow<Canvas>()) // what has a band would stay where that is drawn
        item.PromotedCanvases.push_back({canvas, std::exchange(canvas->band, {})});
    for (const auto& toggled : toggledObjects) {
        if (!toggled) continue;
        item.ToggledGameObjects.push_back({toggled, toggled->IsActive()});
        toggled->SetActive(true);
    }
    HighlightStage().SetActive(true); // first, so that the object is never hidden
    object.SetParent(&HighlightStage(), platform::Keep::PlaceOnScreen);
    return highlightedItems.emplace_back(std::move(item));
}

void UXScriptHighlights::ClearHighlightedElements() {
    pendingHighlights.clear();
    // The latest first, as one may have been lifted out of another.
    for (const auto& item : std::exchange(highlightedItems, {}) | std::views::reverse) PutBack(item);
}

} // namespace client
